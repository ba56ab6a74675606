#pragma once

#include <QString>
#include <optional>

class DatabaseMediator;
struct FeaturePOIData;

/// Name, town, address and telephone of a POI, or name and population of a place, line by line.
QString describePlace(const FeaturePOIData &place);

/// The text of the bubble over the POI of the vector layer that the pointer is on.
class PlaceBubble
{
public:
    /// Without a \a service the program's own is asked, which starts with the first POI.
    explicit PlaceBubble(DatabaseMediator *service = nullptr) : m_service(service) {}

    /// Never waits: the first call for a POI asks the database, and the text is empty until a later
    /// call finds the answer.
    QString textOf(int poiId);

private:
    DatabaseMediator *m_service;
    int m_poiId = 0;
    int m_ticket = 0;
    std::optional<QString> m_text;
};
