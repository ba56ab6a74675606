#pragma once

#include <QStringList>
#include <QTemporaryDir>
#include <memory>

class blobObject;
class blobVolume;

enum class MapFormat { AppVersion1, AppVersion2, Navigator };

/// The files of a mobile map while they are written. They lie in a folder of their own, which goes
/// with this object: nothing unfinished is ever left.
class MapContainer
{
public:
    /// "NAME.g2g", and for version 1 its directory behind it.
    static QStringList fileNames(const QString &name, MapFormat format);
    static QString directoryName(const QString &name) { return name + ".g2g.blobdir"; }

    /// Its folder is made in \a parentFolder.
    MapContainer(const QString &parentFolder, const QString &name, MapFormat format);
    ~MapContainer();

    // Each is false when something could not be written.
    bool isOpen() const;
    bool append(const void *bytes, size_t size);
    bool finish();
    /// The finished files take the place of an older map of that name in the parent folder.
    bool moveToParentFolder();

    QString folder() const { return m_folder.path() + '/'; }
    void discard() { m_folder.remove(); } ///< for a process that ends without destructors

private:
    QTemporaryDir m_folder;
    QString m_name;
    MapFormat m_format;
    std::unique_ptr<blobObject> m_pair; ///< one of the two while it is written
    std::unique_ptr<blobVolume> m_volume;
};
