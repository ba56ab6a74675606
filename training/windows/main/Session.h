#pragma once

#include "training/courses/SLPath.h"
#include "training/database/SLTraining.h"
#include "training/database/SLUser.h"
#include "training/devices/DeviceBase.h"
#include "training/windows/presets/Presets.h"

#include <memory>
#include <vector>

/// Who is at the station from a login until the logout, and what he has chosen: one user, or the
/// riders of a studio, or nobody.
struct Session
{
    struct Rider
    {
        SLUser user;
        std::unique_ptr<DeviceBase> device; ///< a single user may have none
    };

    static Session ofUser(int userId, int deviceHandle);
    /// Of the settings; rows whose user or device is gone are left out.
    static Session ofStudio();

    SLUser *user(); ///< null in the studio
    DeviceBase *leadDevice() const { return riders.empty() ? nullptr : riders[0].device.get(); }
    int deviceKind() const { return leadDevice() ? leadDevice()->getDeviceType() : 0; }
    bool isMapCourse() const { return course && course->getCourseType() == CourseType::Animation; }
    bool hasUser(int id) const;

    void reloadUsers();
    /// After the list of devices has changed. False when one of them is gone.
    bool findDevicesAgain();

    /// The single user's last training on the course when it stopped half way, on a device of the
    /// same kind; else not valid.
    SLTraining unfinishedTraining();

    std::vector<Rider> riders;
    bool isStudio = false;
    Presets presets;
    std::unique_ptr<SLPath> course;       ///< as it was chosen
    std::unique_ptr<SLPath> riddenCourse; ///< the copy that windows show and a training rewrites
    bool isContinued = false;             ///< the last start went on with a stored training
    int pacerId = -1;                     ///< the stored training that rides along
};
