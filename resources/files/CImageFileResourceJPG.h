#pragma once

#include "resources/files/CImageFileResource.h"

/// Decodes the file anew for each region, always the whole picture.
class CImageFileResourceJPG : public CImageFileResource
{
public:
    ~CImageFileResourceJPG() override { reset(); }

    ResourceClass getType() const override { return ResourceClass::jpgFile; }

protected:
    bool readHeader(Header &header) override; ///< grey files count as RGB too
    bool readRegion(const ImageRegionRequest &request, std::vector<unsigned char> &pixels) override;
};
