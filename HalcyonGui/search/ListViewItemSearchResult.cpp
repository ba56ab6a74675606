/*
 * Turns a row of a place or street search into a list item. The texts live only in the columns,
 * and getName reads them back from there, so its column numbers must match the order in the
 * constructors.
 */
#include "HalcyonGui/search/ListViewItemSearchResult.h"

#include "mapdata/PlaceSearchResult.h"
#include "mapdata/StreetSearchResult.h"

namespace {

QString utf8(const std::string &text)
{
    return QString::fromStdString(text);
}

/// The database stores postcodes as numbers.
QString postcode(const std::string &stored)
{
    // A leading zero is lost in a number: 1067 becomes "01067" again.
    return utf8(stored.size() == 4 ? '0' + stored : stored);
}

} // namespace

ListViewItemSearchResult::ListViewItemSearchResult(const PlaceRow &hit)
    : QTreeWidgetItem({postcode(hit.postcodeText), utf8(hit.name), utf8(hit.areaName),
                       utf8(hit.type == PlaceRow::Poi ? hit.categoryText : hit.kindText)}),
      m_kind(hit.type), m_id(hit.id), m_position(hit.x, hit.y)
{
}

ListViewItemSearchResult::ListViewItemSearchResult(const StreetRow &hit)
    : QTreeWidgetItem({utf8(hit.streetName), utf8(hit.houseNumbers), postcode(hit.postcodeText),
                       utf8(hit.placeName)}),
      m_kind(Street), m_id(hit.id), m_position(hit.x, hit.y)
{
}

QString ListViewItemSearchResult::getName() const
{
    if (m_kind == Street)
        return text(0) + ' ' + text(1) + " - " + text(2) + ' ' + text(3);
    // A point of interest is introduced by its category, a place by its postcode.
    return text(m_kind == Poi ? 3 : 0) + ' ' + text(1);
}
