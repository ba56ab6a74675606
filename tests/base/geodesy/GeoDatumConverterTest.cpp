/*
 * Checks conversions between geographic positions and national or UTM grids. Two tables describe
 * the grids as pairs of functions, one for the bare projections and one including the change of
 * datum. The tests send sample points of each area forward and back, compare the projections with
 * the external program cs2cs, and pin known grid values. The last tests use a converter directly,
 * to check its state, the borders of the strips and single helpers.
 */
#include "base/geodesy/GeoDatumConverter.h"

#include <QProcess>
#include <QRegExp>
#include <functional>
#include <gtest/gtest.h>

namespace {

using G = GeoDatumConverter;

// Bounds in degrees, in the order in which the areas below are initialised.
struct Area
{
    double west, east, south, north;
};

/// A grid as a pair of conversions; positions are (longitude, latitude), grid values (east, north).
struct Grid
{
    const char *name;
    Area area;
    std::function<P2D(P2D)> forward, inverse;
    // Stays empty for the conversions with a change of datum, which are not compared with cs2cs.
    const char *projection = ""; ///< the same grid in the words of cs2cs
};

using SelectPair = void (G::*)();
using Convert = void (*)(const G &, P2D, double *, double *);

// Wraps a conversion so that each call makes its own converter, selects the datum pair and then
// converts. No call can therefore depend on the one before. The two pointers are captured by value
// and stay valid after toGrid() has returned.
std::function<P2D(P2D)> toGrid(SelectPair selectPair, Convert convert)
{
    return [=](P2D position) {
        G converter;
        (converter.*selectPair)();
        P2D grid;
        convert(converter, position, &grid.x, &grid.y);
        return grid;
    };
}

// The counterpart of toGrid(). The conversions write latitude before longitude, while positions
// keep longitude in x, hence y is passed first.
std::function<P2D(P2D)> toPosition(SelectPair selectPair, Convert convert)
{
    return [=](P2D grid) {
        G converter;
        (converter.*selectPair)();
        P2D position;
        convert(converter, grid, &position.y, &position.x);
        return position;
    };
}

/// A conversion of the point p that writes to a and b.
#define CALL(operation) [](const G &c, P2D p, double *a, double *b) { c.operation; }
// Joined to the neighbouring literal by the preprocessor's string concatenation, so the literal
// before it must end in a blank.
#define BESSEL "+a=6377397.155 +f=0.0033427731816160996"

// The Austrian strips leave a small gap at 11.83 and 14.83 degrees. The way to the grid picks the
// strip by longitude, but the way back is given a fixed meridian; a sample on the wrong side of a
// border would come back in another strip.
const Area utm32{6, 12, 47, 55.5}, luxembourg{5.7, 6.6, 49.4, 50.2},
    switzerland{5.9, 10.5, 45.8, 47.9}, france{-5, 9, 42, 51.2}, zone3{7.5, 10.5, 47, 55.5},
    m28{9.5, 11.83, 46.3, 49.1}, m31{11.84, 14.83, 46.3, 49.1}, m34{14.84, 17.2, 46.3, 49.1};

/// The projections alone, on the ellipsoid of each grid.
const Grid projections[] = {
    {"UTM", utm32, toGrid(&G::setWgs84ToWgs84, CALL(geographicToUtmGrid(9, p.y, p.x, a, b, 0))),
     toPosition(&G::setWgs84ToWgs84, CALL(utmGridToGeographic(9, p.x, p.y, a, b, 0))),
     "+proj=tmerc +lon_0=9 +k=0.9996 +x_0=32500000 +a=6378137 +f=0.003352810703192862"},
    {"Gauss-Krüger", zone3,
     toGrid(&G::setDhdnToDhdn, CALL(geographicToGaussKruegerGrid(9, p.y, p.x, a, b, 0))),
     toPosition(&G::setDhdnToDhdn, CALL(gaussKruegerGridToGeographic(9, p.x, p.y, a, b, 0))),
     "+proj=tmerc +lon_0=9 +x_0=3500000 " BESSEL},
    {"LuRef", luxembourg,
     toGrid(&G::setHayfordToHayford, CALL(geographicToLurefGrid(p.y, p.x, a, b, 0))),
     toPosition(&G::setHayfordToHayford, CALL(lurefGridToGeographic(p.x, p.y, a, b, 0))),
     "+proj=tmerc +lon_0=6.166666666666667 +x_0=80000 +y_0=-5422420 +a=6378388 +rf=297"},
    {"CH1903", switzerland, toGrid(&G::setDhdnToDhdn, CALL(geographicToCh1903Grid(p.y, p.x, a, b))),
     toPosition(&G::setDhdnToDhdn, CALL(ch1903GridToGeographic(p.x, p.y, a, b))),
     "+proj=somerc +lat_0=46.95240555555556 +lon_0=7.439583333333333 +x_0=600000 +y_0=200000 "
     "+a=6377397.155 +es=0.006674372230614"},
    {"BMN", m34,
     toGrid(&G::setDhdnToDhdn, CALL(geographicToBmnGrid(16 + 1 / 3., p.y, p.x, a, b, 0))),
     toPosition(&G::setDhdnToDhdn, CALL(bmnGridToGeographic(16 + 1 / 3., p.x, p.y, a, b, 0))),
     "+proj=tmerc +lon_0=16.333333333333332 +x_0=750000 +y_0=-5000000 " BESSEL},
    {"Lambert", france, toGrid(&G::setNtfToWgs84, CALL(geographicToLambertGrid(p.y, p.x, a, b, 0))),
     toPosition(&G::setNtfToWgs84, CALL(lambertGridToGeographic(p.x, p.y, a, b, 0))),
     "+proj=lcc +lat_0=46.8 +lon_0=2.337229 +lat_1=45.8989189 +lat_2=47.6960144 +x_0=600015 "
     "+y_0=2200000 +a=6378249.2 +f=0.003407561378699334"},
};

/// From WGS84 to the grids and back, with the change of datum.
const Grid converters[] = {
    {"UTM", utm32, toGrid(&G::setWgs84ToWgs84, CALL(wgs84ToUtm(9, p.y, p.x, a, b))),
     toPosition(&G::setWgs84ToWgs84, CALL(utmToWgs84(9, p.x, p.y, a, b)))},
    {"Gauss-Krüger", zone3,
     toGrid(&G::setWgs84ToDhdn, CALL(wgs84ToGaussKrueger(9, p.y, p.x, a, b))),
     toPosition(&G::setDhdnToWgs84, CALL(gaussKruegerToWgs84(9, p.x, p.y, a, b)))},
    {"LuRef", luxembourg, toGrid(&G::setWgs84ToLuref, CALL(wgs84ToLuref(p.y, p.x, a, b))),
     toPosition(&G::setLurefToWgs84, CALL(lurefToWgs84(p.x, p.y, a, b)))},
    {"CH1903", switzerland, toGrid(&G::setWgs84ToCh1903, CALL(wgs84ToCh1903(p.y, p.x, a, b))),
     toPosition(&G::setCh1903ToWgs84, CALL(ch1903ToWgs84(p.x, p.y, a, b)))},
    {"BMN M28", m28, toGrid(&G::setWgs84ToMgi, CALL(wgs84ToBmn(p.y, p.x, a, b))),
     toPosition(&G::setMgiToWgs84, CALL(bmnToWgs84(10.3333333333, p.x, p.y, a, b)))},
    {"BMN M31", m31, toGrid(&G::setWgs84ToMgi, CALL(wgs84ToBmn(p.y, p.x, a, b))),
     toPosition(&G::setMgiToWgs84, CALL(bmnToWgs84(13.3333333333, p.x, p.y, a, b)))},
    {"BMN M34", m34, toGrid(&G::setWgs84ToMgi, CALL(wgs84ToBmn(p.y, p.x, a, b))),
     toPosition(&G::setMgiToWgs84, CALL(bmnToWgs84(16.3333333333, p.x, p.y, a, b)))},
    {"Lambert", france, toGrid(&G::setWgs84ToNtf, CALL(wgs84ToLambert(p.y, p.x, a, b))),
     toPosition(&G::setNtfToWgs84, CALL(lambertToWgs84(p.x, p.y, a, b)))},
};

// The name has to be in the table, as the result of the search is dereferenced directly. Comparing
// through QString compares the characters and not the pointers.
const Grid &find(const char *name, const Grid *begin, const Grid *end)
{
    return *std::find_if(begin, end, [&](const Grid &g) { return QString(g.name) == name; });
}

// Spreads points evenly over the area, borders and corners included: 2 steps give 3 * 3 = 9
// points, 20 steps give 441.
std::vector<P2D> pointsOf(const Area &area, int steps)
{
    std::vector<P2D> points;
    for (int i = 0; i <= steps; ++i) {
        for (int j = 0; j <= steps; ++j)
            points.push_back({area.west + (area.east - area.west) * i / steps,
                              area.south + (area.north - area.south) * j / steps});
    }
    return points;
}

/// The largest way in metres between a position of the area and what comes back from the grid.
double worstWayBack(const Grid &grid)
{
    // Roughly the length of one degree of latitude, precise enough for measuring tiny differences.
    constexpr double metresPerDegree = 111320;
    double worst = 0;
    for (const P2D &point : pointsOf(grid.area, 20)) {
        const V2D way = grid.inverse(grid.forward(point)) - point;
        // Meridians draw together towards the poles: at 60 degrees a degree of longitude is only
        // half as long as at the equator.
        const double east = way.x * std::cos(point.y * M_PI / 180);
        worst = std::max(worst, metresPerDegree * std::hypot(east, way.y));
    }
    return worst;
}

// Sends the points as lines of longitude and latitude through cs2cs and returns the grid values in
// the same order. If the program cannot be started there is no output and the result is empty,
// which the caller notices by the count.
std::vector<P2D> askCs2cs(const char *projection, const std::vector<P2D> &points)
{
    QByteArray input;
    for (const P2D &p : points)
        input += QByteArray::number(p.x, 'f', 12) + ' ' + QByteArray::number(p.y, 'f', 12) + '\n';

    const QStringList grid = QString(projection).split(' ');
    // The geographic side gets the same ellipsoid as the grid, so that cs2cs only projects and
    // changes no datum. For LuRef these are "+a=6378388" and "+rf=297".
    const QStringList ellipsoid = grid.filter(QRegExp("^\\+(a|f|rf|es)="));
    QProcess process;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("LC_ALL", "C");
    process.setProcessEnvironment(environment);
    process.start("cs2cs", QStringList{"-f", "%.6f", "+proj=longlat"} + ellipsoid
                               + QStringList{"+to"} + grid);
    process.write(input);
    // The end of the input lets cs2cs finish; without it waitForFinished() would wait until its
    // timeout.
    process.closeWriteChannel();
    process.waitForFinished();

    std::vector<P2D> results;
    for (const QByteArray &line : process.readAllStandardOutput().split('\n')) {
        // Tabs become single blanks here, so that one split separates the fields.
        const QList<QByteArray> fields = line.simplified().split(' ');
        // Skips the empty piece after the last line break; a third field, the height, is ignored.
        if (fields.size() >= 2)
            results.push_back({fields[0].toDouble(), fields[1].toDouble()});
    }
    return results;
}

} // namespace

TEST(GeoDatumConverterTest, projectionsComeBackWithinAMillimetreOverTheirWholeArea)
{
    for (const Grid &grid : projections)
        EXPECT_LT(worstWayBack(grid), 0.001) << grid.name;
}

TEST(GeoDatumConverterTest, convertersComeBackWithinTwoCentimetresOverTheirWholeArea)
{
    // These ways include a change of datum out and back, for which the limit is 2 cm and not 1 mm.
    for (const Grid &grid : converters)
        EXPECT_LT(worstWayBack(grid), 0.02) << grid.name;
}

TEST(GeoDatumConverterTest, projectionsAgreeWithAnIndependentImplementation)
{
    for (const Grid &grid : projections) {
        const std::vector<P2D> points = pointsOf(grid.area, 2);
        const std::vector<P2D> expected = askCs2cs(grid.projection, points);
        // Must stop the test on a mismatch, because the loop indexes both lists with the same i.
        ASSERT_EQ(expected.size(), points.size()) << grid.name << ": is cs2cs installed?";
        for (std::size_t i = 0; i < points.size(); ++i)
            EXPECT_LT(distance(grid.forward(points[i]), expected[i]), 0.001)
                << grid.name << ' ' << points[i].x << ' ' << points[i].y;
    }
}

TEST(GeoDatumConverterTest, knownPositionsGetTheirGridValues)
{
    const auto grid = [](const char *name) {
        return find(name, std::begin(converters), std::end(converters));
    };
    const auto projection = [](const char *name) {
        return find(name, std::begin(projections), std::end(projections));
    };
    struct Case
    {
        Grid grid;
        P2D position, expected;
    };
    // Paris appears twice for Lambert: with the change of datum its easting is 601005.905, by
    // projection alone 600952.817, about 53 m less. Mixing up the two tables would therefore show.
    const Case cases[] = {
        {grid("Gauss-Krüger"), {9, 50}, {3500074.183, 5540406.662}},
        {grid("LuRef"), {6.13, 49.6117}, {77244.797, 75231.092}},
        {grid("CH1903"), {7.438632495, 46.951082877}, {600000.006, 200000.012}},
        {grid("BMN M34"), {16.37, 48.2}, {752814.760, 340177.453}},
        {grid("Lambert"), {2.35, 48.85}, {601005.905, 2427961.586}},
        {projection("UTM"), {10, 50}, {32571666.4475, 5539109.8151}},
        {projection("CH1903"), {9.5, 47.5}, {755209.648, 262912.607}},
        {projection("Lambert"), {2.35, 48.85}, {600952.817, 2427953.798}},
    };
    for (const Case &c : cases) {
        const P2D result = c.grid.forward(c.position);
        // The expected values are mostly rounded to a millimetre, which alone may cost 0.0005.
        EXPECT_NEAR(result.x, c.expected.x, 0.0006) << c.grid.name;
        EXPECT_NEAR(result.y, c.expected.y, 0.0006) << c.grid.name;
    }
}

TEST(GeoDatumConverterTest, aConverterWithoutAPairMapsEverythingToTheOrigin)
{
    G converter;
    converter.setWgs84ToLuref();
    // Takes back the pair just set, so the transformation has nothing left but zeros. The ones in
    // p show that the results are really written.
    converter.reset();
    P3D p(1, 1, 1);
    converter.helmertTransform(4e6, 5e5, 4.8e6, &p.x, &p.y, &p.z);
    EXPECT_EQ(p.x, 0);
    EXPECT_EQ(p.y, 0);
    EXPECT_EQ(p.z, 0);
}

TEST(GeoDatumConverterTest, aPairDoesNotDependOnThePairBeforeIt)
{
    G converter;
    // No pair is selected beforehand, so the function has to choose its own. The LuRef pair set in
    // between must leave no trace, hence the exact comparison.
    const P2D fresh = converter.gaussKruegerZoneToWgs84(3, 3500000, 5540000);
    converter.setLurefToWgs84();
    const P2D reused = converter.gaussKruegerZoneToWgs84(3, 3500000, 5540000);
    EXPECT_EQ(fresh.x, reused.x);
    EXPECT_EQ(fresh.y, reused.y);
}

TEST(GeoDatumConverterTest, geocentricPositionsComeBackOnEverySideOfTheEarth)
{
    G converter;
    converter.setWgs84ToWgs84();
    // Longitudes of 120 and -120 degrees have a negative x, where the quotient y / x alone would
    // give the wrong quadrant. The third point lies close to the pole, where x and y become small.
    for (const P2D &point : {P2D(120, 40), P2D(-120, -33), P2D(9, 89.9)}) {
        double x = 0, y = 0, z = 0;
        P2D back;
        converter.geodeticToGeocentric(point.y, point.x, &x, &y, &z, 0);
        converter.geocentricToGeodetic(x, y, z, &back.y, &back.x, 0);
        EXPECT_NEAR(back.x, point.x, 1e-12);
        EXPECT_NEAR(back.y, point.y, 1e-12);
    }
}

TEST(GeoDatumConverterTest, utmEastingsAreReadWithAndWithoutTheirZone)
{
    G converter;
    converter.setWgs84ToWgs84();
    // The leading 32 is the zone: 32571666.4475 and 571666.4475 are the same place when the
    // central meridian is 9.
    for (double easting : {32571666.4475, 571666.4475}) {
        double latitude = 0, longitude = 0;
        converter.utmGridToGeographic(9, easting, 5539109.8151, &latitude, &longitude, 0);
        EXPECT_NEAR(latitude, 50, 1e-9);
        EXPECT_NEAR(longitude, 10, 1e-9);
    }
}

TEST(GeoDatumConverterTest, austrianStripsFollowTheLongitude)
{
    struct Case
    {
        double longitude, falseEasting, meridian;
    };
    // Both borders belong to the middle strip: 11.8333 is already in it and 14.8333 still is.
    const Case cases[] = {{11.8, 150000, 10.333333333333334},
                          {11.833333333333334, 450000, 13.333333333333334},
                          {14.833333333333334, 450000, 13.333333333333334},
                          {14.9, 750000, 16.333333333333332}};
    G converter;
    converter.setWgs84ToMgi();
    for (const Case &c : cases) {
        double easting = 0, northing = 0;
        converter.wgs84ToBmn(47, c.longitude, &easting, &northing);
        // A degree of longitude at latitude 47, rounded. For 11.8 the estimate is 150000 + 1.4667
        // * 76000 = 261467; the neighbouring strip would give about 333467, far beyond the
        // tolerance of 1000.
        const double metresPerDegree = 76000;
        EXPECT_NEAR(easting, c.falseEasting + (c.longitude - c.meridian) * metresPerDegree, 1000);
    }
}

TEST(GeoDatumConverterTest, boxesMapLinearly)
{
    const BBox2D from(P2D(0, 0), P2D(10, 10)), to(P2D(100, 200), P2D(200, 400));
    // The middle stays the middle: 100 + 0.5 * 100 = 150 and 200 + 0.5 * 200 = 300.
    EXPECT_EQ(G::mapBetweenBoxes({5, 5}, from, to), P2D(150, 300));
}
