#pragma once

#include "base/ColorRGBA.h"
#include "engine/DispOpenGL.h"
#include "resources/files/CCfgFileResource.h"

#include <QString>

/// What the 3D view takes from a data set's scene file. A wrong value counts as a missing one.
struct SceneFile
{
    QString heights;  ///< tile container with the terrain; absolute, as the next one
    QString pictures; ///< of the first material
    CfgMaterial material;
    ColorRGBA north, south; ///< the background's upper and lower colour
    DispOpenGL::Fog fog;
    bool fogEnabled = false;

    /// \a dataPath stands in front of the names in the file. False when the file can't be read.
    bool load(const QString &fileName, const QString &dataPath);
};
