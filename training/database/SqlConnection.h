#pragma once

#include <QString>
#include <functional>
#include <map>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

using SqlValue = std::variant<int, double, QString>;

/// The row that a query stands on. NULL reads as 0 or the empty text; so does an infinite number.
class SqlRow
{
public:
    explicit SqlRow(sqlite3_stmt *statement) : m_statement(statement) {}

    bool isNull(int column) const;
    int integer(int column) const;
    double real(int column) const;
    QString text(int column) const;

private:
    sqlite3_stmt *m_statement;
};

/// A connection to an SQLite file whose statements take their values bound, never as text.
/// Failures are printed. While it is closed everything fails in silence.
class SqlConnection
{
public:
    using RowHandler = std::function<void(const SqlRow &)>;
    enum class Report { Message, WithStatement }; ///< what a failure prints

    SqlConnection() = default;
    SqlConnection(const SqlConnection &) = delete;
    SqlConnection &operator=(const SqlConnection &) = delete;
    ~SqlConnection() { close(); }

    bool open(const QString &path, const QString &fileLayer);
    void close();
    sqlite3 *handle() const { return m_handle; }
    const QString &lastError() const { return m_lastError; }

    /// One statement, with a "?" for each value. It is prepared once and kept.
    bool run(const std::string &sql, const std::vector<SqlValue> &values = {},
             const RowHandler &onRow = {}, Report report = Report::Message);
    int lastInsertedId() const;

    /// All that \a work writes, or nothing when it gives false. May be nested.
    bool inTransaction(const std::function<bool()> &work);

private:
    sqlite3_stmt *prepared(const std::string &sql);
    bool fail(const char *shownStatement = nullptr);

    sqlite3 *m_handle = nullptr;
    std::map<std::string, sqlite3_stmt *> m_statements;
    QString m_lastError;
};
