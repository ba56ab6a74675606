#pragma once

#include "HalcyonGui/profile/ProfileDrawing.h"
#include "core/GvGUID.h"
#include "gps/heartrate/CicloHac.h"
#include "views/printing/PrintSource.h"

#include <QDir>
#include <QMainWindow>
#include <map>
#include <memory>
#include <optional>

class Event2SignalConverter;
class Path;
class QLabel;
class QLineEdit;
class QListWidget;
class QListWidgetItem;
class QRubberBand;
class QScrollArea;
class QTabWidget;
struct FileType;

/// The window with the height profile of one line, its statistics and tour time, a mark that
/// the 2D map follows, and the channels of a heart-rate recording. It follows edits of the line
/// whenever the user comes back to it.
class WinHeightProfile : public QMainWindow, public PrintSource
{
    Q_OBJECT

public:
    static constexpr double sampleStep = 40; ///< metres

    explicit WinHeightProfile(QWidget *parent);
    ~WinHeightProfile() override;

    /// Shows the profile of a line of the registry. Without a line the window hides and forgets
    /// the one before.
    void calcProfile(double step, Path *line);
    void clearPathMarker();
    void showTrainingTabs(bool show);
    void printInto(QPainter *painter, int x, int y, float width, float height) override;

    /// A comma is a decimal point too; 0 for what is no number.
    static double parseDecimal(QString text);

public slots:
    void slotCopyWindow();
    void slotSaveWindow();
    void slotExportValues();
    void slotExport2Excel();
    void slotPrintRoute();
    void slotPrinterSetup();
    void slotClose() { hide(); }

    void slotConnectTo2D();
    void slotToggleMarkPoints();
    void slotCalcDuration();
    void slotSetBorders();
    void slotSetPositionClk(int x); ///< moves the mark to that column of the drawing

    void slotImportCiclo();
    void slotChooseCicloPath();
    void slotCicloPathSelected(QListWidgetItem *row);

signals:
    void setCameraPosition(int x, int y);

protected:
    bool event(QEvent *event) override;
    bool eventFilter(QObject *viewport, QEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private slots:
    void slotMousePressed(QMouseEvent *event);
    void slotMouseMoved(QMouseEvent *event);
    void slotMouseReleased(QMouseEvent *event);
    void slotWidPaintEvent(QPaintEvent *event);

private:
    struct ValueLabel;
    struct ExportName
    {
        QString file, dir = QDir::currentPath();
    };

    // Building the window
    QWidget *makeDisplay();
    QLineEdit *makeLimitField(const char *name);
    QWidget *makeValuePage(const std::vector<ValueLabel> &left,
                           const std::vector<ValueLabel> &right);
    QWidget *makeTravelSpeedPage();
    void addPages();
    void makeTrainingPages();
    void makeMenus();
    void makePathChooser();

    // The profile and its numbers
    Path *path() const; ///< null when the line is gone
    void followLine();
    void setProfileData(HeightProfile profile);
    QString acceptSpeeds();
    void updateStatistics();
    void updateMarkValues();
    void showValue(const char *label, const QString &text);

    // Moving about in it
    ProfileDrawing drawing() const;
    void redraw(); ///< the profile, its axes and the charts
    void fitDrawing();
    void setHeightAxis(const HeightAxis &axis);
    void takeLimits();
    void showMarkOnMap();
    void drawZoomRectangle(int endX);
    void zoomIn(int fromX, int toX);
    void zoomOut();
    void endDrag();

    // Exports
    void renewPrintPreview();
    void withdrawFromPrinter();
    void drawVisiblePart(QPainter &painter, bool thickLine) const;
    QImage makePicture(QSize margin, bool thickLine) const;
    QString askForName(ExportName &last, const QString &proposal,
                       const std::vector<FileType> &types);

    GvGUID m_pathId = 0;
    HeightProfile m_profile;
    ProfileDrawing::View m_view;
    double m_ascentSpeed = 10, m_plainSpeed = 10, m_descentSpeed = 10; ///< km/h, as last accepted
    double m_tourMinutes = 0;

    std::optional<double> m_mark; ///< metres from the start
    bool m_positioning = false;
    std::optional<int> m_dragStartX;
    int m_zoomedWidth = 0; ///< of the drawing; 0 when it is not zoomed

    std::unique_ptr<CicloHac> m_recording;
    std::map<CicloChannel, std::vector<int>> m_channels; ///< a value for each recorded metre
    std::vector<std::pair<QWidget *, QString>> m_trainingPages;

    ExportName m_image{"Profil.bmp"}, m_text{"Profil.txt"}, m_excel{"Profil.xlsx"};

    QLabel *m_header;
    QLineEdit *m_edUBorder, *m_edLBorder;
    QScrollArea *m_dRight;
    Event2SignalConverter *m_wid;
    QRubberBand *m_zoomBand;
    QTabWidget *m_foot;
    QHash<QByteArray, QLabel *> m_valueLabels;
    QLineEdit *m_ascentField, *m_plainField, *m_descentField;
    QAction *m_coupleAction, *m_markPointsAction;
    QListWidget *m_pathChooser;
};
