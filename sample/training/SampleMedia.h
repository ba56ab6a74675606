#pragma once

#include <QRgb>
#include <QString>

constexpr QRgb riderColors[] = {0xd03a2f, 0x2a62b8, 0x2b8a46, 0xd9800f, 0x7b46a8,
                                0x12868f, 0xc43d86, 0x7a5634, 0x6f7f17, 0x4a5866};

/// "Media/" of the install folder: the pictures of the ten riders and the two German protocol
/// templates. Needs a QGuiApplication.
bool writeSampleMedia(const QString &installDir);
