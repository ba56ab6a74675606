/*
 * Adds to the object page what lines and areas share: their look, and adding or removing points.
 * Each pick mode pairs a checkable button with a place in the path, and the checked button is the
 * mode; no other state records it. A point picked in a view goes through slotProcess2DPickPoint()
 * to addPoint(), if the page is active and the path unlocked. Showing another path, changing the
 * tab or clearing the page ends the mode.
 */
#include "HalcyonGui/pages/PathPage.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/widgets/QColorPickFrame.h"
#include "core/CoordManager.h"
#include "geoobjects/model/Path.h"

#include <QAbstractButton>
#include <QLabel>
#include <QSlider>
#include <QSpinBox>

void PathPage::setupPage()
{
    ObjectPage::setupPage();
    m_insertBefore = findChild<QAbstractButton *>("bInsertBefore");
    m_insertAfter = findChild<QAbstractButton *>("bInsertAfter");
    m_deletePoint = findChild<QAbstractButton *>("bDeleteWaypoint");
    m_transparency = findChild<QSpinBox *>("transparencySpinBox");
    m_pointColor = findChild<QColorPickFrame *>("waypointColorPickFrame");
    m_markingColor = findChild<QColorPickFrame *>("markingColorPickFrame");
    // Every path page hears every pick, so the slot has to check whether the pick is meant for it.
    connect(g_mainWindow, &WinHalcyon::sig2DPointPicked, this, &PathPage::slotProcess2DPickPoint);
    connect(g_mainWindow, &WinHalcyon::sig3DPointPicked, this, &PathPage::slotProcess3DPickPoint);
}

void PathPage::setPath(Path *path)
{
    if (!path)
        return;
    resetPickModes();
    showObject(path);
    m_isActive = true;
}

void PathPage::clear()
{
    // Picking is switched off only if this page has a mode on, as someone else may be using it.
    if (currentPickMode())
        resetPickModes();
    ObjectPage::clear();
}

Path *PathPage::path() const
{
    // The cast relies on showObject() being given only paths here, as setPath() does.
    return static_cast<Path *>(object());
}

Path *PathPage::reshapedPath() const
{
    // For changes to the points, which a lock forbids. Changes of look go through edit(), which
    // doesn't ask about the lock.
    return editedObject() && !path()->isLocked() ? path() : nullptr;
}

// Showing

void PathPage::slotFillCurrentTab()
{
    resetPickModes();
    ObjectPage::slotFillCurrentTab();
}

void PathPage::fillGeneralTab()
{
    ObjectPage::fillGeneralTab();
    const bool isLocked = path()->isLocked();
    m_deletePoint->setDisabled(isLocked);
    for (const PickMode &mode : m_pickModes)
        mode.button->setDisabled(isLocked);
    // The lock may have come while the user was picking.
    if (isLocked && currentPickMode())
        resetPickModes();
}

void PathPage::showAppearance(QColorPickFrame *pathColor, QSlider *width)
{
    // The page shows the 2D values, while the slots below write to both views.
    showColor(pathColor, path()->getPathColor(Which::Only2D));
    m_transparency->setValue(toTransparency(path()->getTransparency(Which::Only2D)));
    const int percent = toPercent(path()->getWidthFactor());
    // On a slider from 10 to 300, a factor of 4.5 gives 450 and shows as 100; the path keeps its
    // width, as nothing is edited during a fill.
    width->setValue(percent >= width->minimum() && percent <= width->maximum() ? percent : 100);
    showColor(m_pointColor, path()->getPointColor(Which::Only2D));
    showColor(m_markingColor, path()->getMarkingColor(Which::Only2D));
}

void PathPage::showLength(double metres, QLabel *value, QLabel *unit)
{
    // 999.5 shows as 999.500 m, 12345 as 12.3 km.
    const bool isShort = metres < 1000;
    value->setText(isShort ? QString::number(metres, 'f', 3)
                           : QString::number(metres / 1000, 'f', 1));
    unit->setText(isShort ? tr("m") : tr("km"));
}

// Appearance

void PathPage::changePathColor(const QColorPickFrame *frame)
{
    edit<Path>([&](Path &path) { path.changePathColor(Which::Both, colorOf(frame)); });
}

void PathPage::slotPointColorChanged()
{
    edit<Path>([&](Path &path) { path.changePointColor(Which::Both, colorOf(m_pointColor)); });
}

void PathPage::slotMarkingColorChanged()
{
    edit<Path>([&](Path &path) { path.changeMarkingColor(Which::Both, colorOf(m_markingColor)); });
}

void PathPage::changeTransparency(int percent)
{
    edit<Path>([&](Path &path) { path.changeTransparency(Which::Both, toAlpha(percent)); });
}

void PathPage::changeWidth(int percent)
{
    edit<Path>([&](Path &path) { path.changeWidth(percent / 100.0); });
}

// Pick modes

void PathPage::addPickMode(QAbstractButton *button, Place place)
{
    m_pickModes.push_back({button, place});
}

const PathPage::PickMode *PathPage::currentPickMode() const
{
    for (const PickMode &mode : m_pickModes) {
        if (mode.button->isChecked())
            return &mode;
    }
    return nullptr;
}

void PathPage::switchPickMode(QAbstractButton *button)
{
    // The button has its new state already; the others are released so that one mode at most
    // remains.
    resetPickModes(button);
    switchOwnPicking(button->isChecked());
}

void PathPage::resetPickModes(QAbstractButton *spared)
{
    // Asked before the buttons are released, since afterwards no mode would be found and picking
    // would stay on.
    if (currentPickMode())
        activatePicking(false);
    releaseButtons(spared);
}

void PathPage::releaseButtons(QAbstractButton *spared)
{
    for (const PickMode &mode : m_pickModes) {
        if (mode.button != spared)
            mode.button->setChecked(false);
    }
}

// Points

void PathPage::slotProcess2DPickPoint(P2D grid)
{
    const PickMode *mode = currentPickMode();
    if (!m_isActive || !mode || !reshapedPath() || !addPoint(grid, mode->place))
        return;
    emit sigUpdate();
    updateValues();
}

void PathPage::slotProcess3DPickPoint(P3D scene)
{
    const CoordManager &coords = *CoordManager::instance();
    // Scene coordinates count from the origin: 120.5 with an origin of 3500000 becomes 3500120.5.
    // The height is dropped.
    slotProcess2DPickPoint({scene.x + coords.getOriginX(), scene.y + coords.getOriginY()});
}

bool PathPage::addPoint(const P2D &grid, Place place)
{
    Path &path = *this->path();
    const bool needsSelection = place == Place::BeforeSelected || place == Place::AfterSelected;
    // For a place that needs no selection this stays 0, so the last branch puts the point before
    // the first one.
    const int neighbour = needsSelection ? path.getSelectedPoint() : 0;
    if (needsSelection && !path.getPoint(neighbour))
        return false;

    PathPoint point;
    point.setPosition(grid);
    // An empty path has no neighbour to insert at, so its first point is appended whatever the
    // mode.
    if (place == Place::AtEnd || path.getNumPoints() == 0) {
        path.changeAppendPoint(point);
        path.setSelectedPoint(path.getNumPoints() - 1);
    } else if (place == Place::AfterSelected) {
        // The selection moves to the index returned, and the next pick in this mode starts from
        // there.
        path.setSelectedPoint(path.changeInsertPointAfter(neighbour, point));
    } else {
        path.setSelectedPoint(path.changeInsertPointBefore(neighbour, point));
    }
    return true;
}

void PathPage::slotDeleteSelectedWaypoint()
{
    Path *path = reshapedPath();
    if (!path)
        return;
    const int selected = path->getSelectedPoint();
    if (path->getPoint(selected)) {
        path->changeRemovePoint(selected);
        // Of three points, removing 2 selects 1, and removing 0 selects 0 again, the former
        // second. Removing the only point gives -1, no selection.
        path->setSelectedPoint(selected == 0 && path->getNumPoints() > 0 ? 0 : selected - 1);
    }
    updateValues();
    emit sigUpdate();
}
