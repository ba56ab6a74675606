#include "platform/QtPaths.h"

#include <gtest/gtest.h>

#include <QElapsedTimer>
#include <QTemporaryDir>

#include <sys/stat.h>

using namespace std::string_literals;

struct PathsTest : testing::Test
{
    QTemporaryDir dir;
    std::string root = dir.path().toStdString() + "/";

    void write(const char *name, const QByteArray &text)
    {
        const QString path = dir.filePath(name);
        QDir().mkpath(QFileInfo(path).path());
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
    }
};

TEST_F(PathsTest, findsNamesWhateverTheirSeparatorsAndLetterCase)
{
    write("SD/DataConfig.xml", "x");
    write("Karten/Köln Süd/Übersicht.txt", "x");
    write("both/name.txt", "x");
    write("both/NAME.txt", "x");

    write("Urlaub\\2020/Am\\See.jpg", "x");

    const struct
    {
        const char *name, *given, *found;
    } cases[] = {
        {"as it stands", "SD/DataConfig.xml", "SD/DataConfig.xml"},
        {"a backslash in a name", "Urlaub\\2020/Am\\See.jpg", "Urlaub\\2020/Am\\See.jpg"},
        {"a new file in such a folder", "Urlaub\\2020/Neu.jpg", "Urlaub\\2020/Neu.jpg"},
        {"backslash and another case", "sd\\Dataconfig.XML", "SD/DataConfig.xml"},
        {"dots and doubled separators", ".\\\\SD/../sd//dataconfig.xml",
         "./SD/../SD/DataConfig.xml"},
        {"a folder keeps its end", "sd\\", "SD/"},
        {"umlauts", "karten/KÖLN SÜD/übersicht.TXT", "Karten/Köln Süd/Übersicht.txt"},
        {"the exact name goes first", "BOTH\\name.txt", "both/name.txt"},
        {"a new file beside its neighbours", "sd\\New.XML", "SD/New.XML"},
        {"a new folder", "sd\\New\\a.txt", "SD/New/a.txt"},
        {"a file is no folder", "sd/dataconfig.xml/a.txt", "SD/DataConfig.xml/a.txt"},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        const std::string found = resolvePath(root + c.given);
        EXPECT_EQ(QDir::cleanPath(QString::fromStdString(found)),
                  QDir::cleanPath(QString::fromStdString(root + c.found)));
        EXPECT_EQ(found.back(), c.found[strlen(c.found) - 1]);
    }
    EXPECT_EQ(resolvePath(dir.filePath("sd\\dataconfig.xml")), dir.filePath("SD/DataConfig.xml"));
    EXPECT_EQ(resolvePath(std::string()), "");
}

TEST_F(PathsTest, aPathOfCountlessFoldersTakesNoTime)
{
    const std::string path = root + std::string(20'000'000, '/') + "x";
    QElapsedTimer time;
    time.start();
    EXPECT_EQ(resolvePath(path), path);
    EXPECT_LT(time.elapsed(), 2000);
}

TEST_F(PathsTest, relativeNamesStartInTheWorkingFolder)
{
    write("Version.txt", "x");
    const QString before = QDir::currentPath();
    QDir::setCurrent(dir.path());
    EXPECT_EQ(resolvePath(std::string("VERSION.TXT")), "Version.txt");
    EXPECT_EQ(resolvePath(std::string(".\\version.txt")), "./Version.txt");
    QDir::setCurrent(before);
}

TEST_F(PathsTest, knowsAbsolutePathsOfBothSystems)
{
    for (const char *path : {"/data/x", "\\data", "C:\\data", "d:/x"})
        EXPECT_TRUE(isAbsolutePath(path)) << path;
    for (const char *path : {"", "x", "./x", "TD\\x", "1:x"})
        EXPECT_FALSE(isAbsolutePath(path)) << path;
}

TEST_F(PathsTest, opensPlainFilesOnly)
{
    ASSERT_EQ(mkfifo((root + "pipe").c_str(), 0600), 0);
    for (const std::string &name : {root + "pipe", "/dev/zero"s, "/proc/self/pagemap"s}) {
        for (const char *mode : {"rb", "r+b"})
            EXPECT_EQ(openFile(name, mode), nullptr) << name;
    }
    write("TD/a.txt", "x");
    EXPECT_EQ(openFile(root + "td", "rb"), nullptr);
    EXPECT_EQ(openFile(root + "td\\missing.txt", "rb"), nullptr);
    FILE *file = openFile(root + "td\\A.TXT", "rb");
    ASSERT_NE(file, nullptr);
    fclose(file);
}

TEST_F(PathsTest, readsLinesOfAnyLengthAndEitherLineEnd)
{
    const std::string longLine(5000, 'z');
    write("lines.txt", "one\r\n\ntwo\r\r\n" + QByteArray::fromStdString(longLine) + "\nlast");
    FILE *file = openFile(root + "lines.txt", "rb");
    ASSERT_NE(file, nullptr);
    std::string line;
    for (const std::string &expected :
         {std::string("one"), std::string(), std::string("two\r"), longLine, std::string("last")}) {
        ASSERT_TRUE(readTextLine(file, line));
        EXPECT_EQ(line, expected);
    }
    EXPECT_FALSE(readTextLine(file, line));
    fclose(file);
}
