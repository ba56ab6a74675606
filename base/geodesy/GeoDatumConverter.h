#pragma once

#include "base/shapes/BBox2D.h"

#include <string>

/// A reference ellipsoid; the semi-major axis in metres.
struct Ellipsoid
{
    double semiMajorAxis = 0, flattening = 0;
};

/// Two ellipsoids and the shift from the first to the second.
struct DatumPair
{
    Ellipsoid ellipsoid[2];
    V3D translation;     ///< metres
    V3D rotation;        ///< radians, coordinate frame convention
    double scale = 0;    ///< the whole factor
    V3D rotationPoint{}; ///< metres
};

/// Converts positions between WGS84 and the national grids. Select a datum pair, then call one
/// converter; a converter is a short-lived value for one thread.
///
///     GeoDatumConverter converter;
///     converter.setDhdnToWgs84();
///     converter.gaussKruegerToWgs84(9, easting, northing, &latitude, &longitude);
///
/// Angles are degrees (north and east positive), grid values metres. A central meridian is given
/// in degrees. Gauss-Krüger and UTM eastings carry the zone number in front of six digits.
/// Arguments are not checked; unless stated otherwise the result is 0.
class GeoDatumConverter
{
public:
    GeoDatumConverter() = default; ///< without a pair, everything lands at (0, 0, 0)
    void reset() { *this = GeoDatumConverter(); }

    // The datum pairs: source (ellipsoid 0) to destination (ellipsoid 1).
    void setSphereToWgs84();
    void setSphereToSphere();
    void setWgs84ToSphere();
    void setDhdnToDhdn();
    void setKrassowskyToKrassowsky();
    void setHayfordToHayford();
    void setWgs84ToWgs84();
    void setClarkeToClarke(); ///< the sphere of Clarke's semi-major axis
    void setDhdnToWgs84();    ///< Germany
    void setWgs84ToDhdn();
    void setPulkovoToWgs84(); ///< Pulkovo 1942/83
    void setNtfToWgs84();     ///< France
    void setWgs84ToNtf();
    void setWgs84ToLuref(); ///< Luxembourg
    void setLurefToWgs84();
    void setMgiToWgs84(); ///< Austria
    void setWgs84ToMgi();
    void setCh1903ToWgs84(); ///< Switzerland
    void setWgs84ToCh1903();

    // WGS84 to the grid of a system and back, through the selected pair.
    int wgs84ToGaussKrueger(int centralMeridian, double latitude, double longitude, double *easting,
                            double *northing) const;
    int gaussKruegerToWgs84(int centralMeridian, double easting, double northing, double *latitude,
                            double *longitude) const;
    int wgs84ToUtm(int centralMeridian, double latitude, double longitude, double *easting,
                   double *northing) const;
    int utmToWgs84(int centralMeridian, double easting, double northing, double *latitude,
                   double *longitude) const;
    int wgs84ToLuref(double latitude, double longitude, double *easting, double *northing) const;
    int lurefToWgs84(double easting, double northing, double *latitude, double *longitude) const;
    int wgs84ToCh1903(double latitude, double longitude, double *y, double *x) const;
    int ch1903ToWgs84(double y, double x, double *latitude, double *longitude) const;
    int wgs84ToBmn(double latitude, double longitude, double *easting, double *northing) const;
    int wgs84ToBmnAtMeridian(double centralMeridian, double latitude, double longitude,
                             double *easting, double *northing) const;
    int bmnToWgs84(double centralMeridian, double easting, double northing, double *latitude,
                   double *longitude) const;
    int wgs84ToLambert(double latitude, double longitude, double *easting, double *northing) const;
    int lambertToWgs84(double easting, double northing, double *latitude, double *longitude) const;

    /// Selects the German pair itself; the result is (longitude, latitude).
    P2D gaussKruegerZoneToWgs84(int zone, double easting, double northing);

    // From one grid or zone to another, through the selected pair.
    int utmToUtm(int fromMeridian, int toMeridian, double easting, double northing,
                 double *eastingOut, double *northingOut) const;
    int gaussKruegerToGaussKrueger(int fromMeridian, int toMeridian, double easting,
                                   double northing, double *eastingOut, double *northingOut) const;
    int gaussKruegerToUtm(int fromMeridian, int toMeridian, double easting, double northing,
                          double *eastingOut, double *northingOut) const;
    int utmToGaussKrueger(int fromMeridian, int toMeridian, double easting, double northing,
                          double *eastingOut, double *northingOut) const;
    int utmToLambert(int centralMeridian, double easting, double northing, double *eastingOut,
                     double *northingOut) const;
    int lambertToUtm(int centralMeridian, double easting, double northing, double *eastingOut,
                     double *northingOut) const;

    /// Maps a point linearly from one box to the other.
    static P2D mapBetweenBoxes(const P2D &point, const BBox2D &from, const BBox2D &to);

    // The steps: the datum shift, and each grid's projection on ellipsoid 0 or 1 of the pair.
    int geodeticToGeocentric(double latitude, double longitude, double *x, double *y, double *z,
                             int ellipsoid) const;
    int helmertTransform(double x, double y, double z, double *xOut, double *yOut,
                         double *zOut) const;
    int geocentricToGeodetic(double x, double y, double z, double *latitude, double *longitude,
                             int ellipsoid) const;

    int geographicToUtmGrid(int centralMeridian, double latitude, double longitude, double *easting,
                            double *northing, int ellipsoid) const;
    int geographicToUtmGridAutoZone(double latitude, double longitude, double *easting,
                                    double *northing, int ellipsoid) const;
    /// Takes eastings with and without the zone number.
    int utmGridToGeographic(int centralMeridian, double easting, double northing, double *latitude,
                            double *longitude, int ellipsoid) const;
    int geographicToGaussKruegerGrid(int centralMeridian, double latitude, double longitude,
                                     double *easting, double *northing, int ellipsoid) const;
    int geographicToGaussKruegerGridAutoZone(double latitude, double longitude, double *easting,
                                             double *northing, int ellipsoid) const;
    int gaussKruegerGridToGeographic(int centralMeridian, double easting, double northing,
                                     double *latitude, double *longitude, int ellipsoid) const;
    int geographicToLurefGrid(double latitude, double longitude, double *easting, double *northing,
                              int ellipsoid) const;
    int lurefGridToGeographic(double easting, double northing, double *latitude, double *longitude,
                              int ellipsoid) const;
    int geographicToBmnGrid(double centralMeridian, double latitude, double longitude,
                            double *easting, double *northing, int ellipsoid) const;
    int bmnGridToGeographic(double centralMeridian, double easting, double northing,
                            double *latitude, double *longitude, int ellipsoid) const;
    int geographicToLambertGrid(double latitude, double longitude, double *easting,
                                double *northing, int ellipsoid) const;
    int lambertGridToGeographic(double easting, double northing, double *latitude,
                                double *longitude, int ellipsoid) const;
    /// Always on the Bessel ellipsoid. 1 when the point is the pole of the oblique sphere.
    static int geographicToCh1903Grid(double latitude, double longitude, double *y, double *x);
    static int ch1903GridToGeographic(double y, double x, double *latitude, double *longitude);

    // A second UTM engine, in radians, with hemispheres, the zone exceptions of Norway and
    // Svalbard, and error bits. Its parameters hold for the whole process; GUI thread only.
    enum UtmError {
        UtmLatitude = 0x01,
        UtmLongitude = 0x02,
        UtmEasting = 0x04,
        UtmNorthing = 0x08,
        UtmZone = 0x10,
        UtmHemisphere = 0x20,
        UtmZoneOverride = 0x40,
        UtmSemiMajorAxis = 0x80,
        UtmFlattening = 0x100,
        FarFromCentralMeridian = 0x200
    };
    /// \a zoneOverride replaces the computed zone when it lies next to it; 0 for none.
    static int setUtmParameters(double semiMajorAxis, double flattening, int zoneOverride);
    static void utmParameters(double *semiMajorAxis, double *flattening, int *zoneOverride);
    static int setTransverseMercatorParameters(double semiMajorAxis, double flattening,
                                               double originLatitude, double centralMeridian,
                                               double falseEasting, double falseNorthing,
                                               double scaleFactor);
    static int geodeticToTransverseMercator(double latitude, double longitude, double *easting,
                                            double *northing);
    static int transverseMercatorToGeodetic(double easting, double northing, double *latitude,
                                            double *longitude);
    static int geodeticToUtm(double latitude, double longitude, int *zone, char *hemisphere,
                             double *easting, double *northing);
    static int utmToGeodetic(int zone, char hemisphere, double easting, double northing,
                             double *latitude, double *longitude);

    // MGRS references ("32UNA7166639110") on top of that engine.
    enum MgrsError {
        MgrsString = 0x04,
        MgrsPrecision = 0x08,
        MgrsSemiMajorAxis = 0x10,
        MgrsFlattening = 0x20,
        MgrsEasting = 0x40,
        MgrsNorthing = 0x80,
        MgrsZone = 0x100,
        MgrsHemisphere = 0x200
    };
    /// Latitude band, column and row of a reference as letters counted from A = 0.
    struct MgrsLetters
    {
        int band = 0, column = 0, row = 0;
    };
    /// \a precision is the number of digits for each axis, 0 to 5. After an error the text is as
    /// it was.
    static int utmToMgrs(int zone, char hemisphere, double easting, double northing, int precision,
                         std::string *text);
    /// After an error the other outputs mean nothing.
    static int mgrsToUtm(const std::string &text, int *zone, char *hemisphere, double *easting,
                         double *northing);
    static int parseMgrsString(const std::string &text, int *zone, MgrsLetters *letters,
                               double *easting, double *northing, int *precision);
    static int makeMgrsString(std::string *text, int zone, const MgrsLetters &letters,
                              double easting, double northing, int precision);
    static void mgrsGridValues(int zone, int *firstColumn, int *lastColumn, double *rowOffset);
    static long roundHalfEven(double value);
    static int setMgrsParameters(double semiMajorAxis, double flattening,
                                 const std::string &ellipsoidCode);
    static void mgrsParameters(double *semiMajorAxis, double *flattening,
                               std::string *ellipsoidCode);

private:
    /// From slot 0 to slot 1 of the pair, in place.
    void changeDatum(double *latitude, double *longitude) const;

    DatumPair m_pair;
};
