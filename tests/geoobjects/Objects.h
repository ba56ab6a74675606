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
