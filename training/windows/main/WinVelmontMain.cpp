/*
 * Builds the main window and carries the module from showModule() to endModule(). The constructor
 * reads the settings and creates the views, dialogs and connections; showModule() opens the
 * database, takes the host's 2D and 3D windows into frames and queues greetUser(). Closing passes
 * through closeEvent(), which can refuse, and then endModule(), which gives those windows back and
 * hides this one. The session holds riders, devices, course and presets; updateActions() derives
 * the commands, status text and title from it, the controller and the window manager, so it has to
 * run again after these change.
 */
#include "training/windows/main/WinVelmontMain.h"

#include "platform/OpenDocument.h"
#include "platform/QtPaths.h"
#include "platform/ScreenPlace.h"
#include "training/control/SLTrainingControl.h"
#include "training/control/VoiceOutput.h"
#include "training/control/VoiceStrings.h"
#include "training/courses/SLConfig.h"
#include "training/database/SLUserDB.h"
#include "training/evaluation/WinVelmontPWCResult.h"
#include "training/evaluation/WinVelmontPrintViewer.h"
#include "training/evaluation/WinVelmontSelectTrainingdata.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/ModuleFiles.h"
#include "training/plugin/SLWindowManager.h"
#include "training/views/WinVelmontTextMode.h"
#include "training/views/WinVelmontTraining.h"
#include "training/views/WinVelmontTrainingOverview.h"
#include "training/views/WinVelmontTrainingStatus.h"
#include "training/views/WinVelmontUserStatus.h"
#include "training/windows/common/DeviceChoices.h"
#include "training/windows/common/Pictures.h"
#include "training/windows/common/Prompts.h"
#include "training/windows/courses/WinVelmontDevicePrograms.h"
#include "training/windows/courses/WinVelmontSelectTraining.h"
#include "training/windows/main/Session.h"
#include "training/windows/main/WinVelmontAbout.h"
#include "training/windows/main/WinVelmontBigMenu.h"
#include "training/windows/main/WinVelmontDeviceStatus.h"
#include "training/windows/presets/WinVelmontPreselect.h"
#include "training/windows/settings/ModuleStorage.h"
#include "training/windows/settings/WinVelmontConfig.h"
#include "training/windows/users/Passwords.h"
#include "training/windows/users/UserTree.h"
#include "ui_GUI_VelmontMain.h"

#include <QCloseEvent>
#include <QMdiArea>
#include <QMdiSubWindow>

namespace {

void restorePlace(QWidget &window, const QToolBar &toolBar)
{
    const SLConfig &config = *SLConfig::instance();
    QRect place(config.mainXPos, config.mainYPos, config.mainWidth, config.mainHeight);
    // Nobody has chosen the width at the first start, or it was one for smaller letters.
    if (place.width() == SLConfig::firstWidth || window.logicalDpiX() > 110)
        place.setWidth(std::max(place.width(), toolBar.sizeHint().width()));
    // An empty rectangle leaves the window where the system puts it.
    if (!place.isEmpty())
        window.setGeometry(fitToScreen(place));
    // Only these two states are taken over, so that a window closed while minimized does not come
    // back minimized.
    window.setWindowState(Qt::WindowStates(config.mainState)
                          & (Qt::WindowMaximized | Qt::WindowFullScreen));
}

void rememberPlace(const QWidget &window)
{
    SLConfig &config = *SLConfig::instance();
    // The normal geometry is the one without maximizing or full screen, so that leaving those
    // states later still leads to a sensible size.
    if (const QRect place = window.normalGeometry(); place.isValid())
        place.getRect(&config.mainXPos, &config.mainYPos, &config.mainWidth, &config.mainHeight);
    config.mainState = int(window.windowState());
}

void useChosenVoice()
{
    const VoiceOutput::VoiceId &voice = SLConfig::instance()->voice;
    if (voice != VoiceOutput::instance()->getVoice())
        VoiceOutput::instance()->setVoice(voice);
}

} // namespace

// The order matters in several places: the settings are read before the form is set up, the device
// strip exists before buildArea() puts it into the layout, and the window manager that buildArea()
// creates is needed for the connection of the big menu.
WinVelmontMain::WinVelmontMain(QWidget *parent, Qt::WindowFlags flags)
    : QMainWindow(parent, flags), m_ui(std::make_unique<Ui_GUI_VelmontMain>()),
      m_session(std::make_unique<Session>())
{
    ApplicationProxy::instance()->setMainWindow(this);
    setWindowIcon(trainingIcon("velmont")); // which makes the pictures known to the forms
    // Complaints are only collected here and in showModule(); greetUser() shows them once the
    // window is up.
    m_complaints += ModuleStorage::readSettings();
    m_ui->setupUi(this);
    setObjectName("VelmontTrailMotion");
    // Closing this window ends the module, not the host's application.
    setAttribute(Qt::WA_QuitOnClose, false);

    // First, because everything that takes the panel buttons shows its hints there.
    m_deviceStatus = new WinVelmontDeviceStatus(this);
    m_executer = std::make_unique<KeyMapperExecuter>();
    // Hint and handler belong together: button 4 shows the menu sign and opens the menu when it is
    // released.
    m_executer->setKeyHints(KeyHint::None, KeyHint::None, KeyHint::None, KeyHint::Menu);
    m_executer->onRelease(4, [this] { openBigMenu(); });

    buildArea();
    m_storedTrainings = new WinVelmontSelectTrainingdata(this);
    m_pwcResult = new WinVelmontPWCResult(this);
    m_printViewer = new WinVelmontPrintViewer(this);
    // The course types stand in the order of their numbers, because a QMap returns its values
    // sorted by key.
    m_bigMenu = new WinVelmontBigMenu(
        QList<QAction *>{m_ui->actionStart, m_ui->actionEnd, m_ui->actionLogin}
            + courseTypeActions().values()
            + QList<QAction *>{m_ui->actionNormalView, m_ui->actionFullscreenView,
                               m_ui->actionTextView, m_ui->actionLogout, m_ui->actionExit},
        this);
    // Leaving the menu without a choice emits rejected(); accepting an action does not come this
    // way.
    connect(m_bigMenu, &QDialog::rejected, m_windowManager.get(),
            &SLWindowManager::raiseFullscreenView);
    connectActions();
    // Whoever logs out from the desktop ends the program with this window open.
    connect(qApp, &QCoreApplication::aboutToQuit, this, [this] {
        if (!ApplicationProxy::instance()->isRunning())
            return;
        rememberPlace(*this);
        ModuleStorage::writeSettings();
    });
}

WinVelmontMain::~WinVelmontMain()
{
    // The constructor gave the proxy a bare pointer to this window, which would dangle from here
    // on.
    ApplicationProxy::instance()->setMainWindow(nullptr);
}

// Puts the area for the views above the device strip and wraps each view in a frame. The window
// manager is created last, when all of the module's own frames are there; the host's windows are
// added later by showModule().
void WinVelmontMain::buildArea()
{
    m_area = new QMdiArea(this);
    m_area->setBackground(palette().window());
    setCentralWidget(new QWidget(this));
    auto *layout = new QVBoxLayout(centralWidget());
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(m_area, 1);
    layout->addWidget(m_deviceStatus);

    addFrame(m_userStatus = new WinVelmontUserStatus(this));
    addFrame(m_training = new WinVelmontTraining(this));
    addFrame(m_trainingStatus = new WinVelmontTrainingStatus(this));
    frameOverview = addFrame(m_trainingOverview = new WinVelmontTrainingOverview(this));
    addFrame(m_textMode = new WinVelmontTextMode(this));
    addFrame(m_selectTraining = new WinVelmontSelectTraining(this));
    m_windowManager = std::make_unique<SLWindowManager>(m_area, this);

    connect(m_selectTraining, &WinVelmontSelectTraining::courseChosen, this,
            &WinVelmontMain::setCourse);
    connect(m_selectTraining, &WinVelmontSelectTraining::cancelled, this,
            &WinVelmontMain::showCourse);
}

// The frame has a title but no buttons, and starts hidden. It must survive being closed, because
// the view inside it is still used through this window's members.
QMdiSubWindow *WinVelmontMain::addFrame(QWidget *window)
{
    QMdiSubWindow *frame =
        m_area->addSubWindow(window, Qt::CustomizeWindowHint | Qt::WindowTitleHint);
    frame->setAttribute(Qt::WA_DeleteOnClose, false);
    frame->setSystemMenu(nullptr); // its "close" would answer to Ctrl+W
    frame->setWindowIcon(windowIcon());
    frame->hide();
    return frame;
}

void WinVelmontMain::removeFrame(QMdiSubWindow *&frame)
{
    if (!frame)
        return;
    frame->hide();
    // Takes the window out before the frame is deleted; as a child of the frame it would be
    // deleted along with it, though it belongs to the host.
    frame->setWidget(nullptr);
    m_area->removeSubWindow(frame);
    // The caller's pointer becomes null as well, so a second call for the same frame does nothing.
    std::exchange(frame, nullptr)->deleteLater(); // one of its events may have led here
}

// The one place that ties a course type to its command. The big menu, the connections and
// updateActions() all go through this map, so a new type needs an entry here to be offered,
// connected and enabled.
QMap<int, QAction *> WinVelmontMain::courseTypeActions() const
{
    return {
        {CourseType::Fitness, m_ui->actionFitness}, {CourseType::Animation, m_ui->actionAnimation},
        {CourseType::Running, m_ui->actionRunning}, {CourseType::Pulse, m_ui->actionPulse},
        {CourseType::Sport, m_ui->actionSport},     {CourseType::Walking, m_ui->actionWalking}};
}

void WinVelmontMain::connectActions()
{
    // Connects to triggered(), which setChecked() does not emit. That is why updateActions() can
    // set a check mark without running the command behind it.
    const auto on = [this](QAction *action, auto slot) {
        connect(action, &QAction::triggered, this, slot);
    };
    using Self = WinVelmontMain;
    const Ui_GUI_VelmontMain &ui = *m_ui;
    on(ui.actionLogin, &Self::slotLogin);
    // When finishTraining() returns false, the rider stays logged in.
    on(ui.actionLogout, [this] {
        if (finishTraining())
            slotLogout();
    });
    on(ui.actionUsers, &Self::slotUsers);
    on(ui.actionPassword, &Self::slotPassword);
    on(ui.actionExit, &Self::close);

    for (int type : courseTypeActions().keys())
        on(courseTypeActions()[type], [this, type] { selectCourse(type); });
    on(ui.actionStart, &Self::slotStart);
    on(ui.actionEnd, &Self::finishTraining);
    on(ui.actionGhostRace, &Self::slotGhostRace);
    on(ui.actionComparison, &Self::slotComparison);
    on(ui.actionStudio, &Self::slotStudio);
    on(ui.actionDevicePrograms, &Self::slotDevicePrograms);

    on(ui.actionPresetPulse, [this] { editPresets(WinVelmontPreselect::Pulse); });
    on(ui.actionPresetGoals, [this] { editPresets(WinVelmontPreselect::Goals); });
    on(ui.actionPresetCadence, [this] { editPresets(WinVelmontPreselect::Cadence); });
    on(ui.actionPresetCoolDown, [this] { editPresets(WinVelmontPreselect::CoolDown); });
    on(ui.actionEvaluate, &Self::slotEvaluate);
    on(ui.actionEvaluateSeveral, &Self::slotEvaluateSeveral);

    // The group lets only one of the three views be checked at a time, and the big menu then
    // leaves that one out.
    auto *views = new QActionGroup(this);
    on(views->addAction(ui.actionNormalView), &Self::slotNormalView);
    on(views->addAction(ui.actionFullscreenView), &Self::slotFullscreenView);
    on(views->addAction(ui.actionTextView), &Self::slotTextView);
    on(ui.actionVoice, &Self::slotVoice);
    on(ui.actionFont, &Self::slotFont);
    on(ui.actionSaveView, &Self::slotSaveView);
    on(ui.actionDefaultView, &Self::slotDefaultView);

    on(ui.actionSettings, &Self::slotSettings);
    on(ui.actionHelp, &Self::slotHelp);
    on(ui.actionAbout, [this] { WinVelmontAbout(this).exec(); });
}

// Can be called at any time, as it works everything out anew and changes only commands, status
// text and title.
void WinVelmontMain::updateActions()
{
    const Ui_GUI_VelmontMain &ui = *m_ui;
    const auto enable = [](bool on, std::initializer_list<QAction *> actions) {
        for (QAction *action : actions)
            action->setEnabled(on);
    };
    const bool isRunning = SLTrainingControl::instance()->isRunning();
    // In studio mode there are riders but no single user: logout and presets are then on, while
    // password, evaluation and comparison are off, and the login stays available as long as no
    // training runs.
    const bool hasRiders = !m_session->riders.empty(), hasUser = currentUser();
    const int viewMode = m_windowManager->getViewMode();

    enable(!hasUser && !isRunning, {ui.actionLogin});
    enable(hasUser, {ui.actionPassword, ui.actionEvaluate, ui.actionComparison});
    enable(hasRiders, {ui.actionLogout, ui.actionFont, ui.actionPresetPulse, ui.actionPresetGoals,
                       ui.actionPresetCadence, ui.actionPresetCoolDown});
    enable(!isRunning,
           {ui.actionUsers, ui.actionStudio, ui.actionDevicePrograms, ui.actionSettings});
    enable(!isRunning && viewMode >= SLWindowManager::CourseShown, {ui.actionStart});
    // Stays on after a training has stopped for as long as the controller holds unsaved data.
    enable(isRunning || SLTrainingControl::instance()->hasUnsavedData(-1), {ui.actionEnd});
    enable(isRunning && hasUser, {ui.actionGhostRace});
    // The mark shows whether a curve is in the presets, whatever the click itself has done to it.
    ui.actionComparison->setChecked(!m_session->presets.comparisonCurve.isEmpty());
    enable(viewMode == SLWindowManager::TrainingView,
           {ui.actionNormalView, ui.actionFullscreenView, ui.actionTextView, ui.actionSaveView,
            ui.actionDefaultView});

    // Which courses can be chosen depends on the kind of device; the commands of the other types
    // are greyed out.
    const std::vector<int> types = courseTypesOf(m_session->deviceKind());
    for (int type : courseTypeActions().keys())
        enable(std::count(types.begin(), types.end(), type), {courseTypeActions()[type]});

    m_deviceStatus->setStatusText(statusText());
    const SLPath *course = currentCourse();
    setWindowTitle(
        "TrailMotion"
        + (course ? " - " + course->getTitle(ApplicationProxy::instance()->getLangID()) : ""));
}

QString WinVelmontMain::statusText() const
{
    if (m_session->riders.empty())
        return tr("Nicht angemeldet");

    // May be null only beside a single user, who is then shown with "kein Gerät". The studio text
    // and a running training both rely on a device.
    const DeviceBase *device = currentDevice();
    QStringList parts;
    if (const SLUser *user = currentUser())
        parts << userCaption(*user) << (device ? deviceCaption(*device) : tr("kein Gerät"));
    else
        parts
            << tr("Studio-Modus: %1 × %2").arg(m_session->riders.size()).arg(device->getTypeName());
    // Put in front because the label cuts off the end of a text that is too long.
    if (SLTrainingControl::instance()->isRunning() && device->isDemo())
        parts.prepend(tr("Leertaste: losfahren und anhalten")); // whatever else finds no room
    return parts.join("   ·   ");
}

SLUser *WinVelmontMain::currentUser() const
{
    return m_session->user();
}

DeviceBase *WinVelmontMain::currentDevice() const
{
    return m_session->leadDevice();
}

// The session keeps the ownership. Null as long as no course is chosen, and the title is then the
// bare program name.
SLPath *WinVelmontMain::currentCourse() const
{
    return m_session->course.get();
}

// Expects that endModule() has run since the last call, as it frames the host's windows and
// installs the move filters again.
bool WinVelmontMain::showModule()
{
    ApplicationProxy *proxy = ApplicationProxy::instance();
    restorePlace(*this, *m_ui->toolBar);
    // A failure does not stop the module: its complaint waits with the others for greetUser(),
    // which asks for a login only if the database is open.
    if (!SLUserDB::instance()->isOpen())
        m_complaints += ModuleStorage::openDatabase();
    VoiceStrings::instance()->load(resolvePath(proxy->getInstallDir() + ModuleFiles::phrases));
    VoiceStrings::instance()->setLanguage(proxy->getLangID());
    useChosenVoice();

    // The host may lack either window. Its frame is then null too, which removeFrame() accepts
    // when the module ends.
    win2D = proxy->getHost2DWindow();
    win3D = proxy->getHost3DWindow();
    frame2D = win2D ? addFrame(win2D) : nullptr;
    frame3D = win3D ? addFrame(win3D) : nullptr;
    m_windowManager->setWin2D(win2D);
    m_windowManager->setWin3D(win3D);

    SLTrainingControl::instance()->setActive(true);
    m_executer->activate();
    setViewMode(SLWindowManager::Empty);
    show();
    proxy->installWin2DMoveFilter();
    proxy->installWin3DMoveFilter();
    // The host may start the module before its event loop runs.
    QMetaObject::invokeMethod(this, &WinVelmontMain::greetUser, Qt::QueuedConnection);
    return true;
}

void WinVelmontMain::greetUser()
{
    // The list is emptied before the first warning appears, so each complaint is shown once even
    // if this method is entered again meanwhile.
    for (const QString &complaint : std::exchange(m_complaints, {})) {
        if (!complaint.isEmpty())
            Prompts::warn(this, complaint);
    }
    // Looked at only now, because this call was queued and the warnings take their time: the
    // window may have been closed or a rider logged in since.
    if (isVisible() && m_session->riders.empty() && SLUserDB::instance()->isOpen())
        askWhoTrains();
}

void WinVelmontMain::closeEvent(QCloseEvent *event)
{
    if (!ApplicationProxy::instance()->isRunning())
        return event->accept();

    // finishTraining() is asked only after the administrator check has passed. If either refuses,
    // the event is ignored and the window stays open with the module running.
    event->setAccepted(Passwords::admitAdministrator(this, &SLConfig::exitNeedsAdmin)
                       && finishTraining());
    if (event->isAccepted())
        endModule();
}

// Undoes showModule(). The logout comes first, while the database is still open and the settings
// are not yet written.
void WinVelmontMain::endModule()
{
    slotLogout();
    rememberPlace(*this);
    ModuleStorage::writeSettings(this);
    SLTrainingControl::instance()->setActive(false);
    SLUserDB::instance()->close();
    m_executer->deactivate();

    hide();
    ApplicationProxy *proxy = ApplicationProxy::instance();
    // Each host window goes back in the same steps: its move filter is removed, its frame lets go
    // of it, and only then does the host take it again. Returned before removeFrame(), it would
    // still sit in a frame that is about to be deleted.
    proxy->shutdown();
    proxy->removeWin2DMoveFilter();
    removeFrame(frame2D);
    proxy->returnWin2D();
    proxy->removeWin3DMoveFilter();
    removeFrame(frame3D);
    proxy->returnWin3D();
    // Member and window manager forget the pointer together, since the window belongs to the host
    // again.
    m_windowManager->setWin2D(win2D = nullptr);
    m_windowManager->setWin3D(win3D = nullptr);
}

/// Those in a modal call return from it later, as cancelled.
void WinVelmontMain::closeDialogs()
{
    m_pwcResult->dropWaitingResults();
    // Hidden dialogs must be left out: the big menu stays a child of this window between uses, and
    // ending it would emit rejected() and so raise the full-screen view.
    for (QDialog *dialog : findChildren<QDialog *>()) {
        if (dialog->isVisible())
            dialog->done(QDialog::Rejected);
    }
}

// Disables the widgets and not the actions, so the state that updateActions() has given each
// action is still there when they are enabled again.
void WinVelmontMain::setTrainingControlsEnabled(bool on)
{
    m_ui->menus->setEnabled(on);
    m_ui->toolBar->setEnabled(on);
    m_selectTraining->setEnabled(on);
}

void WinVelmontMain::openBigMenu()
{
    // The panel button can be released while a dialog waits for an answer; a second modal window
    // must not cover it.
    if (!QApplication::activeModalWidget())
        m_bigMenu->open(true);
}

// Gives the panel buttons back to the mapper of the main window, whose button 4 opens the big
// menu.
void WinVelmontMain::slotProfileClosed()
{
    // A training and the course selection keep the buttons that they have.
    if (isVisible() && !SLTrainingControl::instance()->isRunning() && !m_selectTraining->isVisible()
        && !QApplication::activeModalWidget())
        m_executer->activate();
}

void WinVelmontMain::slotSettings()
{
    if (!Passwords::admitAdministrator(this) || !finishTraining()) // another folder logs him out
        return;
    // Compared by path before and after the dialog, to notice that the users now come from another
    // database.
    const QString formerDatabase = ModuleStorage::databaseFile();
    const bool isAccepted = WinVelmontConfig(this).exec();
    const bool areOtherUsers = ModuleStorage::databaseFile() != formerDatabase;
    // findDevicesAgain() stands first so that it runs in any case; behind areOtherUsers it would
    // be skipped whenever the database has changed. Its failure leads to a logout as well.
    if (!m_session->findDevicesAgain() || areOtherUsers)
        slotLogout();
    // The remembered number belongs to a user of the former database and could mean somebody else
    // in the new one.
    if (areOtherUsers)
        SLConfig::instance()->lastUser = -1;
    // The logout above is done before the database is opened again, so it does not run against the
    // new one.
    if (isAccepted) {
        useChosenVoice();
        if (const QString complaint = ModuleStorage::openDatabase(); !complaint.isEmpty())
            Prompts::warn(this, complaint);
    }
    updateActions();
}

/// Nothing may hold up a logout or the end.
void WinVelmontMain::warnLater(const QString &text)
{
    // The text is captured by value because the caller is gone by then. With this window as the
    // context, the call is dropped if the window is destroyed first.
    QMetaObject::invokeMethod(
        this, [this, text] { Prompts::warn(this, text); }, Qt::QueuedConnection);
}

void WinVelmontMain::slotDevicePrograms()
{
    // Without a device, -1 takes the place of its handle.
    WinVelmontDevicePrograms(currentDevice() ? currentDevice()->getHandle() : -1, this).exec();
}

void WinVelmontMain::slotHelp()
{
    // Kept in a variable so that the warning names the very document that was tried.
    const QString help = WinVelmontAbout::helpDocument();
    if (!openDocument(help))
        Prompts::warn(this, tr("Die Hilfe %1 konnte nicht geöffnet werden!").arg(help));
}
