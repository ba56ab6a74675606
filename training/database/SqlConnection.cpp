/*
 * Runs SQL on one SQLite handle. run() takes the statement for a text from a cache, binds the
 * values in order, hands each row to the caller and resets the statement for its next use;
 * inTransaction() puts several such calls under one commit. open() has to succeed first, and
 * failures go through fail(), which keeps the message for lastError().
 */
#include "training/database/SqlConnection.h"

#include "base/NumberText.h"

#include <sqlite3.h>

#include <cmath>
#include <cstdio>

namespace {

constexpr int busyTimeout = 5000; ///< ms to wait for another process that holds the file

struct Binder
{
    sqlite3_stmt *statement;
    int position;

    void operator()(int value) const { sqlite3_bind_int(statement, position, value); }
    void operator()(double value) const
    {
        // Infinity and NaN are stored as 0; other numbers are rounded by a trip through text.
        const double withSixDecimals = std::isfinite(value) ? parseDouble(formatFixed(value)) : 0;
        sqlite3_bind_double(statement, position, withSixDecimals);
    }
    void operator()(const QString &value) const
    {
        const QByteArray text = value.toUtf8();
        // SQLITE_TRANSIENT makes SQLite copy the bytes, since the array is gone before the
        // statement is stepped.
        sqlite3_bind_text(statement, position, text.constData(), text.size(), SQLITE_TRANSIENT);
    }
};

} // namespace

bool SqlRow::isNull(int column) const
{
    return sqlite3_column_type(m_statement, column) == SQLITE_NULL;
}

int SqlRow::integer(int column) const
{
    return sqlite3_column_int(m_statement, column);
}

double SqlRow::real(int column) const
{
    const double value = sqlite3_column_double(m_statement, column);
    return std::isfinite(value) ? value : 0;
}

QString SqlRow::text(int column) const
{
    // The text has to be fetched before its length: fetching may convert it to UTF-8, which
    // changes the number of bytes.
    const auto *text = reinterpret_cast<const char *>(sqlite3_column_text(m_statement, column));
    return QString::fromUtf8(text, sqlite3_column_bytes(m_statement, column));
}

bool SqlConnection::open(const QString &path, const QString &fileLayer)
{
    close();
    const QByteArray layer = fileLayer.toUtf8();
    if (sqlite3_open_v2(path.toUtf8(), &m_handle, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE,
                        layer.isEmpty() ? nullptr : layer.constData())
        != SQLITE_OK) {
        // SQLite usually gives a handle even when opening fails; the message is read from it
        // before close() frees it.
        fail();
        close();
        return false;
    }
    sqlite3_busy_timeout(m_handle, busyTimeout);
    return true;
}

void SqlConnection::close()
{
    // sqlite3_close() refuses while statements are left, so they go first.
    for (const auto &[sql, statement] : m_statements)
        sqlite3_finalize(statement);
    m_statements.clear();
    sqlite3_close(m_handle);
    m_handle = nullptr;
}

bool SqlConnection::run(const std::string &sql, const std::vector<SqlValue> &values,
                        const RowHandler &onRow, Report report)
{
    if (!m_handle)
        return false;
    const char *shown = report == Report::WithStatement ? sql.c_str() : nullptr;
    // onRow must not run the same SQL text: it would get this very statement in the middle of its
    // rows.
    sqlite3_stmt *statement = prepared(sql);
    if (!statement)
        return fail(shown);

    int position = 0;
    // SQLite counts parameters from 1, hence the increment before use.
    for (const SqlValue &value : values)
        std::visit(Binder{statement, ++position}, value);
    int result;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
        if (onRow)
            onRow(SqlRow(statement));
    }
    const bool isDone = result == SQLITE_DONE || fail(shown);
    sqlite3_reset(statement);
    return isDone;
}

int SqlConnection::lastInsertedId() const
{
    return int(sqlite3_last_insert_rowid(m_handle));
}

bool SqlConnection::inTransaction(const std::function<bool()> &work)
{
    if (!m_handle)
        return false;
    // Autocommit is off while a transaction is open, so a nested call becomes a savepoint. The
    // nested ones can share a name because SQLite takes the latest.
    const bool isOutermost = sqlite3_get_autocommit(m_handle);
    if (!run(isOutermost ? "BEGIN IMMEDIATE" : "SAVEPOINT part"))
        return false;
    // A failed commit is rolled back like failed work. ROLLBACK TO leaves its savepoint open, so a
    // RELEASE follows.
    if (work() && run(isOutermost ? "COMMIT" : "RELEASE part"))
        return true;
    // After some failures SQLite has rolled back by itself: an error here says nothing new.
    sqlite3_exec(m_handle, isOutermost ? "ROLLBACK" : "ROLLBACK TO part; RELEASE part", nullptr,
                 nullptr, nullptr);
    return false;
}

sqlite3_stmt *SqlConnection::prepared(const std::string &sql)
{
    // A text that could not be prepared stays in the map as null and is tried again next time.
    sqlite3_stmt *&statement = m_statements[sql];
    if (!statement)
        sqlite3_prepare_v2(m_handle, sql.c_str(), -1, &statement, nullptr);
    return statement;
}

bool SqlConnection::fail(const char *shownStatement)
{
    const char *message = sqlite3_errmsg(m_handle);
    m_lastError = QString::fromUtf8(message);
    if (shownStatement)
        std::printf("SQL: %s\r\nError: %s\r\n", shownStatement, message);
    else
        std::printf("%s\r\n", message);
    return false;
}
