#include "training/courses/SLPathPoint.h"

#include "core/CoordManager.h"
#include "core/XML_File.h"

#include <algorithm>

namespace {

struct OptionalValue
{
    const char *element;
    std::optional<double> SLPathPoint::*field;
};

constexpr OptionalValue optionalValues[] = {
    {"Height", &SLPathPoint::height}, {"Inclination", &SLPathPoint::inclination},
    {"Speed", &SLPathPoint::speed},   {"Pulse", &SLPathPoint::pulse},
    {"Watt", &SLPathPoint::watt},     {"RPM", &SLPathPoint::rpm},
};

/// In a file, this and anything below it stands for "no value".
constexpr double absent = -990000;

} // namespace

void SLPathPoint::setGeoPosition(const P2D &position)
{
    geoPosition = position;
    mapPosition = CoordManager::instance()->geographicToGrid(geoPosition);
}

void SLPathPoint::setMapPosition(const P2D &position)
{
    mapPosition = position;
    geoPosition = CoordManager::instance()->gridToGeographic(mapPosition);
}

void SLPathPoint::interpolate(const SLPathPoint &a, const SLPathPoint &b, double t)
{
    t = t > 0 ? std::min(t, 1.0) : 0;
    const auto blend = [t](double from, double to) { return from * (1 - t) + to * t; };
    const auto blendPositions = [&](const P2D &from, const P2D &to) {
        return P2D(blend(from.x, to.x), blend(from.y, to.y));
    };

    geoPosition = blendPositions(a.geoPosition, b.geoPosition);
    mapPosition = blendPositions(a.mapPosition, b.mapPosition);
    dateTime = a.dateTime.addSecs(qint64(t * double(a.dateTime.secsTo(b.dateTime))));
    for (const auto &[element, field] : optionalValues) {
        if (a.*field || b.*field)
            this->*field = blend((a.*field).value_or(0), (b.*field).value_or(0));
        else
            this->*field = std::nullopt;
    }
    linkID = a.linkID;
}

void SLPathPoint::writeXML(XML_File &element) const
{
    element.writeP2D("GeoPosition", geoPosition);
    if (!link.isEmpty())
        element.writeString("Link", link);
    if (hasDateTime())
        element.writeDateTime("DateTime", dateTime);
    for (const auto &[name, field] : optionalValues) {
        if (this->*field)
            element.writeDouble(name, *(this->*field));
    }
    if (linkID)
        element.writeUInt64("LinkID", *linkID);
    if (bridgeMode != 0)
        element.writeInt("BridgeMode", bridgeMode);
}

void SLPathPoint::readXML(XML_File &element)
{
    clear();
    link = element.readString("Link");
    setGeoPosition(element.readP2D("GeoPosition"));
    if (element.hasChild("DateTime"))
        dateTime = element.readDateTime("DateTime");
    for (const auto &[name, field] : optionalValues) {
        if (const double value = element.readDouble(name, absent); value > absent)
            this->*field = value;
    }
    if (const quint64 id = element.readUInt64("LinkID"); qint64(id) > 0)
        linkID = id;
    if (const int mode = element.readInt("BridgeMode"); mode != -1)
        bridgeMode = mode;
}
