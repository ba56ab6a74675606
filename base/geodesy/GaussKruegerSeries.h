#pragma once

struct Ellipsoid;

/// The transverse Mercator projection of the national grids, as the classical series in the second
/// eccentricity. Good to a fraction of a millimetre within 3.5 degrees of the central meridian.
/// Angles in radians, lengths in metres, without scale factor and false origin.
class GaussKruegerSeries
{
public:
    explicit GaussKruegerSeries(const Ellipsoid &ellipsoid);

    /// \a longitude is counted from the central meridian; x goes north, y east.
    void forward(double latitude, double longitude, double &x, double &y) const;
    void inverse(double x, double y, double &latitude, double &longitude) const;

private:
    double meridianArc(double latitude) const;

    double m_secondEccentricity2; ///< squared
    double m_polarRadius;
    double m_arc[4];       ///< meridian arc: factors of latitude, sin 2, sin 4, sin 6 latitude
    double m_footpoint[3]; ///< footpoint latitude: of sin 2, sin 4, sin 6
};
