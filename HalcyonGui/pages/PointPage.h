#pragma once

#include "HalcyonGui/pages/ObjectPage.h"
#include "base/algebra/Vector.h"

class POI;
class PositionBlock;
class QComboBox;
class QSpinBox;
class WinSliderEx;

/// What the pages of the four kinds of point objects share: the position, and every control for
/// the look of a sign that more than one of them has. A change goes to all signs of the object.
class PointPage : public ObjectPage
{
    Q_OBJECT

public:
    void setPOI(POI *point); ///< null does nothing
    void clear() override;
    void startNewObject() override { activateWidget(); }
    void releasePositionButton();
    void updateCoordinates(); ///< the object has been moved elsewhere

public slots:
    void activateWidget(); ///< shows the appearance tab, with the focus in its first field

protected slots:
    void slotReturnPressed();
    void slotPositionLeft();
    void slotCoordinatesChanged();
    void slotChoosePosition(bool on);
    void slotProcess2DPickPoint(P2D grid);
    void slotProcess3DPickPoint(P3D scene);

    void slotTextChanged();
    void slotTextChanged(const QString &text);
    void slotTextColorChanged();
    void slotBackColorChanged() { changeFrameColor(m_backColor); }
    void slotTransparencyChanged(int percent);
    void slotBorderTypeChanged(int item);
    void slotBorderColorChanged();
    void slotArrowTypeChanged(int item);
    void slotArrowColorChanged();
    void slotArrowLengthChanged(int percent); ///< of the size of the sign

protected:
    using ObjectPage::ObjectPage;
    void setupPage();

    POI *point() const;
    int shownSign() const;    ///< whose values the controls show: in 3D if there is one
    int changedSigns() const; ///< those that the object has

    bool holdsTyping(const QWidget *field) const override;
    void fillGeneralTab() override;
    void fillAppearanceTab() override;
    void showSize(WinSliderEx *slider, int sign);
    void changeSize(int sign, int percent);
    void changeFrameColor(const QColorPickFrame *frame);

    virtual QWidget *firstField() const = 0;
    virtual int borderType() const { return 2; } ///< of a sign that has a border

    void changeEvent(QEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    bool takesPick() const;
    void finishPick();
    void fillArrow();

    PositionBlock *m_position = nullptr;
    QSpinBox *m_transparency = nullptr;
    // A form has each of these three groups whole or not at all.
    QLineEdit *m_text = nullptr;
    QColorPickFrame *m_textColor = nullptr, *m_backColor = nullptr;

    QComboBox *m_borderType = nullptr;
    QColorPickFrame *m_borderColor = nullptr;

    QComboBox *m_arrowType = nullptr;
    QColorPickFrame *m_arrowColor = nullptr;
    WinSliderEx *m_arrowLength = nullptr;
};
