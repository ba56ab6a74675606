#pragma once

#include "training/database/FontStyle.h"
#include "training/database/RecordColumns.h"
#include "training/database/SqlConnection.h"

#include <optional>

/// How each type of field is written and read.
namespace SqlField {

inline SqlValue stored(int value)
{
    return value;
}
inline SqlValue stored(double value)
{
    return value;
}
inline SqlValue stored(const QString &text)
{
    return text;
}
inline SqlValue stored(const QDate &date)
{
    return date.toString(Qt::ISODate);
}
inline SqlValue stored(const QColor &color)
{
    return int(color.rgb());
}
inline SqlValue stored(RecordColumns::FontName field)
{
    return field.font.family();
}
inline SqlValue stored(RecordColumns::FontSize field)
{
    return field.font.pointSize();
}
inline SqlValue stored(RecordColumns::FontStyle field)
{
    return fontStyleFlags(field.font);
}
inline SqlValue stored(RecordColumns::OneIsTrue field)
{
    return int(field.flag);
}
inline SqlValue stored(const QDateTime &time)
{
    return time.toLocalTime().toString(Qt::ISODate).replace('T', ' ');
}

inline void read(const SqlRow &row, int at, int &value)
{
    value = row.integer(at);
}
inline void read(const SqlRow &row, int at, bool &flag)
{
    flag = row.integer(at) != 0;
}
inline void read(const SqlRow &row, int at, double &value)
{
    value = row.real(at);
}
inline void read(const SqlRow &row, int at, QString &text)
{
    text = row.text(at);
}
inline void read(const SqlRow &row, int at, QColor &color)
{
    color = QRgb(row.integer(at));
}
inline void read(const SqlRow &row, int at, QDate &date)
{
    date = QDate::fromString(row.text(at), Qt::ISODate);
}
inline void read(const SqlRow &row, int at, QDateTime &time)
{
    const QString text = row.text(at);
    time = QDateTime::fromString(text.left(10) + 'T' + text.mid(11), Qt::ISODate);
}
inline void read(const SqlRow &row, int at, RecordColumns::FontName field)
{
    field.font.setFamily(row.isNull(at) ? "Arial" : row.text(at));
}
inline void read(const SqlRow &row, int at, RecordColumns::FontSize field)
{
    field.font.setPointSize(row.integer(at) > 0 ? row.integer(at) : 20);
}
inline void read(const SqlRow &row, int at, RecordColumns::FontStyle field)
{
    applyFontStyleFlags(&field.font, row.integer(at));
}
inline void read(const SqlRow &row, int at, RecordColumns::OneIsTrue field)
{
    field.flag = row.integer(at) == 1;
}

} // namespace SqlField

/// The statements for the table of one kind of record, made from its RecordColumns. A record either
/// knows its ID, or it is one of the rows that belong to an owner, whose ID is in the column PID.
/// Conditions are fixed texts with a "?" for each value.
template <class Record>
class RecordTable
{
public:
    explicit RecordTable(SqlConnection &connection) : m_connection(connection) {}

    /// Whether the file has the table with all its columns.
    bool isReadable() { return m_connection.run(selection() + " LIMIT 0"); }

    std::vector<Record> select(const std::string &condition, const std::vector<SqlValue> &values)
    {
        std::vector<Record> records;
        m_connection.run(selection() + ' ' + condition, values, [&](const SqlRow &row) {
            Record &record = records.emplace_back();
            int at = 0;
            setId(record, row.integer(at++), 0);
            RecordColumns::visit(record, [&](const char *, auto &&field, auto...) {
                SqlField::read(row, at++, field);
            });
        });
        return records;
    }

    /// The first row that matches; without one only the ID changes, to -1.
    void load(const std::string &condition, const std::vector<SqlValue> &values, Record &record)
    {
        if (!m_connection.handle())
            return;
        const std::vector<Record> found = select(condition, values);
        if (found.empty())
            RecordColumns::id(record) = -1;
        else
            record = found.front();
    }

    /// Gives the record its ID, -1 after a failure.
    bool insert(Record &record)
    {
        if (!m_connection.handle())
            return false;
        const bool isStored = insertRow(record, std::nullopt);
        RecordColumns::id(record) = isStored ? m_connection.lastInsertedId() : -1;
        return isStored;
    }

    bool update(Record record)
    {
        std::string assignments;
        std::vector<SqlValue> values;
        RecordColumns::visit(record, [&](const char *name, auto &&field,
                                         RecordColumns::Use use = RecordColumns::Always) {
            if (use == RecordColumns::NeverUpdated)
                return;
            assignments += (values.empty() ? "" : ", ") + std::string(name) + " = ?";
            values.push_back(SqlField::stored(field));
        });
        values.push_back(record.getID());
        return record.isValid()
               && m_connection.run("UPDATE " + table() + " SET " + assignments + " WHERE ID = ?",
                                   values);
    }

    bool append(int owner, const Record &record) { return insertRow(record, owner); }

    /// The records take the place of the rows that match, all or none.
    bool replace(const std::string &condition, const std::vector<SqlValue> &values, int owner,
                 const std::vector<Record> &records)
    {
        return m_connection.inTransaction([&] {
            return m_connection.run("DELETE FROM " + table() + ' ' + condition, values)
                   && std::all_of(records.begin(), records.end(),
                                  [&](const Record &record) { return append(owner, record); });
        });
    }

private:
    static std::string table() { return RecordColumns::table(Record()); }

    static std::string selection()
    {
        std::string sql = "SELECT ID";
        Record record;
        RecordColumns::visit(record, [&](const char *name, auto &&...) { (sql += ", ") += name; });
        return sql + " FROM " + table();
    }

    template <class WithId>
    static auto setId(WithId &record, int id, int) -> decltype(record.getID(), void())
    {
        RecordColumns::id(record) = id;
    }
    static void setId(Record &, int, long) {}

    bool insertRow(Record record, std::optional<int> owner)
    {
        std::string names, places;
        std::vector<SqlValue> values;
        const auto add = [&](const char *name, auto &&field, auto...) {
            (names += values.empty() ? "" : ", ") += name;
            places += values.empty() ? "?" : ", ?";
            values.push_back(SqlField::stored(field));
        };
        if (owner)
            add("PID", *owner);
        RecordColumns::visit(record, add);
        using Report = SqlConnection::Report;
        return m_connection.run(
            "INSERT INTO " + table() + " (" + names + ") VALUES (" + places + ')', values, {},
            std::is_same_v<Record, SLTraining> ? Report::WithStatement : Report::Message);
    }

    SqlConnection &m_connection;
};
