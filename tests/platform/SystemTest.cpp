#include "platform/Clock.h"
#include "platform/DefaultFont.h"
#include "platform/KnownFolders.h"
#include "platform/PhysicalMemory.h"
#include "platform/TextDecoding.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

TEST(KnownFoldersTest, areMadeWhereTheEnvironmentSaysAndNeverRelative)
{
    const struct
    {
        const char *variable;
        QString (*folder)();
    } cases[] = {
        {"AEROLUX_DATA", commonDataFolder},
        {"AEROLUX_DOCUMENTS", documentsFolder},
        {"AEROLUX_TEMP", temporaryFolder},
    };
    const QTemporaryDir dir;
    for (const auto &c : cases) {
        SCOPED_TRACE(c.variable);
        const QString wanted = dir.filePath(QString("neu/") + c.variable);
        qputenv(c.variable, wanted.toUtf8());
        EXPECT_EQ(c.folder(), wanted + "/");
        EXPECT_TRUE(QFileInfo(wanted).isDir());

        qputenv(c.variable, "/proc/no such folder");
        EXPECT_EQ(c.folder(), "/proc/no such folder/");
        qunsetenv(c.variable);
    }
    EXPECT_EQ(temporaryFolder(), QDir::tempPath() + "/");
}

TEST(PhysicalMemoryTest, aMachineWithMoreThan32BitsOfMemoryDoesNotWrapToZero)
{
    EXPECT_EQ(getPhysicalMemorySize(std::uint64_t(2) << 30), 2147483648u);
    EXPECT_EQ(getPhysicalMemorySize(std::uint64_t(8) << 30), 4294967295u);
    EXPECT_GT(physicalMemory(), 100u << 20);
}

TEST(ClockTest, goesOnByItselfOrAsTheTestSays)
{
    const std::uint32_t before = clockMilliseconds();
    sleepMilliseconds(5);
    EXPECT_GE(clockMilliseconds() - before, 5u);

    ManualClock clock(4294967290u);
    const std::uint32_t start = clockMilliseconds();
    clock.advance(4);
    sleepMilliseconds(10000);
    EXPECT_EQ(clockMilliseconds() - start, 10004u);
}

TEST(TextDecodingTest, takesUtf8WhereItIsValidAndWindows1252Elsewhere)
{
    const struct
    {
        const char *name;
        QByteArray bytes;
        QString text;
    } cases[] = {
        {"plain", "Ort", "Ort"},
        {"UTF-8",
         "Gr\xC3\xB6\xC3\x9F"
         "e",
         "Größe"},
        {"UTF-8 with a mark in front",
         "\xEF\xBB\xBF"
         "Ort",
         "Ort"},
        {"Windows-1252",
         "Gr\xF6\xDF"
         "e \x80",
         "Größe €"},
        {"Windows-1252 that ends like a cut UTF-8 letter", "Caf\xC3", "CafÃ"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(decodeText(c.bytes), c.text) << c.name;

    EXPECT_EQ(decodeLines("a\r\n\nb\n"), QStringList({"a", "", "b"}));
    EXPECT_EQ(decodeLines("a\nb"), QStringList({"a", "b"}));
    EXPECT_EQ(decodeLines(""), QStringList());
}

TEST(DefaultFontTest, isAFileThatHoldsOutlines)
{
    const QFileInfo font(QString::fromStdString(defaultFontFile()));
    EXPECT_TRUE(font.isFile());
    EXPECT_GT(font.size(), 10000);
}
