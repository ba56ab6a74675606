/*
 * Runs whole trainings without hardware or a screen, as a base for tests. A test adds riders,
 * which puts a user and a device at the same index, fills the course and calls start(), which
 * hands the pairs to the controller. Riding then moves the test's clock and lets the devices
 * report. What comes back is collected in three places: settings for the driver in commands,
 * signals of the controller in status and shown, and calls to its windows in NotedWindows.
 */
#pragma once

#include "tests/training/devices/StandInDevices.h"
#include "training/control/ProgramAdjustments.h"
#include "training/control/SLTrainingControl.h"
#include "training/control/TrainingWindows.h"
#include "training/courses/SLConfig.h"
#include "training/courses/SLPath.h"
#include "training/database/SLUserDB.h"
#include "training/plugin/ApplicationProxy.h"

#include <deque>

/// Windows that only remember what they were told.
struct NotedWindows : TrainingWindows
{
    View shown = View::Normal;
    std::map<int, QString> marks; ///< of the first rider, by type
    std::vector<std::pair<int, int>> pwcResults;
    Value nextValue;
    int warnings = 0, menus = 0;

    View view() const override { return shown; }
    void showView(View view) override { shown = view; }
    void openPanelMenu() override { ++menus; }
    void playWarning(const QString &) override { ++warnings; }
    void showPwcResult(const SLUser &, int percent, int level) override
    {
        pwcResults.emplace_back(percent, level);
    }
    Value showNextValue() override { return nextValue; }
    void markValue(int type, bool on, int rider, bool asBand) override
    {
        // Switching a mark off stores an empty string instead of removing the entry.
        if (rider == 0)
            marks[type] = !on ? "" : asBand ? "band" : "limit";
    }
};

/// The controller with a database, riders on devices that the test plays, and no windows.
struct Ride : StandInDevices
{
    NotedWindows windows;
    SLTrainingControl &control = *SLTrainingControl::createInstance(windows);
    SLPath course;
    // A deque, because addRider() and start() hand out references and pointers to the users, which
    // stay valid when more are added at the end.
    std::deque<SLUser> users;
    std::vector<std::unique_ptr<DeviceBase>> devices;
    int seconds = 0;
    QString status;
    std::map<int, std::map<int, double>> shown; ///< by rider and type

    struct Command
    {
        int handle, id; ///< a SettingId; 0 ends the training
        double value;
    };
    // Static because the listener in the constructor captures nothing and so cannot reach a single
    // Ride.
    static inline std::vector<Command> commands; ///< that the driver has received since start()

    Ride()
    {
        entry<decltype(standInSetListener)>("standInSetListener")(
            [](int handle, int id, double value) {
                commands.push_back({handle, id, value});
            });
        SLConfig::destroyInstance();
        EXPECT_TRUE(SLUserDB::instance()->open(folder + "users.db"));
        // SQLite then does not wait for the disk. The setting holds for this connection only and
        // is gone once the database is closed and opened again.
        SLUserDB::instance()->execute("PRAGMA synchronous = OFF");
        QObject::connect(&control, &SLTrainingControl::onStatusText,
                         [this](const QString &text) { status = text; });
        QObject::connect(&control, &SLTrainingControl::onUserStatus,
                         [this](const DisplayDataList &values, int rider) {
                             for (const DisplayData &value : values)
                                 shown[rider][value.type] = value.value;
                         });
    }
    ~Ride() override
    {
        // The controller goes first, while the database is still open and the windows, users and
        // devices still exist; members are destroyed only after this body.
        SLTrainingControl::destroyInstance();
        SLUserDB::instance()->close();
        ApplicationProxy::instance()->callbacks() = {};
    }

    SLUser &addRider(int kind, bool isSimulated = false)
    {
        devices.push_back(isSimulated ? factory().addDemoDevice(kind) : connect(kind));
        SLUser &user = users.emplace_back();
        user.setWeight(80);
        user.create("Fahrer", nullptr);
        return user;
    }

    /// A point for each minute.
    void setProgram(int type, std::optional<double> SLPathPoint::*field,
                    const std::vector<double> &values)
    {
        course.setCourseType(type);
        // Without this a second program would be appended to the first.
        course.clearPoints();
        for (const double value : values)
            course.getPoint(course.addPoint({}))->*field = value;
    }

    /// Northwards: metres and height of each point.
    void setRoute(const std::vector<std::pair<double, double>> &points)
    {
        // Adds to the points already there. x is the same for all, so points at 0 and 500 lie 500
        // m apart.
        for (const auto &[north, height] : points) {
            SLPathPoint point;
            point.mapPosition = P2D(1000, north);
            point.height = height;
            course.addPoint(point);
        }
    }

    bool start(const SLTraining *previous = nullptr)
    {
        std::vector<SLUser *> riders;
        std::vector<DeviceBase *> ridden;
        for (std::size_t i = 0; i < users.size(); ++i) {
            riders.push_back(&users[i]);
            ridden.push_back(devices[i].get());
        }
        for (const auto &device : devices)
            convertToLevels(course, *device);
        // Cleared before the controller starts, so that what the start itself sends is counted
        // too.
        commands.clear();
        // A continued training counts on from the seconds already ridden: after 200 s,
        // rideUntil(230) rides 30 more.
        seconds = previous ? previous->getDuration() : 0;
        const int type = course.getCourseType();
        return previous ? control.continueTraining(riders, ridden, type, &course, previous)
                        : control.startTraining(riders, ridden, type, &course, users.size() > 1);
    }

    /// Every device reports once a second; in between there is a step without news.
    void rideUntil(int end)
    {
        // Two polls a second: one after 500 ms without new data, one after 1000 ms with it. An end
        // that is already past does nothing.
        while (seconds < end) {
            ++seconds;
            clock.advance(500);
            control.timerPollDeviceData();
            clock.advance(500);
            for (const auto &device : devices) {
                setData(*device, DataId::Time, seconds);
                setInfo(*device, InfoId::NewData, 1);
            }
            factory().triggerAll();
            control.timerPollDeviceData();
        }
    }
    void ride(int duration) { rideUntil(seconds + duration); }

    void set(int id, double value, int rider = 0) { setData(*devices[rider], id, value); }
    template <class Device>
    Device &as(int rider = 0)
    {
        return dynamic_cast<Device &>(*devices[rider]);
    }
    double power(int rider = 0) { return as<DeviceWithPower>(rider).getTargetPower(); }
    std::vector<double> sent(int id, int rider = 0) const
    {
        std::vector<double> values;
        for (const Command &command : commands) {
            if (command.handle == devices[rider]->getHandle() && command.id == id)
                values.push_back(command.value);
        }
        return values;
    }
    double highest(int id, int rider = 0) const
    {
        const std::vector<double> values = sent(id, rider);
        // NAN if nothing was sent: it equals no expected value, while EXPECT_FALSE(highest(id) >
        // x) still passes, as comparisons with it are false.
        return values.empty() ? NAN : *std::max_element(values.begin(), values.end());
    }
    bool isOver() const { return status == "Trainingsende"; }
    // Needs at least one stored training and returns a copy of the last.
    SLTraining stored(int rider = 0) const { return users[rider].getTrainings().back(); }
};
