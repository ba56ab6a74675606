#pragma once

#include <QSaveFile>

/// A file that is written piece by piece beside its target and takes the target's place at the end.
/// Until commit() has succeeded an older file is as it was, and a file that is given up leaves
/// nothing behind. The new file has the old one's permissions; of a symbolic link, what it points
/// to is replaced. For bytes that are all at hand there is writeFile().
class SafeFile
{
public:
    explicit SafeFile(const QString &path) : m_file(path) {}

    QString fileName() const { return m_file.fileName(); }

    /// False also for a target that is no regular file: a folder, a FIFO, a device.
    [[nodiscard]] bool open();
    /// A failure is remembered: commit() fails too.
    bool write(const char *bytes, qint64 count);
    bool write(const QByteArray &bytes) { return write(bytes.constData(), bytes.size()); }
    qint64 pos() const { return m_file.pos(); }

    /// Brings what was written to the disk, where alone a lack of room shows for certain. For
    /// several files that are replaced all or none.
    [[nodiscard]] bool sync();
    [[nodiscard]] bool commit();

private:
    QSaveFile m_file;
    bool m_isWhole = false;
};

/// fsync(). Some file systems of mounted devices can't be asked to; that is no failure.
[[nodiscard]] bool syncDescriptor(int descriptor);
