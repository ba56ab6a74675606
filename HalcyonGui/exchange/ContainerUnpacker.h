#pragma once

#include "mapdata/blobVolume.h"

#include <QDir>
#include <functional>
#include <optional>

/// Writes the project and the files of a project container into the container's folder. It writes
/// nothing but a project file and plain files in that project's data folder, whatever names the
/// container holds.
class ContainerUnpacker
{
public:
    enum State {
        Ready,
        Unreadable,
        Refused, ///< it names a file that it has no business with, or too many
    };

    explicit ContainerUnpacker(const QString &fileName);
    State state() const { return m_state; }

    // For one that is ready.
    QString projectFile() const { return pathOf(m_keys.first()); }
    QStringList filesToReplace() const; ///< what is there already
    qint64 neededSpace(); ///< on the disk, in bytes, beside the files that are replaced
    /// Is told again and again how much is done, from 0 to 1. False: the user calls the work off,
    /// and nothing more is written.
    void setProgress(const std::function<bool(double)> &progress) { m_progress = progress; }
    bool writeProject();
    /// The result names the files that are damaged or could not be written.
    QStringList writeFiles();
    bool isCalledOff() const { return m_isCalledOff; }
    /// Removes what was written, but for files in the place of older ones.
    void removeNewFiles();

private:
    State open(const QString &fileName);
    QString pathOf(const QString &key) const { return m_folder.absolutePath() + '/' + key; }
    int sizeOf(const QString &key);
    std::optional<QByteArray> readEntry(const QString &key);
    bool extractContainerEntry(const QString &key);
    bool write(const QString &path, const QByteArray &bytes);

    blobVolume m_container;
    QDir m_folder;
    QStringList m_keys; ///< the project's first, each once
    std::function<bool(double)> m_progress;
    qint64 m_size = 0, m_written = 0; ///< bytes
    bool m_isCalledOff = false;
    QStringList m_newFiles, m_newFolders;
    State m_state; ///< comes last: opening fills the others
};
