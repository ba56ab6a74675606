#include "HalcyonGui/pages/WinNewPath.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/profile/WinHeightProfile.h"
#include "geoobjects/model/Path.h"
#include "geoobjects/undo/CmdGomChanged.h"
#include "views/FlightManager.h"

namespace {

/// Moves the points before \a index to a new line; both lines have the point at \a index.
std::unique_ptr<Path> splitOffFront(Path &line, int index)
{
    auto front = std::make_unique<Path>();
    for (int i = 0; i <= index; ++i)
        front->appendPoint(*line.getPoint(i), true);
    front->refreshDrawables();

    std::vector<PathPoint> rest; // removing from the front one by one is too slow for a long track
    for (int i = index; i < line.getNumPoints(); ++i)
        rest.push_back(*line.getPoint(i));
    line.removeAllPoints();
    for (const PathPoint &point : rest)
        line.appendPoint(point, true);
    line.refreshDrawables();
    line.setSelectedPoint(0);
    return front;
}

} // namespace

WinNewPath::WinNewPath(QWidget *parent, Qt::WindowFlags flags) : GUI_NewPath(parent, flags)
{
    addPickMode(bExtendPathEnd, Place::AtEnd);
    addPickMode(bExtendPathBegin, Place::AtStart);
    addPickMode(bInsertBefore, Place::BeforeSelected);
    addPickMode(bInsertAfter, Place::AfterSelected);

    FlightManager *flight = FlightManager::instance();
    connect(flight, &FlightManager::sigSetPosition, this, &WinNewPath::slotPosition);
    connect(flight, &FlightManager::sigDeactivateFlight, this, &WinNewPath::slotDeactivateFlight);
}

WinNewPath::~WinNewPath()
{
    delete m_profileWindow;
}

void WinNewPath::clear()
{
    slotDeactivateFlight();
    if (m_profileWindow)
        m_profileWindow->calcProfile(WinHeightProfile::sampleStep, nullptr);
    PathPage::clear();
}

// Showing

void WinNewPath::fillTabs()
{
    PathPage::fillTabs();
    fillFlightTab();
}

void WinNewPath::fillGeneralTab()
{
    PathPage::fillGeneralTab();
    bSplitPath->setDisabled(path()->isLocked());
    bReversePath->setDisabled(path()->isLocked());
    showPointCount();
    updateLengthDisplay();
}

void WinNewPath::updateValues()
{
    updateLengthDisplay();
    updatePointCount();
}

void WinNewPath::updateLengthDisplay()
{
    if (path())
        showLength(path()->getLength(), pathLengthValue, pathLengthUnit);
}

void WinNewPath::updatePointCount()
{
    if (!path())
        return;
    showPointCount();
    emit sigNumWaypointsChanged();
}

void WinNewPath::showPointCount()
{
    const int count = path()->getNumPoints();
    countWaypointValue->setNum(count);
    flyButton->setEnabled(count > 1);
    bHeightprofil->setEnabled(count > 1);
}

void WinNewPath::slotShowHeightProfil()
{
    const bool isOpen = m_profileWindow && m_profileWindow->isVisible();
    if (!path() || (path()->getNumPoints() < 2 && !isOpen))
        return;
    if (!m_profileWindow)
        m_profileWindow = new WinHeightProfile(g_mainWindow);
    m_profileWindow->calcProfile(WinHeightProfile::sampleStep, path());
}

// Points

void WinNewPath::activatePathCreation(bool on)
{
    bExtendPathEnd->setChecked(on);
    slotExtendPathAtEnd();
}

void WinNewPath::releaseButtons(QAbstractButton *spared)
{
    PathPage::releaseButtons(spared);
    if (spared != flyButton)
        flyButton->setChecked(false);
}

void WinNewPath::slotReversePath()
{
    if (!reshapedPath())
        return;
    path()->changeReverse();
    emit sigUpdate();
}

void WinNewPath::slotSplitPath()
{
    Path *line = reshapedPath();
    if (!line || line->getSelectedPoint() <= 0
        || line->getSelectedPoint() >= line->getNumPoints() - 1)
        return;
    resetPickModes();

    CmdGomChanged::record(QCoreApplication::translate("Objektfenster", "Linie aufgeteilt"));
    std::unique_ptr<Path> front = splitOffFront(*line, line->getSelectedPoint());
    GeoObjectManager::instance()->addObject(front.release());
    GeoObjectManager::instance()->sendSigObjectListChanged();
    updateValues();
    emit sigUpdate();
}

// Flight

void WinNewPath::fillFlightTab()
{
    const FlightManager &flight = *FlightManager::instance();
    slotDeactivateFlight();
    cbConstantHeight->setChecked(flight.getConstantHeight());
    heightSlider->setValue(flight.getHeight());
    speedSlider->setValue(flight.getSpeed());
}

void WinNewPath::slotFly(bool on)
{
    if (!path())
        return;
    if (on)
        g_mainWindow->slot3D(true);
    FlightManager &flight = *FlightManager::instance();
    flight.setFlying(on);
    if (flight.getPath() != path()) {
        flight.setPath(path());
        flight.setPositionPercent(positionSlider->value());
    }
}

void WinNewPath::slotDeactivateFlight()
{
    flyButton->setChecked(false);
    slotPosition(0);
    slotPositionChanged(0);
}

void WinNewPath::slotPosition(int percent)
{
    if (positionSlider->isSliderDown())
        return;
    const QSignalBlocker quiet(
        positionSlider); // its echo would set the flight back to whole percents
    positionSlider->setValue(percent);
}

void WinNewPath::slotPositionChanged(int percent)
{
    FlightManager::instance()->setPositionPercent(percent);
}

void WinNewPath::slotHeightChanged(int value)
{
    FlightManager::instance()->setHeight(value);
}

void WinNewPath::slotSpeedChanged(int value)
{
    FlightManager::instance()->setSpeed(value);
}

void WinNewPath::slotMinimalChanged(int value)
{
    FlightManager::instance()->setMinimal(value);
}

void WinNewPath::slotConstantHeight(bool on)
{
    FlightManager::instance()->setConstantHeight(on);
}

void WinNewPath::slotContinueFlight(bool on)
{
    FlightManager::instance()->setContinue(on);
}
