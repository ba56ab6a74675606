#pragma once

#include "mapdata/blobVolumeList.h"
#include "resources/files/CImageFileResource.h"
#include "resources/files/EcwContainers.h"
#include "resources/files/QtfHeader.h"

/// A tiled picture (".qtf"): a quadtree whose tiles are entries of container files. A region read
/// gives the tile request.tileName, scaled to the size asked for.
class CImageFileResourceQTF : public CImageFileResource
{
public:
    ~CImageFileResourceQTF() override { reset(); }

    ResourceClass getType() const override { return ResourceClass::qtfFile; }
    const QtfHeader &getHeader() const { return m_qtf; } ///< never changes once it is open

    /// Before the next read: data media come and go.
    void reopenContainers() { m_reopenContainers = true; }

protected:
    bool readHeader(Header &header) override;
    bool readRegion(const ImageRegionRequest &request, std::vector<unsigned char> &pixels) override;

private:
    void loadContainers();
    std::unique_ptr<RawPicture> readTile(const ImageRegionRequest &request);
    std::unique_ptr<RawPicture> readWindowTile(const std::string &window, int width, int height);

    QtfHeader m_qtf;
    std::atomic<bool> m_reopenContainers = false;

    // After the header was read, for region reads alone: one at a time.
    std::unique_ptr<blobVolumeList> m_tiles = std::make_unique<blobVolumeList>();
    std::unique_ptr<EcwContainers> m_ecwData; ///< null when the large pictures are plain files
};
