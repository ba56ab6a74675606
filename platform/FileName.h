#pragma once

#include <QString>

// Names of single files. Sticks, cards and other systems refuse characters that the PC's disks
// take.

/// What follows the last "/" or "\".
QString fileNameOf(const QString &path);
/// Whether \a name stays in the folder that it is put into, on the PC and on a device.
bool isPlainFileName(const QString &name);
/// Whether \a name has only characters that devices accept.
bool isDeviceFileName(const QString &name);
/// With "_" for the other characters.
QString toDeviceFileName(QString name);
/// The name, still without its extension, for the file of something that the user has named: every
/// disk takes it, and no first dot hides it.
QString toFileName(const QString &name);
