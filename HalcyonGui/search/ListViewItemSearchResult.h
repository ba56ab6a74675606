#pragma once

#include "base/algebra/Vector.h"

#include <QTreeWidgetItem>

struct PlaceRow;
struct StreetRow;

/// A hit in the result list of the newer place search.
class ListViewItemSearchResult : public QTreeWidgetItem
{
public:
    enum Kind { Place = 1, Poi = 2, Street = 3 };

    explicit ListViewItemSearchResult(const PlaceRow &hit);  ///< postcode, name, place, category
    explicit ListViewItemSearchResult(const StreetRow &hit); ///< street, numbers, postcode, place

    int getKind() const { return m_kind; }
    int getId() const { return m_id; }             ///< in the table of its kind
    P2D getPosition() const { return m_position; } ///< longitude, latitude
    QString getName() const; ///< for a text point and the list of last results

private:
    int m_kind;
    int m_id;
    P2D m_position;
};
