#pragma once

#include "training/courses/SLPath.h"

#include <QByteArray>
#include <optional>
#include <vector>

class DeviceBase;

/// The programs that a device keeps in its own memory. A file of them holds the same text.
namespace DevicePrograms {

using List = std::vector<SLPath>;

QByteArray toXml(const List &programs);
/// Nothing for a text that is damaged anywhere.
std::optional<List> fromXml(const QByteArray &xml);

QByteArray textOn(const DeviceBase &device);
/// An empty list from a device that has none yet.
std::optional<List> readFrom(const DeviceBase &device);
/// Whether it is made for that kind of device, and asks no more than this one can give.
bool suits(const SLPath &program, const DeviceBase &device);
/// False too when they are more than it can hold.
bool writeTo(DeviceBase &device, const List &programs);

/// How long a program may be, in minutes; -1 is no limit.
struct Lengths
{
    int maximum = 60, minimum = -1, growBlock = 1;
};
Lengths lengthsFor(const DeviceBase *device);

} // namespace DevicePrograms
