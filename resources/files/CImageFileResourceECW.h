#pragma once

#include "resources/files/CImageFileResource.h"

/// Large wavelet-compressed pictures (".ecw", ".jp2", ".jpc"), of which each region reads only its
/// window. A border shows what lies around the window, at the edge of the picture its last pixels.
class CImageFileResourceECW : public CImageFileResource
{
public:
    ~CImageFileResourceECW() override { reset(); }

    ResourceClass getType() const override { return ResourceClass::ecwFile; }

protected:
    bool readHeader(Header &header) override;
    bool readRegion(const ImageRegionRequest &request, std::vector<unsigned char> &pixels) override;
};
