#pragma once

#include <string>
#include <string_view>

class QByteArray;
class QString;

/// Writes beside the target and takes its place only when all is written. False, and an older file
/// is as it was, when anything fails. The name is taken letter for letter: the program's own files
/// go through resolvePath() first, a name that the user chose does not.
[[nodiscard]] bool writeFile(const std::string &path, std::string_view bytes);
[[nodiscard]] bool writeFile(const QString &path, const QByteArray &bytes);
