#pragma once

#include "geoobjects/model/PathPoint.h"

#include <optional>
#include <vector>

class Path;

// Courses of the Training Center Database (".crs").

struct CrsCourse
{
    QString name;
    std::vector<PathPoint> points; ///< with time and height where the file has them
};

/// Picks the courses out of a file's content and passes over all else, so that it need not be
/// well-formed. None for a broken tag and for a course without a name that another one follows.
std::optional<std::vector<CrsCourse>> readCrsCourses(const QByteArray &content);

/// A course for each of \a lines, which have two points at least. A line without times is ridden at
/// 10 km/h. False leaves the old file, also when the map can't tell a height now: a course needs
/// them all.
bool writeCrsFile(const QString &fileName, const std::vector<Path *> &lines);
