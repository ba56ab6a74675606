#pragma once

#include <QString>

/// Opens a web page, a mail address or an existing local file in the program that the user has for
/// it. False for anything else, and when there is no such program.
bool openWithAssociatedProgram(const QString &target);
