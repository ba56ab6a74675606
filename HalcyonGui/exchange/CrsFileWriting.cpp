/*
 * Fills three nested text forms: trackpoints go into a course, courses into the document. courseOf
 * decides whether a line's recorded times can be used and hands that choice to trackPointsOf. An
 * unknown height comes back through both as an empty optional and ends the export before writeFile
 * is reached, as the text is completed in memory first.
 */
#include "HalcyonGui/exchange/CrsFile.h"

#include "HalcyonGui/exchange/PointHeight.h"
#include "core/XmlText.h"
#include "geoobjects/model/Path.h"
#include "platform/WriteFile.h"

#include <QLocale>

namespace {

const QString documentForm =
    R"(<?xml version="1.0" encoding="UTF-8" standalone="no" ?>
<TrainingCenterDatabase xmlns="http://www.garmin.com/xmlschemas/TrainingCenterDatabase/v1")"
    R"( xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance")"
    R"( xsi:schemaLocation="http://www.garmin.com/xmlschemas/TrainingCenterDatabase/v1)"
    R"( http://www.garmin.com/xmlschemas/TrainingCenterDatabasev1.xsd">
  <Courses>
    <CourseFolder Name="Strecken">
%1    </CourseFolder>
  </Courses>
</TrainingCenterDatabase>
)";

const QString courseForm = R"(      <Course>
        <Name>%1</Name>
        <Lap>
          <TotalTimeSeconds>%2</TotalTimeSeconds>
          <DistanceMeters>%3</DistanceMeters>
          <BeginPosition>
            <LatitudeDegrees>%4</LatitudeDegrees>
            <LongitudeDegrees>%5</LongitudeDegrees>
          </BeginPosition>
          <EndPosition>
            <LatitudeDegrees>%6</LatitudeDegrees>
            <LongitudeDegrees>%7</LongitudeDegrees>
          </EndPosition>
          <Intensity>Active</Intensity>
          <Cadence>0</Cadence>
        </Lap>
        <Track>
%8        </Track>
      </Course>
)";

const QString trackPointForm = R"(          <Trackpoint>
            <Time>%1</Time>
            <Position>
              <LatitudeDegrees>%2</LatitudeDegrees>
              <LongitudeDegrees>%3</LongitudeDegrees>
            </Position>
            <AltitudeMeters>%4</AltitudeMeters>
            <DistanceMeters>%5</DistanceMeters>
            <SensorState>Absent</SensorState>
          </Trackpoint>
)";

// 10 km/h are 10000 m in 3600 s, thus 0.36 s for a metre.
constexpr double secondsPerMetre = 0.36;
constexpr double shortestStep = 0.01; ///< seconds: no two points may share a time
constexpr int nameLength = 15;

QString number(double value)
{
    return QString::number(value, 'g', 10);
}

// Cuts before it escapes, so that no escaped character is cut in half. The limit counts UTF-16
// units: 14 letters and an emoji make 16, the cut leaves a lone high surrogate, and that is
// dropped too.
QString courseName(const Path &line)
{
    QString name = storableInXml(line.getName()).left(nameLength);
    if (!name.isEmpty() && name.at(name.size() - 1).isHighSurrogate())
        name.chop(1);
    return name.toHtmlEscaped();
}

QDateTime madeUpTime(double seconds)
{
    const QDateTime start(QDate(2000, 1, 1), QTime(0, 0), Qt::UTC);
    // The tiny addend keeps a product just below a whole millisecond from losing it when the cast
    // drops the fraction. The upper bound keeps the cast in range and the year at four digits.
    return start.addMSecs(qint64(qBound(0.0, seconds * 1000 + 1e-6, 1e14)));
}

/// None when a height is unknown.
std::optional<QString> trackPointsOf(const Path &line, bool isTimed)
{
    QString text;
    QDateTime time;
    double distance = 0, seconds = 0;
    P2D before = line.getPoint(0)->getPosition();
    for (const auto &point : line.getPoints()) {
        distance += (point->getPosition() - std::exchange(before, point->getPosition())).length();
        // Points 100 m apart come at 0.01 s, 36 s and 72 s. One that repeats the second's place
        // gets 36.01 s, as its distance has not grown.
        seconds = std::max(distance * secondsPerMetre, seconds + shortestStep);
        // In a recording, a point without a time repeats the one before it, since the variable
        // outlives the pass.
        if (!isTimed)
            time = madeUpTime(seconds);
        else if (point->hasDateTime()) // one that was drawn into a recording has none
            time = point->getDateTime();
        const P2D position = point->getGeoPosition();
        const auto height = heightOf(*point);
        if (!height)
            return std::nullopt;
        text += trackPointForm.arg(QLocale::c().toString(time, u"yyyy-MM-dd'T'hh:mm:ss.zzz'Z'"),
                                   number(position.y), number(position.x), number(*height),
                                   number(distance));
    }
    return text;
}

std::optional<QString> courseOf(const Path &line)
{
    const PathPoint &first = *line.getPoints().front(), &last = *line.getPoints().back();
    const qint64 duration = first.getDateTime().secsTo(last.getDateTime());
    // secsTo gives 0 when either end has no valid time, so such a line gets made-up times, as does
    // one that ends before it starts.
    const bool isTimed = duration >= 1;
    const auto trackPoints = trackPointsOf(line, isTimed);
    if (!trackPoints)
        return std::nullopt;
    const double length = line.getLength();
    const P2D begin = first.getGeoPosition(), end = last.getGeoPosition();
    // All eight texts go in at once, so that a "%2" within the name stays as it is.
    return courseForm.arg(courseName(line),
                          number(isTimed ? double(duration) : length * secondsPerMetre),
                          number(length), number(begin.y), number(begin.x), number(end.y),
                          number(end.x), *trackPoints);
}

} // namespace

bool writeCrsFile(const QString &fileName, const std::vector<Path *> &lines)
{
    QString courses;
    for (const Path *line : lines) {
        const auto course = courseOf(*line);
        if (!course)
            return false;
        courses += *course;
    }
    return writeFile(fileName, documentForm.arg(courses).toUtf8());
}
