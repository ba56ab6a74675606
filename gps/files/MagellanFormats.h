#pragma once

#include <QDate>

/// The format lines of the four kinds of file. Only the first two are written into files.
namespace MagellanFormats {

constexpr char waypoints[] =
    "$PMGNFMT,%WPL,LAT,HEMI,LON,HEMI,ALT,UNIT,NAME,MSG,ICON,CHKSUM,%META,ASCII";
constexpr char tracks[] = "$PMGNFMT,%TRK,LAT,HEMI,LON,HEMI,ALT,UNIT,TIME,VALID,NAME,%META,ASCII";
constexpr char geocaches[] = "$PMGNFMT,%GEO,LAT,HEMI,LON,HEMI,ALT,UNIT,NAME,MSG,X1,X2,X3,X4,X5,X6";
constexpr char routes[] =
    "$PMGNFMT,%RTE,NUM_MSG,ID,FLAG,NUM,NAME,WPT_NAME1,ICON1,WPT_NAME2,ICON2,CHKSUM,"
    "%WPL,LAT,HEMI,LON,HEMI,ALT,UNIT,NAME,MSG,ICON,CHKSUM,%META,ASCII";

/// Stands for the day of a track point that has none.
inline QDate unknownDate()
{
    return {2000, 1, 1};
}

} // namespace MagellanFormats
