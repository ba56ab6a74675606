#pragma once

#include "resources/files/CImageFileResource.h"

/// Decodes the file anew for each region, always the whole picture.
class CImageFileResourceTIFF : public CImageFileResource
{
public:
    ~CImageFileResourceTIFF() override { reset(); }

    bool reload() override { return loadHeader(); }
    bool isEmpty() override { return header().width == 0; }
    ResourceClass getType() const override { return ResourceClass::tiffFile; }

protected:
    bool readHeader(Header &header) override;
    bool readRegion(const ImageRegionRequest &request, std::vector<unsigned char> &pixels) override;
};
