#pragma once

#include <QString>

/// Opens the link of a map object: in the picture viewer of the settings when there is one, else
/// in the program that the user has for it. Relative paths start in the working folder.
/// Links come from project files, so none is ever run or read as a command. False when nothing
/// opened it.
bool openLink(const QString &link);
