#pragma once

#include <QFileInfo>
#include <optional>

/// All bytes of the file of exactly that name. None when it can't be opened or read to its end, is
/// no regular file (a pipe would keep us waiting), or too large to fit into a text.
inline std::optional<QByteArray> readFile(const QString &path)
{
    constexpr qint64 largest = 1 << 29;
    QFile file(path);
    if (!QFileInfo(file).isFile() || !file.open(QIODevice::ReadOnly) || file.size() > largest)
        return std::nullopt;
    QByteArray bytes = file.read(file.size());
    if (file.error() != QFile::NoError)
        return std::nullopt;
    return bytes;
}
