#pragma once

#include <map>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

/// A table to be written: its columns, and the columns of each of its indexes.
struct DatabaseTable
{
    std::string name;
    std::string columns;
    std::vector<std::string> indexes;
};

/// The tables that the place database service reads.
const std::vector<DatabaseTable> &placeTables();

/// Writes a new enciphered database in one go. Its pages go to disk enciphered; journal and
/// intermediate results stay in memory.
class DatabaseWriter
{
public:
    using Value = std::variant<int, double, std::string_view>;

    /// An existing file is replaced.
    DatabaseWriter(const std::string &path, const std::vector<DatabaseTable> &tables,
                   bool encipher = true);
    ~DatabaseWriter();
    DatabaseWriter(const DatabaseWriter &) = delete;
    DatabaseWriter &operator=(const DatabaseWriter &) = delete;

    /// Adds a row; the values in the order of the table's columns.
    void insert(const std::string &table, const std::vector<Value> &values);
    /// Builds the indexes and closes the file. False when anything since the beginning failed:
    /// then no file is left.
    bool finish();

private:
    void execute(const std::string &statement);
    void close();

    std::string m_path;
    std::vector<DatabaseTable> m_tables;
    sqlite3 *m_connection = nullptr;
    std::map<std::string, sqlite3_stmt *> m_inserts; ///< by table
    bool m_isComplete = true;
};
