#pragma once

#include "resources/files/CImageFileResource.h"

/// Decodes the file anew for each region, always the whole picture.
class CImageFileResourcePNG : public CImageFileResource
{
public:
    ~CImageFileResourcePNG() override { reset(); }

    ResourceClass getType() const override { return ResourceClass::pngFile; }

protected:
    bool readHeader(Header &header) override; ///< every file counts as RGB
    bool readRegion(const ImageRegionRequest &request, std::vector<unsigned char> &pixels) override;
    virtual bool hasPermutedRows() const { return false; }
};

/// PNG files whose rows are stored in the order of ShuffleTable.
class CImageFileResourcePNE : public CImageFileResourcePNG
{
public:
    ~CImageFileResourcePNE() override { reset(); }

protected:
    bool hasPermutedRows() const override { return true; }
};
