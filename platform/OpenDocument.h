#pragma once

#include <QString>
#include <QStringList>

/// Opens a link or a file in the program that the user has chosen for it. Takes http, https and
/// mailto links and existing local files and folders, as path or as file link; false for anything
/// else, for programs and program starters, and when nothing opened it.
/// QDesktopServices::setUrlHandler() catches the calls in tests.
bool openDocument(const QString &target);

enum class OpeningRisk {
    None, ///< for an address, a folder, or what is a picture, sound, video, PDF file or plain text
    Unknown, ///< the program that opens the file may carry out what it says
    Refused, ///< openDocument() does not take it
};
OpeningRisk riskOfOpening(const QString &target);

/// What another program may be given in place of \a target. A mail link keeps its address, subject
/// and text: some programs would attach any file that it names. All others stay as they are.
QString linkToPassOn(const QString &target);

/// The path of the file or folder itself that \a target leads to. Empty for one that is missing and
/// for an address.
QString localDocument(const QString &target);

/// Starts the program file at \a path, which goes on by itself. The arguments arrive as they are.
/// False when there is no such program.
bool startProgram(const QString &path, const QStringList &arguments = {});
