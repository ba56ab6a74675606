/*
 * Runs the profile window: one selector for each path, with colours, common settings, diagrams and
 * the mark on the map. The colour index ties the parts together, since the legend and the value
 * columns look up their path by it. Entering a page recomputes the data where needed, and the
 * diagram page then rebuilds plots, legend and layout in that order. A position picked in a
 * diagram fills the value labels and travels by signal to slotAddMarker(). The paths belong to the
 * caller, and removing the mark touches them, so they must outlive their selectors.
 */
#include "integration/profile/WinProfile.h"

#include "HalcyonGui/widgets/GuiFunctions.h"
#include "documents/Printer.h"
#include "documents/WheelGuard.h"
#include "engine/DrawableObject.h"
#include "engine/RenderQueue.h"
#include "geoobjects/model/Path.h"
#include "integration/profile/ProfileTexts.h"
#include "integration/profile/WinProfileSelektor.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QInputDialog>
#include <QPointer>

namespace {

constexpr int off = -1; ///< the colour index of a path that is not shown

/// Trainings on one course have the same name: their colours tell them apart.
void listPaths(QComboBox &box, const std::vector<WinProfileSelektor *> &selectors)
{
    // Row i of the box stands for selectors[i]. choosePath() and slotPathSelected() turn a row
    // back into a path by that index, so nothing may be sorted or left out here.
    box.clear();
    for (WinProfileSelektor *selector : selectors) {
        box.addItem(CurveStyles::swatch(selector->getColorIndex()),
                    selector->getProfileData()->getPathName());
    }
}

} // namespace

WinProfile *WinProfile::getInstance()
{
    // The QPointer becomes null when the window is destroyed, so a later call makes a new one
    // instead of returning a dangling pointer.
    static QPointer<WinProfile> instance;
    if (!instance)
        instance = new WinProfile;
    return instance;
}

WinProfile::WinProfile() : m_selectorBox(new QVBoxLayout), m_diagrams(new ProfileDiagrams)
{
    setObjectName("WinProfile");
    setFocusPolicy(Qt::StrongFocus);

    new WheelGuard(scrollViewAuswahl);
    scrollViewAuswahl->setWidget(new QWidget);
    scrollViewAuswahl->widget()->setLayout(m_selectorBox);
    m_selectorBox->setContentsMargins({});
    m_selectorBox->setSpacing(0);
    scrollViewDiagramme->setWidget(m_diagrams);
    // Resizes of the area arrive in eventFilter(), which lays out m_diagrams; that object must
    // exist by now.
    scrollViewDiagramme->installEventFilter(this);
    loadSpeedProfiles();

    connect(m_diagrams, &ProfileDiagrams::positionMarked, this, &WinProfile::pickerPosition);
    // Letting go of the mouse turns back the page that pickerPosition() brought up.
    connect(m_diagrams, &ProfileDiagrams::mouseReleased, this,
            [this] { widgetStack1->setCurrentWidget(WStackPage); });
    // The window listens to its own signals, so emitting removeMarkPoint() is how its other
    // methods clear the mark, and outside listeners hear of it too.
    connect(this, &WinProfile::setMarkPoint2D, this, &WinProfile::slotAddMarker);
    connect(this, &WinProfile::removeMarkPoint, this, &WinProfile::slotRemoveMarker);
    // Connected only if the map exists when the window is made. As g_view2D is the context, the
    // connection ends with it.
    if (g_view2D)
        connect(this, &WinProfile::setCameraPosition, g_view2D,
                [](int x, int y) { center2DOnPoint(P2D(x, y)); });
}

WinProfile::~WinProfile() = default;

void WinProfile::showPaths(const std::vector<Path *> &paths)
{
    beginWaitCursor();
    fillPaths(paths);
    tabWidget->setCurrentIndex(SelectionPage);
    // Needed although fillPaths() checks radioZeit: a button that is already on signals no change,
    // and the new paths may offer other curves.
    updateDiagramChecks();
    widenForPaths();
    bringToFront(*this);
    endWaitCursor();
}

void WinProfile::fillPaths(const std::vector<Path *> &paths)
{
    // Must come first, as it reaches the old paths through their selectors.
    slotRemoveMarker();
    // The list is emptied before the selectors are deleted, so code that runs meanwhile finds no
    // dying ones in it.
    qDeleteAll(std::exchange(m_selectors, {}));
    m_currentPath = nullptr;
    m_pathsSwitched = true;
    for (Path *path : paths)
        addPath(path);
    slot12On();
    radioZeit->setChecked(true);
}

// The order of the calls is the order of the rows and the order in which slotColorDistr() serves
// the paths.
void WinProfile::addPath(Path *path)
{
    auto *selector = new WinProfileSelektor(path, m_filterWidth, m_speeds.assumedSpeeds);
    m_selectorBox->addWidget(selector);
    m_selectors.push_back(selector);
    connect(selector, &WinProfileSelektor::sigColorChanged, this, &WinProfile::slotColorChanged);
}

/// So that the rows need no scrolling sideways.
void WinProfile::widenForPaths()
{
    constexpr int frames = 80;
    // Taking the maximum with the present width means that the window grows here but does not
    // shrink.
    for (const WinProfileSelektor *selector : m_selectors)
        resize(std::max(width(), selector->minimumSizeHint().width() + frames), height());
}

std::vector<WinProfileSelektor *> WinProfile::activePaths() const
{
    std::vector<WinProfileSelektor *> active;
    std::copy_if(m_selectors.begin(), m_selectors.end(), std::back_inserter(active),
                 std::mem_fn(&WinProfileSelektor::isShown));
    return active;
}

int WinProfile::checkedDiagramMask() const
{
    return ProfileCurve::checkedMask(diagramChecks());
}

// A curve counts when at least one path shows it and its diagram is ticked.
int WinProfile::shownCurveMask() const
{
    int curves = 0;
    for (const WinProfileSelektor *selector : m_selectors)
        curves |= selector->shownCurves(m_axes.timeAxis);
    return curves & checkedDiagramMask();
}

int WinProfile::chooseDiagram()
{
    return activePaths().empty() ? 0 : WinProfileSelektor::askSingleCurve(shownCurveMask(), this);
}

WinProfileSelektor *WinProfile::choosePath()
{
    const auto active = activePaths();
    if (active.size() < 2)
        return active.empty() ? nullptr : active.front();

    QInputDialog dialog(this);
    dialog.setWindowTitle(tr("Bitte wählen Sie die Strecke"));
    dialog.setLabelText(tr("Es sind mehrere Strecken aktiv, aber nur eine kann verwendet werden."));
    // Setting an item makes the dialog create its combo box, without which findChild() would
    // return null. listPaths() then replaces the blank entry.
    dialog.setComboBoxItems({QString()});
    QComboBox &box = *dialog.findChild<QComboBox *>();
    listPaths(box, active);
    // The module may have ended, and taken its paths along, while the dialog waited.
    if (dialog.exec() != QDialog::Accepted || activePaths() != active)
        return nullptr;
    return active[box.currentIndex()];
}

void WinProfile::slotAllOff()
{
    for (WinProfileSelektor *selector : m_selectors)
        selector->setColorIndex(off);
}

void WinProfile::slot12On()
{
    // With everything off, the dealing starts afresh: the first path gets colour 0, the next
    // colour 1, until paths or colours run out.
    slotAllOff();
    slotColorDistr();
}

// Gives each free colour to the first path still without one; colours in use stay. If A has 1
// while B and C are off, B gets 0 and C gets 2. Paths left over when the colours run out remain
// off.
void WinProfile::slotColorDistr()
{
    for (int color = 0; color < CurveStyles::colorCount; ++color) {
        // Looked up anew in each round, because the previous round may have given this path its
        // colour.
        WinProfileSelektor *waiting = pathWithColor(off);
        if (waiting && !pathWithColor(color))
            waiting->setColorIndex(color);
    }
}

WinProfileSelektor *WinProfile::pathWithColor(int color) const
{
    for (WinProfileSelektor *selector : m_selectors) {
        if (selector->getColorIndex() == color)
            return selector;
    }
    return nullptr;
}

// Keeps a colour unique: the path that just took it wins, and its former owner is switched off.
// pathWithColor() can therefore stop at the first match.
void WinProfile::slotColorChanged(WinProfileSelektor *selector, int color)
{
    for (WinProfileSelektor *other : m_selectors) {
        if (other != selector && other->getColorIndex() == color)
            other->setColorIndex(off);
    }
}

void WinProfile::slotWidthAll()
{
    // Widths count from 1, so the first entry of the box means 1; markers take the index as it is.
    for (WinProfileSelektor *selector : m_selectors)
        selector->setWidth(comboWidth->currentIndex() + 1);
}

void WinProfile::slotMarkerAll()
{
    for (WinProfileSelektor *selector : m_selectors)
        selector->setMarker(comboMarker->currentIndex());
}

void WinProfile::slotRadioZeit(bool on)
{
    // The button for distance arrives here negated, so both buttons lead to the same value
    // whichever reports first.
    m_axes.timeAxis = on;
    updateDiagramChecks();
}

void WinProfile::slotRadioPace(bool on)
{
    m_axes.paceMode = on;
    showSpeeds();
}

void WinProfile::slotFilter(int value)
{
    // Metres: 0 gives 35 and 10 gives 635. The profiles receive the value in recomputeProfiles().
    m_filterWidth = value * 60 + 35;
}

void WinProfile::updateDiagramChecks()
{
    int available = 0;
    for (const WinProfileSelektor *selector : m_selectors)
        available |= selector->availableCurves(m_axes.timeAxis);
    // Taken before the loop changes the boxes. With 1100 ticked and 0110 available, 0100 stays
    // ticked; with 1000 ticked nothing would remain, so both available diagrams are ticked
    // instead.
    const int kept = checkedDiagramMask() & available;
    for (int index = 0; index < ProfileCurve::count; ++index) {
        diagramChecks()[index]->setEnabled(available & ProfileCurve::bitOf(index));
        diagramChecks()[index]->setChecked((kept ? kept : available) & ProfileCurve::bitOf(index));
    }
}

// Recomputing comes before rebuilding, which draws the new data and reads the m_pathsSwitched flag
// set on the way. Entering the settings page recomputes nothing.
void WinProfile::slotTabChanged(int page)
{
    beginWaitCursor();
    emit removeMarkPoint();
    if (page != SettingsPage)
        recomputeProfiles();
    if (page == DiagramPage) {
        rebuildDiagrams();
        updateLegend();
        layoutDiagrams();
    }
    endWaitCursor();
}

void WinProfile::recomputeProfiles()
{
    for (WinProfileSelektor *selector : m_selectors) {
        ProfileData &data = *selector->getProfileData();
        data.setSmoothingWindow(m_filterWidth);
        data.setAssumedSpeeds(m_speeds.assumedSpeeds);
        // A true result counts as new data: the row's information is renewed, and the next rebuild
        // treats the paths as switched.
        if (data.recompute()) {
            selector->updateInfo();
            m_pathsSwitched = true;
        }
    }
}

void WinProfile::rebuildDiagrams()
{
    // The field shown remembers what the last build contained. A path switched on or off since
    // then sets the flag; a mere change from one colour to another does not.
    for (WinProfileSelektor *selector : m_selectors) {
        m_pathsSwitched |= selector->shown != selector->isShown();
        selector->shown = selector->isShown();
    }
    m_diagrams->rebuild(m_axes, !m_pathsSwitched, [this](const ProfilePlots &plots) {
        for (const WinProfileSelektor *selector : activePaths())
            selector->addCurves(plots, m_axes);
    });
    m_pathsSwitched = false;
}

void WinProfile::updateLegend()
{
    for (int color = 0; color < CurveStyles::colorCount; ++color) {
        const ColorLabels &labels = colorLabels()[color];
        WinProfileSelektor *selector = pathWithColor(color);
        labels.swatch->setVisible(selector);
        labels.name->setVisible(selector);
        if (selector)
            labels.name->setText(selector->getProfileData()->getPathName());
    }

    // Filling the box loses its selection, so the row of m_currentPath is set again. If that path
    // is no longer active, the first one replaces it, matching row 0, which a refilled box selects
    // by itself.
    const auto active = activePaths();
    listPaths(*comboCurves, active);
    if (const auto at = std::find(active.begin(), active.end(), m_currentPath); at != active.end())
        comboCurves->setCurrentIndex(int(at - active.begin()));
    else if (!active.empty())
        m_currentPath = active.front();
}

void WinProfile::layoutDiagrams()
{
    // One diagram fills the area; the scroll bar has its room whether it is shown or not.
    m_diagrams->arrange(checkedDiagramMask(), scrollViewDiagramme->size() - QSize(20, 15));
}

void WinProfile::slotZoomOn()
{
    // Zoom and marker exclude each other: switching either button off switches the other on.
    setMarkerMode(!buttonZoom->isChecked());
}

void WinProfile::slotMarkerOn()
{
    setMarkerMode(buttonMarker->isChecked());
}

void WinProfile::setMarkerMode(bool on)
{
    buttonMarker->setChecked(on);
    buttonZoom->setChecked(!on);
    m_diagrams->setMarkerMode(on);
}

void WinProfile::pickerPosition(double x)
{
    showValuesAtPosition(x);
    widgetStack1->setCurrentWidget(WStackPage_2);
}

void WinProfile::showValuesAtPosition(double x)
{
    const bool overTime = m_axes.timeAxis;
    // The labels name the quantity that is not on the x axis: distance when plotting over time,
    // duration when plotting over distance.
    textKat7->setText(overTime ? tr("Bisherige Strecke") : tr("Bisherige Tourdauer"));
    textKat8->setText(overTime ? tr("Verbleibende Strecke") : tr("Verbleibende Tourdauer"));
    textKat7t->setText(overTime ? tr("[Km]") : tr("[h:min]"));
    textKat8t->setText(textKat7t->text());
    textKat3->setText(m_axes.paceMode ? tr("[min/Km]") : tr("[Km/h]"));

    for (int color = 0; color < CurveStyles::colorCount; ++color) {
        WinProfileSelektor *selector = pathWithColor(color);
        const QStringList texts =
            selector ? ProfileTexts::valuesAt(*selector->getProfileData(), x, m_axes)
                     : QStringList();
        int row = 0;
        for (QLabel *label : colorLabels()[color].values) {
            // Beyond the end of the list value() returns an empty string, which also clears the
            // column of a colour without a path.
            label->setText(texts.value(row++));
            label->setEnabled(selector);
        }
    }

    // From here on only the map is concerned, and only for the current path while it is shown and
    // the map button is on.
    if (!m_currentPath || !m_currentPath->isShown() || !buttonShow2D->isChecked())
        return;
    const ProfileData &data = *m_currentPath->getProfileData();
    const auto point = ProfileTexts::pointAt(data, x, overTime);
    // A point whose x is not above 0.01 counts as having no position; slotAddMarker() applies the
    // same limit before centring.
    if (point && data.hasPositions() && point->getPosition().x > 0.01)
        emit setMarkPoint2D(point->getPosition());
}

void WinProfile::slot2DViewOn()
{
    // Takes over the row shown in the box and clears the old mark; a new one appears with the next
    // picked position.
    slotPathSelected(comboCurves->currentIndex());
}

void WinProfile::slotPathSelected(int item)
{
    // An index of -1, from an empty box, becomes a huge size_t and fails the test, so the current
    // path stays.
    if (const auto active = activePaths(); size_t(item) < active.size())
        m_currentPath = active[item];
    emit removeMarkPoint();
}

void WinProfile::slotAddMarker(P2D position)
{
    // Clears the mark of a path chosen earlier, so that one path at a time carries it.
    slotRemoveMarker();
    if (!m_currentPath)
        return;
    Path &path = *m_currentPath->getProfileData()->getPath();
    path.setMarkPosition(position);
    path.setMarkVisible(true);
    // The mark is drawn with its line, and a training is no object of the map.
    if (g_view2D && !path.getDrawable2D()->queue) {
        // Remembered so that slotRemoveMarker() takes out only a line that was added here, not one
        // the map already had.
        m_lineOnMap = path.getDrawable2D();
        g_view2D->getRenderQueue()->add(m_lineOnMap);
    }
    if (buttonCenter->isChecked() && position.x > 0.01)
        emit setCameraPosition(int(position.x), int(position.y));
}

void WinProfile::slotRemoveMarker()
{
    // The mark may sit on a path that is no longer the current one, so it is hidden on all of
    // them.
    for (WinProfileSelektor *selector : m_selectors)
        selector->getProfileData()->getPath()->setMarkVisible(false);
    // Exchanging with null makes a second call harmless. The queue is checked because the line may
    // have left it in the meantime.
    if (DrawableObject *line = std::exchange(m_lineOnMap, nullptr); line && line->queue)
        line->queue->remove(line);
    if (g_view2D)
        g_view2D->redraw();
}

bool WinProfile::event(QEvent *event)
{
    // The mark stays while the user works in another window and goes when this one becomes active
    // again.
    if (event->type() == QEvent::WindowActivate)
        emit removeMarkPoint();
    return GUI_Profile::event(event);
}

bool WinProfile::eventFilter(QObject *watched, QEvent *event)
{
    if (watched == scrollViewDiagramme && event->type() == QEvent::Resize)
        layoutDiagrams();
    // The event is passed on, so the scroll area still handles its own resize.
    return GUI_Profile::eventFilter(watched, event);
}

// slotClose() merely hides the window, so the clearing up is done here. closed() comes last: its
// listeners find the mark removed and saveSpeedProfiles() already done.
void WinProfile::hideEvent(QHideEvent *event)
{
    GUI_Profile::hideEvent(event);
    emit removeMarkPoint();
    saveSpeedProfiles();
    emit closed();
}
