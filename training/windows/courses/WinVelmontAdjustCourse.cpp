/*
 * Lets the user edit a copy of a course and gives it back when he accepts. The exec() with
 * arguments works out the limits for the device, loads the editor and keeps the course's text,
 * then runs the dialog. accept() and reject() decide whether it may close: the one by way of the
 * save function, the other by comparing the text now with the one kept.
 */
#include "training/windows/courses/WinVelmontAdjustCourse.h"

#include "core/XML_File.h"
#include "training/control/ProgramAdjustments.h"
#include "training/courses/SLPath.h"
#include "training/devices/Devices.h"
#include "training/windows/common/Prompts.h"

#include <cmath>

namespace {

int kindOf(const DeviceBase *device)
{
    return device ? device->getDeviceType() : DeviceKind::Ergometer;
}

// Two courses count as equal when they would be written alike. Null gives an empty text.
QString textOf(const SLPath *course)
{
    XML_File root;
    if (!course || !root.openStringForSave("Course"))
        return {};
    course->writeElements(root);
    return root.closeToString();
}

} // namespace

SLPath WinVelmontAdjustCourse::newCourse(int courseType, const DeviceBase *device)
{
    // The one minute gets the value that fits the type: pulse 120, speed 8 for running or 5 for
    // walking, else 5 watts for a rower and 100 for other devices or none.
    SLPathPoint minute;
    if (courseType == CourseType::Pulse) {
        minute.setPulse(120);
    } else if (courseType == CourseType::Running || courseType == CourseType::Walking) {
        minute.setSpeed(courseType == CourseType::Running ? 8 : 5);
        minute.setInclination(device ? device->getMinIncline() : 1);
    } else {
        minute.setWatt(kindOf(device) == DeviceKind::Rower ? 5 : 100);
    }

    SLPath course;
    course.setCourseType(courseType);
    course.setName(tr("Neuer Kurs"));
    course.addPoint(minute);
    return course;
}

WinVelmontAdjustCourse::WinVelmontAdjustCourse(QWidget *parent, std::function<bool(SLPath &)> save)
    : VelmontDialog(parent), m_save(std::move(save))
{
    setupUi(this);
    setKeyHints(KeyHint::None, KeyHint::Back, KeyHint::None, KeyHint::Apply);
}

int WinVelmontAdjustCourse::exec(SLPath *course, const DeviceBase *device, int maxLength,
                                 int minLength, int growBlock)
{
    int kind = kindOf(device), maximum = -1, minimum = -1, maxIncline = -1, minIncline = -1;
    // Without a device, or for a course steered by pulse alone, the limits stay at -1.
    if (device && (course->allPointsHaveWatt() || !course->allPointsHavePulse())) {
        // Rounded inwards, so that whole numbers keep within the device's range: 24.5 to 399.5
        // becomes 25 to 399.
        maximum = int(device->getMaxValue());
        minimum = int(std::ceil(device->getMinValue()));
        maxIncline = int(device->getMaxIncline());
        minIncline = int(device->getMinIncline());
    }
    // Here the course is in watts but the rower's limits are in levels. They are multiplied by
    // wattsPerLevel, and the editor treats the course as one for an ergometer.
    if (device && isInWattsForRower(*course, *device)) { // and stays so, for the other devices
        kind = DeviceKind::Ergometer;
        maximum *= DeviceRudergeraet::wattsPerLevel;
        minimum *= DeviceRudergeraet::wattsPerLevel;
    }

    // The editor works on this copy, so the caller's course is untouched unless the dialog is
    // accepted.
    SLPath edited = *course;
    editor->initPlots();
    editor->setCourse(&edited, kind, maxLength, minLength, growBlock, maximum, minimum, maxIncline,
                      minIncline);
    editor->linkCurves();
    // Taken from the editor after setCourse(), so that whatever loading does to the course is not
    // counted as the user's change.
    m_textBefore = textOf(editor->course());
    if (!exec())
        return 0;
    *course = edited;
    return 1;
}

void WinVelmontAdjustCourse::accept()
{
    SLPath *course = editor->course();
    // An empty course is refused before the save function sees it. If that returns false, the
    // dialog stays open with the edits; without one, accepting is enough.
    if (course->getPointCount() == 0)
        Prompts::warn(this, tr("Ein Kurs ohne Minuten wird nicht übernommen."));
    else if (!m_save || m_save(*course))
        VelmontDialog::accept();
}

void WinVelmontAdjustCourse::reject()
{
    // Panel button 2, Escape and closing the window come through here. Answering no leaves the
    // editor open.
    if (settleChanges())
        VelmontDialog::reject();
}

bool WinVelmontAdjustCourse::settleChanges()
{
    return textOf(editor->course()) == m_textBefore
           || Prompts::confirm(this, tr("Der geänderte Kurs ist nicht gespeichert. "
                                        "Soll er verworfen werden?"));
}
