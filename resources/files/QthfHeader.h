#pragma once

#include "base/shapes/BoundingBox3D.h"

#include <string>

/// What the header file of tiled heights (".qthf") says, and the names of its tiles' entries.
struct QthfHeader
{
    std::string blobName; ///< list of the containers with the tiles, beside the header file
    std::string tileConfigPostfix, tileHeightfieldPostfix, tileNormalmapPostfix;
    std::string tileFilePrefix;
    BoundingBox3D modelBox{P3D(), P3D()}, quadtreeBox{P3D(), P3D()};
    double noHeightValue = 0; ///< a height that means "nothing known here"
    int maxDepth = 0;         ///< of the quadtree
    int realDepth = 0;        ///< of the levels that are there
    std::string coordSystem;  ///< "csGK", "csUTM", ...
    int zone = 0;
    std::string heightFormat; ///< "float", else 2-byte whole numbers
    std::string normalFormat;

    /// What can't be read keeps its default.
    void read(const std::string &file);
    bool write(const std::string &file) const;

    int heightBytes() const { return heightFormat == "float" ? 4 : 2; } ///< of one sample
    int normalBytes() const { return normalFormat == "float" ? 4 : 2; }

    std::string configKey(const std::string &tileName) const;
    std::string heightKey(const std::string &tileName) const;
    std::string normalKey(const std::string &tileName) const;
};

/// 0 "csGK", 1 "csGEO", 2 "csUTM", 3 "csLUREF", 4 "csCH1903", 5 "csBMN", -1 anything else.
int coordinateSystemCode(const std::string &name);
