#pragma once

#include <QIcon>
#include <QString>
#include <memory>
#include <vector>

class DeviceBase;
class QComboBox;

/// What the dialogs offer and say of devices. A kind is a DeviceKind.

std::vector<int> deviceKinds();
QString deviceKindName(int kind);
QIcon deviceKindIcon(int kind);
/// The types of course that can be ridden on that kind of device, in the order of the menu.
std::vector<int> courseTypesOf(int kind);

/// All devices that somebody can ride: the replayed ones are left out.
std::vector<std::unique_ptr<DeviceBase>> listDevices();
/// Tells equal models apart by their number.
QString deviceCaption(const DeviceBase &device);
/// An entry's data is the handle of its device.
void fillWithDevices(QComboBox *box, int currentHandle);
