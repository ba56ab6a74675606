#pragma once

#include "base/shapes/BBox2D.h"
#include "resources/files/FileKind.h"

#include <string>

/// What the header file of a tiled picture (".qtf") says, and the names of its tiles' entries.
struct QtfHeader
{
    int width = 0, height = 0; ///< of the whole picture in pixels
    std::string blobName;      ///< list of the containers with the tiles, beside the header file
    std::string dataBlobName;  ///< the same for the large pictures that ECW tiles are cut from
    std::string tileFileExtension;
    std::string tileFilePrefix;
    BBox2D modelBox{P2D(), P2D()}, quadtreeBox{P2D(), P2D()};
    int tileWidth = 0, tileHeight = 0;
    int maxQuadtreeDepth = 0;

    /// What can't be read keeps its default.
    void read(const std::string &file);
    bool write(const std::string &file) const;

    FileKind tileKind() const; ///< jpg, png, ecw or unknown
    std::string tileKey(const std::string &tileName) const;
};
