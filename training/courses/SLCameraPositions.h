#pragma once

#include <QString>
#include <vector>

/// Where the camera stands, seen from the rider.
struct CameraPosition
{
    QString name;
    double height = 0;   ///< metres
    double distance = 0; ///< metres
    double angle = 0;    ///< degrees
};

/// The camera positions between which a rider switches on a map course.
class SLCameraPositions
{
public:
    SLCameraPositions() { setDefaults(); }

    void setDefaults();
    void clear() { m_positions.clear(); }
    /// Brings the values into their ranges; a position without name, height or distance is dropped.
    void add(const QString &name, double height, double distance, double angle);

    int count() const { return int(m_positions.size()); }
    /// False outside the list.
    bool getCameraPosition(int index, QString &name, double &height, double &distance,
                           double &angle) const;
    const std::vector<CameraPosition> &positions() const { return m_positions; }

    /// Scales the riders' markers.
    double getSignFactor() const { return m_signFactor; }
    void setSignFactor(double factor) { m_signFactor = factor; }

private:
    std::vector<CameraPosition> m_positions;
    double m_signFactor = 1;
};
