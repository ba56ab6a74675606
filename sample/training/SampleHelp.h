#pragma once

#include <QString>

/// The page that "Hilfe" opens. The folder's name ends with "/".
bool writeSampleHelp(const QString &installDir);
