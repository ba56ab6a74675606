/*
 * Collects the files that the objects refer to, gives each a key, and writes them into a container
 * behind the project text, with the list of keys last. The constructor fills m_files, m_references
 * and m_leftOut, on which write() then works. The container grows in a temporary folder and takes
 * the place of an older one only when complete. While the project text is made, the objects refer
 * to keys instead of their own paths.
 */
#include "HalcyonGui/exchange/ContainerPacker.h"

#include "HalcyonGui/exchange/ContainerLayout.h"
#include "core/ProjectManager.h"
#include "geoobjects/drawing/POIDrawable.h"
#include "geoobjects/model/POI.h"
#include "mapdata/blobVolume.h"
#include "platform/FileName.h"
#include "platform/QtPaths.h"
#include "platform/ReadFile.h"
#include "platform/ReplaceFile.h"

#include <QFileInfo>
#include <QTemporaryDir>
#include <QUrl>
#include <functional>

using namespace ContainerLayout;

namespace {

/// With "_" for all that a key can't hold, or the disk to which it is unpacked.
QString asKey(QString name)
{
    // "Łódź.jpg" becomes "_ód_.jpg" here: "ó" is within Latin-1, the other two letters are not.
    for (QChar &c : name) {
        if (c.unicode() > 0xFF)
            c = '_';
    }
    return toDeviceFileName(name);
}

/// "photo1.tar.gz", "README1".
QString numbered(QString name, int number)
{
    // The first dot counts, even at the start: ".profile" with 1 becomes "1.profile".
    const int dot = name.indexOf('.');
    return number == 0 ? name : name.insert(dot < 0 ? name.size() : dot, QString::number(number));
}

/// Empty for an address in the net.
QString linkedFile(const QString &link)
{
    if (QFileInfo::exists(resolvePath(link)))
        return link;
    const QUrl url(link.trimmed());
    if (url.isLocalFile())
        return url.toLocalFile();
    const bool isAddress = url.scheme().size() > 1 // "C:" is a drive
                           || link.trimmed().startsWith("www.", Qt::CaseInsensitive);
    return isAddress ? QString() : link.trimmed();
}

/// Lets objects refer to other files, for as long as it lives.
class Redirection
{
public:
    // Restorers run in the order they were added, so a link may be set once per object: a second
    // setLink() would record the first replacement as the old link, and that would be restored
    // last.
    ~Redirection()
    {
        for (const auto &restore : m_restorers)
            restore();
    }

    void setLink(GvGeoObject &object, const QString &path)
    {
        m_restorers.push_back([&object, link = object.getLink()] { object.setLink(link); });
        object.setLink(path);
    }

    void setPicture(POI &point, const QString &path)
    {
        // The 2D and the 3D sign may show different files, so each one's own is noted before the
        // point gets a single new path. A missing drawable fails the cast and is skipped.
        for (DrawableObject *drawable : {point.getDrawable2D(), point.getDrawable3D()}) {
            if (auto *sign = dynamic_cast<POIDrawable *>(drawable)) {
                m_restorers.push_back([sign, file = sign->getStyle().pictureFile] {
                    sign->setPictureFileName(file);
                });
            }
        }
        point.setPictureFileName(path);
    }

private:
    std::vector<std::function<void()>> m_restorers;
};

bool addEntry(blobVolume &container, const QString &key, const QByteArray &bytes)
{
    return container.writeEntry(key.toLatin1().constData(), bytes.constData(), bytes.size(), false,
                                true);
}

} // namespace

ContainerPacker::ContainerPacker(const QString &fileName, const std::vector<GvGeoObject *> &objects)
    : m_fileName(fileName), m_name(asKey(QFileInfo(fileName).fileName()))
{
    for (GvGeoObject *object : objects) {
        const auto *point = dynamic_cast<const POI *>(object);
        if (point && point->getDrawType() == POI::Picture2D)
            collect(object, true, point->getPictureFile(Which::Only2D));
        collect(object, false, linkedFile(object->getLink()));
    }
    // Several objects may refer to the same missing file.
    m_leftOut.removeDuplicates();
}

void ContainerPacker::collect(GvGeoObject *object, bool isPicture, const QString &path)
{
    if (path.isEmpty())
        return;
    const QFileInfo file(resolvePath(path));
    if (file.isFile() && file.size() > 0 && file.size() < sizeLimit)
        m_references.push_back({object, isPicture, keyFor(file)});
    else
        m_leftOut += path;
}

QStringList ContainerPacker::files() const
{
    QStringList sources;
    for (const PackedFileEntry &file : m_files)
        sources += file.source;
    return sources;
}

/// One for each file; they differ in more than letter case, which not every disk tells apart.
QString ContainerPacker::keyFor(const QFileInfo &file)
{
    // The canonical path stands for the file, so links that lead to the same one share a key. A
    // different file with the name "photo.jpg" finds number 0 taken and gets "photo1.jpg".
    const QString source = file.canonicalFilePath();
    const QString name = asKey(file.fileName());
    for (int number = 0;; ++number) {
        const QString key = m_name + dataSuffix + '/' + numbered(name, number);
        const auto taken = std::find_if(m_files.begin(), m_files.end(), [&](const auto &file) {
            return file.key.compare(key, Qt::CaseInsensitive) == 0;
        });
        if (taken == m_files.end()) {
            m_files.push_back({source, key});
            return key;
        }
        if (taken->source == source)
            return taken->key;
    }
}

/// Empty when it can't be made.
QByteArray ContainerPacker::projectText() const
{
    // Its destructor puts the old paths back on every return, after the text has been made.
    Redirection redirection;
    for (const Reference &reference : m_references) {
        const QString path = "*relative*" + reference.key;
        if (reference.isPicture)
            redirection.setPicture(*static_cast<POI *>(reference.object), path);
        else
            redirection.setLink(*reference.object, path);
    }
    const QByteArray document = ProjectManager::instance()->toXmlString().toLatin1();
    if (document.isEmpty())
        return {};
    return "<?xml version=\"1.0\" encoding=\"utf-8\" ?>\r\n" + document;
}

ContainerPacker::Result ContainerPacker::writeEntries(const QString &path)
{
    blobVolume container(QFile::encodeName(path).toStdString(), blobVolume::Create,
                         blobVolume::CompressAlways);
    if (!container.reserveEntries(100))
        return NotCreated;

    // "tour.lfz" gives "tour.lft": the last letter is replaced, whatever it is.
    QString names = m_name.chopped(1) + 't';
    const QByteArray project = projectText();
    if (project.isEmpty() || !addEntry(container, names, project))
        return NotWritten;
    for (const PackedFileEntry &file : m_files) {
        names += nameSeparator + file.key;
        const auto bytes = readFile(file.source);
        // Checked again, as the file may have changed since collect(). Its key is in the list by
        // now, so unpacking has to expect listed keys without an entry.
        if (!bytes || bytes->isEmpty() || bytes->size() > sizeLimit)
            m_leftOut += file.source;
        else if (!addEntry(container, file.key, *bytes))
            return NotWritten;
    }
    // Each step runs only if the one before succeeded; the data have to be closed and synced
    // before the container counts as written.
    const bool isWritten = names.size() < largestList
                           && addEntry(container, namesKey, names.toLatin1() + '\0')
                           && container.close() && syncFile(path);
    return isWritten ? Done : NotWritten;
}

ContainerPacker::Result ContainerPacker::write()
{
    if (!isReplaceable(m_fileName))
        return NotReplaced;
    // Lies in the folder of the real target, with links followed, so that the container is already
    // on the right disk when it replaces the old one. QTemporaryDir removes the folder on every
    // return.
    const QTemporaryDir beside(QFileInfo(followLinks(m_fileName)).path() + "/.packing-XXXXXX");
    if (!beside.isValid())
        return NotCreated;

    const QString path = beside.filePath("container");
    if (const Result result = writeEntries(path); result != Done)
        return result;
    return replaceFile(path, m_fileName) ? Done : NotReplaced;
}
