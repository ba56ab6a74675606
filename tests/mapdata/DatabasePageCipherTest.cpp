/*
 * Checks that openDatabase serves plain and enciphered SQLite files through one call, for reading,
 * writing, attaching and use from several threads. writeBoth puts identical rows into both files,
 * so tests can compare SQL results between them or search the raw bytes for clear text. query
 * folds rows and errors into one string, which makes a failed statement show up as an unequal
 * text. A connection passed as a temporary closes at the end of its statement, before later lines
 * read the file's bytes.
 */
#include "mapdata/DatabasePageCipher.h"

#include "mapdata/DatabaseWriter.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <sqlite3.h>

#include <memory>
#include <thread>

namespace {

using Connection = std::unique_ptr<sqlite3, int (*)(sqlite3 *)>;

Connection open(const std::string &path, bool readOnly, bool encipherNew)
{
    sqlite3 *connection = nullptr;
    openDatabase(path, &connection, readOnly, encipherNew);
    return {connection, sqlite3_close};
}

/// The first column of all rows, or the error.
std::string query(const Connection &connection, const std::string &statement)
{
    std::string text;
    // Captures nothing, because sqlite3_exec takes a plain function pointer; the string travels
    // through the void pointer instead. Rows "a" and "b" give "a;b;". A result other than 0 would
    // abort the statement.
    const auto addRow = [](void *text, int, char **columns, char **) {
        *static_cast<std::string *>(text) += std::string(columns[0] ? columns[0] : "NULL") + ";";
        return 0;
    };
    // On an error the rows gathered so far are dropped and only the message is returned, copied
    // before the connection can close.
    if (sqlite3_exec(connection.get(), statement.c_str(), addRow, &text, nullptr) != SQLITE_OK)
        return sqlite3_errmsg(connection.get());
    return text;
}

} // namespace

struct DatabasePageCipherTest : testing::Test
{
    QTemporaryDir dir;
    // These call path(), which uses dir, so dir must stay declared above them.
    std::string plain = path("plain.db"), enciphered = path("enciphered.db");

    std::string path(const char *name) { return dir.filePath(name).toStdString(); }
    static QByteArray bytes(const std::string &path)
    {
        QFile file(QString::fromStdString(path));
        file.open(QIODevice::ReadOnly);
        return file.readAll();
    }
    /// The same rows in a plain and in an enciphered file.
    void writeBoth(int rows)
    {
        for (const std::string &file : {plain, enciphered}) {
            DatabaseWriter writer(file, {{"T", "ID INTEGER PRIMARY KEY, Name TEXT", {"Name"}}},
                                  file == enciphered);
            // 7919 is prime and shares no factor with the row counts used here, so each remainder
            // occurs once, in scattered order. With 2000 rows, ID 1 gets 1919 and ID 2 gets 1838.
            for (int i = 1; i <= rows; ++i)
                writer.insert("T", {i, "MUSTERHAUSEN " + std::to_string(i * 7919 % rows)});
            ASSERT_TRUE(writer.finish());
        }
    }
};

TEST_F(DatabasePageCipherTest, bothFormsOpenThroughTheSameCallAndStayAsTheyAre)
{
    writeBoth(2000);
    const QByteArray plainBytes = bytes(plain), encipheredBytes = bytes(enciphered);
    EXPECT_TRUE(plainBytes.startsWith("SQLite") && plainBytes.contains("MUSTERHAUSEN"));
    EXPECT_FALSE(encipheredBytes.startsWith("SQLite") || encipheredBytes.contains("MUSTERHAUSEN"));
    EXPECT_EQ(encipheredBytes.size(), plainBytes.size());

    const std::string statement = "SELECT Name || ID FROM T ORDER BY Name LIMIT 500";
    const std::string expected = query(open(plain, false, false), statement);
    // Each row has at least 16 characters: 13 for the name with its space, one digit or more for
    // the number and for the ID, and the semicolon. An error text is far shorter, so two equal
    // errors can't pass as equal results.
    EXPECT_GT(expected.size(), 500u * 14);
    for (const bool readOnly : {false, true}) {
        // For a file that exists, encipherNew must make no difference; the file's own form
        // decides.
        for (const bool encipherNew : {false, true}) {
            EXPECT_EQ(query(open(plain, readOnly, encipherNew), statement), expected);
            EXPECT_EQ(query(open(enciphered, readOnly, encipherNew), statement), expected);
        }
    }
    EXPECT_EQ(bytes(plain), plainBytes);
    EXPECT_EQ(bytes(enciphered), encipheredBytes);
    EXPECT_EQ(QDir(dir.path()).entryList(QDir::Files).size(), 2) << "no copy appears";
}

TEST_F(DatabasePageCipherTest, newFilesAreEncipheredOnRequest)
{
    const std::string create = "CREATE TABLE T (Name TEXT); INSERT INTO T VALUES ('MUSTERHAUSEN');"
                               "SELECT Name FROM T";
    EXPECT_EQ(query(open(plain, false, false), create), "MUSTERHAUSEN;");
    EXPECT_EQ(query(open(enciphered, false, true), create), "MUSTERHAUSEN;");
    EXPECT_TRUE(bytes(plain).contains("MUSTERHAUSEN"));
    EXPECT_FALSE(bytes(enciphered).contains("MUSTERHAUSEN"));

    // Opened without encipherNew, yet the changed page must be written enciphered, since the file
    // already is.
    EXPECT_EQ(query(open(enciphered, false, false), "UPDATE T SET Name = 'NEUSTADT';"
                                                    "SELECT Name FROM T"),
              "NEUSTADT;");
    EXPECT_FALSE(bytes(enciphered).contains("NEUSTADT"));

    // A DELETE that succeeds returns no rows and so an empty text; anything else is the error
    // expected of a read-only connection.
    EXPECT_NE(query(open(enciphered, true, true), "DELETE FROM T"), "");
    EXPECT_NE(query(open(path("missing.db"), true, true), "CREATE TABLE T (ID)"), "");
    EXPECT_FALSE(QFile::exists(dir.filePath("missing.db")));
}

TEST_F(DatabasePageCipherTest, aDatabaseInMemoryReadsAttachedFiles)
{
    writeBoth(100);
    const Connection connection = open(":memory:", true, true);
    // ATTACH names no cipher, so the enciphered file has to be recognised through the connection
    // in memory. DETACH comes before the count, which therefore reads only the copy.
    EXPECT_EQ(query(connection, "ATTACH DATABASE '" + enciphered
                                    + "' AS places;"
                                      "CREATE TABLE Copy AS SELECT * FROM places.T;"
                                      "DETACH DATABASE places; "
                                      "CREATE INDEX CopyName ON Copy (Name);"
                                      "SELECT count(*) FROM Copy"),
              "100;");
}

TEST_F(DatabasePageCipherTest, anythingElseIsNoDatabase)
{
    QFile file(QString::fromStdString(plain));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(QByteArray(5000, 'x'));
    file.close();
    EXPECT_EQ(query(open(plain, true, true), "SELECT * FROM T"), "file is not a database");
}

TEST_F(DatabasePageCipherTest, threadsReadTheSameFileUndisturbed)
{
    writeBoth(5000);
    const std::string statement = "SELECT sum(ID * length(Name)) FROM T WHERE ID % 7 = ";
    const auto readAll = [&](const std::string &file) {
        std::string result;
        for (int i = 0; i < 50; ++i)
            result += query(open(file, true, true), statement + std::to_string(i % 7));
        return result;
    };
    const std::string expected = readAll(plain);
    std::string results[4];
    std::vector<std::thread> threads;
    // Each thread writes its own string and opens its own connections. All are joined before the
    // results are read, as destroying a joinable std::thread would end the process.
    for (std::string &result : results)
        threads.emplace_back([&] { result = readAll(enciphered); });
    for (std::thread &thread : threads)
        thread.join();
    for (const std::string &result : results)
        EXPECT_EQ(result, expected);
}
