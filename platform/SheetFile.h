#pragma once

#include <QString>
#include <QStringList>
#include <variant>
#include <vector>

/// A table for a spreadsheet program: the names of its columns in the first row, the rows below.
struct Sheet
{
    /// Empty, a number or a text. A text is never taken for a formula.
    using Cell = std::variant<std::monostate, double, QString>;
    using Row = std::vector<Cell>;

    QString name; ///< at most 31 characters, none of []:*?/ and the backslash
    QStringList columns;
    std::vector<Row> rows;
};

/// Writes an ".xlsx" workbook of that one sheet, safely like writeFile(). False also for more rows
/// or columns than the format holds.
[[nodiscard]] bool writeSheetFile(const QString &path, const Sheet &sheet);
