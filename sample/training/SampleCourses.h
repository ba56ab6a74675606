#pragma once

#include <QString>

class SLPath;

/// The standard programs of the sample, a few of each type, into "Courses/" of the install folder.
bool writeSampleCourses(const QString &installDir);

/// One more course there. Its \a number makes its id and its file name, the same each time.
bool writeStandardCourse(const QString &installDir, SLPath &course, int number);
