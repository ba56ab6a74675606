#pragma once

#include "mapdata/blobVolume.h"

#include <QDir>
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
        Refused, ///< it names a file that it has no business with
    };

    explicit ContainerUnpacker(const QString &fileName);
    State state() const { return m_state; }

    // For one that is ready.
    QString projectFile() const { return pathOf(m_keys.first()); }
    bool wouldReplaceFiles() const;
    bool writeProject();
    /// The result names the files that are damaged or could not be written.
    QStringList writeFiles();

private:
    State open(const QString &fileName);
    QString pathOf(const QString &key) const { return m_folder.absolutePath() + '/' + key; }
    std::optional<QByteArray> readEntry(const QString &key);
    bool extractContainerEntry(const QString &key);

    blobVolume m_container;
    QDir m_folder;
    QStringList m_keys; ///< the project's first
    State m_state;
};
