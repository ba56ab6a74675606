/*
 * Builds a database file from a list of table descriptions: the constructor creates the tables and
 * prepares one insert statement for each, insert() fills them, and finish() adds the indexes and
 * commits. All rows and indexes go into one transaction. Errors are not reported where they happen
 * but gathered in m_isComplete, which finish() returns. A file that is left unfinished, or that
 * met an error, is deleted.
 */
#include "mapdata/DatabaseWriter.h"

#include "mapdata/DatabasePageCipher.h"
#include "platform/Paths.h"

#include <sqlite3.h>

#include <algorithm>
#include <cstdio>

const std::vector<DatabaseTable> &placeTables()
{
    // Names are searched by their beginning, whatever the letter case: only an index of that order
    // serves LIKE.
    static const std::vector<DatabaseTable> tables = {
        {"GvAdminBndy",
         "ID INTEGER PRIMARY KEY, AreaID INTEGER, Name TEXT, Typ INTEGER, Laenge REAL, Breite REAL",
         {"Name COLLATE NOCASE, Typ, Laenge, Breite", "AreaID"}},
        {"GvPLZ",
         "OrtID INTEGER, PLZ INTEGER, Laenge REAL, Breite REAL",
         {"OrtID, PLZ, Laenge, Breite", "PLZ"}},
        {"GvPOI",
         "ID INTEGER PRIMARY KEY, Name TEXT, POIType INTEGER, X REAL, Y REAL, AREA_ID INTEGER, "
         "StreetName TEXT, StreetNum TEXT, StreetSide TEXT, VanityCity TEXT, ActualAdress TEXT, "
         "Phone TEXT, Zusatz1 TEXT, Zusatz2 TEXT, Population INTEGER",
         {"Name COLLATE NOCASE", "POIType", "AREA_ID"}},
        {"GvNames", "ID INTEGER PRIMARY KEY, Name TEXT", {"Name COLLATE NOCASE"}},
        {"GvHighway", "ID INTEGER PRIMARY KEY, NameID INTEGER, FerryType TEXT", {}},
        {"GvStreetInfo",
         "ID INTEGER PRIMARY KEY, NameID INTEGER, LeftStartNumber INTEGER, LeftEndNumber INTEGER, "
         "RightStartNumber INTEGER, RightEndNumber INTEGER, LeftArea INTEGER, RightArea INTEGER, "
         "Laenge REAL, Breite REAL",
         {"NameID", "LeftArea", "RightArea"}},
        {"GvCityNames", "ID INTEGER PRIMARY KEY, Name TEXT, AdminLevel INTEGER", {}},
    };
    return tables;
}

DatabaseWriter::DatabaseWriter(const std::string &path, const std::vector<DatabaseTable> &tables,
                               bool encipher)
    : m_path(resolvePath(path)), m_tables(tables)
{
    std::remove(m_path.c_str());
    dbPageCipherInit();
    setDbPageCipherHooks(dbPageKeystreamSeek, dbPageTransform, dbPageTransform);
    m_isComplete = openDatabase(m_path, &m_connection, false, encipher) == SQLITE_OK;
    // Small pages: a search meets its rows all over the file, and each page has to be deciphered.
    execute("PRAGMA page_size = 1024; PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF;"
            "PRAGMA temp_store = MEMORY; BEGIN");

    for (const DatabaseTable &table : m_tables) {
        execute("CREATE TABLE " + table.name + " (" + table.columns + ")");
        // Commas separate the columns, so a definition must not contain one of its own. GvNames
        // has one comma, hence two columns and the statement INSERT INTO GvNames VALUES (?,?).
        const auto columns = std::count(table.columns.begin(), table.columns.end(), ',') + 1;
        std::string marks = "?";
        for (std::ptrdiff_t i = 1; i < columns; ++i)
            marks += ",?";
        const std::string statement = "INSERT INTO " + table.name + " VALUES (" + marks + ")";
        sqlite3_prepare_v2(m_connection, statement.c_str(), -1, &m_inserts[table.name], nullptr);
    }
}

DatabaseWriter::~DatabaseWriter()
{
    // After finish() the connection is closed and the file settled. Otherwise the writing was
    // broken off, and what there is of the file is removed.
    if (!m_connection)
        return;
    close();
    std::remove(m_path.c_str());
}

void DatabaseWriter::execute(const std::string &statement)
{
    if (sqlite3_exec(m_connection, statement.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        m_isComplete = false;
}

void DatabaseWriter::insert(const std::string &table, const std::vector<Value> &values)
{
    // A table that is unknown or whose statement failed to compile yields null here. SQLite
    // reports no parameters for it and cannot step it, so the test below marks the run as failed.
    sqlite3_stmt *statement = m_inserts[table];
    int column = 0;
    // Text is bound without a copy, which holds because the row is stored before this call returns
    // and the next call binds anew.
    for (const Value &value : values) {
        ++column;
        if (const int *number = std::get_if<int>(&value))
            sqlite3_bind_int(statement, column, *number);
        else if (const double *real = std::get_if<double>(&value))
            sqlite3_bind_double(statement, column, *real);
        else if (const auto *text = std::get_if<std::string_view>(&value))
            sqlite3_bind_text(statement, column, text->data(), int(text->size()), SQLITE_STATIC);
    }
    if (column != sqlite3_bind_parameter_count(statement) || sqlite3_step(statement) != SQLITE_DONE)
        m_isComplete = false;
    sqlite3_reset(statement);
}

// To be called once: afterwards the connection is gone, so a second call would fail and remove the
// finished file.
bool DatabaseWriter::finish()
{
    // Filling the tables first and sorting once is quicker than keeping each index up to date row
    // by row. Index names are numbered from 1, as in GvNames_1.
    for (const DatabaseTable &table : m_tables) {
        for (std::size_t i = 0; i < table.indexes.size(); ++i) {
            execute("CREATE INDEX " + table.name + "_" + std::to_string(i + 1) + " ON " + table.name
                    + " (" + table.indexes[i] + ")");
        }
    }
    execute("COMMIT");
    close();
    if (!m_isComplete)
        std::remove(m_path.c_str());
    return m_isComplete;
}

void DatabaseWriter::close()
{
    // Statements go first: sqlite3_close() refuses a connection that still has some. The null set
    // at the end tells the destructor that nothing is left to do.
    for (const auto &[table, statement] : m_inserts)
        sqlite3_finalize(statement);
    m_inserts.clear();
    sqlite3_close(m_connection);
    m_connection = nullptr;
}
