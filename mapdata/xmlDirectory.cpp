/*
 * Loads a key directory from its binary dump if that can be read, and otherwise parses the XML and
 * writes the dump for the next time. parse() streams through the elements while startElement()
 * builds m_directory. The directory element must precede its file and hash elements, as those
 * ahead of it are ignored. If parsing breaks off, the keys read so far are still returned.
 */
#include "mapdata/xmlDirectory.h"

#include "base/LumError.h"
#include "core/XmlReader.h"
#include "platform/QtPaths.h"

#include <QFile>
#include <algorithm>

namespace {

constexpr int minHashElementSize = 32; // bytes; more than so many keys a file cannot hold

QString value(const QXmlStreamAttributes &attributes, int index)
{
    // A missing attribute reads as an empty text, and so as 0 in number().
    return index < attributes.size() ? attributes[index].value().toString() : QString();
}

int number(const QXmlStreamAttributes &attributes, int index)
{
    return value(attributes, index).toInt();
}

} // namespace

std::unique_ptr<directoryInterface> xmlDirectory::getInterface()
{
    const std::string dump = m_file + ".hashDump";
    auto cached = std::make_unique<directoryInterface>();
    // A readable dump is taken without a look at the XML, so it must be deleted for changes there
    // to show.
    if (QFile::exists(resolvePath(QFile::decodeName(dump.c_str())))
        && cached->table.readBinary(dump))
        return cached;

    m_directory.reset();
    const bool isComplete = parse();
    if (!m_directory)
        return std::make_unique<directoryInterface>();
    // A partial table is not dumped, since later loads would take it for the whole directory.
    if (isComplete)
        m_directory->table.dumpBinary(dump);
    return std::move(m_directory);
}

bool xmlDirectory::parse()
{
    QFile file(resolvePath(QFile::decodeName(m_file.c_str())));
    if (!isPlainFile(m_file) || !file.open(QIODevice::ReadOnly)) {
        LumError(4, "xmlDirectory::getInterface()", "File %s not found", m_file.c_str());
        return false;
    }
    // startElement() needs the size to limit the table, so it is set before reading starts.
    m_fileSize = file.size();

    XmlReader reader(file);
    for (; !reader.atEnd(); reader.readNext()) {
        if (reader.isStartElement())
            startElement(reader.name().toString(), reader.attributes());
    }
    if (reader.hasError()) {
        LumError(4, "xmlDirectory::getInterface()", "%s: %s", m_file.c_str(),
                 qPrintable(reader.errorString()));
    }
    return !reader.hasError();
}

/// Attributes count by their place, whatever they are called.
void xmlDirectory::startElement(const QString &name, const QXmlStreamAttributes &attributes)
{
    if (name == "directory") {
        // The stated count is capped by what the file can hold: in a file of 3200 bytes, a count
        // of 1000000 becomes 100.
        const std::int64_t most = m_fileSize / minHashElementSize;
        m_directory = std::make_unique<directoryInterface>();
        m_directory->setSize(int(std::min<std::int64_t>(number(attributes, 0), most)));
    } else if (!m_directory) {
        return;
    } else if (name == "file") {
        m_directory->fileName = value(attributes, 0).toStdString();
    } else if (name == "hash") {
        addHash(attributes);
    }
}

void xmlDirectory::addHash(const QXmlStreamAttributes &attributes)
{
    const QStringList words = value(attributes, 2).split('#');
    blobHashTable::Record record{number(attributes, 0), number(attributes, 1), {}};
    // An entry whose key does not have exactly as many words as md5Key is skipped.
    if (words.size() != int(record.md5Key.size()))
        return;
    for (int i = 0; i < words.size(); ++i)
        record.md5Key[std::size_t(i)] = std::uint32_t(words[i].toInt());
    m_directory->insert(record);
}
