#pragma once

#include "HalcyonGui/widgets/GUI_CoordWidget.h"
#include "base/algebra/Vector.h"
#include "core/IWinCoordWidget.h"

/// Shows a position and lets the user type one, always in the display system of the CoordManager.
/// The position it holds is what its two texts say, with the rounding of the display.
class WinCoordWidget : public GUI_CoordWidget, public IWinCoordWidget
{
    Q_OBJECT

public:
    explicit WinCoordWidget(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinCoordWidget() override;

    void setPosition(double longitude, double latitude); ///< degrees, WGS84
    /// False when the texts can't be read as a position.
    bool getPosition(P2D *position) const;
    /// False for a position that the display system can't express: its texts mean another place or
    /// none, and so does whatever is made of them.
    bool readsBack() const { return m_readsBack; }

    QString getXText() const { return txtX->text(); }
    QString getYText() const { return txtY->text(); }
    void setXText(const QString &text) { txtX->setText(text); }
    void setYText(const QString &text) { txtY->setText(text); }

    /// Enables the fields and captions; the widget itself stays enabled.
    void setEnabled(bool isEnabled);
    void updateDisplay() override;

signals:
    void sigReturnPressed(); ///< in either field
    void sigCompleted();     ///< in the second one: before, the texts are of two positions
    void sigFieldsLeft();    ///< the focus has gone, but not from the one to the other

public slots:
    void slotXReturnPressed() override;
    void slotYReturnPressed() override;
    void slotXTextChanged() override { readTexts(); }
    void slotYTextChanged() override { readTexts(); }

protected:
    bool eventFilter(QObject *field, QEvent *event) override;

private:
    void readTexts();

    bool m_isEnabled = true;
    P2D m_position; ///< what the texts say
    bool m_isValid = true;
    P2D m_shown; ///< as it was set or last typed, not rounded: another display starts from it
    bool m_readsBack = true;
};
