#pragma once

#include <QString>

// For files that are made under another name first, because their writer needs a file of its own
// to move about in. All others are a SafeFile.

/// The file that is written when the user names \a path: where its symbolic links lead.
QString followLinks(const QString &path);

/// Whether \a target is missing or a regular file that may be written.
bool isReplaceable(const QString &target);

/// Whether a disk takes the name of \a target. It has to take a longer one, too: that of the draft
/// which a SafeFile writes beside it.
bool hasUsableName(const QString &target);

/// Brings the file to the disk, where alone a lack of room shows for certain.
[[nodiscard]] bool syncFile(const QString &path);

/// Puts \a draft in the place of \a target as a SafeFile does: with the old file's permissions,
/// behind a symbolic link, and on failure not at all.
[[nodiscard]] bool replaceFile(const QString &draft, const QString &target);
