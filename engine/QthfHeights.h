#pragma once

#include "engine/HeightSource.h"
#include "engine/ManagedFile.h"

#include <string>

/// The heights in a height tile file (".qthf").
class QthfHeights : public HeightSource
{
public:
    explicit QthfHeights(const std::string &file);

    bool isOpen() const;
    BoundingBox3D getBox() const override;
    BoundingBox3D getModelBox() const override;
    int getMaxLevel() const override;
    Tile readTile(unsigned key) override;

private:
    ManagedFile m_file;
    double m_noHeight = 0;
    bool m_hasNormals = true; ///< until a tile lacks them
};
