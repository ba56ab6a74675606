#pragma once

#include <QStringList>
#include <vector>

class GvGeoObject;
class QFileInfo;

/// Packs the open project into one file (".lfz"), together with the pictures and the documents that
/// its objects refer to. "tour.lfz" holds "tour.lft", "tour.lfz.data/photo.jpg", ... and the list
/// of these names. The open project stays as it is.
class ContainerPacker
{
public:
    enum Result { Done, NotCreated, NotWritten, NotReplaced };

    /// Finds the files of \a objects, which have to live until write() is done.
    ContainerPacker(const QString &fileName, const std::vector<GvGeoObject *> &objects);

    /// What goes in beside the project: the files themselves, wherever links lead to them.
    QStringList files() const;
    /// An older container stays unless the result is Done.
    Result write();
    /// What the container lacks after write(): files that are missing, empty, too large or
    /// unreadable.
    const QStringList &filesLeftOut() const { return m_leftOut; }

private:
    struct PackedFileEntry
    {
        QString source, key;
    };
    /// An object that refers to a file of the container.
    struct Reference
    {
        GvGeoObject *object;
        bool isPicture; ///< else it is the link
        QString key;
    };

    void collect(GvGeoObject *object, bool isPicture, const QString &path);
    QString keyFor(const QFileInfo &file);
    QByteArray projectText() const;
    Result writeEntries(const QString &path);

    QString m_fileName;
    QString m_name; ///< without the folder, as a key can hold it
    std::vector<PackedFileEntry> m_files;
    std::vector<Reference> m_references;
    QStringList m_leftOut;
};
