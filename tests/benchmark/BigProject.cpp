/*
 * Fills the global object registry with signs, plain lines and one long recorded track, all placed
 * by the same random generator. Its fixed seed repeats the sequence from run to run, so that
 * measurements can be compared. A change in the order of the calls moves everything drawn after
 * it.
 */
#include "BigProject.h"

#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"

#include <random>

namespace {

// Keeps 2 % of the width and height free along each border.
P2D somewhereIn(const BBox2D &area, std::mt19937 &random)
{
    std::uniform_real_distribution<double> share(0.02, 0.98);
    return area.min + V2D(share(random) * area.width(), share(random) * area.height());
}

/// Wanders in steps of five metres and turns back at the border.
Path *wander(const BBox2D &area, int count, bool isRecorded, std::mt19937 &random)
{
    std::normal_distribution<double> turn(0, 0.12);
    const QDateTime start({2024, 6, 15}, {9, 30});
    auto *path = new Path;
    P2D position = somewhereIn(area, random);
    // The spread of 12 radians covers several full turns, so paths set out in practically any
    // direction.
    double heading = 100 * turn(random);
    for (int i = 0; i < count; ++i) {
        // Outside the area each step turns by a full radian until the path is back, so a few
        // points may lie beyond the border.
        heading += area.contains(position) ? turn(random) : 1;
        position = position + V2D(std::cos(heading), std::sin(heading)) * 5;
        PathPoint point;
        point.setPosition(position);
        if (isRecorded) {
            // One point per second at five metres a step agrees with the speed set below.
            point.setDateTime(start.addSecs(i));
            point.setHeight(300 + i % 200);
            point.setSpeed(5);
            point.setPulse(110 + i % 40);
        }
        path->appendPoint(point);
    }
    return path;
}

} // namespace

Path *addBigProject(const BBox2D &area, int density)
{
    // Picked by i % 5; text signs stand here twice and so make up two fifths.
    const std::pair<int, int> kinds[] = {{POI::Text2D, POI::Text3D},
                                         {POI::Picture2D, POI::Picture3D},
                                         {POI::Text2D, POI::Text3D},
                                         {POI::Marker2D, POI::None3D},
                                         {POI::Annotation2D, POI::None3D}};
    GeoObjectManager &registry = *GeoObjectManager::instance();
    std::mt19937 random(1);
    for (int i = 0; i < 1000; ++i) {
        auto *sign = new POI(kinds[i % 5].first, kinds[i % 5].second);
        sign->setGridPosition(somewhereIn(area, random));
        sign->setText(Which::Both, QString("Ort %1").arg(i));
        registry.addObject(sign);
    }
    for (int i = 0; i < 100; ++i)
        registry.addObject(wander(area, 1000 * density, false, random));
    Path *track = wander(area, 100'000 * density, true, random);
    registry.addObject(track);
    return track;
}
