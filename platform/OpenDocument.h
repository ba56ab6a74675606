#pragma once

#include <QString>
#include <QStringList>

/// Opens a link or a file in the program that the user has chosen for it. Takes http, https and
/// mailto links and existing local files and folders, as path or as file link; false for anything
/// else, for programs and program starters, and when nothing opened it.
/// QDesktopServices::setUrlHandler() catches the calls in tests.
bool openDocument(const QString &target);

/// Starts the program file at \a path, which goes on by itself. The arguments arrive as they are.
/// False when there is no such program.
bool startProgram(const QString &path, const QStringList &arguments = {});
