/*
 * Turns lists of programs into XML and back, and moves that text to and from a device's memory.
 * toXml() and fromXml() are the two ends of one format, a count followed by numbered Program
 * elements, and readFrom() and writeTo() add the transfer. suits() and lengthsFor() tell what a
 * device accepts; writeTo() does not ask them, so the caller has to check first.
 */
#include "training/windows/courses/DevicePrograms.h"

#include "core/XML_File.h"
#include "training/devices/DeviceBase.h"
#include "training/windows/common/DeviceChoices.h"

namespace DevicePrograms {

namespace {

constexpr char format[] = "VelmontDevicePrograms";
constexpr char nameInDevice[] = "Programme";

} // namespace

QByteArray toXml(const List &programs)
{
    XML_File root;
    root.openStringForSave(format);
    root.writeInt("count", int(programs.size()));
    for (size_t i = 0; i < programs.size(); ++i) {
        XML_File element = root.addListChild("Program", int(i));
        programs[i].writeElements(element);
    }
    return root.closeToString().toLatin1();
}

std::optional<List> fromXml(const QByteArray &xml)
{
    XML_File root;
    if (!root.openStringForLoad(QString::fromUtf8(xml), format))
        return std::nullopt;
    // A missing count reads as -1 and is refused like a damaged text, while 0 is a valid empty
    // list.
    const int count = root.readInt("count", -1);
    if (count < 0)
        return std::nullopt;

    List programs;
    for (int i = 0; i < count; ++i) {
        XML_File element = root.getListChild("Program", i);
        SLPath &program = programs.emplace_back();
        // One unreadable program, or one without points, discards the whole list, so a caller
        // never gets part of it.
        if (!element.isValid() || !program.readXML(element) || program.getPointCount() == 0)
            return std::nullopt;
        program.setDeviceCourse(true);
    }
    return programs;
}

QByteArray textOn(const DeviceBase &device)
{
    return device.readCourseXml(nameInDevice);
}

std::optional<List> readFrom(const DeviceBase &device)
{
    const QByteArray xml = textOn(device);
    // No text means no programs yet; a text that can't be parsed gives nullopt instead.
    return xml.isEmpty() ? List() : fromXml(xml);
}

bool suits(const SLPath &program, const DeviceBase &device)
{
    const std::vector<int> types = courseTypesOf(device.getDeviceType());
    if (std::count(types.begin(), types.end(), program.getCourseType()) == 0)
        return false;

    const ValueRange range{device.getMinValue(), device.getMaxValue()};
    const bool isTreadmill = device.getDeviceType() == DeviceKind::Treadmill;
    for (int i = 0; i < program.getPointCount(); ++i) {
        const SLPathPoint &minute = *program.getPoint(i);
        const std::optional<double> &load = isTreadmill ? minute.speed : minute.watt;
        // A minute with a load is held against the device's range; one without a load must at
        // least have a pulse.
        if (load ? range.isExceededBy(*load) : !minute.pulse)
            return false;
    }
    return true;
}

bool writeTo(DeviceBase &device, const List &programs)
{
    // The size is tested first, so a text that is too long is never sent.
    const QByteArray xml = toXml(programs);
    return xml.size() <= DeviceBase::maxCourseXmlSize
           && device.writeCourseXml(nameInDevice, xml) > 0;
}

Lengths lengthsFor(const DeviceBase *device)
{
    constexpr int inBlocksOfTen = 2;
    // Such a device takes 20 to 90 minutes, or to 120 with the flag, in steps of 10. Others, and
    // null, get the defaults of Lengths: up to 60, no minimum, steps of 1.
    if (device && device->getCourseDataType() == inBlocksOfTen)
        return {device->hasModelFlagM() ? 120 : 90, 20, 10};
    return {};
}

} // namespace DevicePrograms
