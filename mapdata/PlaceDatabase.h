#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

/// The connection to a place database, for the queries of the service. A database that can't be
/// opened makes every query fail.
class PlaceDatabase
{
public:
    /// A row while it is being read. An empty column is 0 and "".
    class Row
    {
    public:
        explicit Row(sqlite3_stmt *statement) : m_statement(statement) {}

        int integer(int column) const;
        double number(int column) const;
        std::string text(int column) const;
        /// Of a longer text only the first \a maxLength bytes, never half a character.
        std::string text(int column, std::size_t maxLength) const;
        char firstCharacter(int column) const; ///< '\0' for an empty text

    private:
        sqlite3_stmt *m_statement;
    };

    explicit PlaceDatabase(const std::string &file);
    ~PlaceDatabase();
    PlaceDatabase(const PlaceDatabase &) = delete;
    PlaceDatabase &operator=(const PlaceDatabase &) = delete;

    /// Hands over the rows one by one; \a values stand for the question marks. False when the
    /// statement failed or was cancelled; the rows until then have been handed over.
    bool query(const std::string &statement, const std::vector<std::string> &values,
               const std::function<void(const Row &)> &take);
    std::string lastError() const;

    /// While set, every query ends at once. Any thread may set it.
    std::atomic<bool> isCancelled{false};

private:
    sqlite3 *m_connection = nullptr;
};
