#pragma once

#include <QString>

/// "Media/" of the install folder: the pictures of the ten riders and the two German protocol
/// templates. Needs a QGuiApplication.
bool writeSampleMedia(const QString &installDir);
