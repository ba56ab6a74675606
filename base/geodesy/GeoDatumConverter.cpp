/*
 * Moves latitude and longitude from one ellipsoid to another by way of earth-centred coordinates
 * and chains that shift with the grid projections. A set function fills m_pair, the state that the
 * converters share; slot 0 is the side a position comes from, slot 1 the side it goes to. A
 * converter to a grid shifts first and then projects on slot 1, though the Swiss grid brings its
 * own ellipsoid; a converter from a grid unprojects on slot 0 and shifts afterwards. The pair
 * therefore has to match the direction before a converter runs: setDhdnToWgs84 for
 * gaussKruegerToWgs84, setWgs84ToDhdn for the way back.
 */
#include "base/geodesy/GeoDatumConverter.h"

namespace {

// About 57.29578. Dividing by it gives radians, multiplying gives degrees; the public angles are
// degrees, the trigonometric functions need radians.
const double degreesPerRadian = 180 / M_PI;

// WGS 84 comes with two flattenings, Bessel's too: one where a pair shifts to or from the
// ellipsoid, one elsewhere. Stored positions were computed with exactly these values.
constexpr Ellipsoid wgs84{6378137, 0.003352810681182319};
// Its semi-minor axis differs from that of wgs84 by about 0.14 millimetres. That is invisible on a
// map but changes the last digits of a result, so the two must not be merged.
constexpr Ellipsoid wgs84Unshifted{6378137, 0.003352810703192862};
constexpr Ellipsoid bessel{6377397.155, 0.0033427731816160996};
// About half a millimetre in the semi-minor axis away from bessel. Shifts from WGS84 end on this
// one and shifts to WGS84 start from bessel.
constexpr Ellipsoid besselFromWgs84{6377397.155, 0.0033427731017210533};
constexpr Ellipsoid krassowsky{6378245, 0.003352329869259135};
constexpr Ellipsoid hayford{6378388, 0.003367003367003367};
constexpr Ellipsoid clarke{6378249.2, 0.003407561378699334};
// Flattening 0 makes both eccentricities 0, which turns the formulas below into the plain
// spherical ones without a special case.
constexpr Ellipsoid sphere{6378137, 0};
constexpr Ellipsoid clarkeSphere{6378249.2, 0};

// Lies at 6 degrees 10 minutes east, the central meridian of the Luxembourg grid. Turning and
// scaling about a point inside the country, not about the earth's centre, moves that point by the
// translation alone.
constexpr V3D lurefRotationPoint{4098647.674, 442843.139, 4851251.093};

// The factor 1 has to be written out: DatumPair starts with scale 0, which would pull every point
// into the earth's centre. Even without a shift the angles change when the two ellipsoids differ.
constexpr DatumPair withoutShift(const Ellipsoid &source, const Ellipsoid &destination)
{
    return {{source, destination}, {}, {}, 1, {}};
}

} // namespace

// The point in space stays, its latitude is measured anew: 45 degrees on the sphere becomes about
// 45.19 degrees on WGS84, the longitude is kept.
void GeoDatumConverter::setSphereToWgs84()
{
    m_pair = withoutShift(sphere, wgs84Unshifted);
}
void GeoDatumConverter::setSphereToSphere()
{
    m_pair = withoutShift(sphere, sphere);
}
void GeoDatumConverter::setWgs84ToSphere()
{
    m_pair = withoutShift(wgs84Unshifted, sphere);
}
void GeoDatumConverter::setDhdnToDhdn()
{
    m_pair = withoutShift(bessel, bessel);
}
void GeoDatumConverter::setKrassowskyToKrassowsky()
{
    m_pair = withoutShift(krassowsky, krassowsky);
}
void GeoDatumConverter::setHayfordToHayford()
{
    m_pair = withoutShift(hayford, hayford);
}
void GeoDatumConverter::setWgs84ToWgs84()
{
    m_pair = withoutShift(wgs84Unshifted, wgs84Unshifted);
}
void GeoDatumConverter::setClarkeToClarke()
{
    m_pair = withoutShift(clarkeSphere, clarkeSphere);
}

// The rotations are about -1.04, -0.35 and 3.08 arc seconds. The scale adds 8.3 millimetres per
// kilometre, some 53 metres on the earth's radius, so translation, rotation and scale belong
// together and cannot be exchanged singly.
void GeoDatumConverter::setDhdnToWgs84()
{
    m_pair = {{bessel, wgs84},
              {582, 105, 414},
              {-5.0420623e-06, -1.69685e-06, 1.4932e-05},
              1.0000083,
              {}};
}

// Reverses setDhdnToWgs84 by changing the signs and taking 1 - 0.0000083 as scale. This holds to
// first order: shifting there and back leaves an offset on the order of a centimetre.
void GeoDatumConverter::setWgs84ToDhdn()
{
    m_pair = {{wgs84, besselFromWgs84},
              {-582, -105, -414},
              {5.0420623e-06, 1.69685e-06, -1.4932e-05},
              0.9999917,
              {}};
}

void GeoDatumConverter::setPulkovoToWgs84()
{
    m_pair = {{krassowsky, wgs84},
              {24, -123, -94},
              {6.3025778e-07, 1.2120342e-06, -9.696274e-08},
              1.0000011,
              {}};
}

// A pure translation: the empty rotation and the factor 1 reduce the transform to an addition, so
// setWgs84ToNtf reverses it by the signs alone.
void GeoDatumConverter::setNtfToWgs84()
{
    m_pair = {{clarke, wgs84}, {-168, -60, 320}, {}, 1, {}};
}

void GeoDatumConverter::setWgs84ToNtf()
{
    m_pair = {{wgs84, clarke}, {168, 60, -320}, {}, 1, {}};
}

// Both directions use the same rotation point. With it the translation is the movement at that
// point; these three numbers would be wrong for a rotation about the earth's centre.
void GeoDatumConverter::setWgs84ToLuref()
{
    m_pair = {{wgs84, hayford},
              {265.983, -76.918, -20.185},
              {-1.9872512788679882e-06, -1.422055489430491e-05, 1.3032276561905436e-05},
              0.99999957,
              lurefRotationPoint};
}

void GeoDatumConverter::setLurefToWgs84()
{
    m_pair = {{hayford, wgs84},
              {-265.983, 76.918, 20.185},
              {1.9872512788679882e-06, 1.422055489430491e-05, -1.3032276561905436e-05},
              1.00000043,
              lurefRotationPoint};
}

// The rotations, about -5.14, -1.47 and -5.30 arc seconds, follow the coordinate frame convention
// that helmertTransform applies. Values published for the position vector convention need the
// opposite signs.
void GeoDatumConverter::setMgiToWgs84()
{
    m_pair = {{bessel, wgs84},
              {577.326, 90.129, 463.919},
              {-2.4902880319033144e-05, -7.147124857713106e-06, -2.568077635917382e-05},
              1.0000024232,
              {}};
}

void GeoDatumConverter::setWgs84ToMgi()
{
    m_pair = {{wgs84, besselFromWgs84},
              {-577.326, -90.129, -463.92},
              {2.4902880319033144e-05, 7.147124857713106e-06, 2.568077635917382e-05},
              0.999997577,
              {}};
}

void GeoDatumConverter::setCh1903ToWgs84()
{
    m_pair = {{bessel, wgs84}, {674.374, 15.056, 405.346}, {}, 1, {}};
}

// The destination ellipsoid serves the shift only; the Swiss projection that follows has Bessel
// constants of its own.
void GeoDatumConverter::setWgs84ToCh1903()
{
    m_pair = {{wgs84, besselFromWgs84}, {-674.374, -15.056, -405.346}, {}, 1, {}};
}

// Puts the point on the surface of the ellipsoid, at height 0. For latitude 0 and longitude 90 the
// result is (0, a, 0), for latitude 90 it is (0, 0, b), up to rounding. The index must be 0 or 1.
int GeoDatumConverter::geodeticToGeocentric(double latitude, double longitude, double *x, double *y,
                                            double *z, int ellipsoid) const
{
    const auto [a, flattening] = m_pair.ellipsoid[ellipsoid];
    const double b = a * (1 - flattening), phi = latitude / degreesPerRadian,
                 lambda = longitude / degreesPerRadian;
    const double secondEccentricity2 = (a * a - b * b) / (b * b), cosine = std::cos(phi);
    // The radius of curvature across the meridian, from the surface along the normal to the
    // earth's axis. It grows from a at the equator to a * a / b at the poles; z needs the factor
    // (b / a) squared because the normal misses the centre.
    const double n = a * a / b / std::sqrt(1 + secondEccentricity2 * cosine * cosine);
    *x = n * cosine * std::cos(lambda);
    *y = n * cosine * std::sin(lambda);
    *z = (b / a) * (b / a) * n * std::sin(phi);
    return 0;
}

// Seven parameters: rotate and scale about the rotation point, then translate. The coordinates
// come in by value and are written at the end, so the outputs may be the caller's own input
// variables, as in changeDatum.
int GeoDatumConverter::helmertTransform(double x, double y, double z, double *xOut, double *yOut,
                                        double *zOut) const
{
    const V3D &centre = m_pair.rotationPoint, &r = m_pair.rotation;
    const V3D d = V3D(x, y, z) - centre;
    // The rotation matrix for small angles, with the angle for its sine and 1 for its cosine. For
    // the few arc seconds of the pairs above the error stays in the millimetres; larger angles
    // would need the full matrix.
    const V3D rotated(d.x + r.z * d.y - r.y * d.z, -r.z * d.x + d.y + r.x * d.z,
                      r.y * d.x - r.x * d.y + d.z);
    // The scale acts on the offset from the rotation point but not on the translation. The point
    // itself has offset 0 and ends at centre + translation.
    const V3D shifted = m_pair.translation + centre + m_pair.scale * rotated;
    *xOut = shifted.x;
    *yOut = shifted.y;
    *zOut = shifted.z;
    return 0;
}

// Bowring's formula gives the latitude in one step, without iteration, which is accurate for
// points near the surface. The height above the ellipsoid is not returned.
int GeoDatumConverter::geocentricToGeodetic(double x, double y, double z, double *latitude,
                                            double *longitude, int ellipsoid) const
{
    const auto [a, flattening] = m_pair.ellipsoid[ellipsoid];
    const double b = a * (1 - flattening), eccentricity2 = (a * a - b * b) / (a * a),
                 secondEccentricity2 = (a * a - b * b) / (b * b);
    // p is the distance from the earth's axis, theta an estimate of the reduced latitude. atan2
    // copes with p = 0 at the poles, where a quotient would divide by zero.
    const double p = std::hypot(x, y), theta = std::atan2(a * z, p * b);
    const double sine = std::sin(theta), cosine = std::cos(theta);
    *latitude = degreesPerRadian
                * std::atan2(z + secondEccentricity2 * b * sine * sine * sine,
                             p - eccentricity2 * a * cosine * cosine * cosine);
    *longitude = degreesPerRadian * std::atan2(y, x);
    return 0;
}

// Height 0 goes in and the height that comes out is dropped, since the grids have none. Both
// pointers must hold a position in degrees on ellipsoid 0; they are overwritten.
void GeoDatumConverter::changeDatum(double *latitude, double *longitude) const
{
    double x = 0, y = 0, z = 0;
    geodeticToGeocentric(*latitude, *longitude, &x, &y, &z, 0);
    helmertTransform(x, y, z, &x, &y, &z);
    geocentricToGeodetic(x, y, z, latitude, longitude, 1);
}

// The angles are copies, so the shift in place leaves the caller's values alone. For a point on
// the meridian 9 the easting is 3500000: zone 3 in front, then 500000.
int GeoDatumConverter::wgs84ToGaussKrueger(int centralMeridian, double latitude, double longitude,
                                           double *easting, double *northing) const
{
    changeDatum(&latitude, &longitude);
    return geographicToGaussKruegerGrid(centralMeridian, latitude, longitude, easting, northing, 1);
}

// The outputs serve as working storage: they first hold the position on ellipsoid 0, which
// changeDatum then replaces. Shifting before unprojecting would have no angles to work on.
int GeoDatumConverter::gaussKruegerToWgs84(int centralMeridian, double easting, double northing,
                                           double *latitude, double *longitude) const
{
    gaussKruegerGridToGeographic(centralMeridian, easting, northing, latitude, longitude, 0);
    changeDatum(latitude, longitude);
    return 0;
}

int GeoDatumConverter::wgs84ToUtm(int centralMeridian, double latitude, double longitude,
                                  double *easting, double *northing) const
{
    changeDatum(&latitude, &longitude);
    return geographicToUtmGrid(centralMeridian, latitude, longitude, easting, northing, 1);
}

int GeoDatumConverter::utmToWgs84(int centralMeridian, double easting, double northing,
                                  double *latitude, double *longitude) const
{
    utmGridToGeographic(centralMeridian, easting, northing, latitude, longitude, 0);
    changeDatum(latitude, longitude);
    return 0;
}

int GeoDatumConverter::wgs84ToLuref(double latitude, double longitude, double *easting,
                                    double *northing) const
{
    changeDatum(&latitude, &longitude);
    return geographicToLurefGrid(latitude, longitude, easting, northing, 1);
}

int GeoDatumConverter::lurefToWgs84(double easting, double northing, double *latitude,
                                    double *longitude) const
{
    lurefGridToGeographic(easting, northing, latitude, longitude, 0);
    changeDatum(latitude, longitude);
    return 0;
}

// Note the order of the outputs: y is the easting, x the northing.
int GeoDatumConverter::wgs84ToCh1903(double latitude, double longitude, double *y, double *x) const
{
    changeDatum(&latitude, &longitude);
    geographicToCh1903Grid(latitude, longitude, y, x);
    return 0;
}

int GeoDatumConverter::ch1903ToWgs84(double y, double x, double *latitude, double *longitude) const
{
    ch1903GridToGeographic(y, x, latitude, longitude);
    changeDatum(latitude, longitude);
    return 0;
}

// Takes the nearest of the three Austrian meridians. The limits lie 1.5 degrees from each
// neighbour, and a longitude exactly on one goes to the middle strip: 11.5 gives 10.333, 14 gives
// 13.333, 16.37 gives 16.333. The choice is made on the WGS84 longitude, before the shift.
int GeoDatumConverter::wgs84ToBmn(double latitude, double longitude, double *easting,
                                  double *northing) const
{
    const double centralMeridian = longitude < 11.833333333333334   ? 10.333333333333334
                                   : longitude > 14.833333333333334 ? 16.333333333333332
                                                                    : 13.333333333333334;
    return wgs84ToBmnAtMeridian(centralMeridian, latitude, longitude, easting, northing);
}

int GeoDatumConverter::wgs84ToBmnAtMeridian(double centralMeridian, double latitude,
                                            double longitude, double *easting,
                                            double *northing) const
{
    changeDatum(&latitude, &longitude);
    return geographicToBmnGrid(centralMeridian, latitude, longitude, easting, northing, 1);
}

// The easting does not tell the strip, so the caller must pass the meridian that the coordinates
// were made with.
int GeoDatumConverter::bmnToWgs84(double centralMeridian, double easting, double northing,
                                  double *latitude, double *longitude) const
{
    bmnGridToGeographic(centralMeridian, easting, northing, latitude, longitude, 0);
    changeDatum(latitude, longitude);
    return 0;
}

int GeoDatumConverter::wgs84ToLambert(double latitude, double longitude, double *easting,
                                      double *northing) const
{
    changeDatum(&latitude, &longitude);
    return geographicToLambertGrid(latitude, longitude, easting, northing, 1);
}

int GeoDatumConverter::lambertToWgs84(double easting, double northing, double *latitude,
                                      double *longitude) const
{
    lambertGridToGeographic(easting, northing, latitude, longitude, 0);
    changeDatum(latitude, longitude);
    return 0;
}

// Replaces the selected pair, which stays on the German one for later calls; hence not const. Zone
// 3 stands for the meridian 9.
P2D GeoDatumConverter::gaussKruegerZoneToWgs84(int zone, double easting, double northing)
{
    P2D position;
    setDhdnToWgs84();
    gaussKruegerToWgs84(3 * zone, easting, northing, &position.y, &position.x);
    return position;
}

// Changes the zone without a datum shift: both projections use ellipsoid 0, and the rest of the
// pair plays no part.
int GeoDatumConverter::utmToUtm(int fromMeridian, int toMeridian, double easting, double northing,
                                double *eastingOut, double *northingOut) const
{
    double latitude = 0, longitude = 0;
    utmGridToGeographic(fromMeridian, easting, northing, &latitude, &longitude, 0);
    return geographicToUtmGrid(toMeridian, latitude, longitude, eastingOut, northingOut, 0);
}

int GeoDatumConverter::gaussKruegerToGaussKrueger(int fromMeridian, int toMeridian, double easting,
                                                  double northing, double *eastingOut,
                                                  double *northingOut) const
{
    double latitude = 0, longitude = 0;
    gaussKruegerGridToGeographic(fromMeridian, easting, northing, &latitude, &longitude, 0);
    return geographicToGaussKruegerGrid(toMeridian, latitude, longitude, eastingOut, northingOut,
                                        0);
}

// The inner call returns a position on ellipsoid 1, whatever its name says, so the second
// projection must use slot 1 too. The pair has to lead from the Gauss-Krüger datum to the UTM
// datum, as setDhdnToWgs84 does.
int GeoDatumConverter::gaussKruegerToUtm(int fromMeridian, int toMeridian, double easting,
                                         double northing, double *eastingOut,
                                         double *northingOut) const
{
    double latitude = 0, longitude = 0;
    gaussKruegerToWgs84(fromMeridian, easting, northing, &latitude, &longitude);
    return geographicToUtmGrid(toMeridian, latitude, longitude, eastingOut, northingOut, 1);
}

int GeoDatumConverter::utmToGaussKrueger(int fromMeridian, int toMeridian, double easting,
                                         double northing, double *eastingOut,
                                         double *northingOut) const
{
    double latitude = 0, longitude = 0;
    utmToWgs84(fromMeridian, easting, northing, &latitude, &longitude);
    return geographicToGaussKruegerGrid(toMeridian, latitude, longitude, eastingOut, northingOut,
                                        1);
}

// Needs a pair that ends on the French ellipsoid, such as setWgs84ToNtf; lambertToUtm needs the
// opposite one.
int GeoDatumConverter::utmToLambert(int centralMeridian, double easting, double northing,
                                    double *eastingOut, double *northingOut) const
{
    double latitude = 0, longitude = 0;
    utmToWgs84(centralMeridian, easting, northing, &latitude, &longitude);
    return geographicToLambertGrid(latitude, longitude, eastingOut, northingOut, 1);
}

int GeoDatumConverter::lambertToUtm(int centralMeridian, double easting, double northing,
                                    double *eastingOut, double *northingOut) const
{
    double latitude = 0, longitude = 0;
    lambertToWgs84(easting, northing, &latitude, &longitude);
    return geographicToUtmGrid(centralMeridian, latitude, longitude, eastingOut, northingOut, 1);
}

// The axes are scaled independently, so proportions may change, and points outside the first box
// are extrapolated. With from.min.x = 0, a width of 10 and a target from 100 to 200, x = 3 becomes
// 130. The first box must have a width and height other than 0.
P2D GeoDatumConverter::mapBetweenBoxes(const P2D &point, const BBox2D &from, const BBox2D &to)
{
    return {to.min.x + (point.x - from.min.x) * to.width() / from.width(),
            to.min.y + (point.y - from.min.y) * to.height() / from.height()};
}
