#pragma once

#include "training/control/DisplayData.h"
#include "training/views/TrainingWindow.h"

#include <memory>
#include <vector>

class SLUser;
class SLUserStatusView;
class Ui_GUI_VelmontUserStatus;
class ValuePairs;

/// The table of live values: a column for each kind of value, a row for each rider. A column's id
/// is that of the DisplayData it shows; 1 is the column of names. Ids that no column has are
/// ignored. The user reorders the columns by dragging.
class WinVelmontUserStatus : public TrainingWindow
{
    Q_OBJECT

public:
    /// How a column writes its values.
    enum Format { Integer, OneDecimal, TwoDecimals, Time, Percent, NoValue };

    explicit WinVelmontUserStatus(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinVelmontUserStatus() override;

    /// Replaces all columns by those of the device and the course type, in the user's order.
    void setupColumns(int deviceKind, int deviceMode, int riderCount);
    /// Sets up again for the rider and his pacer, or for him alone.
    void setShowNames(bool on);
    void clearShowNames() { m_showsNames = false; }
    void addColumn(int id, int format, const QString &caption, double initialValue);
    void addRankingColumn();
    void removeColumn(int id);
    void showWindow();

    void setColumnCaption(int id, const QString &text);
    void showAverageCaptions();
    void showNormalCaptions();
    void setValue(int id, double value, int rider); ///< in km, km/h and kJ
    void setUserText(int id, const QString &text, int rider);

    void highlightCell(int id, bool on, int rider, bool alternative = false);
    void blinkCell(int id, bool hidden, int rider);
    /// Marks the headers of the goals that count down.
    void markTargetColumns(bool distance, bool time, bool energy);

    /// After the last column, and after one that is not there, comes the first.
    int nextColumnId(int id) const;
    bool columnTexts(int id, QString *caption, QString *firstValue) const;
    double columnValue(int id) const; ///< the first rider's, in the unit shown

    void resetColumnOrder();
    /// A list that does not name all columns gives the default order.
    void setColumnOrder(const std::vector<SLUserStatusView> &views);
    /// The order, numbered for storing.
    std::vector<SLUserStatusView> renumberViews() const;
    void swapColumns(int firstId, int secondId);

    QWidget *valuePanel() const; ///< holds the columns

public slots:
    void slotFontChanged(const QFont &font);
    void slotUserStatus(const DisplayDataList &data, int user);
    void arrangeFrames();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    ValuePairs *findColumn(int id) const;
    QString captionOf(int id) const;
    QString averageCaptionOf(int id) const;
    void appendColumn(int id, int format, const QString &caption, double initialValue);
    void sortColumns();

    std::unique_ptr<Ui_GUI_VelmontUserStatus> m_ui;
    std::vector<std::unique_ptr<ValuePairs>> m_columns; ///< from left to right
    std::vector<int> m_order;                           ///< of all ids there are
    int m_deviceKind = 0;
    int m_deviceMode = 0;
    int m_riderCount = 1;
    bool m_showsNames = false;
    std::unique_ptr<SLUser> m_unitRider; ///< null: km, km/h and kJ
    QFont m_valueFont{"Arial", 20, QFont::Bold};
};
