#include "tests/support/training/TrainingModule.h"

#include "sample/training/SampleTraining.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Events.h"
#include "training/courses/SLConfig.h"
#include "training/courses/SLCourseManager.h"
#include "training/database/SLUserDB.h"
#include "training/database/SLUserGroup.h"
#include "training/devices/DeviceBase.h"
#include "training/devices/DeviceFactory.h"
#include "training/devices/KeyPollThread.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/KeyMapper.h"
#include "training/windows/common/DeviceChoices.h"
#include "training/windows/courses/WinVelmontSelectTraining.h"
#include "training/windows/settings/WinVelmontStudio.h"
#include "training/windows/users/WinVelmontLogin.h"

#include <QAction>
#include <QDir>
#include <QTest>

namespace {

ApplicationProxy &proxy()
{
    return *ApplicationProxy::instance();
}

std::vector<int> handlesOf(int kind)
{
    std::vector<int> handles;
    for (const auto &device : listDevices()) {
        if (device->getDeviceType() == kind)
            handles.push_back(device->getHandle());
    }
    return handles;
}

} // namespace

TrainingModule::TrainingModule()
{
    EXPECT_TRUE(writeTrainingFolder(folders.install, folders.data));
    proxy().callbacks() = TestHost::callbacks();
    startModule();
}

TrainingModule::~TrainingModule()
{
    stopProcess();
    proxy().callbacks() = {};
    proxy().setCourseHeaders({});
}

void TrainingModule::startModule()
{
    if (proxy().isRunning())
        return;
    proxy().initialize(qApp, &host.window2D, &host.window3D);
    DeviceFactory::instance()->pollThread()->stop(); // ride() does its work
    proxy().execute();
    QObject::connect(&control(), &SLTrainingControl::onStatusText, &window(),
                     [this](const QString &text) { statusText = text; });
    Dialogs::expect<WinVelmontLogin>([](WinVelmontLogin &login) { login.reject(); });
    deliverEvents();
}

void TrainingModule::stopProcess()
{
    if (proxy().isRunning())
        window().endModule();
    proxy().profileClosed();
    delete proxy().getMainWindow();
    SLTrainingControl::destroyInstance();
    DeviceFactory::destroyInstance();
    SLCourseManager::destroyInstance();
    SLConfig::destroyInstance();
}

void TrainingModule::restartProcess()
{
    stopProcess();
    startModule();
}

SLUser TrainingModule::addUser(const QString &name)
{
    SLUser user;
    user.setDefaults();
    user.setPassword("");
    user.setFirstName("Kim");
    user.setWeight(70);
    user.setBirthday(QDate::currentDate().addYears(-40).addDays(-1));
    const SLUserGroup root = SLUserDB::instance()->rootGroup();
    EXPECT_GT(user.create(name, &root), 0);
    return user;
}

void TrainingModule::addProgram(const QString &name, int courseType,
                                const std::vector<double> &minutes)
{
    SLPath course;
    course.setName(name);
    course.setCourseType(courseType);
    for (double value : minutes) {
        SLPathPoint point;
        if (courseType == CourseType::Pulse)
            point.pulse = value;
        else if (courseType == CourseType::Running || courseType == CourseType::Walking)
            point.speed = value, point.inclination = 1;
        else
            point.watt = value;
        course.addPoint(point);
    }
    addCourse(course);
}

void TrainingModule::addCourse(SLPath course)
{
    static quint64 lastId = 7000;
    course.setId(++lastId);
    const QString folder = folders.install + ModuleFiles::standardCourses;
    QDir().mkpath(folder);
    EXPECT_TRUE(course.save(folder + course.getIdString() + ".krs"));

    // The manager lists the standard courses only once.
    window().getSelectTraining()->tree->clear();
    SLCourseManager::destroyInstance();
}

void TrainingModule::addMapCourse(const QString &name, double metres)
{
    host.addCourse(name, metres);
    proxy().setCourseHeaders(host.headers);
}

void TrainingModule::logIn(const SLUser &user, int deviceKind)
{
    Dialogs::expect<WinVelmontLogin>([&](WinVelmontLogin &login) {
        login.tree->setCurrentUser(user.getID());
        login.cbDevice->setCurrentIndex(login.cbDevice->findData(handlesOf(deviceKind).at(0)));
        login.pbOk->click();
    });
    trigger("actionLogin");
}

void TrainingModule::enterStudio(const std::vector<SLUser> &users)
{
    while (handlesOf(DeviceKind::Ergometer).size() < users.size())
        DeviceFactory::instance()->addDevice(DeviceKind::Ergometer, 0, 0, 0);
    Dialogs::expect<WinVelmontStudio>([&](WinVelmontStudio &studio) {
        for (size_t row = 0; row < users.size(); ++row) {
            auto *box = static_cast<QComboBox *>(studio.riderTable->cellWidget(int(row), 1));
            box->setCurrentIndex(box->findData(users[row].getID()));
        }
        studio.pbOk->click();
    });
    trigger("actionStudio");
}

void TrainingModule::chooseCourse(int courseType, const QString &name)
{
    const char *const actions[] = {"actionFitness", "actionAnimation", "actionRunning",
                                   "actionPulse",   "actionSport",     "actionWalking"};
    trigger(actions[courseType - 1]);
    WinVelmontSelectTraining &selection = *window().getSelectTraining();
    const auto found = selection.tree->findItems(name, Qt::MatchRecursive);
    ASSERT_FALSE(found.isEmpty()) << "no course " << name.toStdString();
    selection.tree->setCurrentItem(found.last());
    selection.pbNext->click();
}

void TrainingModule::startTraining()
{
    trigger("actionStart");
    pressKey(Qt::Key_Space);
}

void TrainingModule::ride(ManualClock &clock, double seconds)
{
    constexpr int step = 50;
    for (int time = 0; time < seconds * 1000; time += step) {
        clock.advance(step);
        DeviceFactory::instance()->triggerAll();
        control().timerPollDeviceData();
    }
    deliverEvents();
}

void TrainingModule::endTraining(QMessageBox::StandardButton answer)
{
    Dialogs::expectMessage("gespeichert werden?", answer);
    trigger("actionEnd");
}

void TrainingModule::trigger(const char *actionName)
{
    auto *action = window().findChild<QAction *>(actionName);
    ASSERT_TRUE(action && action->isEnabled()) << actionName;
    action->trigger();
}

void TrainingModule::pressKey(Qt::Key key)
{
    QTest::keyClick(&window(), key);
}

void TrainingModule::pressButton(int button)
{
    constexpr std::array route{&KeyMapper::button1Pressed, &KeyMapper::button2Pressed,
                               &KeyMapper::button3Pressed, &KeyMapper::button4Pressed};
    const int handle = window().currentDevice() ? window().currentDevice()->getHandle() : 1;
    for (bool press : {true, false})
        (KeyMapper::instance()->*route.at(button - 1))(press, handle);
}

WinVelmontMain &TrainingModule::window()
{
    return *proxy().getMainWindow();
}
