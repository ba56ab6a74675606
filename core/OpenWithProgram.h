#pragma once

#include "platform/OpenDocument.h"

/// Opens a web page, a mail address or an existing local file in the program that the user has for
/// it. False for anything else, and when there is no such program.
inline bool openWithAssociatedProgram(const QString &target)
{
    return openDocument(target);
}
