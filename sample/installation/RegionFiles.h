#pragma once

#include "sample/installation/SampleRegion.h"

class Landscape;

/// Writes the map data of the sample region: heights, both maps as tiled pictures, and the scenes
/// made of them. Header files and scenes go to the program, the containers with the tiles to the
/// installed map product, where the program's volume lists lead.
class RegionFiles
{
public:
    /// \a levels: how many of SampleRegion::pictureLevels, at least 3; each is four times as much
    /// work as the one before.
    RegionFiles(const SampleRegion &region, const QString &programFolder,
                const QString &productFolder, int levels);

    bool writeHeights() const;
    bool writeHeightPicture() const;
    /// Needs a QGuiApplication, for the letters.
    bool writeMap(const SampleRegion::View &view) const;
    bool writeAerialPicture(const SampleRegion::View &view) const;
    bool writeScene(const SampleRegion::View &view) const;

private:
    const SampleRegion &m_region;
    const QString m_programFolder, m_productFolder;
    const int m_levels;
    const Landscape &m_landscape;
};
