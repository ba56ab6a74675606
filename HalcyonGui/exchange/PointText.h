#pragma once

#include "base/algebra/Vector.h"

#include <QString>
#include <optional>
#include <vector>

/// A row of a list of points (".asc", ".csv"): 7.5,47.2,"Gipfelkreuz"
struct PointRow
{
    P2D position; ///< longitude 1 to 30, latitude 30 to 70
    QString text;
};

/// In the order of the file. Rows without a comma behind their first character are passed over.
/// None when the file can't be read or any other row is not of that form.
std::optional<std::vector<PointRow>> readPointText(const QString &fileName);
