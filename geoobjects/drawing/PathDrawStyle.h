#pragma once

#include "base/ColorRGBA.h"

class XML_File;

/// How a line or area looks in one of the two views.
struct PathDrawStyle
{
    ColorRGBA pathColor{1, 0, 0};
    ColorRGBA pointColor{1, 1, 0};
    ColorRGBA markingColor{1, 0, 1}; ///< of the selected point
    float alpha = 1;
    bool antialiasing = false; ///< only kept for the files: edges are always smoothed

    bool operator==(const PathDrawStyle &other) const;
    void save(XML_File &element) const;
    void load(XML_File &element); ///< what the element lacks stays as it is
};
