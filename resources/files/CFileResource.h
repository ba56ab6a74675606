#pragma once

#include "resources/files/FileKind.h"
#include "resources/files/FileOpenOptions.h"
#include "resources/handles/CBaseResource.h"

/// Base of everything that the file manager owns: a resource that belongs to a file name. The
/// name is set once, by open.
class CFileResource : public CBaseResource
{
public:
    bool create(const FileOpenOptions &options) { return open(options); }

    /// False with an error text when the file can't be used.
    virtual bool open(const FileOpenOptions &options) = 0;
    bool openByName(const std::string &name); ///< with default options

    const std::string &getFileName() const { return m_fileName; }
    FileKind getKind() const { return fileKindFromName(m_fileName); }
    bool isFileReadable() const;

    // Most files keep nothing in memory that could be unloaded.
    bool reload() override { return true; }
    void unload() override {}
    size_t sizeInBytes() override { return 0; }
    bool isEmpty() override { return false; }

    ResourceClass getType() const override { return ResourceClass::file; }

protected:
    void setFileName(const std::string &name);
    bool failMissing(); ///< false, with the error text for a file that can't be read

private:
    std::string m_fileName;
};
