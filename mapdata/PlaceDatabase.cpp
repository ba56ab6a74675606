#include "mapdata/PlaceDatabase.h"

#include "mapdata/DatabasePageCipher.h"

#include <sqlite3.h>

#include <memory>

namespace {

constexpr int instructionsBetweenChecks = 1000;

int isStopWanted(void *isCancelled)
{
    return *static_cast<std::atomic<bool> *>(isCancelled);
}

using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt *)>;

} // namespace

int PlaceDatabase::Row::integer(int column) const
{
    return sqlite3_column_int(m_statement, column);
}

double PlaceDatabase::Row::number(int column) const
{
    return sqlite3_column_double(m_statement, column);
}

std::string PlaceDatabase::Row::text(int column) const
{
    const unsigned char *text = sqlite3_column_text(m_statement, column);
    return text ? reinterpret_cast<const char *>(text) : "";
}

std::string PlaceDatabase::Row::text(int column, std::size_t maxLength) const
{
    std::string text = this->text(column);
    if (text.size() <= maxLength)
        return text;
    const auto isInsideCharacter = [&](std::size_t i) { return (text[i] & 0xC0) == 0x80; };
    while (maxLength > 0 && isInsideCharacter(maxLength))
        --maxLength;
    text.resize(maxLength);
    return text;
}

char PlaceDatabase::Row::firstCharacter(int column) const
{
    const unsigned char *text = sqlite3_column_text(m_statement, column);
    return text ? char(*text) : '\0';
}

PlaceDatabase::PlaceDatabase(const std::string &file)
{
    dbPageCipherInit();
    setDbPageCipherHooks(dbPageKeystreamSeek, dbPageTransform, dbPageTransform);
    openDatabase(file, &m_connection, true, true);
    // Room for the pages of a large search, so that they are read and deciphered only once.
    sqlite3_exec(m_connection, "PRAGMA cache_size = -65536", nullptr, nullptr, nullptr);
    sqlite3_progress_handler(m_connection, instructionsBetweenChecks, isStopWanted, &isCancelled);
}

PlaceDatabase::~PlaceDatabase()
{
    sqlite3_close(m_connection);
}

bool PlaceDatabase::query(const std::string &statement, const std::vector<std::string> &values,
                          const std::function<void(const Row &)> &take)
{
    sqlite3_stmt *prepared = nullptr;
    if (sqlite3_prepare_v2(m_connection, statement.c_str(), -1, &prepared, nullptr) != SQLITE_OK)
        return false;
    const Statement owner(prepared, sqlite3_finalize);
    for (std::size_t i = 0; i < values.size(); ++i) {
        sqlite3_bind_text(prepared, int(i) + 1, values[i].data(), int(values[i].size()),
                          SQLITE_STATIC);
    }

    int state = sqlite3_step(prepared);
    for (; state == SQLITE_ROW && !isCancelled; state = sqlite3_step(prepared))
        take(Row(prepared));
    return state == SQLITE_DONE && !isCancelled;
}

std::string PlaceDatabase::lastError() const
{
    return sqlite3_errmsg(m_connection);
}
