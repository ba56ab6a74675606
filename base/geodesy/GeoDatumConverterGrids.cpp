/*
 * Turns latitude and longitude into the plane coordinates of the national grids and back. The
 * German, Austrian, Luxembourg and UTM grids share one transverse Mercator implementation and
 * differ in meridian, false origin and scale, which small factory functions fill in for each call.
 * The French grid is a cone computed from the chosen ellipsoid, the Swiss one a double projection
 * with fixed constants that ignores the datum pair. No datum shift happens here: the angles must
 * already belong to the ellipsoid whose slot, 0 or 1, the caller names. The member functions read
 * m_pair and change nothing but their outputs.
 */
#include "base/geodesy/GaussKruegerSeries.h"
#include "base/geodesy/GeoDatumConverter.h"

// The projections of the national grids.

namespace {

const double degreesPerRadian = 180 / M_PI;

// The central meridian is drawn 0.4 per mille too short, which spreads the distortion over the
// width of a zone.
constexpr double utmScale = 0.9996;

constexpr double lurefMeridian = 6.166666666666667; ///< 6 degrees 10 minutes
constexpr double lurefFalseEasting = 80000;
// Comes to -5422420. A point on the meridian at 49 degrees 50 minutes has x = 5522420 and so gets
// the northing 100000.
constexpr double lurefFalseNorthing = 100000 - 5522420; ///< less the arc to 49 degrees 50 minutes

// Takes the leading 5000 kilometres off the distance from the equator: 5300000 becomes 300000.
constexpr double bmnFalseNorthing = -5000000;

/// A transverse Mercator grid on an ellipsoid.
struct TransverseMercatorGrid
{
    Ellipsoid ellipsoid;
    // The meridian is in degrees, the false origin in metres after scaling.
    double centralMeridian, falseEasting, falseNorthing, scale;

    // The series counts x to the north and y to the east, so the easting comes from y. The
    // longitude difference is not wrapped at 180 degrees; longitude and meridian must be given on
    // the same turn.
    int forward(double latitude, double longitude, double *easting, double *northing) const
    {
        double x = 0, y = 0;
        GaussKruegerSeries(ellipsoid).forward(
            latitude / degreesPerRadian, (longitude - centralMeridian) / degreesPerRadian, x, y);
        *easting = scale * y + falseEasting;
        *northing = scale * x + falseNorthing;
        return 0;
    }

    // Undoes forward in reverse order: first the false origin, then the scale. The meridian is
    // added after the change to degrees, because the series knows only the difference from it.
    int inverse(double easting, double northing, double *latitude, double *longitude) const
    {
        double phi = 0, lambda = 0;
        GaussKruegerSeries(ellipsoid).inverse((northing - falseNorthing) / scale,
                                              (easting - falseEasting) / scale, phi, lambda);
        *latitude = phi * degreesPerRadian;
        *longitude = lambda * degreesPerRadian + centralMeridian;
        return 0;
    }
};

TransverseMercatorGrid utmGrid(const Ellipsoid &ellipsoid, int centralMeridian)
{
    // The meridian 9 gives 12 / 6 + 30 = 32 and the false easting 32500000; -177 gives -29 + 30 =
    // 1. UTM meridians make the division exact. With the false northing 0, points south of the
    // equator get negative northings.
    const int zone = (centralMeridian + 3) / 6 + 30;
    return {ellipsoid, double(centralMeridian), 500000 + zone * 1e6, 0, utmScale};
}

TransverseMercatorGrid gaussKruegerGrid(const Ellipsoid &ellipsoid, int centralMeridian)
{
    // Meridians are multiples of 3 degrees: 9 gives zone 3 and the false easting 3500000.
    const int zone = centralMeridian / 3;
    return {ellipsoid, double(centralMeridian), 500000 + zone * 1e6, 0, 1};
}

TransverseMercatorGrid lurefGrid(const Ellipsoid &ellipsoid)
{
    return {ellipsoid, lurefMeridian, lurefFalseEasting, lurefFalseNorthing, 1};
}

/// The Austrian strips M28, M31 and M34, named after their meridians east of Ferro.
TransverseMercatorGrid bmnGrid(const Ellipsoid &ellipsoid, double centralMeridian)
{
    // Compared with a tolerance of 0.1 degrees, since thirds of a degree arrive rounded in
    // different ways. A value near neither 13.333 nor 16.333 counts as the western strip. The
    // projection still uses the meridian exactly as passed.
    const double falseEasting = std::abs(centralMeridian - 13.333) < 0.1   ? 450000
                                : std::abs(centralMeridian - 16.333) < 0.1 ? 750000
                                                                           : 150000;
    return {ellipsoid, centralMeridian, falseEasting, bmnFalseNorthing, 1};
}

/// ln tan of 45 degrees plus half the latitude: the latitude on a Mercator map of the sphere.
double mercatorLatitude(double latitude)
{
    // The equator gives 0. The value grows without bound towards the poles, so the latitude must
    // lie strictly between -90 and 90 degrees, here in radians.
    return std::log(std::tan(M_PI / 4 + latitude / 2));
}

double fromMercatorLatitude(double y)
{
    return 2 * (std::atan(std::exp(y)) - M_PI / 4);
}

/// The same on an ellipsoid with the eccentricity \a e.
double isometricLatitude(double latitude, double e)
{
    // The second term is the correction for the flattening; with e = 0 it vanishes and the
    // spherical value remains.
    return mercatorLatitude(latitude) - e * std::atanh(e * std::sin(latitude));
}

// There is no closed formula, so the latitude is found by repeated substitution. The spherical
// answer is the start; the correction is then computed from the latest latitude and added to y.
double fromIsometricLatitude(double y, double e)
{
    double latitude = fromMercatorLatitude(y);
    // The error shrinks by at least the factor e squared, about 0.0067 for the earth, so eight
    // rounds reach the limit of double. The fixed count makes a test for convergence unnecessary.
    for (int i = 0; i < 8; ++i) // each step adds two digits
        latitude = fromMercatorLatitude(y + e * std::atanh(e * std::sin(latitude)));
    return latitude;
}

/// The Swiss grid: the Bessel ellipsoid on a sphere, the sphere on an oblique cylinder.
struct Ch1903Projection
{
    // The members are initialised in the order of their declaration and later ones use earlier
    // ones. Moving one up would make it read values that are not set yet.
    double eccentricity2 = 0.006674372230614, secondEccentricity2 = 0.006719218797970594;
    double e = std::sqrt(eccentricity2);
    // The origin of the grid, 46 degrees 57 minutes 8.66 seconds north and 7 degrees 26 minutes
    // 22.5 seconds east.
    double originLatitude = 46.95240555555556 / degreesPerRadian;
    double originLongitude = 7.439583333333333 / degreesPerRadian;
    // The mean radius of curvature at the origin, about 6378.8 kilometres: the sphere that fits
    // the ellipsoid best there. The semi-major axis is written out because the static functions
    // have no datum pair to read.
    double radius = std::sqrt(1 - eccentricity2) * 6377397.155
                    / (1 - eccentricity2 * std::pow(std::sin(originLatitude), 2));
    // Stretches longitudes on the way to the sphere, by about 0.07 percent, so that the scale
    // stays close to 1 around the origin.
    double alpha = std::sqrt(1 + secondEccentricity2 * std::pow(std::cos(originLatitude), 4));
    double sphereOrigin = std::asin(std::sin(originLatitude) / alpha);
    // Chosen so that the origin's latitude on the ellipsoid lands exactly on sphereOrigin.
    double constant = mercatorLatitude(sphereOrigin) - alpha * isometricLatitude(originLatitude, e);
};

constexpr double ch1903FalseEasting = 600000, ch1903FalseNorthing = 200000;

/// The French grid: a Lambert cone through two parallels.
struct LambertProjection
{
    static constexpr double originLongitude = 2.337229;
    static constexpr double falseEasting = 600015, falseNorthing = 2200000;
    // Stands in the scale, in radius and in latitudeOf. Replacing it with a more exact value in
    // one place would break the round trip; replacing it everywhere would alter the grid values
    // slightly.
    static constexpr double euler = 2.718281828; ///< with the digits that the grid values rest on

    double e, coneConstant, scale, originRadius;

    // The order counts: scale needs coneConstant, and radius() reads both of them before
    // originRadius can be set.
    explicit LambertProjection(const Ellipsoid &ellipsoid)
        : e(std::sqrt(ellipsoid.flattening * (2 - ellipsoid.flattening)))
    {
        const double south = 45.8989189 / degreesPerRadian, north = 47.6960144 / degreesPerRadian;
        // The ratio of the parallels' radii fixes how far the cone opens, so that both parallels
        // keep their true length. It is also the factor from a longitude difference to the angle
        // on the unrolled cone.
        coneConstant = std::log(parallelRadius(south) / parallelRadius(north))
                       / (isometricLatitude(north, e) - isometricLatitude(south, e));
        // Makes radius(south) equal to the true radius of that parallel divided by coneConstant,
        // so an arc on the map is as long as on the ellipsoid.
        scale = ellipsoid.semiMajorAxis * parallelRadius(south) / coneConstant
                * std::pow(euler, coneConstant * isometricLatitude(south, e));
        // The radius for 46.8 degrees, the latitude that gets the northing 2200000.
        originRadius = radius(46.8 / degreesPerRadian);
    }

    // For a semi-major axis of 1; the constructor multiplies by the real one.
    double parallelRadius(double latitude) const
    {
        return std::cos(latitude) / std::sqrt(1 - std::pow(e * std::sin(latitude), 2));
    }

    /// Of the circle that a latitude becomes on the unrolled cone.
    double radius(double latitude) const
    {
        return scale * std::pow(euler, -coneConstant * isometricLatitude(latitude, e));
    }

    // Solves radius() for the latitude. Dividing by the logarithm of euler cancels the shortened
    // constant. The radius must be greater than 0.
    double latitudeOf(double circleRadius) const
    {
        return fromIsometricLatitude(
            std::log(scale / circleRadius) / std::log(euler) / coneConstant, e);
    }
};

} // namespace

int GeoDatumConverter::geographicToUtmGrid(int centralMeridian, double latitude, double longitude,
                                           double *easting, double *northing, int ellipsoid) const
{
    return utmGrid(m_pair.ellipsoid[ellipsoid], centralMeridian)
        .forward(latitude, longitude, easting, northing);
}

int GeoDatumConverter::geographicToUtmGridAutoZone(double latitude, double longitude,
                                                   double *easting, double *northing,
                                                   int ellipsoid) const
{
    // Longitude 9 gives floor(32.5) = 32 and the meridian 6 * 32 - 183 = 9. A longitude on a zone
    // limit, such as 6, belongs to the eastern zone. The special zones of Norway and Svalbard are
    // not considered.
    const int zone = int(std::floor(longitude / 6 + 31));
    return geographicToUtmGrid(6 * zone - 183, latitude, longitude, easting, northing, ellipsoid);
}

int GeoDatumConverter::utmGridToGeographic(int centralMeridian, double easting, double northing,
                                           double *latitude, double *longitude, int ellipsoid) const
{
    TransverseMercatorGrid grid = utmGrid(m_pair.ellipsoid[ellipsoid], centralMeridian);
    // Even zone 1 puts eastings above a million, so a smaller one carries no zone number. 32500000
    // and 500000 both mean the meridian 9 when that meridian is passed.
    if (easting < 1e6)
        grid.falseEasting = 500000;
    return grid.inverse(easting, northing, latitude, longitude);
}

int GeoDatumConverter::geographicToGaussKruegerGrid(int centralMeridian, double latitude,
                                                    double longitude, double *easting,
                                                    double *northing, int ellipsoid) const
{
    return gaussKruegerGrid(m_pair.ellipsoid[ellipsoid], centralMeridian)
        .forward(latitude, longitude, easting, northing);
}

int GeoDatumConverter::geographicToGaussKruegerGridAutoZone(double latitude, double longitude,
                                                            double *easting, double *northing,
                                                            int ellipsoid) const
{
    // Rounds to the nearest multiple of 3 degrees: 10.4 gives zone 3, 10.5 already zone 4. floor
    // keeps this right west of Greenwich too, where a plain cast would round towards zero: -2
    // gives -1, not 0.
    const int zone = int(std::floor((longitude + 1.5) / 3));
    return geographicToGaussKruegerGrid(3 * zone, latitude, longitude, easting, northing,
                                        ellipsoid);
}

// Unlike the UTM version this expects the zone number in the easting, and it must agree with the
// meridian.
int GeoDatumConverter::gaussKruegerGridToGeographic(int centralMeridian, double easting,
                                                    double northing, double *latitude,
                                                    double *longitude, int ellipsoid) const
{
    return gaussKruegerGrid(m_pair.ellipsoid[ellipsoid], centralMeridian)
        .inverse(easting, northing, latitude, longitude);
}

int GeoDatumConverter::geographicToLurefGrid(double latitude, double longitude, double *easting,
                                             double *northing, int ellipsoid) const
{
    return lurefGrid(m_pair.ellipsoid[ellipsoid]).forward(latitude, longitude, easting, northing);
}

int GeoDatumConverter::lurefGridToGeographic(double easting, double northing, double *latitude,
                                             double *longitude, int ellipsoid) const
{
    return lurefGrid(m_pair.ellipsoid[ellipsoid]).inverse(easting, northing, latitude, longitude);
}

int GeoDatumConverter::geographicToBmnGrid(double centralMeridian, double latitude,
                                           double longitude, double *easting, double *northing,
                                           int ellipsoid) const
{
    return bmnGrid(m_pair.ellipsoid[ellipsoid], centralMeridian)
        .forward(latitude, longitude, easting, northing);
}

int GeoDatumConverter::bmnGridToGeographic(double centralMeridian, double easting, double northing,
                                           double *latitude, double *longitude, int ellipsoid) const
{
    return bmnGrid(m_pair.ellipsoid[ellipsoid], centralMeridian)
        .inverse(easting, northing, latitude, longitude);
}

int GeoDatumConverter::geographicToLambertGrid(double latitude, double longitude, double *easting,
                                               double *northing, int ellipsoid) const
{
    const LambertProjection cone(m_pair.ellipsoid[ellipsoid]);
    const double radius = cone.radius(latitude / degreesPerRadian);
    const double angle = cone.coneConstant * (longitude - cone.originLongitude) / degreesPerRadian;
    *easting = cone.falseEasting + radius * std::sin(angle);
    *northing = cone.falseNorthing + cone.originRadius - radius * std::cos(angle);
    return 0;
}

int GeoDatumConverter::lambertGridToGeographic(double easting, double northing, double *latitude,
                                               double *longitude, int ellipsoid) const
{
    const LambertProjection cone(m_pair.ellipsoid[ellipsoid]);
    const double east = easting - cone.falseEasting;
    // The distance south of the cone's tip, positive throughout the area of the grid. Together
    // with east it restores the radius and the angle, and being positive it lets a plain atan
    // suffice.
    const double south = cone.originRadius - (northing - cone.falseNorthing);
    *latitude = cone.latitudeOf(std::hypot(east, south)) * degreesPerRadian;
    *longitude =
        cone.originLongitude + std::atan(east / south) / cone.coneConstant * degreesPerRadian;
    return 0;
}

int GeoDatumConverter::geographicToCh1903Grid(double latitude, double longitude, double *y,
                                              double *x)
{
    // Built once, at the first call, and shared afterwards, as its constants do not depend on the
    // arguments.
    static const Ch1903Projection swiss;
    // The first projection: b and l are latitude and longitude on the sphere, l counted from the
    // origin.
    const double b = fromMercatorLatitude(
        swiss.alpha * isometricLatitude(latitude / degreesPerRadian, swiss.e) + swiss.constant);
    const double l = swiss.alpha * (longitude / degreesPerRadian - swiss.originLongitude);
    const double sineOrigin = std::sin(swiss.sphereOrigin),
                 cosineOrigin = std::cos(swiss.sphereOrigin);

    // The second one: the sphere is turned until the origin lies on the equator of the oblique
    // cylinder. There both oblique angles are 0, so the origin gets y = 600000 and x = 200000.
    const double obliqueLongitude =
        std::atan(std::sin(l) / (sineOrigin * std::tan(b) + cosineOrigin * std::cos(l)));
    const double sineLatitude = cosineOrigin * std::sin(b) - sineOrigin * std::cos(b) * std::cos(l);
    *y = swiss.radius * obliqueLongitude + ch1903FalseEasting;
    // At the oblique pole the northing would be infinite. Rounding can also carry the sine just
    // past 1, where atanh is undefined, hence the comparison with >=. y has been written by then.
    if (std::abs(sineLatitude) >= 1) {
        *x = 0;
        return 1;
    }
    *x = swiss.radius * std::atanh(sineLatitude) + ch1903FalseNorthing;
    return 0;
}

int GeoDatumConverter::ch1903GridToGeographic(double y, double x, double *latitude,
                                              double *longitude)
{
    static const Ch1903Projection swiss;
    const double obliqueLongitude = (y - ch1903FalseEasting) / swiss.radius;
    // Reverses the atanh of the sine, which is the same function as mercatorLatitude written
    // differently.
    const double obliqueLatitude = fromMercatorLatitude((x - ch1903FalseNorthing) / swiss.radius);
    const double sineOrigin = std::sin(swiss.sphereOrigin),
                 cosineOrigin = std::cos(swiss.sphereOrigin);

    // Turns the sphere back from the oblique position, with the signs of the sphereOrigin terms
    // opposite to those in geographicToCh1903Grid.
    const double b =
        std::asin(cosineOrigin * std::sin(obliqueLatitude)
                  + sineOrigin * std::cos(obliqueLatitude) * std::cos(obliqueLongitude));
    const double l = std::atan(
        std::sin(obliqueLongitude)
        / (cosineOrigin * std::cos(obliqueLongitude) - sineOrigin * std::tan(obliqueLatitude)));

    // Takes off constant first and then alpha, the reverse of the forward step, before the
    // iteration returns to the ellipsoid.
    const double isometric = (mercatorLatitude(b) - swiss.constant) / swiss.alpha;
    *latitude = fromIsometricLatitude(isometric, swiss.e) * degreesPerRadian;
    *longitude = (swiss.originLongitude + l / swiss.alpha) * degreesPerRadian;
    return 0;
}
