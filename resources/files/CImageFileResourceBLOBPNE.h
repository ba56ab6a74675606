#pragma once

#include "resources/files/CImageFileResource.h"

/// A picture of PNG tiles that lie in blob files. The ".blobpne" file is a text: the size in
/// pixels, the number of blob files, their paths, and what the keys of all tiles begin with.
/// A tile belongs to exactly one source rectangle and fills the whole output.
class CImageFileResourceBLOBPNE : public CImageFileResource
{
public:
    CImageFileResourceBLOBPNE();
    ~CImageFileResourceBLOBPNE() override;

    ResourceClass getType() const override { return ResourceClass::blobPneFile; }

protected:
    bool readHeader(Header &header) override;
    bool readRegion(const ImageRegionRequest &request, std::vector<unsigned char> &pixels) override;

private:
    struct Source;

    std::vector<Source> m_sources; ///< in the order of the file; the first that has a tile gives it
    std::string m_keyPrefix;
};
