#pragma once

#include "core/CoordManager.h"
#include "core/ProjectManager.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/PolyPath.h"
#include "geoobjects/undo/UndoStack.h"

#include <gtest/gtest.h>

/// Test positions count from here.
constexpr P2D corner(3450000, 5680000);

inline PathPoint pointAt(const V2D &place)
{
    PathPoint point;
    point.setPosition(corner + place);
    return point;
}

inline Path *makePath(const std::vector<V2D> &places, int kind = Path::Line)
{
    auto *path = new Path(kind);
    for (const V2D &place : places)
        path->appendPoint(pointAt(place));
    return path;
}

/// An empty registry and an empty undo stack, on a map in the third Gauss-Krüger zone.
struct ObjectsFixture : testing::Test
{
    QObject stackOwner;
    QUndoStack &stack = *UndoStack::instance(&stackOwner);
    GeoObjectManager &registry = *GeoObjectManager::instance();
    ProjectManager &project = *ProjectManager::instance();

    ObjectsFixture() { CoordManager::instance()->setMapSystem(CoordSystem::GaussKrueger, 3); }
    ~ObjectsFixture() override { GeoObjectManager::destroyInstance(); }

    template <class Object>
    Object &add(Object *object)
    {
        registry.addObject(object);
        return *object;
    }

    /// The names in the order of the list; fails the test when a priority is not the index.
    std::string names() const
    {
        QStringList list;
        for (const GvGeoObject *object : registry.getObjects()) {
            EXPECT_EQ(object->getPriority(), list.size());
            list << object->getName();
        }
        return list.join(", ").toStdString();
    }
};

/// Places are longitude and latitude.
inline Path *makeGeoPath(const QString &name, const std::vector<P2D> &places, int kind = Path::Line)
{
    auto *path = new Path(kind);
    path->setName(name);
    for (const P2D &place : places) {
        PathPoint point;
        point.setGeoPosition(place);
        path->appendPoint(point);
    }
    return path;
}

inline POI *makeGeoPoint(const QString &name, const P2D &place, int kind2D = POI::Text2D,
                         int kind3D = POI::Text3D)
{
    auto *point = new POI(kind2D, kind3D);
    point->setName(name);
    point->setWgs84Position(place);
    return point;
}

/// Longitude and latitude of the sign, or of each point of the line: "9.5/48.25 9.6/48.3".
inline std::string placesOf(const GvGeoObject *object, int digits = 8)
{
    QStringList places;
    const auto add = [&](const P2D &p) {
        places << QString::asprintf("%.*g/%.*g", digits, p.x, digits, p.y);
    };
    if (const auto *sign = dynamic_cast<const POI *>(object)) {
        add(sign->getPosition());
    } else {
        for (const auto &point : static_cast<const Path *>(object)->getPoints())
            add(point->getGeoPosition());
    }
    return places.join(' ').toStdString();
}
