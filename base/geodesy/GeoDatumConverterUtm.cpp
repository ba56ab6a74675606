/*
 * Converts between latitude and longitude and UTM coordinates by way of a general transverse
 * Mercator projection. Two variables shared by all callers hold the state: utm has the ellipsoid
 * and the zone override, mercator the projection in force. Each UTM conversion checks its input,
 * sets mercator to the zone through selectUtmZone() and then projects. A projection set with
 * setTransverseMercatorParameters() therefore lasts only until the next UTM conversion that gets
 * past its checks.
 */
#include "base/geodesy/GeoDatumConverter.h"

#include <array>

// The UTM engine in radians and the MGRS references that are made with it.

namespace {

constexpr double wgs84SemiMajorAxis = 6378137, wgs84Flattening = 1 / 298.257223563;
constexpr double degree = M_PI / 180;

constexpr double minEasting = 100000, maxEasting = 900000, maxNorthing = 10000000;
constexpr double minLatitude = -80.5 * degree, maxLatitude = M_PI / 2;
constexpr double farFromMeridian = 9 * degree;

/// A general transverse Mercator projection with series to the eighth power.
struct TransverseMercator
{
    // The order of declaration matters: secondE2 is computed from the member e2, which has to be
    // initialised before it.
    double a = 0, e2 = 0, secondE2 = 0;
    std::array<double, 5> arc{}; ///< meridian distance: of latitude, sin 2, sin 4, sin 6, sin 8
    double originLatitude = 0, centralMeridian = 0, falseEasting = 0, falseNorthing = 0, scale = 1;

    TransverseMercator(double semiMajorAxis, double flattening)
        : a(semiMajorAxis), e2(flattening * (2 - flattening)), secondE2(1 / (1 - e2) - 1)
    {
        // The series runs in n, about 0.0017 for the default ellipsoid, so its powers shrink fast
        // and the fifth is the last one needed.
        const double b = a * (1 - flattening), n = (a - b) / (a + b);
        const double n2 = n * n, n3 = n2 * n, n4 = n3 * n, n5 = n4 * n;
        arc[0] = a * (1 - n + 5.0 / 4 * (n2 - n3) + 81.0 / 64 * (n4 - n5));
        arc[1] = 3.0 / 2 * a * (n - n2 + 7.0 / 8 * (n3 - n4) + 55.0 / 64 * n5);
        arc[2] = 15.0 / 16 * a * (n2 - n3 + 3.0 / 4 * (n4 - n5));
        arc[3] = 35.0 / 48 * a * (n3 - n4 + 11.0 / 16 * n5);
        arc[4] = 315.0 / 512 * a * (n4 - n5);
    }

    double meridianDistance(double phi) const
    {
        // At the pole the sines vanish and arc[0] * pi / 2 remains, about 10001966 m for the
        // default ellipsoid.
        return arc[0] * phi - arc[1] * std::sin(2 * phi) + arc[2] * std::sin(4 * phi)
               - arc[3] * std::sin(6 * phi) + arc[4] * std::sin(8 * phi);
    }

    double primeVerticalRadius(double phi) const
    {
        return a / std::sqrt(1 - e2 * std::pow(std::sin(phi), 2));
    }

    double meridianRadius(double phi) const
    {
        // This is the slope of meridianDistance(), by which transverseMercatorToGeodetic() divides
        // in its Newton steps.
        return a * (1 - e2) / std::pow(1 - e2 * std::pow(std::sin(phi), 2), 1.5);
    }
};

struct UtmParameters
{
    double semiMajorAxis = wgs84SemiMajorAxis, flattening = wgs84Flattening;
    int zoneOverride = 0;
};

// Until a setter or a UTM conversion replaces it, this projection has scale 1, no offsets and its
// origin at latitude and longitude 0.
TransverseMercator mercator(wgs84SemiMajorAxis, wgs84Flattening);
UtmParameters utm;

double centralMeridianOf(int zone)
{
    // Gives 0 to 360 degrees: 3 for zone 31, 357 for zone 30 and 183 for zone 1.
    // setTransverseMercatorParameters() brings those above 180 down by a full turn.
    return (zone >= 31 ? 6 * zone - 183 : 6 * zone + 177) * degree;
}

void selectUtmZone(double centralMeridian, bool isSouth)
{
    // The false easting keeps points west of the meridian positive, and the false northing does
    // the same for those south of the equator.
    GeoDatumConverter::setTransverseMercatorParameters(utm.semiMajorAxis, utm.flattening, 0,
                                                       centralMeridian, 500000,
                                                       isSouth ? maxNorthing : 0, 0.9996);
}

int outOfUtmRange(double easting, double northing)
{
    int error = 0;
    if (!(easting >= minEasting && easting <= maxEasting))
        error |= GeoDatumConverter::UtmEasting;
    if (!(northing >= 0 && northing <= maxNorthing))
        error |= GeoDatumConverter::UtmNorthing;
    return error;
}

/// The zone of a position; in the south-west of Norway and on Svalbard some are wider.
int zoneOf(double latitude, double longitude)
{
    struct Exception
    {
        int south, north, west, east, zone;
    };
    static constexpr Exception exceptions[] = {
        {56, 63, 0, 2, 31},  {56, 63, 3, 11, 32},  {72, 90, 0, 8, 31},
        {72, 90, 9, 20, 33}, {72, 90, 21, 32, 35}, {72, 90, 33, 41, 37},
    };
    // Whole degrees make each upper limit of the table cover its full degree: 11.9 degrees east
    // counts as 11 and belongs to zone 32, 12.0 does not.
    const int latitudeDegrees = int(latitude / degree), longitudeDegrees = int(longitude / degree);
    for (const Exception &e : exceptions) {
        if (latitudeDegrees >= e.south && latitudeDegrees <= e.north && longitudeDegrees >= e.west
            && longitudeDegrees <= e.east)
            return e.zone;
    }
    // Expects a longitude from 0 to 2 pi. 10 degrees give 1.67 + 31, zone 32; 183 degrees give
    // 30.5 - 29, zone 1; 360 degrees give zone 31, as 0 does.
    const int zone = int(longitude / degree / 6 + (longitude < M_PI ? 31 : -29));
    // Just under 180 degrees the sum can round up to 61, which means zone 1 on the other side.
    return zone > 60 ? 1 : zone;
}

} // namespace

// Nothing is stored unless all three values pass. An override of 0 leaves the choice of the zone
// to the position.
int GeoDatumConverter::setUtmParameters(double semiMajorAxis, double flattening, int zoneOverride)
{
    int error = 0;
    if (!(semiMajorAxis > 0))
        error |= UtmSemiMajorAxis;
    // A flattening of 0 has an infinite reciprocal and is refused, so a sphere cannot be set here.
    if (!(1 / flattening >= 250 && 1 / flattening <= 350))
        error |= UtmFlattening;
    if (zoneOverride < 0 || zoneOverride > 60)
        error |= UtmZoneOverride;
    if (!error)
        utm = {semiMajorAxis, flattening, zoneOverride};
    return error;
}

void GeoDatumConverter::utmParameters(double *semiMajorAxis, double *flattening, int *zoneOverride)
{
    *semiMajorAxis = utm.semiMajorAxis;
    *flattening = utm.flattening;
    *zoneOverride = utm.zoneOverride;
}

int GeoDatumConverter::setTransverseMercatorParameters(double semiMajorAxis, double flattening,
                                                       double originLatitude,
                                                       double centralMeridian, double falseEasting,
                                                       double falseNorthing, double scaleFactor)
{
    // Starts from a new object, so nothing of the previous projection remains. The values are not
    // checked here; setUtmParameters() does that for the UTM path.
    mercator = TransverseMercator(semiMajorAxis, flattening);
    mercator.originLatitude = originLatitude;
    mercator.centralMeridian =
        centralMeridian > M_PI ? centralMeridian - 2 * M_PI : centralMeridian;
    mercator.falseEasting = falseEasting;
    mercator.falseNorthing = falseNorthing;
    mercator.scale = scaleFactor;
    return 0;
}

int GeoDatumConverter::geodeticToTransverseMercator(double latitude, double longitude,
                                                    double *easting, double *northing)
{
    const TransverseMercator &m = mercator;
    double l = longitude - m.centralMeridian;
    const int warning = std::abs(l) > farFromMeridian ? FarFromCentralMeridian : 0;
    // Takes the short way round: longitude 357 degrees against the meridian -3 differs by 360,
    // which becomes 0.
    if (l > M_PI)
        l -= 2 * M_PI;
    else if (l < -M_PI)
        l += 2 * M_PI;
    // 2e-10 is about 1 mm on the equator. Clearing it removes what rounding leaves of a full turn,
    // so a point on the meridian gets exactly the false easting.
    if (std::abs(l) < 2e-10)
        l = 0;

    const double s = std::sin(latitude), c = std::cos(latitude), t = std::tan(latitude);
    const double t2 = t * t, t4 = t2 * t2, t6 = t4 * t2;
    const double h = m.secondE2 * c * c, h2 = h * h, h3 = h2 * h, h4 = h2 * h2;
    const double n = m.primeVerticalRadius(latitude), x = l * c, x2 = x * x;

    // The numbers in the names are the powers of the longitude difference that the terms belong
    // to. They depend on the latitude alone and are nested below in powers of x2.
    const double north4 = (5 - t2 + 9 * h + 4 * h2) / 24;
    const double north6 = (61 - 58 * t2 + t4 + 270 * h - 330 * t2 * h + 445 * h2 + 324 * h3
                           - 680 * t2 * h2 + 88 * h4 - 600 * t2 * h3 - 192 * t2 * h4)
                          / 720;
    const double north8 = (1385 - 3111 * t2 + 543 * t4 - t6) / 40320;
    const double east3 = (1 - t2 + h) / 6;
    const double east5 =
        (5 - 18 * t2 + t4 + 14 * h - 58 * t2 * h + 13 * h2 + 4 * h3 - 64 * t2 * h2 - 24 * t2 * h3)
        / 120;
    const double east7 = (61 - 479 * t2 + 179 * t4 - t6) / 5040;

    // The northing is the arc along the meridian from the origin plus the rise of the parallel
    // beside it. The rise uses the square of l and is the same to the east and to the west.
    const double arc = m.meridianDistance(latitude) - m.meridianDistance(m.originLatitude);
    const double rise = n * s * l * l * c * (1.0 / 2 + x2 * (north4 + x2 * (north6 + x2 * north8)));
    *northing = m.falseNorthing + m.scale * (arc + rise);
    *easting = m.falseEasting + m.scale * n * x * (1 + x2 * (east3 + x2 * (east5 + x2 * east7)));
    return warning;
}

int GeoDatumConverter::transverseMercatorToGeodetic(double easting, double northing,
                                                    double *latitude, double *longitude)
{
    const TransverseMercator &m = mercator;
    const double arc =
        m.meridianDistance(m.originLatitude) + (northing - m.falseNorthing) / m.scale;
    // Finds the latitude on the central meridian whose arc matches the northing. The guess with
    // the radius at the equator is improved by five Newton steps; the series below starts from
    // that latitude.
    double phi = arc / m.meridianRadius(0);
    for (int i = 0; i < 5; ++i)
        phi += (arc - m.meridianDistance(phi)) / m.meridianRadius(phi);

    double east = easting - m.falseEasting;
    // Less than 0.1 mm counts as on the meridian and returns its longitude exactly.
    if (std::abs(east) < 0.0001)
        east = 0;

    const double c = std::cos(phi), t = std::tan(phi);
    const double t2 = t * t, t4 = t2 * t2, t6 = t4 * t2;
    const double h = m.secondE2 * c * c, h2 = h * h, h3 = h2 * h, h4 = h2 * h2;
    const double n = m.primeVerticalRadius(phi), r = m.meridianRadius(phi);
    const double d = east / (n * m.scale), d2 = d * d;

    const double phi4 = (5 + 3 * t2 + h - 4 * h2 - 9 * t2 * h) / 24;
    const double phi6 =
        (61 + 90 * t2 + 46 * h + 45 * t4 - 252 * t2 * h - 3 * h2 + 100 * h3 - 66 * t2 * h2
         - 90 * t4 * h + 88 * h4 + 225 * t4 * h2 + 84 * t2 * h3 - 192 * t2 * h4)
        / 720;
    const double phi8 = (1385 + 3633 * t2 + 4095 * t4 + 1575 * t6) / 40320;
    const double lambda3 = (1 + 2 * t2 + h) / 6;
    const double lambda5 =
        (5 + 6 * h + 28 * t2 - 3 * h2 + 8 * t2 * h + 24 * t4 - 4 * h3 + 4 * t2 * h2 + 24 * t2 * h3)
        / 120;
    const double lambda7 = (61 + 662 * t2 + 1320 * t4 + 720 * t6) / 5040;

    // Away from the meridian the point lies nearer to the equator than the latitude found above.
    // The factor t carries the sign, so this holds in both hemispheres.
    phi -= n / r * t * d2 * (1.0 / 2 - d2 * (phi4 - d2 * (phi6 - d2 * phi8)));
    const double l = d / c * (1 - d2 * (lambda3 - d2 * (lambda5 - d2 * lambda7)));

    double lambda = m.centralMeridian + l;
    while (std::abs(phi) > M_PI / 2) { // over the pole and down the other side
        // 91 degrees become 89 and -91 become -89, each with the longitude turned by half a
        // circle.
        phi = phi > 0 ? M_PI - phi : -(phi + M_PI);
        lambda += M_PI;
        if (lambda > M_PI)
            lambda -= 2 * M_PI;
    }
    // A result slightly above pi is left as it is: 4 degrees east of the meridian 177 comes back
    // as 181 degrees. geodeticToUtm() accepts longitudes up to 2 pi.
    if (lambda > 2 * M_PI)
        lambda -= 2 * M_PI;
    else if (lambda < -M_PI)
        lambda += 2 * M_PI;
    *latitude = phi;
    *longitude = lambda;
    return std::abs(l) > farFromMeridian ? FarFromCentralMeridian : 0;
}

// Refused input or an override too far away leaves the outputs untouched. A result outside the UTM
// range is written and reported as well.
int GeoDatumConverter::geodeticToUtm(double latitude, double longitude, int *zone, char *hemisphere,
                                     double *easting, double *northing)
{
    int error = 0;
    if (!(latitude >= minLatitude && latitude <= maxLatitude))
        error |= UtmLatitude;
    if (!(longitude >= -M_PI && longitude <= 2 * M_PI))
        error |= UtmLongitude;
    if (error)
        return error;

    // zoneOf() needs the range from 0 to 2 pi: -3 degrees become 357 and give zone 30.
    if (longitude < 0)
        longitude += 2 * M_PI;
    int usedZone = zoneOf(latitude, longitude);
    if (utm.zoneOverride) {
        // The override may move a point into a neighbouring zone only; 59 is the distance between
        // the neighbours 1 and 60.
        const int apart = std::abs(usedZone - utm.zoneOverride);
        if (apart > 1 && apart != 59)
            return UtmZoneOverride;
        usedZone = utm.zoneOverride;
    }

    *zone = usedZone;
    *hemisphere = latitude < 0 ? 'S' : 'N';
    selectUtmZone(centralMeridianOf(usedZone), latitude < 0);
    geodeticToTransverseMercator(latitude, longitude, easting, northing);
    return outOfUtmRange(*easting, *northing);
}

int GeoDatumConverter::utmToGeodetic(int zone, char hemisphere, double easting, double northing,
                                     double *latitude, double *longitude)
{
    int error = outOfUtmRange(easting, northing);
    if (zone < 1 || zone > 60)
        error |= UtmZone;
    if (hemisphere != 'N' && hemisphere != 'S')
        error |= UtmHemisphere;
    if (error)
        return error;

    // This way the meridian lies 5e-8 further east, 0.2 m at 50 degrees north.
    selectUtmZone(centralMeridianOf(zone) + 5e-8, hemisphere == 'S');
    // More than 9 degrees from the meridian is reported as UtmNorthing, with latitude and
    // longitude written. Eastings within the limits get that far only at high latitudes, beyond
    // about 66 degrees, where 400 km span so many degrees.
    if (transverseMercatorToGeodetic(easting, northing, latitude, longitude))
        error |= UtmNorthing;
    if (!(*latitude >= minLatitude && *latitude <= maxLatitude))
        error |= UtmNorthing;
    return error;
}
