#pragma once

#include "base/shapes/BoundingBox3D.h"
#include "resources/textures/CActTexArea.h"

#include <cstdint>
#include <string>
#include <vector>

/// A texture pyramid as its ".mpf" file describes it: a grid of tile pictures, each with a chain of
/// level files.
struct MpfDescription
{
    enum Flag { hasPassword = 1, hasSplitNames = 2, createsLowRes = 4, isEnciphered = 8 };

    int flags = 0;
    std::string baseName; ///< of the tile files; like all names without the folder
    std::string lowResPicture;
    std::string splitNames[4];
    std::string password; ///< descrambles the tile pictures
    std::string mode;     ///< name of an OpenGL format
    int resolutionX = 0, resolutionY = 0;
    int sizeX = 0, sizeY = 0;     ///< the resolution unless the file says otherwise
    int partsX = 0, partsY = 0;   ///< tile columns and rows
    int offsetX = 0, offsetY = 0; ///< added to columns and rows in the names of the tiles
    uint16_t fileFormat = 0;      ///< 0 tiff, 1 jpc, 2 png, 3 pne, 4 epf
    uint16_t maxLevel = 0;
    uint16_t createLowRes = 0;
    CActTexArea activeArea;
    std::vector<BoundingBox3D> boxes; ///< of the tiles

    /// False with the reason in \a error; what could be read is then there.
    bool load(const std::string &file, std::string &error);
    /// The picture of a tile without its folder; level 0 is the finest.
    std::string tileFile(int column, int row, int level) const;
    const char *tileExtension() const; ///< "png", ...

    /// Writes all that is set. False when the file could not be written.
    bool save(const std::string &file) const;
};
