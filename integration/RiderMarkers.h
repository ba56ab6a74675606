#pragma once

#include "base/algebra/Vector.h"

#include <QString>
#include <memory>
#include <vector>

class POI;

/// Where the riders are: for each a picture on the 2D map, and a picture and a name over the 3D
/// terrain. They are hidden at first and stand in the object registry as long as this lives; the
/// caller tells the registry's listeners. A rider outside the list is passed over.
class RiderMarkers
{
public:
    static constexpr int riderCount = 11; ///< the last is a pale likeness of the first

    struct LeaveRegistry
    {
        void operator()(POI *marker) const;
    };
    using Marker = std::unique_ptr<POI, LeaveRegistry>;
    struct DriverPOI
    {
        Marker marker2D, picture3D, label3D;
    };

    /// The pictures lie in "Media/" of \a installFolder.
    explicit RiderMarkers(const QString &installFolder);

    void setPosition(const P2D &grid, int rider); ///< and shows his markers
    void setName(const QString &name, int rider);
    /// Of all 3D signs; \a distance is the height of the pictures above the ground.
    void setSize(double size, double distance);
    void hideAll();

    const std::vector<DriverPOI> &getRiders() const { return m_riders; }

private:
    std::vector<DriverPOI> m_riders;
    double m_size = 0, m_distance = 0; ///< as last set: every step of a training repeats them
};
