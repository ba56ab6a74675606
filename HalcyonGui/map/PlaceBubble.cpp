/*
 * Puts together the lines of the bubble over a POI and fetches its data without waiting. textOf()
 * is called again and again while the pointer moves; it repeats the request under the same ticket
 * until an answer is there, then keeps the text until another POI comes.
 */
#include "HalcyonGui/map/PlaceBubble.h"

#include "mapdata/DatabaseMediator.h"

#include <QRegularExpression>
#include <QStringList>

namespace {

constexpr int settlementType = 4444;

/// Four or more blanks stand between street and town.
QString breakAddress(QString address)
{
    const QRegularExpressionMatch gap = QRegularExpression(" {4,}").match(address);
    // Covers no gap, where the start is -1, and a gap at the very front, which would only give an
    // empty first line.
    if (gap.capturedStart() <= 0)
        return address;
    // "Hauptstr. 5    Bonn" becomes two lines; a gap at the end shrinks to one blank.
    const bool isAtEnd = gap.capturedEnd() == address.size();
    return address.replace(gap.capturedStart(), gap.capturedLength(), isAtEnd ? ' ' : '\n');
}

} // namespace

QString describePlace(const FeaturePOIData &place)
{
    if (place.name.empty())
        return {};
    const auto text = &QString::fromStdString;
    QStringList lines{text(place.name)};
    if (place.poiType == settlementType) {
        if (place.population > 0)
            lines << QString::number(place.population) + " Einwohner";
        return lines.join('\n');
    }
    if (!place.vanityCity.empty())
        lines << '(' + text(place.vanityCity) + ')';
    if (!place.address.empty())
        lines << breakAddress(text(place.address));
    else if (!place.streetName.empty())
        lines << text(place.streetName + ' ' + place.streetNumber).trimmed();
    if (!place.phone.empty())
        lines << text(place.phone);
    return lines.join('\n');
}

QString PlaceBubble::textOf(int poiId)
{
    if (!m_service)
        m_service = DatabaseMediator::instance();
    // The ticket belongs to the request for the former POI and must not be used for this one.
    if (poiId != m_poiId) {
        m_poiId = poiId;
        m_ticket = 0;
        m_text.reset();
    }
    std::unique_ptr<FeaturePOIData> place;
    // An answer without a place is kept as an empty text, so the database is not asked again.
    if (!m_text && m_service->requestPOIInfo(m_ticket, poiId, place))
        m_text = place ? describePlace(*place) : QString();
    return m_text.value_or(QString());
}
