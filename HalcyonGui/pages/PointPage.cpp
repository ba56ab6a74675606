#include "HalcyonGui/pages/PointPage.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/pages/PositionBlock.h"
#include "HalcyonGui/widgets/QColorPickFrame.h"
#include "HalcyonGui/widgets/WinSliderEx.h"
#include "core/CoordManager.h"
#include "geoobjects/model/POI.h"

#include <QComboBox>
#include <QHideEvent>
#include <QMessageBox>
#include <QTabWidget>

namespace {

constexpr int appearanceTab = 1;

/// Whether the fields say nothing but \a position: as it was typed, as it is displayed, or in plain
/// degrees.
bool shows(const WinCoordWidget &fields, const P2D &position)
{
    P2D typed;
    if (fields.getPosition(&typed) && typed.x == position.x && typed.y == position.y)
        return true;
    QString x, y;
    CoordManager::instance()->formatPosition(position, &x, &y);
    const QStringList texts{fields.getXText(), fields.getYText()};
    return texts == QStringList{x, y}
           || texts == QStringList{QString::number(position.x), QString::number(position.y)};
}

int borderItem(const POI &point, int sign)
{
    return point.getBorderType(sign) == 0 ? 0 : 1;
}

int arrowItem(const POI &point)
{
    const int type = point.get3DArrowType();
    return type == 0 || type == 1 ? type : 2;
}

} // namespace

void PointPage::setupPage()
{
    ObjectPage::setupPage();
    m_position = findChild<PositionBlock *>();
    m_text = findChild<QLineEdit *>("textLineEdit");
    m_textColor = findChild<QColorPickFrame *>("textColorPickFrame");
    m_backColor = findChild<QColorPickFrame *>("backColorPickFrame");
    m_transparency = findChild<QSpinBox *>("transparencySpinBox");
    m_borderType = findChild<QComboBox *>("borderTypeComboBox");
    m_borderColor = findChild<QColorPickFrame *>("borderColorPickFrame");
    m_arrowType = findChild<QComboBox *>("arrowTypeComboBox");
    m_arrowColor = findChild<QColorPickFrame *>("arrowColorPickFrame");
    m_arrowLength = findChild<WinSliderEx *>("sliderArrowLength");

    connect(m_position->coordWidget, &WinCoordWidget::sigReturnPressed, this,
            &PointPage::slotReturnPressed);
    connect(m_position->coordWidget, &WinCoordWidget::sigFieldsLeft, this,
            &PointPage::slotPositionLeft);
    connect(m_position->choosePositionButton, &QPushButton::toggled, this,
            &PointPage::slotChoosePosition);
    connect(g_mainWindow, &WinHalcyon::sig2DPointPicked, this, &PointPage::slotProcess2DPickPoint);
    connect(g_mainWindow, &WinHalcyon::sig3DPointPicked, this, &PointPage::slotProcess3DPickPoint);
}

void PointPage::setPOI(POI *point)
{
    if (!point)
        return;
    if (point != object())
        releasePositionButton(); // the pick was meant for the other one
    showObject(point);
}

void PointPage::clear()
{
    releasePositionButton();
    ObjectPage::clear();
}

void PointPage::activateWidget()
{
    tabs()->setCurrentIndex(appearanceTab);
    m_untouchedField = firstField();
    m_untouchedField->setFocus(Qt::TabFocusReason); // selects the default text: typing replaces it
}

void PointPage::changeEvent(QEvent *event)
{
    ObjectPage::changeEvent(event);
    if (event->type() == QEvent::EnabledChange && isEnabled() && isVisible() && point())
        activateWidget();
}

/// A page that has given way to another must not take that one's picks.
void PointPage::hideEvent(QHideEvent *event)
{
    if (!event->spontaneous())
        releasePositionButton();
}

POI *PointPage::point() const
{
    return static_cast<POI *>(object());
}

int PointPage::shownSign() const
{
    return point()->get3DDrawType() == POI::None3D ? Which::Only2D : Which::Only3D;
}

int PointPage::changedSigns() const
{
    if (!point()->getDrawable3D())
        return Which::Only2D;
    return point()->getDrawable2D() ? Which::Both : Which::Only3D;
}

// The position

void PointPage::fillGeneralTab()
{
    ObjectPage::fillGeneralTab();
    const bool isLocked = point()->isLocked();
    m_position->coordWidget->setEnabled(!isLocked);
    m_position->choosePositionButton->setEnabled(!isLocked);
    if (isLocked)
        releasePositionButton();
    updateCoordinates();
}

void PointPage::updateCoordinates()
{
    if (point())
        m_position->coordWidget->setPosition(point()->getPosition().x, point()->getPosition().y);
}

void PointPage::slotReturnPressed()
{
    P2D typed;
    if (m_position->coordWidget->getPosition(&typed) && typed.x > 0 && typed.y > 0)
        slotCoordinatesChanged();
}

/// The user may go on typing: the fields keep what they say, and what can't be read is no error.
void PointPage::slotPositionLeft()
{
    if (m_position->coordWidget->readsBack())
        slotReturnPressed();
}

void PointPage::slotCoordinatesChanged()
{
    if (!point() || shows(*m_position->coordWidget, point()->getPosition()))
        return;
    P2D typed;
    if (!m_position->coordWidget->getPosition(&typed) || !m_position->coordWidget->readsBack()) {
        QMessageBox::warning(this, tr("Fehler"), tr("Ungültiger Wert!"));
        return;
    }
    edit<POI>([&](POI &point) { point.changeWgs84Position(typed); });
    endUndoStep();
}

bool PointPage::holdsTyping(const QWidget *field) const
{
    const WinCoordWidget &fields = *m_position->coordWidget;
    return (fields.isAncestorOf(field) && !shows(fields, point()->getPosition()))
           || ObjectPage::holdsTyping(field);
}

void PointPage::slotChoosePosition(bool on)
{
    if (point())
        switchOwnPicking(on);
}

void PointPage::releasePositionButton()
{
    m_position->choosePositionButton->setChecked(false);
}

bool PointPage::takesPick() const
{
    return point() && !point()->isLocked() && m_position->choosePositionButton->isChecked();
}

void PointPage::slotProcess2DPickPoint(P2D grid)
{
    if (!takesPick())
        return;
    point()->changeGridPosition(grid);
    finishPick();
}

void PointPage::slotProcess3DPickPoint(P3D scene)
{
    if (!takesPick())
        return;
    point()->changePosition(scene);
    finishPick();
}

void PointPage::finishPick()
{
    endUndoStep();
    releasePositionButton();
    updateCoordinates();
    emit sigUpdate();
}

// Showing the signs

void PointPage::fillAppearanceTab()
{
    const POI &point = *this->point();
    const int sign = shownSign();
    if (m_text) {
        showText(m_text, point.getText(sign));
        showColor(m_textColor, point.getTextColor(sign));
        showColor(m_backColor, point.getFrameColor(sign));
    }
    m_transparency->setValue(toTransparency(point.getBackAlpha(sign)));
    if (m_borderType) {
        m_borderType->setCurrentIndex(borderItem(point, sign));
        showColor(m_borderColor, point.getBorderColor(sign));
    }
    if (m_arrowType)
        fillArrow();
}

void PointPage::fillArrow()
{
    const POI &point = *this->point();
    const bool has3D = point.getDrawable3D();
    for (QWidget *control :
         std::initializer_list<QWidget *>{m_arrowType, m_arrowColor, m_arrowLength})
        control->setEnabled(has3D);
    m_arrowType->setCurrentIndex(has3D ? arrowItem(point) : 0);
    showColor(m_arrowColor, point.getArrowColor());
    m_arrowLength->setValue(
        toPercent(point.getDistance(Which::Only3D) / point.getSignHeight(Which::Only3D)));
}

void PointPage::showSize(WinSliderEx *slider, int sign)
{
    bool hasSign = false;
    slider->setValue(toPercent(point()->getScaleFactor(sign, &hasSign)));
    slider->setEnabled(hasSign);
}

// Changing the signs

void PointPage::slotTextChanged()
{
    if (point() && m_text->text() != point()->getText(shownSign()))
        slotTextChanged(m_text->text());
}

void PointPage::slotTextChanged(const QString &text)
{
    edit<POI>([&](POI &point) { point.changeText(changedSigns(), text); });
}

void PointPage::slotTextColorChanged()
{
    edit<POI>([&](POI &point) { point.changeTextColor(changedSigns(), colorOf(m_textColor)); });
}

void PointPage::changeFrameColor(const QColorPickFrame *frame)
{
    edit<POI>([&](POI &point) { point.changeFrameColor(changedSigns(), colorOf(frame)); });
}

void PointPage::slotTransparencyChanged(int percent)
{
    edit<POI>([&](POI &point) { point.changeBackAlpha(changedSigns(), toAlpha(percent)); });
}

// A combo box also reports the item that is chosen again: that is no change.

void PointPage::slotBorderTypeChanged(int item)
{
    if (point() && item != borderItem(*point(), shownSign()))
        edit<POI>(
            [&](POI &point) { point.setBorderType(changedSigns(), item == 0 ? 0 : borderType()); });
}

void PointPage::slotArrowTypeChanged(int item)
{
    if (point() && point()->getDrawable3D() && item != arrowItem(*point()))
        edit<POI>([&](POI &point) { point.set3DArrowType(item); });
}

void PointPage::slotBorderColorChanged()
{
    edit<POI>([&](POI &point) { point.changeBorderColor(changedSigns(), colorOf(m_borderColor)); });
}

void PointPage::slotArrowColorChanged()
{
    edit<POI>([&](POI &point) { point.changeArrowColor(colorOf(m_arrowColor)); });
}

void PointPage::slotArrowLengthChanged(int percent)
{
    edit<POI>([&](POI &point) {
        point.changeDistance(Which::Only3D, percent / 100.0 * point.getSignHeight(Which::Only3D));
    });
}

void PointPage::changeSize(int sign, int percent)
{
    edit<POI>([&](POI &point) { point.changeSize(sign, percent / 100.0); });
}
