#pragma once

#include "resources/files/HeightfieldData.h"
#include "resources/files/QthfHeader.h"
#include "resources/files/TileContainerWriter.h"

/// Writes tiled heights: the ".qthf" header file with its container beside it.
class QthfWriter
{
public:
    /// The header's formats decide how samples are stored: "float", or whole numbers of 2 bytes,
    /// which hold heights from 0 to 65535.
    bool open(const std::string &file, const QthfHeader &header);
    /// A tile with its box, v and heights; normals only when it has some. Any thread.
    bool addTile(const std::string &tileName, const HeightfieldData &tile);
    /// False when anything could not be written; there is no header file then.
    bool close();

private:
    std::string m_file;
    QthfHeader m_header;
    TileContainerWriter m_container;
};
