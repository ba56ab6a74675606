#pragma once

#include "mapdata/Future.h"
#include "resources/pictures/ImageRegion.h"
#include "resources/textures/CTextureResource.h"

/// The pixels of one picture, or of one file for each level, as a chain of levels in memory. Each
/// level has half the size of the one before; with a border one texel more on every side.
class CStandardTextureResource : public CTextureResource
{
public:
    bool bindLevel(int level) override; ///< here: reads the level
    bool isComplete() override { return !m_levels.empty() && m_levels.back().pixels; }

    /// \a pixels: RGBA. Replaces a part of the border of level 0: edge 0 top, 1 bottom, 2 right,
    /// 3 left, 4 to 7 one corner each (top left, bottom left, top right, bottom right).
    bool setBorderEdge(const unsigned char *pixels, int edge);

    int getWidth() const; ///< of level 0 without its border
    int getHeight() const;
    bool isUsable() const { return m_isUsable; } ///< false once its picture could not be read

    bool reload() override { return loadLevel(m_description.level); }
    void unload() override;
    void reset() override;
    size_t sizeInBytes() override;
    bool isEmpty() override { return firstLevelInMemory() < 0; }
    ResourceClass getType() const override { return ResourceClass::standardTexture; }

protected:
    struct Level
    {
        int width = 0, height = 0; ///< with border
        PixelBuffer pixels;        ///< null: not in memory
    };

    bool setup() override;

    /// Reads a level that is finer than those in memory, and with explicit levels makes the coarser
    /// ones from it. An asynchronous texture only asks for it and takes it on a later call. False
    /// when the file can't be opened.
    bool loadLevel(int level);
    bool isPending() const { return m_pending.valid(); }
    void freeLevels();
    int firstLevelInMemory() const; ///< -1 when there is none

    std::vector<Level> m_levels;

private:
    FileHandle openLevelFile(int level);
    void makeLevels(FileHandle file);
    ImageRegionRequest describeLevel(int level) const;
    void take(const ImageRegionResult &result);
    void makeCoarserLevels(int first);

    std::vector<std::string> m_levelFiles; ///< the last one serves all coarser levels
    Future<ImageRegionResult> m_pending;
    int m_pendingLevel = 0;
    bool m_isUsable = true;
};
