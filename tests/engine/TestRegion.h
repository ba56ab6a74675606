#pragma once

#include "engine/HeightSource.h"
#include "engine/MapPicture.h"

#include <set>

/// An invented region whose every pixel tells place and level: R grows to the east, G to the north,
/// B by 60 a level. Its ground is a plane that rises by 5 cm a metre to the east, or hills.
namespace TestRegion {

constexpr double west = 3450000, south = 5680000, size = 8192;
const BBox2D box({west, south}, {west + size, south + size});

double planeAt(double x, double y);
double hillsAt(double x, double y); ///< 150 m high, 900 m apart

class Heights : public HeightSource
{
public:
    using Surface = double (*)(double x, double y);

    Heights(Surface surface, int maxLevel) : m_surface(surface), m_maxLevel(maxLevel) {}

    BoundingBox3D getBox() const override;
    int getMaxLevel() const override { return m_maxLevel; }
    Tile readTile(unsigned key) override;

    std::set<unsigned> damaged, absent;

private:
    Surface m_surface;
    int m_maxLevel;
};

class Picture : public PictureSource
{
public:
    explicit Picture(int maxLevel) : m_maxLevel(maxLevel) {}

    BBox2D getBox() const override { return box; }
    int getMaxLevel() const override { return m_maxLevel; }
    std::unique_ptr<RawPicture> readTile(unsigned key) override;

    std::set<unsigned> damaged;

private:
    int m_maxLevel;
};

std::unique_ptr<MapPicture> picture(int maxLevel);

/// Write the region as the program's own files, with the levels of the source.
bool writeHeights(const QString &file, Heights &heights);
bool writePicture(const QString &file, Picture &picture);

} // namespace TestRegion
