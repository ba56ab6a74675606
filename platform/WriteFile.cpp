/*
 * Both overloads hand their path and byte range to one helper, whose steps stop at the first
 * failure, so commit() only follows a full write.
 */
#include "platform/WriteFile.h"

#include "platform/SafeFile.h"

#include <QFile>

namespace {

bool write(const QString &path, const char *bytes, qint64 size)
{
    SafeFile file(path);
    return file.open() && file.write(bytes, size) && file.commit();
}

} // namespace

bool writeFile(const std::string &path, std::string_view bytes)
{
    return write(QFile::decodeName(path.c_str()), bytes.data(), qint64(bytes.size()));
}

bool writeFile(const QString &path, const QByteArray &bytes)
{
    return write(path, bytes.constData(), bytes.size());
}
