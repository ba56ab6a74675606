#include "platform/SafeFile.h"

#include <QFileInfo>

#include <cerrno>

#include <unistd.h>

bool syncDescriptor(int descriptor)
{
    return fsync(descriptor) == 0 || errno == EINVAL || errno == ENOTSUP;
}

bool SafeFile::open()
{
    const QFileInfo target(fileName());
    m_isWhole = (!target.exists() || target.isFile()) && m_file.open(QIODevice::WriteOnly);
    return m_isWhole;
}

bool SafeFile::write(const char *bytes, qint64 count)
{
    m_isWhole = m_isWhole && m_file.write(bytes, count) == count;
    return m_isWhole;
}

bool SafeFile::sync()
{
    m_isWhole = m_isWhole && m_file.flush() && syncDescriptor(m_file.handle());
    return m_isWhole;
}

bool SafeFile::commit()
{
    // QSaveFile flushes and syncs too, but renames whatever came of it.
    return sync() && m_file.commit();
}
