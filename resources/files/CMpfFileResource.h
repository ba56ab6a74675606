#pragma once

#include "resources/files/CFileResource.h"
#include "resources/files/MpfDescription.h"

/// The description of a texture pyramid as a managed file.
class CMpfFileResource : public CFileResource
{
public:
    bool open(const FileOpenOptions &options) override;
    void reset() override { unload(); }
    bool reload() override;
    void unload() override;
    size_t sizeInBytes() override;
    bool isEmpty() override;
    ResourceClass getType() const override { return ResourceClass::mpfFile; }

    /// The folder of the pyramid's files, with its last separator, when they don't lie beside the
    /// description. It stays through a reload.
    void setDirectory(const std::string &directory);
    std::string getBaseName(); ///< with the folder in front

    MpfDescription description();

private:
    std::mutex m_mutex;
    MpfDescription m_description;
    std::string m_directory;
};
