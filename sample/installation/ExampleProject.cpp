/*
 * Writes an example hike for the sample map: a project with drawn objects, a photo and a
 * heart-rate recording, a separate track, and two marker pictures. chooseTour() picks two villages
 * and a summit from the landscape, findWalk() turns them into a walk, and recordHike() adds time,
 * pulse and power, from which dumpHeartRateMonitor() derives its samples. Landscape positions have
 * their own origin; corner is added when they become positions of map objects. The objects go
 * through the shared GeoObjectManager and ProjectManager, and the project is closed at the end.
 * Project and track files that are already there are kept.
 */
#include "sample/installation/ExampleProject.h"

#include "core/ProjectManager.h"
#include "geoobjects/drawing/SignStyle.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/PolyPath.h"
#include "platform/WriteFile.h"
#include "sample/installation/HeartRateDump.h"
#include "sample/installation/TiffWriter.h"
#include "sample/installation/WatchRecording.h"
#include "sample/landscape/RoadRoute.h"
#include "sample/painting/TitlePicture.h"

#include <QDir>
#include <QPainter>
#include <algorithm>

namespace {

const QString photoName = "Gipfelblick.jpg";
const P2D startView(7000, 8200); ///< what a new user looks at
const ColorRGBA white(1, 1, 1), red(0.84, 0.13, 0.13), blue(0.1, 0.32, 0.72),
    green(0.1, 0.55, 0.25);

/// Where the hike leads: from a village over a summit to the next one.
struct Tour
{
    Settlement start, end;
    LandName summit;
};

Tour chooseTour(const Landscape &land)
{
    // Places that are no summits count as Landscape::size away, so a nearer summit wins. Both
    // lists need an entry, as the results of the searches are dereferenced.
    const auto remoteness = [&](const LandName &name) {
        return name.kind == LandName::Summit ? distance(name.position, startView) : Landscape::size;
    };
    const LandName summit =
        *std::min_element(land.landNames.begin(), land.landNames.end(),
                          [&](auto &a, auto &b) { return remoteness(a) < remoteness(b); });
    // The nearest one on each side.
    const auto nearestTo = [&](const P2D &place) {
        return *std::min_element(land.settlements.begin(), land.settlements.end(),
                                 [&](auto &a, auto &b) {
                                     return distance(a.centre, place) < distance(b.centre, place);
                                 });
    };
    const Settlement start = nearestTo(summit.position + V2D(-1500, -1000));
    // Looks as far beyond the summit as the start lies before it: a start at (-1400, -900) from it
    // gives a search at (1400, 900).
    return {start, nearestTo(summit.position + (summit.position - start.centre)), summit};
}

/// As a watch on the wrist of a steady walker records it.
Path *recordHike(const Landscape &land, const Polyline &walk, const V2D &corner)
{
    auto *hike = new Path;
    const QDateTime start({2024, 6, 15}, {9, 30});
    double seconds = 0, pulse = 85, slope = 0;
    for (size_t i = 0; i < walk.size(); ++i) {
        // The first point is its own predecessor: the way is 0, which adds no time and skips the
        // division.
        const P2D &before = walk[i == 0 ? 0 : i - 1];
        const double way = distance(before, walk[i]);
        // Moves a third of the way towards the measured slope, which smooths steps in the terrain:
        // from 0 and a measured 0.3 it becomes 0.1.
        if (way > 0)
            slope += ((land.height(walk[i]) - land.height(before)) / way - slope) / 3;
        // Fastest slightly downhill, at a slope of -0.05; level ground gives about 1.40 metres per
        // second.
        const double speed = 1.67 * std::exp(-3.5 * std::abs(slope + 0.05));
        const double watt = std::max(40., 60 * speed + 800 * speed * slope);
        seconds += way / speed;
        // Follows the effort with a delay, by a fifth of the difference: from 85 towards 103.6 it
        // first becomes 88.7.
        pulse += (70 + 0.4 * watt - pulse) / 5;

        PathPoint point;
        // Heights are asked for without corner, as the landscape knows its own coordinates.
        point.setPosition(walk[i] + corner);
        point.setDateTime(start.addSecs(qint64(seconds)));
        point.setHeight(std::round(10 * land.height(walk[i])) / 10);
        point.setInclination(slope);
        point.setSpeed(speed);
        point.setPulse(std::round(pulse));
        point.setWatt(std::round(watt));
        hike->appendPoint(point, true);
    }
    hike->setName("Gipfelwanderung");
    hike->setPathColor(Which::Both, red);
    return hike;
}

/// What a heart-rate monitor has noted on the same hike, in its coarse steps.
QByteArray dumpHeartRateMonitor(const Path &hike)
{
    const PathPoint &first = *hike.getPoint(0);
    // What the samples add up to so far. Differences are taken from these sums, so what rounding
    // leaves out goes into later samples.
    int metres = 0, altitude = int(first.getHeight()), pulse = int(first.getPulse());
    HeartRateDump dump(HeartRateDump::Text, 0x2024);
    dump.start(0x0615, 0x0930, altitude, pulse);

    std::vector<int> samples;
    double way = 0;
    int seconds = 0;
    for (int i = 1; i < hike.getNumPoints(); ++i) {
        const PathPoint &point = *hike.getPoint(i);
        way += distance(hike.getPoint(i - 1)->getPosition(), point.getPosition());
        // Samples of 20 seconds that have become due: a point at 50 seconds gives 2, and the other
        // 10 seconds count for the next.
        for (int due = (first.getDateTime().secsTo(point.getDateTime()) - seconds) / 20; due > 0;
             --due, seconds += 20) {
            // Shares the open distance among the due samples, in tens: 57 metres for 2 give 20,
            // then the remaining 37 give 30.
            const int step = int(way - metres) / due / 10 * 10;
            const int climb = std::clamp((int(point.getHeight()) - altitude) / due, -15, 15);
            // Changes come in even numbers: a difference of 5 gives 4, and 1 is left for later.
            const int beats = std::clamp((int(point.getPulse()) - pulse) / 2 * 2, -16, 14);
            metres += step, altitude += climb, pulse += beats;
            samples.push_back(HeartRateDump::sample(step, climb, beats));
            // Six samples cover two minutes; the exchange leaves the list empty for the next.
            if (samples.size() == 6)
                dump.addData(std::exchange(samples, {}), 24 - altitude / 100, 55 - climb);
        }
    }
    dump.finish(samples, 20 * int(samples.size()), 24 - altitude / 100);
    return dump.toFile();
}

Path *makeArea(const P2D &centre)
{
    auto *area = new PolyPath;
    for (const V2D &corner : {V2D(-520, -180),
                              {-120, -390},
                              {380, -300},
                              {560, 90},
                              {210, 380},
                              {-90, 220},
                              {-430, 290}}) {
        PathPoint point;
        point.setPosition(centre + corner);
        area->appendPoint(point, true);
    }
    area->setName("Naturschutzgebiet");
    area->setPathColor(Which::Both, green);
    area->setTransparency(Which::Only2D, 0.35f);
    area->setTransparency(Which::Only3D, 0.8f);
    area->setWidthFactor(0.7);
    return area;
}

POI *addSign(int kind2D, int kind3D, const QString &name, const P2D &grid, const ColorRGBA &color)
{
    auto *sign = new POI(kind2D, kind3D);
    sign->setGridPosition(grid);
    sign->setText(Which::Both, name);
    sign->setFrameColor(Which::Both, color);
    sign->setScaleFactor(Which::Only2D, 0.7);
    sign->setScaleFactor(Which::Only3D, 1);
    sign->setDistance(Which::Only3D, 220);
    GeoObjectManager::instance()->addObject(sign, name);
    return sign;
}

/// Gives the hike.
const Path &addObjects(const Landscape &land, const Tour &tour, const V2D &corner)
{
    const Polyline walk =
        findWalk(land, {tour.start.centre, tour.summit.position, tour.end.centre});
    const P2D summit = tour.summit.position + corner, reserve = summit + V2D(-900, 900);
    GeoObjectManager::instance()->addObject(makeArea(reserve));
    Path *hike = recordHike(land, walk, corner);
    GeoObjectManager::instance()->addObject(hike);

    for (const auto &[name, place] : {std::pair("Start", walk.front()), {"Ziel", walk.back()}})
        addSign(POI::Text2D, POI::Text3D, name, place + corner, blue)
            ->setTextColor(Which::Both, white);

    POI *photo = addSign(POI::Picture2D, POI::Picture3D, "Gipfelblick", summit, white);
    // The picture itself is written by writeExampleProject(), under the same name in the project
    // folder.
    photo->setPictureFileName("*RELATIVE*" + photoName);
    photo->setScaleFactor(Which::Only2D, 0.8);
    photo->setScaleFactor(Which::Only3D, 0.7);

    addSign(POI::Marker2D, POI::None3D, "Rastplatz", walk[walk.size() / 4] + corner, {1, 0.8, 0.1})
        ->setMarkerType(SignStyle::Triangle);

    POI *label = addSign(POI::Annotation2D, POI::None3D, "Wege nicht verlassen",
                         reserve + V2D(-430, -60), white);
    label->setScaleFactor(Which::Only2D, 0.35);
    label->setBackAlpha(Which::Only2D, 0.8f);
    return *hike;
}

QString describe(const Tour &tour)
{
    // Speaks of the resting place and the area by the names that addObjects() gives them, so both
    // have to change together.
    return QString("<h2>Von %1 nach %2</h2><p>Eine <b>aufgezeichnete Wanderung</b> über den Gipfel "
                   "<i>%3</i>, mit Zeit, Höhe, Tempo und Puls an jedem Punkt.</p><ul>"
                   "<li>Am <span style=\"color:#b07800\">Rastplatz</span> gibt es eine Bank.</li>"
                   "<li>Im <span style=\"color:#1a8c40\">Naturschutzgebiet</span> bitte auf den "
                   "Wegen bleiben.</li></ul>")
        .arg(tour.start.name, tour.end.name, tour.summit.name);
}

QImage drawPositionMark()
{
    QImage picture(64, 64, QImage::Format_ARGB32);
    picture.fill(qRgba(255, 255, 255, 0));
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    const std::pair<int, QColor> discs[] = {
        {31, {30, 110, 230, 70}}, {19, Qt::white}, {14, {30, 110, 230}}};
    // Painted from the largest to the smallest, each over the one before. Radius 31 leaves one
    // pixel free at the edge.
    for (const auto &[radius, color] : discs) {
        painter.setBrush(color);
        painter.drawEllipse(QPoint(32, 32), radius, radius);
    }
    return picture;
}

} // namespace

bool writeMarkerPictures(const QString &programFolder)
{
    const QImage hills = drawTitlePicture({}).scaledToWidth(208, Qt::SmoothTransformation);
    return hills.convertToFormat(QImage::Format_Grayscale8)
               .convertToFormat(QImage::Format_RGB32)
               .save(programFolder + "/default.jpg")
           && writeTiff(programFolder + "/gps_tex.tif", drawPositionMark());
}

bool writeExampleProject(const QString &programFolder, const P2D &corner)
{
    const QDir folder(programFolder + '/' + projectFolderName);
    const QString file = folder.filePath("Beispiel.lft");
    const QString recording = folder.filePath("Gipfelwanderung.dat");
    // With both there, nothing is touched and the user's changes stay. If one is missing, just
    // that part is made below.
    if (QFile::exists(file) && QFile::exists(recording))
        return true;
    if (!folder.mkpath("."))
        return false;

    const Landscape &land = Landscape::instance();
    const Tour tour = chooseTour(land);
    const Path &hike = addObjects(land, tour, V2D(corner));
    ProjectManager &project = *ProjectManager::instance();
    project.newProject("Gipfelwanderung");
    project.setDescription(describe(tour));
    bool isWritten = QFile::exists(recording) || writeFile(recording, dumpHeartRateMonitor(hike));
    if (!QFile::exists(file)) {
        // The photo comes first: if it can't be saved, the project file stays missing and the next
        // call tries again. The &= runs this even when the recording failed.
        isWritten &= drawTitlePicture({}).save(folder.filePath(photoName), nullptr, 90)
                     && project.saveProjectAs(file);
    }
    project.closeProject();
    return isWritten;
}

bool writeExampleTrack(const QString &programFolder, const P2D &corner)
{
    const QString file = programFolder + "/Wanderung.gpx";
    if (QFile::exists(file))
        return true; // the user may have exported over it
    const Landscape &land = Landscape::instance();
    // The same villages as in the project, but by way of startView instead of the summit.
    const Tour tour = chooseTour(land);
    return writeWatchRecording(
        file, findWalk(land, {tour.start.centre, startView, tour.end.centre}), V2D(corner));
}
