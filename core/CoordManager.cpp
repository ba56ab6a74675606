/*
 * Converts positions between the map's grid, the map's own coordinates, geographic longitude and
 * latitude, and the system chosen for display. Every route passes through WGS84 degrees:
 * fromGrid() leads there and toGrid() leads back, each choosing datum and projection by system and
 * zone. The map's system, zone and origin must be set before the map conversions mean anything.
 * The class also remembers a sub type for each system, describes the systems for the user
 * interface and tells its listeners when the display system changes.
 */
#include "core/CoordManager.h"

#include "base/geodesy/GeoDatumConverter.h"
#include "core/IWinCoordWidget.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double zoneFactor = 1e6; ///< what the zone in front of an easting is multiplied by

double bmnMeridian(int zone)
{
    // Any zone other than 31 and 34 gets the meridian of strip 28.
    return zone == 31 ? 13.3333333333 : zone == 34 ? 16.3333333333 : 10.3333333333;
}

/// (0, 0) for a system without a grid.
P2D fromGrid(double x, double y, int system, int zone)
{
    GeoDatumConverter converter;
    P2D result;
    // Points carry the longitude in x, whereas the converter calls take the latitude first; the
    // named pointers keep the two from being mixed up.
    double *longitude = &result.x, *latitude = &result.y;
    switch (system) {
    case CoordSystem::GaussKrueger:
        converter.setDhdnToWgs84();
        // The strips are 3 degrees apart, so zone 3 has its meridian at 9 degrees east.
        converter.gaussKruegerToWgs84(3 * zone, x, y, latitude, longitude);
        break;
    case CoordSystem::Utm:
        converter.setWgs84ToWgs84();
        // UTM zones are 6 degrees wide: zone 32 gives 6 * 32 - 183 = 9 degrees east.
        converter.utmToWgs84(6 * zone - 183, x, y, latitude, longitude);
        break;
    case CoordSystem::LuRef:
        converter.setLurefToWgs84();
        converter.lurefToWgs84(x, y, latitude, longitude);
        break;
    case CoordSystem::Ch1903:
        converter.setCh1903ToWgs84();
        converter.ch1903ToWgs84(x, y, latitude, longitude);
        break;
    case CoordSystem::Bmn:
        converter.setMgiToWgs84();
        converter.bmnToWgs84(bmnMeridian(zone), x, y, latitude, longitude);
        break;
    }
    return result;
}

/// The same the other way. BMN chooses the strip by the longitude when \a zone is negative.
P2D toGrid(double longitude, double latitude, int system, int zone)
{
    GeoDatumConverter converter;
    P2D grid;
    switch (system) {
    case CoordSystem::GaussKrueger:
        converter.setWgs84ToDhdn();
        converter.wgs84ToGaussKrueger(3 * zone, latitude, longitude, &grid.x, &grid.y);
        break;
    case CoordSystem::Utm:
        converter.setWgs84ToWgs84();
        converter.wgs84ToUtm(6 * zone - 183, latitude, longitude, &grid.x, &grid.y);
        break;
    case CoordSystem::LuRef:
        converter.setWgs84ToLuref();
        converter.wgs84ToLuref(latitude, longitude, &grid.x, &grid.y);
        break;
    case CoordSystem::Ch1903:
        converter.setWgs84ToCh1903();
        converter.wgs84ToCh1903(latitude, longitude, &grid.x, &grid.y);
        break;
    case CoordSystem::Bmn:
        converter.setWgs84ToMgi();
        // Without a zone the converter picks the strip itself; with one, the point is forced into
        // that strip even if it lies outside.
        if (zone < 0)
            converter.wgs84ToBmn(latitude, longitude, &grid.x, &grid.y);
        else
            converter.wgs84ToBmnAtMeridian(bmnMeridian(zone), latitude, longitude, &grid.x,
                                           &grid.y);
        break;
    }
    return grid;
}

std::vector<CoordZoneInfo> zonesOf(int system)
{
    std::vector<CoordZoneInfo> zones;
    switch (system) {
    case CoordSystem::GaussKrueger:
        // Each entry holds the number, the western and eastern limits and the meridian: zone 3
        // runs from 7.5 to 10.5 around 9 degrees.
        for (int i = 1; i <= 6; ++i)
            zones.push_back({i, 3 * i - 1.5, 3 * i + 1.5, 3.0 * i});
        return zones;
    case CoordSystem::Utm:
        // Zones 31 to 34 cover 0 to 24 degrees east.
        for (int i = 31; i <= 34; ++i) {
            const double meridian = 6 * i - 183;
            zones.push_back({i, meridian - 3, meridian + 3, meridian});
        }
        return zones;
    case CoordSystem::Bmn:
        for (const int i : {28, 31, 34}) {
            // Ferro lies 17 degrees 40 minutes west of Greenwich, so strip 28 has its meridian at
            // 10.333 degrees, in line with bmnMeridian().
            const double meridian = i - 17 - 2 / 3.0; // counted from Ferro
            zones.push_back({i, meridian - 1.5, meridian + 1.5, meridian});
        }
        return zones;
    case CoordSystem::Geographic:
        return {{0, 0, 24, 12}};
    case CoordSystem::LuRef:
        return {{0, 2, 10, 6}};
    case CoordSystem::Ch1903:
        return {{0, 2, 24, 7}};
    }
    return zones;
}

/// 10 m to 5,000 km.
std::vector<double> metricSteps()
{
    std::vector<double> steps;
    // Each power of ten adds three steps, such as 10, 20 and 50, so the list rises steadily.
    for (double power = 10; power <= 1e6; power *= 10)
        steps.insert(steps.end(), {power, 2 * power, 5 * power});
    return steps;
}

/// From far below an arc-second to 20 degrees.
std::vector<double> geographicSteps()
{
    std::vector<double> steps;
    for (int n = 7; n >= 0; --n) {
        const double power = std::pow(60, n);
        for (const int part : {360, 180, 30, 2, 1})
            steps.push_back(1 / (part * power));
    }
    steps.insert(steps.end(), {2, 5, 10, 20});
    return steps;
}

} // namespace

static CoordManager *coordManager = nullptr;

CoordManager *CoordManager::instance()
{
    if (!coordManager)
        coordManager = new CoordManager;
    return coordManager;
}

void CoordManager::destroyInstance()
{
    delete coordManager;
    // Clearing the pointer lets a later instance() start afresh with no listeners; pointers
    // fetched earlier are dead.
    coordManager = nullptr;
}

void CoordManager::setMapSystem(int system, int zone)
{
    m_mapSystem = system;
    m_mapZone = zone;
}

P2D CoordManager::gridToGeographic(double x, double y) const
{
    // The easting itself tells the BMN strip, so a BMN map may span several. The other systems
    // rely on the zone given to setMapSystem().
    const int zone = m_mapSystem == CoordSystem::Bmn ? zoneOfEasting(x, m_mapSystem) : m_mapZone;
    return fromGrid(x, y, m_mapSystem, zone);
}

P2D CoordManager::mapToGeographic(double x, double y) const
{
    // Map coordinates are grid coordinates less the origin: with an origin of 3,400,000, an x of
    // 1,000 stands for 3,401,000.
    return gridToGeographic(x + m_origin.x, y + m_origin.y);
}

P2D CoordManager::geographicToGrid(double longitude, double latitude) const
{
    const int zone = m_mapSystem == CoordSystem::Bmn ? -1 : m_mapZone;
    return toGrid(longitude, latitude, m_mapSystem, zone);
}

P2D CoordManager::geographicToMap(double longitude, double latitude) const
{
    // Without this check the (0, 0) of toGrid() would come out as the negated origin.
    if (!hasGrid(m_mapSystem))
        return {};
    const P2D grid = geographicToGrid(longitude, latitude);
    return {grid.x - m_origin.x, grid.y - m_origin.y};
}

bool CoordManager::isInsideMap(double longitude, double latitude) const
{
    // The box is in grid coordinates, so the origin must not be taken off here.
    return m_mapBox.contains(geographicToGrid(longitude, latitude));
}

bool CoordManager::hasGrid(int system)
{
    // Geographic has a number inside the range of the grid systems and must be left out by name.
    return system >= CoordSystem::GaussKrueger && system <= CoordSystem::Last
           && system != CoordSystem::Geographic;
}

int CoordManager::zoneOfEasting(double x, int system)
{
    // BMN eastings carry no zone in front, but their ranges do not overlap: 450,000 belongs to
    // strip 31.
    if (system == CoordSystem::Bmn)
        return x < 300000 ? 28 : x < 600000 ? 31 : 34;
    // An easting of 3,456,789 gives zone 3. Clamping comes first because converting a double
    // outside the range of int is undefined.
    return int(std::clamp(x / zoneFactor, 0.0, 99.0));
}

P2D CoordManager::geographicToSystem(double longitude, double latitude, int system, int zone) const
{
    if (system == CoordSystem::Geographic)
        return {longitude, latitude};
    // Takes the nearest meridian: 10.4 degrees gives zone 3, 10.6 degrees gives zone 4.
    if (zone < 0 && system == CoordSystem::GaussKrueger)
        zone = int((longitude + 1.5) / 3);
    // Rounding down matters west of Greenwich: -3 degrees gives zone 30, where plain truncation
    // would give 31. A zone still negative after this is left for toGrid() to settle for BMN.
    if (zone < 0 && system == CoordSystem::Utm)
        zone = int(std::floor(longitude / 6)) + 31;
    return toGrid(longitude, latitude, system, zone);
}

P2D CoordManager::systemToGeographic(double x, double y, int system, int zone) const
{
    if (system == CoordSystem::Geographic)
        return {x, y};
    // Zone 0 also counts as unknown for BMN, whose strips are 28, 31 and 34. Otherwise a zone
    // passed in takes precedence over the one in the easting.
    if (zone < 0 || (zone == 0 && system == CoordSystem::Bmn))
        zone = zoneOfEasting(x, system);
    return fromGrid(x, y, system, zone);
}

P2D CoordManager::displayToGeographic(double x, double y, int zone) const
{
    return systemToGeographic(x, y, m_displaySystem, zone);
}

P2D CoordManager::gridToDisplay(double x, double y, int zone) const
{
    return geographicToSystem(gridToGeographic(x, y), m_displaySystem, zone);
}

P2D CoordManager::displayToGrid(double x, double y, int zone) const
{
    // The zone belongs to the display coordinates; the grid side uses the map's own.
    return geographicToGrid(displayToGeographic(x, y, zone));
}

void CoordManager::setDisplaySystem(int system, int subType)
{
    if (system < 0 || system >= int(m_rememberedSubTypes.size()))
        return;
    m_displaySystem = system;
    m_displaySubType = subType;
    m_rememberedSubTypes[system] = subType;

    if (system == CoordSystem::Geographic) {
        m_xCaption = tr("Länge:  ");
        m_yCaption = tr("Breite: ");
    } else if (system == CoordSystem::Ch1903) {
        // The Swiss grid calls its easting y and its northing x, so the captions are swapped while
        // the values keep their order.
        m_xCaption = tr("y: ");
        m_yCaption = tr("x:   ");
    } else if (hasGrid(system)) {
        m_xCaption = tr("Rechts: ");
        m_yCaption = tr("Hoch:   ");
    }
    // Comes last, so that listeners already find the new system, sub type and captions.
    notifyListeners();
}

// Only notes the choice for later: the sub type on display stays and no listener is called.
void CoordManager::setRememberedSubType(int system, int subType)
{
    if (system >= 0 && system < int(m_rememberedSubTypes.size()))
        m_rememberedSubTypes[system] = subType;
}

CoordSystemInfo CoordManager::getSystemInfo(int system) const
{
    const QString names[] = {tr("Gauß-Krüger Koordinaten"), tr("Geographische Koordinaten"),
                             tr("UTM Koordinaten"),         tr("LuRef Koordinaten"),
                             tr("CH1903 Koordinaten"),      tr("BMN Koordinaten")};
    // The names are indexed by system number, so a system added without a name stops the build.
    static_assert(std::size(names) == CoordSystem::Last + 1);
    CoordSystemInfo info;
    if (system < 0 || system >= int(m_rememberedSubTypes.size()))
        return info;
    info.subType = m_rememberedSubTypes[system];
    // The remembered sub types may cover more numbers than there are known systems; such a number
    // gets its sub type and nothing else.
    if (system > CoordSystem::Last)
        return info;

    info.name = names[system];
    info.zones = zonesOf(system);
    info.steps = system == CoordSystem::Geographic ? geographicSteps() : metricSteps();
    if (system == CoordSystem::Geographic)
        info.subSystemNames = {tr("Grad Minute Sekunde"), tr("Grad Dezimalminute"),
                               tr("Dezimalgrad")};
    if (system == CoordSystem::Utm)
        info.subSystemNames = {tr("Standard UTM"), tr("MGRS (UTMRef)")};
    return info;
}

// The pointer is not owned, so a listener must be removed before it is destroyed. One added twice
// is called twice and has to be removed twice.
void CoordManager::addListener(IWinCoordWidget *listener)
{
    m_listeners.push_back(listener);
}

void CoordManager::removeListener(IWinCoordWidget *listener)
{
    const auto found = std::find(m_listeners.begin(), m_listeners.end(), listener);
    if (found != m_listeners.end())
        m_listeners.erase(found);
}

void CoordManager::notifyListeners()
{
    // updateDisplay() must not add or remove listeners, since changing the vector would invalidate
    // this loop's iterators.
    for (IWinCoordWidget *listener : m_listeners)
        listener->updateDisplay();
}
