#pragma once

#include <QString>

/// For a first start: three users without a password, and two more simulated ergometers, so that
/// they can meet in the studio. Nothing happens where there is a user database already.
bool writeSampleRiders(const QString &dataDir);
