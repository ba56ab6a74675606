#include "platform/SheetFile.h"

#include "platform/ReadFile.h"
#include "platform/WriteFile.h"

#include <QFile>
#include <QTemporaryDir>
#include <QXmlStreamReader>
#include <QtEndian>
#include <clocale>
#include <cmath>
#include <xlsxwriter.h>
#include <zlib.h>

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

bool isWellFormed(const QByteArray &packed, quint32 size)
{
    QByteArray xml(int(std::min<quint32>(size, 1 << 30)), Qt::Uninitialized);
    z_stream stream = {};
    stream.next_in = reinterpret_cast<Bytef *>(const_cast<char *>(packed.data()));
    stream.avail_in = uInt(packed.size());
    stream.next_out = reinterpret_cast<Bytef *>(xml.data());
    stream.avail_out = uInt(xml.size());
    const bool isUnpacked =
        inflateInit2(&stream, -MAX_WBITS) == Z_OK && inflate(&stream, Z_FINISH) == Z_STREAM_END;
    inflateEnd(&stream);
    if (!isUnpacked)
        return false;

    QXmlStreamReader reader(xml);
    while (!reader.atEnd())
        reader.readNext();
    return !reader.hasError();
}

/// A workbook is a ZIP archive of XML parts. The library passes each through a temporary file, and
/// does not notice when that takes only half of it.
bool isWhole(const QByteArray &workbook)
{
    constexpr int headerSize = 30, endRecordSize = 22;
    if (!workbook.right(endRecordSize).startsWith("PK\5\6"))
        return false;
    qint64 at = 0;
    while (at + headerSize <= workbook.size() && workbook.mid(int(at), 4) == "PK\3\4") {
        const char *header = workbook.constData() + at;
        const auto packedSize = qFromLittleEndian<quint32>(header + 18);
        const auto size = qFromLittleEndian<quint32>(header + 22);
        const auto nameSize = qFromLittleEndian<quint16>(header + 26);
        const auto extraSize = qFromLittleEndian<quint16>(header + 28);
        at += headerSize + nameSize + extraSize;
        if (!isWellFormed(workbook.mid(int(at), int(packedSize)), size))
            return false;
        at += packedSize;
    }
    return workbook.mid(int(at), 4) == "PK\1\2"; // the list of the parts
}

} // namespace

bool writeSheetFile(const QString &path, const Sheet &sheet)
{
    const QTemporaryDir folder;
    if (!folder.isValid())
        return false;
    const QString draft = folder.filePath("sheet.xlsx");

    const NeutralNumbers neutralNumbers;
    lxw_workbook *workbook = workbook_new(QFile::encodeName(draft));
    if (!workbook)
        return false;
    const bool filled = fill(workbook, sheet);
    if (workbook_close(workbook) != LXW_NO_ERROR || !filled)
        return false;
    const auto bytes = readFile(draft);
    return bytes && isWhole(*bytes) && writeFile(path, *bytes);
}
