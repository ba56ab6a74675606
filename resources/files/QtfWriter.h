#pragma once

#include "resources/files/QtfHeader.h"
#include "resources/files/TileContainerWriter.h"

struct RawPicture;

/// Writes a tiled picture: the ".qtf" header file with its container beside it.
class QtfWriter
{
public:
    /// The header's tileFileExtension ("png" or "jpg") decides how tiles are stored.
    bool open(const std::string &file, const QtfHeader &header);
    /// A tile, top row first. Any thread: encoding is most of the work.
    bool addTile(const std::string &tileName, const RawPicture &picture);
    /// False when anything could not be written; there is no header file then.
    bool close();

private:
    std::string m_file;
    QtfHeader m_header;
    TileContainerWriter m_container;
};
