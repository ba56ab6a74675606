/*
 * Keeps the list of camera positions and hands them out by index; it starts with three defaults,
 * which clear() and add() can replace.
 */
#include "training/courses/SLCameraPositions.h"

#include <algorithm>

void SLCameraPositions::setDefaults()
{
    m_positions = {{"1", 100, 300, 0}, {"2", 100, 300, 270}, {"3", 700, 1000, 45}};
    m_signFactor = 1;
}

void SLCameraPositions::add(const QString &name, double height, double distance, double angle)
{
    // Checked before the clamping, which would turn a height of 0 into 100 and so hide a missing
    // value.
    if (name.isEmpty() || height == 0 || distance == 0)
        return;
    m_positions.push_back({name, std::clamp(height, 100.0, 3000.0),
                           std::clamp(distance, 300.0, 3000.0), std::clamp(angle, 0.0, 360.0)});
}

bool SLCameraPositions::getCameraPosition(int index, QString &name, double &height,
                                          double &distance, double &angle) const
{
    if (index < 0 || index >= count())
        return false;
    const CameraPosition &position = m_positions[index];
    name = position.name;
    height = position.height;
    distance = position.distance;
    angle = position.angle;
    return true;
}
