/*
 * Compares, saves and loads the look of a path; a new member has to be added to all three
 * functions, and its element name must agree in save() and load().
 */
#include "geoobjects/drawing/PathDrawStyle.h"

#include "core/XML_File.h"

bool PathDrawStyle::operator==(const PathDrawStyle &other) const
{
    return pathColor == other.pathColor && pointColor == other.pointColor
           && markingColor == other.markingColor && alpha == other.alpha
           && antialiasing == other.antialiasing;
}

void PathDrawStyle::save(XML_File &element) const
{
    element.writeColor("PathColor", pathColor);
    element.writeColor("PointColor", pointColor);
    element.writeColor("MarkingColor", markingColor);
    element.writeDouble("Alpha", alpha);
    element.writeBool("Antialiasing", antialiasing);
}

void PathDrawStyle::load(XML_File &element)
{
    // Each read is given the present value to fall back on, so loading changes only what the
    // element holds.
    markingColor = element.readColor("MarkingColor", markingColor);
    pathColor = element.readColor("PathColor", pathColor);
    pointColor = element.readColor("PointColor", pointColor);
    alpha = float(element.readDouble("Alpha", alpha));
    antialiasing = element.readBool("Antialiasing", antialiasing);
}
