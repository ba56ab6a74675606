#pragma once

#include "resources/pictures/ImageRegion.h"

#include <QString>

/// What the signs show of a picture file.
struct SignPictureFile
{
    int width = 0, height = 0; ///< of the file; 0: no sign can show it
    ImageRegionResult picture; ///< RGBA, the colours multiplied by alpha

    /// Scaled to \a size x \a size pixels, or as it is with 0. No sign shows what is missing, no
    /// plain file, of an unknown kind, or larger than any camera's pictures. Any thread.
    static SignPictureFile read(const QString &file, int size);
};
