#pragma once

#include "resources/files/CImageFileResource.h"

struct RawPicture;

/// Keeps the decoded picture from the first region on until the memory budget takes it back.
class CImageFileResourceBMP : public CImageFileResource
{
public:
    ~CImageFileResourceBMP() override;

    void reset() override;
    void unload() override;
    size_t sizeInBytes() override;
    bool isEmpty() override { return sizeInBytes() == 0; }
    ResourceClass getType() const override { return ResourceClass::bmpFile; }

protected:
    bool readHeader(Header &header) override;
    bool readRegion(const ImageRegionRequest &request, std::vector<unsigned char> &pixels) override;

private:
    std::shared_ptr<const RawPicture> loadPixels();

    std::mutex m_pictureMutex;
    std::shared_ptr<const RawPicture> m_picture;
};
