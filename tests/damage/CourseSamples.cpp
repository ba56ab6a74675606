/*
 * Makes sound course and settings files and reads damaged ones back much as the program would.
 * courseSamples ties a maker, a writer and a reader to each name. The makers save as sound.krs or
 * sound.xml and hand on the bytes, while the readers open course.krs or velmont.xml, so the names
 * given to asFile must match those. The settings pass through the SLConfig singleton, which maker
 * and reader both destroy when done.
 */
#include "Sample.h"

#include "training/courses/CourseFile.h"
#include "training/courses/SLConfig.h"
#include "training/plots/CourseMinutes.h"

namespace {

Bytes makeCourse(const std::string &folder)
{
    SLPath course;
    course.setCourseType(CourseType::Fitness);
    course.setId(4711);
    course.setName("Höhen & Täler");
    course.setDeviceCourse(true);
    course.addLanguageStrings({0x0409, "Hills", "steep", "long"});
    course.addLabel({"Gipfel", {1, 2}});
    for (int minute = 0; minute < 4; ++minute) {
        SLPathPoint point;
        point.setGeoPosition({9.1, 50 + minute / 100.0});
        point.setDateTime({{2024, 6, 15}, {9, minute}});
        point.setWatt(100 + 25 * minute);
        point.setInclination(minute);
        course.addPoint(point);
    }
    course.save(QString::fromStdString(folder + "sound.krs"));
    return readFile(folder + "sound.krs");
}

/// Damage to an enciphered file seldom gets past the XML parser.
Bytes makePlainCourse(const std::string &folder)
{
    const Bytes file = makeCourse(folder);
    return toBytes(
        unpackEnvelope(QByteArray::fromStdString({file.begin(), file.end()})).toStdString());
}

bool readCourse(const std::string &folder)
{
    const QString file = QString::fromStdString(folder + "course.krs");
    ScannedCourse scanned;
    SLPath course;
    // The scan runs first and its result is kept, not acted on, so that the full load meets the
    // damaged file even when the scan fails.
    const bool isListed = scanCourseHeader(file, scanned);
    if (!course.load(file))
        return false;
    if (const auto minutes = CourseMinutes::read(course, 0, {}))
        minutes->writeTo(course);
    return isListed && course.getPointCount() > 0;
}

Bytes makeSettings(const std::string &folder)
{
    SLConfig &config = *SLConfig::instance();
    config.setAdminPassword("geheim");
    config.voice = {1, 2, 3, 4};
    config.setKeyPosition(1, 2);
    config.getStudioModusConfig()->addDeviceUser(1, 7);
    config.write(QString::fromStdString(folder + "sound.xml"));
    // Without this the reader could find the password set here still in memory and report a file
    // as read that has lost it.
    SLConfig::destroyInstance();
    return readFile(folder + "sound.xml");
}

bool readSettings(const std::string &folder)
{
    const QString file = QString::fromStdString(folder + "velmont.xml");
    SLConfig &config = *SLConfig::instance();
    config.read(file);
    const bool hasPassword = !config.isAdminPasswordUnset();
    config.write(file);
    SLConfig::destroyInstance();
    return hasPassword;
}

} // namespace

Samples courseSamples()
{
    return {
        {"course.krs", makeCourse, asFile("course.krs"), readCourse},
        {"plain-course.krs", makePlainCourse, asFile("course.krs"), readCourse},
        {"velmont.xml", makeSettings, asFile("velmont.xml"), readSettings},
    };
}
