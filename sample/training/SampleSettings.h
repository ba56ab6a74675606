#pragma once

#include <QString>

/// Settings for a first start: a window large enough for all views, and a warning sound, which goes
/// into the install folder. Settings that are there already are the user's and stay.
bool writeSampleSettings(const QString &installDir, const QString &dataDir);
