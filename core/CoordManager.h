#pragma once

#include "base/algebra/Vector.h"
#include "base/shapes/BBox2D.h"
#include "core/CoordSystemInfo.h"

#include <QCoreApplication>
#include <QString>
#include <array>
#include <vector>

class IWinCoordWidget;

/// The coordinate service. It knows the grid of the installed map, converts positions, and holds
/// the system in which the user wants to see them.
///
/// Frames, all as P2D: "grid" is the absolute grid of the map (east, north in metres), "map" is the
/// grid less the map's origin, as the 3D scene has it, "geographic" is WGS84 (longitude, latitude)
/// in degrees. Systems are values of CoordSystem.
///
/// GUI thread only; others may convert positions while the map stays the same.
class CoordManager
{
    Q_DECLARE_TR_FUNCTIONS(CoordManager)

public:
    static CoordManager *instance();
    static void destroyInstance();

    void setMapSystem(int system, int zone);
    void setMapBox(const BBox2D &grid) { m_mapBox = grid; }
    void setOrigin(double x, double y) { m_origin = {x, y}; }
    int getMapSystem() const { return m_mapSystem; }
    int getMapZone() const { return m_mapZone; }
    const BBox2D &getMapBox() const { return m_mapBox; }
    double getOriginX() const { return m_origin.x; }
    double getOriginY() const { return m_origin.y; }

    P2D gridToGeographic(double x, double y) const;
    P2D mapToGeographic(double x, double y) const;
    P2D geographicToGrid(double longitude, double latitude) const;
    P2D geographicToMap(double longitude, double latitude) const;
    P2D gridToGeographic(const P2D &p) const { return gridToGeographic(p.x, p.y); }
    P2D mapToGeographic(const P2D &p) const { return mapToGeographic(p.x, p.y); }
    P2D geographicToGrid(const P2D &p) const { return geographicToGrid(p.x, p.y); }
    P2D geographicToMap(const P2D &p) const { return geographicToMap(p.x, p.y); }
    bool isInsideMap(double longitude, double latitude) const;

    static bool hasGrid(int system);
    static int zoneOfEasting(double x, int system);
    /// To and from the grid of any system. Zone -1: it follows from the position.
    P2D geographicToSystem(double longitude, double latitude, int system, int zone) const;
    P2D systemToGeographic(double x, double y, int system, int zone) const;
    P2D geographicToSystem(const P2D &p, int system, int zone) const
    {
        return geographicToSystem(p.x, p.y, system, zone);
    }
    P2D systemToGeographic(const P2D &p, int system, int zone) const
    {
        return systemToGeographic(p.x, p.y, system, zone);
    }

    /// The same for the display system.
    P2D displayToGeographic(double x, double y, int zone) const;
    P2D gridToDisplay(double x, double y, int zone) const;
    P2D displayToGrid(double x, double y, int zone) const;

    /// Changes system, sub-type and captions, and tells the listeners.
    void setDisplaySystem(int system, int subType);
    int getDisplaySystem() const { return m_displaySystem; }
    /// The sub-type is the number of decimals (0 to 4) of a grid, the form of a geographic position
    /// (0 to 2) or, for UTM, 1 for MGRS. Setting it alone tells nobody.
    void setDisplaySubType(int subType) { m_displaySubType = subType; }
    int getDisplaySubType() const { return m_displaySubType; }
    void setRememberedSubType(int system, int subType);
    const QString &getXCaption() const { return m_xCaption; }
    const QString &getYCaption() const { return m_yCaption; }
    CoordSystemInfo getSystemInfo(int system) const;
    CoordSystemInfo getDisplaySystemInfo() const { return getSystemInfo(m_displaySystem); }

    /// The two texts of a position in the display system.
    void formatPosition(double longitude, double latitude, QString *xText, QString *yText,
                        bool withCaptions = false);
    void formatPosition(const P2D &geographic, QString *xText, QString *yText,
                        bool withCaptions = false)
    {
        formatPosition(geographic.x, geographic.y, xText, yText, withCaptions);
    }
    /// Reads two such texts back. False, and (0, 0), for what is no number or no place on earth.
    bool parsePosition(const QString &xText, const QString &yText, double *longitude,
                       double *latitude) const;
    P2D parsePosition(const QString &xText, const QString &yText, bool *isRead = nullptr) const;
    /// UTM or MGRS texts of the zones 31 to 33; \a x carries the zone in front.
    static bool parseUtmText(const QString &xText, const QString &yText, int *centralMeridian,
                             double *x, double *y);

    /// Not owned; told in the order in which they came.
    void addListener(IWinCoordWidget *listener);
    void removeListener(IWinCoordWidget *listener);
    void notifyListeners();

private:
    CoordManager() = default;

    int m_mapSystem = CoordSystem::GaussKrueger;
    int m_mapZone = -1;
    P2D m_origin;
    BBox2D m_mapBox;

    int m_displaySystem = CoordSystem::GaussKrueger;
    int m_displaySubType = 0;
    std::array<int, 100> m_rememberedSubTypes{};
    QString m_xCaption = "X: ";
    QString m_yCaption = "Y: ";
    std::vector<IWinCoordWidget *> m_listeners;
};
