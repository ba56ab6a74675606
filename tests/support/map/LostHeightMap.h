#pragma once

#include "resources/files/MpfPyramidWriter.h"
#include "views/Globals.h"
#include "views/JpegHeightMap.h"

#include <QDir>
#include <QScopedValueRollback>
#include <QTemporaryDir>

/// The program's height map, 300 m high everywhere, on a disk that is pulled out once the map is
/// open. Only its north-western quarter has been read by then.
class LostHeightMap
{
public:
    explicit LostHeightMap(const BBox2D &area) : m_use(g_heightMap, &m_map)
    {
        const std::string folder = m_dir.filePath("disk/").toStdString();
        m_map.setFolder(folder.c_str());
        if (!QDir(m_dir.path()).mkdir("disk")
            || !writeHeightPyramid(folder + "heights.mpf", 128, 128,
                                   std::vector<float>(128 * 128, 300), area, 64)
            || !m_map.load("heights.mpf"))
            qFatal("The height map can't be made.");
        QDir(m_dir.path()).rename("disk", "away");
    }
    void plugIn() { QDir(m_dir.path()).rename("away", "disk"); }

private:
    QTemporaryDir m_dir;
    JpegHeightMap m_map;
    QScopedValueRollback<JpegHeightMap *> m_use;
};
