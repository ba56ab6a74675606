#pragma once

#include "mapdata/blobVolumeList.h"
#include "resources/files/CTileFileResource.h"
#include "resources/files/QthfHeader.h"

/// Height tiles of a ".qthf" file: a quadtree whose tiles are entries of container files.
class CHeightfieldTileFileResource : public CTileFileResource
{
public:
    ~CHeightfieldTileFileResource() override { reset(); }

    ResourceClass getType() const override { return ResourceClass::heightfieldTileFile; }
    const QthfHeader &getHeader() const { return m_header; } ///< never changes once it is open

protected:
    bool readHeader() override;
    std::shared_ptr<HeightfieldData> load(const HeightfieldFileRequest &request) override;

private:
    bool loadHeights(const std::string &tileName, HeightfieldData &tile);
    bool loadNormals(const std::string &tileName, HeightfieldData &tile);
    /// The samples of the grid as numbers; empty when the entry has not exactly that many.
    std::vector<double> readSamples(const std::string &key, const HeightfieldData &tile,
                                    int samplesPerPoint, int bytesPerSample);

    QthfHeader m_header;
    blobVolumeList m_tiles; ///< after the header was read the worker's alone
};
