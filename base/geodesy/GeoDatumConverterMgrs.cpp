/*
 * Converts between UTM coordinates and MGRS references, with the ellipsoid held in one variable,
 * mgrs, that all calls share. On the way out, the latitude of the point picks the band, while
 * column, row and digits come from the rounded coordinates. On the way back the text is split into
 * letters and digits, the band's south edge tells which 2000 km cycle the row belongs to, and the
 * result is checked against the band. Both directions first hand the ellipsoid to
 * setUtmParameters() and so replace the UTM settings, the zone override included.
 */
#include "base/geodesy/GeoDatumConverter.h"

#include <algorithm>
#include <cstdio>

// MGRS references: zone, latitude band, square of 100 km, and the digits within the square.
// Letters are counted from A = 0; I and O never occur.

namespace {

constexpr double degree = M_PI / 180;
constexpr double square = 100000, rowPeriod = 2000000, maxNorthing = 10000000;

constexpr int letterI = 'I' - 'A', letterJ = 'J' - 'A', letterO = 'O' - 'A', letterV = 'V' - 'A',
              letterC = 'C' - 'A', letterM = 'M' - 'A', letterX = 'X' - 'A';

struct MgrsParameters
{
    double semiMajorAxis = 6378137, flattening = 1 / 298.257223563;
    std::string ellipsoidCode = "WE";
};

MgrsParameters mgrs;

/// The letter at a place of the alphabet without I and O, and back.
int letterAt(int place)
{
    if (place >= letterI)
        ++place;
    return place >= letterO ? place + 1 : place;
}

int placeOf(int letter)
{
    return letter - (letter > letterI) - (letter > letterO);
}

double metresPerUnit(int precision)
{
    // Precision is the number of digits per coordinate: 5 gives 1 m, 3 gives 100 m and 0 the whole
    // square.
    return std::pow(10, 5 - precision);
}

int bandOf(double latitude)
{
    // Bands are 8 degrees high and begin with C, place 2, at 80 degrees south, so latitude 0 gives
    // 10 + 2 = 12, which is N. The 1e-8 keeps a latitude that rounding left just under an edge in
    // the upper band.
    const int place = int((latitude + 80 * degree) / (8 * degree) + 2 + 1e-8);
    // Band X goes on above 80 degrees, where place 22 would otherwise become Y.
    return std::min(letterAt(place), letterX);
}

int columnOf(int zone, int band, double easting)
{
    int firstColumn = 0, lastColumn = 0;
    double rowOffset = 0;
    GeoDatumConverter::mgrsGridValues(zone, &firstColumn, &lastColumn, &rowOffset);

    double e = std::trunc(easting);
    if (zone == 31 && band == letterV && e == 500000)
        e = 499999; // the narrow square at the edge of zone 32, which is wider there
    const int column = firstColumn + int((e + 0.1) / square) - 1;
    // Of the three column ranges only J to R runs across the missing O: easting 600000 gives 9 + 6
    // - 1 = 14, which has to become 15, P.
    return firstColumn == letterJ && column >= letterO ? column + 1 : column;
}

int rowOf(int zone, double northing)
{
    int firstColumn = 0, lastColumn = 0;
    double rowOffset = 0;
    GeoDatumConverter::mgrsGridValues(zone, &firstColumn, &lastColumn, &rowOffset);

    // Without the cap a northing of 10000000 would leave the remainder 0 and get the letter of the
    // equator's row.
    double n = std::min(std::trunc(northing + 0.5), maxNorthing - 1);
    // Row A lies at rowOffset, so the difference is wrapped into 0 to 2000 km and the places run
    // from 0 to 19, A to V. With offset 1500000, northing 0 becomes -1500000, then 500000, and
    // gives F.
    n = std::fmod(n, rowPeriod) - rowOffset;
    if (n < 0)
        n += rowPeriod;
    return letterAt(int((n + 0.1) / square));
}

/// The digits of a value within its square.
std::string digitsOf(double value, int precision)
{
    if (precision == 0)
        return {};
    double rest = std::fmod(value, square);
    if (rest >= square - 0.5)
        rest = square - 1;
    char digits[16];
    // Cuts instead of rounding, since utmToMgrs() has rounded to this unit before. The padding
    // keeps leading zeros: 1200 m at precision 3 gives 012.
    std::snprintf(digits, sizeof digits, "%0*d", precision, int(rest / metresPerUnit(precision)));
    return digits;
}

bool isDigit(char c)
{
    return c >= '0' && c <= '9';
}

bool isLetter(char c)
{
    return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

/// The characters from \a position on that \a belongs accepts; moves \a position behind them.
template <typename Test>
std::string takeWhile(const std::string &text, std::size_t &position, Test belongs)
{
    const std::size_t start = position;
    while (position < text.size() && belongs(text[position]))
        ++position;
    return text.substr(start, position - start);
}

/// The northing of a square's south edge. Rows repeat every 2000 km: the one in the band counts.
double squareNorthing(const GeoDatumConverter::MgrsLetters &letters, double rowOffset,
                      double bandNorthing)
{
    // For bandNorthing 5316000 the start is 5300000, which is 1300000 within its cycle. Row place
    // 18 without offset is 1800000, so the result is 5300000 + 500000 = 5800000. Row place 0 gives
    // -1300000, gains 2000000 and ends at 6000000.
    const double bandStart = std::trunc(bandNorthing / square) * square;
    const double row = std::fmod(placeOf(letters.row) * square + rowOffset, rowPeriod);
    double fromBand = row - std::fmod(bandStart, rowPeriod);
    if (fromBand < 0)
        fromBand += rowPeriod;
    return bandStart + fromBand;
}

} // namespace

// Collects the errors as bits and stores nothing unless all checks pass. The code is taken
// unchecked; mgrsGridValues() compares it.
int GeoDatumConverter::setMgrsParameters(double semiMajorAxis, double flattening,
                                         const std::string &ellipsoidCode)
{
    int error = 0;
    // The negated comparisons here and below also refuse NaN, for which every comparison is false.
    if (!(semiMajorAxis > 0))
        error |= MgrsSemiMajorAxis;
    if (!(1 / flattening >= 250 && 1 / flattening <= 350))
        error |= MgrsFlattening;
    if (!error)
        mgrs = {semiMajorAxis, flattening, ellipsoidCode};
    return error;
}

void GeoDatumConverter::mgrsParameters(double *semiMajorAxis, double *flattening,
                                       std::string *ellipsoidCode)
{
    *semiMajorAxis = mgrs.semiMajorAxis;
    *flattening = mgrs.flattening;
    *ellipsoidCode = mgrs.ellipsoidCode;
}

long GeoDatumConverter::roundHalfEven(double value)
{
    const double whole = std::floor(value), fraction = value - whole;
    const long result = long(whole);
    return fraction > 0.5 || (fraction == 0.5 && result % 2 != 0) ? result + 1 : result;
}

// Lettering and parsing both take their ranges from here, which keeps the two directions inverse
// to each other. For a zone below 1 the outputs stay untouched, so the callers set them to 0
// beforehand.
void GeoDatumConverter::mgrsGridValues(int zone, int *firstColumn, int *lastColumn,
                                       double *rowOffset)
{
    if (zone < 1)
        return;
    struct Columns
    {
        char first, last;
    };
    static constexpr Columns columns[] = {{'A', 'H'}, {'J', 'R'}, {'S', 'Z'}};
    // The ranges repeat every three zones: zone 31 has index 30 % 3 = 0 and uses A to H, as zone 1
    // does.
    const Columns &range = columns[(zone - 1) % 3];
    *firstColumn = range.first - 'A';
    *lastColumn = range.last - 'A';

    const std::string &code = mgrs.ellipsoidCode;
    const bool isEven = zone % 2 == 0;
    // These codes move the row letters by 1000000, half a cycle, in even and odd zones alike.
    if (code == "CC" || code == "CD" || code == "BR")
        *rowOffset = isEven ? 500000 : 1000000;
    else
        *rowOffset = isEven ? 1500000 : 0;
}

int GeoDatumConverter::makeMgrsString(std::string *text, int zone, const MgrsLetters &letters,
                                      double easting, double northing, int precision)
{
    char zoneDigits[16] = "";
    if (zone)
        std::snprintf(zoneDigits, sizeof zoneDigits, "%02d", zone);
    *text = zoneDigits;
    for (int letter : {letters.band, letters.column, letters.row})
        *text += char('A' + letter);
    *text += digitsOf(easting, precision) + digitsOf(northing, precision);
    return 0;
}

// The text is written only when the result is 0.
int GeoDatumConverter::utmToMgrs(int zone, char hemisphere, double easting, double northing,
                                 int precision, std::string *text)
{
    int error = 0;
    if (zone < 1 || zone > 60)
        error |= MgrsZone;
    if (hemisphere != 'S' && hemisphere != 'N')
        error |= MgrsHemisphere;
    if (!(easting >= 100000 && easting <= 900000))
        error |= MgrsEasting;
    if (!(northing >= 0 && northing <= maxNorthing))
        error |= MgrsNorthing;
    if (precision < 0 || precision > 5)
        error |= MgrsPrecision;
    if (error)
        return error;

    // The band is that of the point itself, the square and its digits are those of rounded values.
    double latitude = 0, longitude = 0;
    setUtmParameters(mgrs.semiMajorAxis, mgrs.flattening, 0);
    // Zone, hemisphere and easting have passed the same limits above. What is left for this bit is
    // a point too far from the meridian or outside the latitudes of UTM.
    if (utmToGeodetic(zone, hemisphere, easting, northing, &latitude, &longitude) & UtmNorthing)
        return MgrsNorthing;
    // The override stays in force after the return, so a later geodeticToUtm() is bound to this
    // zone until setUtmParameters() is called again.
    setUtmParameters(mgrs.semiMajorAxis, mgrs.flattening, zone);

    // Rounding comes before the letters so that a carry reaches them: at precision 3, easting
    // 399960 becomes 400000, which is the next column with the digits 000.
    const double unit = metresPerUnit(precision);
    easting = roundHalfEven(easting / unit) * unit;
    northing = roundHalfEven(northing / unit) * unit;

    MgrsLetters letters;
    letters.band = bandOf(latitude);
    letters.column = columnOf(zone, letters.band, easting);
    letters.row = rowOf(zone, northing);
    if (zone == 31 && letters.band == letterV)
        easting = std::min(easting, 500000.0);
    return makeMgrsString(text, zone, letters, easting, std::min(northing, maxNorthing), precision);
}

// A text without zone digits gives zone 0, which mgrsToUtm() refuses. Some outputs may already be
// written when MgrsString is returned.
int GeoDatumConverter::parseMgrsString(const std::string &text, int *zone, MgrsLetters *letters,
                                       double *easting, double *northing, int *precision)
{
    std::size_t position = 0;
    takeWhile(text, position, [](char c) { return c == ' '; });

    const std::string zoneDigits = takeWhile(text, position, isDigit);
    if (zoneDigits.size() > 2)
        return MgrsString;
    *zone = zoneDigits.empty() ? 0 : std::stoi(zoneDigits);
    if (!zoneDigits.empty() && (*zone < 1 || *zone > 60))
        return MgrsString;

    const std::string names = takeWhile(text, position, isLetter);
    if (names.size() != 3)
        return MgrsString;
    const auto letterOf = [](char c) { return c >= 'a' ? c - 'a' : c - 'A'; };
    *letters = {letterOf(names[0]), letterOf(names[1]), letterOf(names[2])};
    for (int letter : {letters->band, letters->column, letters->row}) {
        if (letter == letterI || letter == letterO)
            return MgrsString;
    }

    const std::string digits = takeWhile(text, position, isDigit);
    if (digits.size() > 10 || digits.size() % 2 != 0)
        return MgrsString;
    *precision = int(digits.size() / 2);
    *easting = *northing = 0;
    // The check keeps stoi() from throwing on an empty string. The digits 1234 have precision 2
    // and give 12 * 1000 = 12000 and 34000, the south-west corner of the cell.
    if (*precision > 0) {
        *easting = std::stoi(digits.substr(0, *precision)) * metresPerUnit(*precision);
        *northing = std::stoi(digits.substr(*precision)) * metresPerUnit(*precision);
    }
    return 0;
}

int GeoDatumConverter::mgrsToUtm(const std::string &text, int *zone, char *hemisphere,
                                 double *easting, double *northing)
{
    MgrsLetters letters;
    int precision = 0;
    double eastInSquare = 0, northInSquare = 0;
    if (parseMgrsString(text, zone, &letters, &eastInSquare, &northInSquare, &precision)
        || *zone == 0)
        return MgrsString;
    if (letters.band < letterC || letters.band > letterX)
        return MgrsString; // the polar areas have no UTM
    // In band X the wider zones 31, 33, 35 and 37 take the room of these three.
    if (letters.band == letterX && (*zone == 32 || *zone == 34 || *zone == 36))
        return MgrsString;

    // C has place 2, equal to letterC, so C starts at -80, N at -80 + 8 * 10 = 0 and X at 72
    // degrees.
    const double south = (-80 + 8 * (placeOf(letters.band) - letterC)) * degree;
    const double north = south + (letters.band == letterX ? 12 : 8) * degree;

    int firstColumn = 0, lastColumn = 0;
    double rowOffset = 0;
    mgrsGridValues(*zone, &firstColumn, &lastColumn, &rowOffset);
    if (letters.column < firstColumn || letters.column > lastColumn || letters.row > letterV)
        return MgrsString;

    double bandEasting = 0, bandNorthing = 0;
    // The override holds geodeticToUtm() to the zone of the text. The table in zoneOf() puts 3
    // degrees east, the meridian of zone 31, into zone 32 between 56 and 63 degrees north.
    setUtmParameters(mgrs.semiMajorAxis, mgrs.flattening, *zone);
    geodeticToUtm(south, (6 * *zone - 183) * degree, zone, hemisphere, &bandEasting, &bandNorthing);
    *hemisphere = letters.band <= letterM ? 'S' : 'N';

    // Counting in places undoes the step over O in columnOf(): P in the range from J gives 13 - 8
    // + 1 = 6, hence 600000.
    const int column = placeOf(letters.column) - placeOf(firstColumn) + 1;
    *easting = column * square + eastInSquare;
    *northing = squareNorthing(letters, rowOffset, bandNorthing) + northInSquare;

    double latitude = 0, longitude = 0;
    if (utmToGeodetic(*zone, *hemisphere, *easting, *northing, &latitude, &longitude))
        latitude = 0;
    // The corner of a coarse cell may lie south of the band although the cell reaches into it. The
    // tolerance is therefore 1 degree at precision 0 and a tenth of that with each further digit.
    const double tolerance = degree / std::pow(10, precision);
    return latitude >= south - tolerance && latitude <= north + tolerance ? 0 : MgrsString;
}
