#pragma once

#include "mapdata/blobHashTable.h"

#include <QXmlStreamAttributes>
#include <memory>
#include <string>

/// The directory of a blob data file: which entry belongs to a key.
class directoryInterface
{
public:
    int lookup(std::string_view key) const { return table.find(key); } ///< -1 when absent
    void insert(const blobHashTable::Record &record) { table.insert(record); }
    void setSize(int count) { table.setSize(count); }

    blobHashTable table;
    std::string fileName; ///< as the directory itself states it
};

/// Reads an XML directory. Its hash table is kept beside it as "NAME.hashDump", which later loads
/// take instead of the XML.
class xmlDirectory
{
public:
    explicit xmlDirectory(const std::string &file) : m_file(file) {}

    /// Never null; a directory that can't be read is reported and has no keys.
    std::unique_ptr<directoryInterface> getInterface();

private:
    bool parse();
    void startElement(const QString &name, const QXmlStreamAttributes &attributes);
    void addHash(const QXmlStreamAttributes &attributes);

    std::string m_file;
    std::int64_t m_fileSize = 0;
    std::unique_ptr<directoryInterface> m_directory;
};
