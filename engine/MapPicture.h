#pragma once

#include "engine/PictureSource.h"
#include "resources/CHandle.h"

#include <QMutex>
#include <QString>

/// The picture of a map: a tile container (".qtf"), a pyramid (".mpf") or a single picture.
/// Any thread may read.
class MapPicture
{
public:
    static constexpr int tileSize = 256;

    MapPicture();
    ~MapPicture();

    /// \a place is where the picture lies in grid coordinates; tile containers know it themselves.
    bool open(const QString &file, const BBox2D &place);
    void open(std::unique_ptr<PictureSource> source);
    void close();

    BBox2D getBox() const; ///< of the quadtree's root tile
    BBox2D getModelBox() const;
    int getMaxLevel() const; ///< -1 while nothing is open
    FileHandle getFileHandle() const { return m_file; }

    /// RGB, top row first; null where there is no data.
    std::unique_ptr<RawPicture> readTile(unsigned key);
    std::unique_ptr<RawPicture> readArea(const BBox2D &area, int width, int height);

private:
    mutable QMutex m_mutex;
    std::shared_ptr<PictureSource> m_source;
    FileHandle m_file;
};
