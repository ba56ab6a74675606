#include "platform/SheetFile.h"

#include "platform/WriteFile.h"

#include <QFile>
#include <QTemporaryDir>
#include <clocale>
#include <cmath>
#include <xlsxwriter.h>

namespace {

/// The library prints its numbers with printf; the file wants a decimal point.
class NeutralNumbers
{
public:
    NeutralNumbers() : m_neutral(newlocale(LC_ALL_MASK, "C", {})), m_before(uselocale(m_neutral)) {}
    NeutralNumbers(const NeutralNumbers &) = delete;
    ~NeutralNumbers()
    {
        uselocale(m_before);
        freelocale(m_neutral);
    }

private:
    locale_t m_neutral;
    locale_t m_before;
};

bool writeCell(lxw_worksheet *table, lxw_row_t row, lxw_col_t column, const Sheet::Cell &cell)
{
    if (const auto *text = std::get_if<QString>(&cell))
        return worksheet_write_string(table, row, column, text->toUtf8(), nullptr) == LXW_NO_ERROR;
    if (const auto *number = std::get_if<double>(&cell); number && std::isfinite(*number))
        return worksheet_write_number(table, row, column, *number, nullptr) == LXW_NO_ERROR;
    return true;
}

bool writeRow(lxw_worksheet *table, lxw_row_t row, const Sheet::Row &cells)
{
    for (size_t column = 0; column < cells.size(); ++column) {
        if (!writeCell(table, row, lxw_col_t(column), cells[column]))
            return false;
    }
    return true;
}

bool fill(lxw_workbook *workbook, const Sheet &sheet)
{
    lxw_worksheet *table = workbook_add_worksheet(workbook, sheet.name.toUtf8());
    if (!table || !writeRow(table, 0, {sheet.columns.begin(), sheet.columns.end()}))
        return false;
    for (int column = 0; column < sheet.columns.size(); ++column) {
        const int characters = std::max(12, sheet.columns[column].size() + 2);
        worksheet_set_column(table, column, column, characters, nullptr);
    }
    for (size_t row = 0; row < sheet.rows.size(); ++row) {
        if (!writeRow(table, lxw_row_t(row + 1), sheet.rows[row]))
            return false;
    }
    return true;
}

} // namespace

bool writeSheetFile(const QString &path, const Sheet &sheet)
{
    const QTemporaryDir folder;
    if (!folder.isValid())
        return false;
    QFile draft(folder.filePath("sheet.xlsx"));

    const NeutralNumbers neutralNumbers;
    lxw_workbook *workbook = workbook_new(QFile::encodeName(draft.fileName()));
    if (!workbook)
        return false;
    const bool filled = fill(workbook, sheet);
    if (workbook_close(workbook) != LXW_NO_ERROR || !filled)
        return false;
    return draft.open(QIODevice::ReadOnly) && writeFile(path, draft.readAll());
}
