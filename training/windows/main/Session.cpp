/*
 * Builds the session for one user or for a studio's riders and keeps it in step with the database
 * and the devices. Riders own their devices, and much here depends on user(), which gives a rider
 * only outside the studio.
 */
#include "training/windows/main/Session.h"

#include "training/courses/SLConfig.h"
#include "training/database/SLCourseInfo.h"
#include "training/devices/DeviceFactory.h"

namespace {

Session::Rider findRider(int userId, int deviceHandle)
{
    Session::Rider rider{{}, DeviceFactory::instance()->findDevice(deviceHandle)};
    rider.user.load(userId);
    return rider;
}

} // namespace

Session Session::ofUser(int userId, int deviceHandle)
{
    Session session;
    session.riders.push_back(findRider(userId, deviceHandle));
    session.presets = Presets::of(*session.user());
    return session;
}

Session Session::ofStudio()
{
    Session session;
    session.isStudio = true;
    const SLStudioModusConfig *studio = SLConfig::instance()->getStudioModusConfig();
    // getDeviceUser() fills handle and userId for row i and ends the loop by returning false.
    for (int i = 0, handle = 0, userId = 0; studio->getDeviceUser(i, handle, userId); ++i) {
        if (Rider rider = findRider(userId, handle); rider.user.isValid() && rider.device)
            session.riders.push_back(std::move(rider));
    }
    return session;
}

SLUser *Session::user()
{
    // Points into the riders vector, so it is good only until riders are added or removed.
    return isStudio || riders.empty() ? nullptr : &riders[0].user;
}

bool Session::hasUser(int id) const
{
    return std::any_of(riders.begin(), riders.end(),
                       [id](const Rider &rider) { return rider.user.getID() == id; });
}

void Session::reloadUsers()
{
    for (Rider &rider : riders) {
        // The maximum pulse is taken over only if the user's limit has changed; otherwise a value
        // set for this session would be lost with each reload.
        const int formerLimit = rider.user.getLimitPulse();
        rider.user.load(rider.user.getID());
        if (!isStudio && rider.user.getLimitPulse() != formerLimit)
            presets.maxPulse = Presets::of(rider.user).maxPulse;
    }
}

bool Session::findDevicesAgain()
{
    for (Rider &rider : riders) {
        if (!rider.device)
            continue;
        auto device = DeviceFactory::instance()->findDevice(rider.device->getHandle());
        // A handle that now belongs to another kind of device counts as gone too.
        if (!device || device->getDeviceType() != rider.device->getDeviceType())
            return false;
        rider.device = std::move(device);
    }
    return true;
}

SLTraining Session::unfinishedTraining()
{
    if (!user())
        return {};
    SLCourseInfo info;
    // A course must have been set by now; it is used without a check.
    info.loadForCourse(course->getIdString(), user());
    if (!info.isValid() || info.isFinished())
        return {};

    const SLTraining last = info.getLastTraining();
    // Map courses go by distance, 12 km against a length of 12000; programs go by time, so one of
    // 30 points is through after 1800 seconds.
    const bool isThrough = isMapCourse() ? last.getDistance() * 1000 >= course->getLength()
                                         : last.getDuration() >= course->getPointCount() * 60;
    const int kind = DeviceFactory::instance()->getDeviceClass(last.getDeviceID());
    return kind == deviceKind() && !isThrough && !last.isWithPWC() ? last : SLTraining();
}
