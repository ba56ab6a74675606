#pragma once

#include "base/shapes/BBox2D.h"

#include <QString>
#include <vector>

/// Where and what a place search looks for.
class SearchFilter
{
public:
    enum AreaMode {
        Everywhere = 0,
        PostcodeArea = 1, ///< the area text is the postcode's beginning
        Box = 2,
        Circle = 3 ///< the area text is the radius in kilometres, the area the square around it
    };
    enum Scope {
        Everything = 0,
        PlacesOnly = 1,
        PoisOnly = 2 ///< those of the added types
    };

    void setAreaMode(int mode) { m_areaMode = mode; }
    void setAreaText(const QString &text) { m_areaText = text; }
    void setArea(const BBox2D &area) { m_area = area; } ///< longitude and latitude, WGS84
    void setScope(int scope) { m_scope = scope; }
    void addPoiType(int type) { m_poiTypes.push_back(type); }

    int getAreaMode() const { return m_areaMode; }
    QString getAreaText() const { return m_areaText; }
    const BBox2D &getArea() const { return m_area; }
    int getScope() const { return m_scope; }
    QString getPoiTypeList() const; ///< "7538,7999", empty without types

private:
    int m_areaMode = Everywhere;
    QString m_areaText;
    BBox2D m_area;
    int m_scope = Everything;
    std::vector<int> m_poiTypes;
};
