#pragma once

#include "engine/PictureSource.h"
#include "resources/handles/CHandle.h"

struct ImageRegionRequest;

/// Reads a part of a managed picture as RGB, top row first, and waits for it. Null when it fails.
std::unique_ptr<RawPicture> readRegion(FileHandle file, ImageRegionRequest request);

/// A tile container (".qtf").
class QtfPicture : public PictureSource
{
public:
    explicit QtfPicture(FileHandle file) : m_file(file) {}

    BBox2D getBox() const override;
    BBox2D getModelBox() const override;
    int getMaxLevel() const override;
    std::unique_ptr<RawPicture> readTile(unsigned key) override;

private:
    FileHandle m_file;
};
