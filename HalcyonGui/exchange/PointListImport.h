#pragma once

#include "HalcyonGui/exchange/PointText.h"

#include <QCoreApplication>

/// The way from the rows of a list to text points on the map, with the questions that come up.
class PointListImport
{
    Q_DECLARE_TR_FUNCTIONS(WinObject)

public:
    explicit PointListImport(std::vector<PointRow> rows) : m_rows(std::move(rows)) {}

    /// Lets the user drop the points outside the map, or all of a very long list. False, after a
    /// message, when none is left.
    bool confirm();
    int count() const { return int(m_rows.size()); }
    /// The last row first. Every so many points the progress is shown, and the user may stop.
    void addToMap(int progressStep) const;

private:
    void askAboutPointsOutside();
    void askAboutNumber();

    std::vector<PointRow> m_rows;
};
