#pragma once

#include <QWidget>
#include <array>
#include <memory>

class BarCurve;
class CourseMinutes;
class EditPlotEventFilter;
class OverviewPlotEventFilter;
class QLabel;
class QTableWidget;
class QTableWidgetItem;
class QwtPlot;
class SLPath;

/// Edits the minutes of a program in an overview, a plot whose bars are dragged and a table.
/// For each course call initPlots(), setCourse() and linkCurves(), and in the end course().
class WinEditCurve : public QWidget
{
    Q_OBJECT

public:
    explicit WinEditCurve(QWidget *parent = nullptr, const char *name = nullptr,
                          Qt::WindowFlags flags = {});
    ~WinEditCurve() override;

    void initPlots();
    /// Lengths are minutes. Limits 1 are those of the main value, limits 2 those of the incline.
    /// A negative length is no limit, a negative limit the editor's own.
    void setCourse(SLPath *course, int deviceType, int maxLength, int minLength, int growBlock,
                   int maximum1, int minimum1, int maximum2, int minimum2);
    void linkCurves();
    /// Writes the minutes that are not empty into the course, which may leave it without points.
    /// A course that can't be edited, such as one on the map, stays as it is.
    SLPath *course();

public slots:
    void tableCurrentChanged(int row, int col, int prevRow, int prevCol);
    void tableValueChanged(QTableWidgetItem *item);
    void selectedBarChanged(int selBar, int curve);
    void dataUpdated(int point, int curve, bool local);
    void slotIncCurve();
    void slotDecCurve();
    void slotTableKeyEvent(QKeyEvent *e);

protected:
    void resizeEvent(QResizeEvent *e) override;

private:
    void buildWidgets();
    void makeCurves(int row);
    void showInTable();
    void showInOverview();
    void publish();
    void moveInTable(int step);
    void clearFromColumn(int column);

    QwtPlot *m_overviewPlot = nullptr, *m_editPlot = nullptr;
    QTableWidget *m_table = nullptr;
    QLabel *m_lengthLabel = nullptr;
    EditPlotEventFilter *m_editFilter = nullptr;
    OverviewPlotEventFilter *m_overviewFilter = nullptr;
    /// Owned by their plots; the second ones are null without an incline.
    std::array<BarCurve *, 2> m_editCurves{}, m_overviewCurves{};

    SLPath *m_course = nullptr;
    std::unique_ptr<CourseMinutes> m_minutes; ///< null when there is nothing to edit
    bool m_isUpdating = false;                ///< the editor itself writes the cells
};
