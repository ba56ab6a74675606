#pragma once

#include <QStringList>
#include <vector>

class QPainter;
class QSize;

/// A table of narrow columns under long headings, which rise to the upper right.
struct SlantedTable
{
    struct Row
    {
        QString name;
        QStringList cells; ///< one for each heading
    };

    /// Names are cut at 15 % of the width; a table too large for the page is drawn smaller.
    void draw(QPainter &painter, QSize page) const;

    QStringList headings;
    std::vector<Row> rows;
};
