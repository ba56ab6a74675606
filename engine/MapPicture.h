#pragma once

#include "base/ColorRGBA.h"
#include "engine/ManagedFile.h"
#include "engine/PictureSource.h"

#include <QString>
#include <mutex>

/// The picture of a map: a tile container (".qtf"), a pyramid (".mpf") or a single picture.
/// Any thread may read while nobody opens or closes.
class MapPicture
{
public:
    static constexpr int tileSize = PictureSource::tileSize;

    MapPicture();
    ~MapPicture();

    /// \a place is where the picture lies in grid coordinates; tile containers know it themselves.
    bool open(const QString &file, const BBox2D &place);
    void open(std::unique_ptr<PictureSource> source);
    void close();
    bool isOpen() const { return getMaxLevel() >= 0; }

    BBox2D getBox() const; ///< of the quadtree's root tile
    BBox2D getModelBox() const;
    int getMaxLevel() const; ///< -1 while nothing is open
    FileHandle getFileHandle() const { return m_file.get(); }

    /// RGB, top row first; null where there is no data.
    std::unique_ptr<RawPicture> readTile(unsigned key);
    /// Likewise; \a background fills the places without data.
    std::unique_ptr<RawPicture> readArea(const BBox2D &area, int width, int height,
                                         const ColorRGBA &background = {0, 0, 0});

private:
    std::mutex m_mutex;
    ManagedFile m_file;
    std::unique_ptr<PictureSource> m_source; ///< reads the file, so it goes first
};
