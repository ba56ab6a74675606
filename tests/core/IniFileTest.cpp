/*
 * Feeds small INI texts to IniFile and checks the answers of its getters. The fixture writes each
 * text into a temporary folder and returns the path to read it by. Getters look in the current
 * section, which setSection changes, and hand back the caller's default for a missing key.
 */
#include "core/IniFile.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

struct IniFileTest : testing::Test
{
    QTemporaryDir dir;

    std::string write(const QByteArray &text)
    {
        QFile out(dir.filePath("signs.ini"));
        EXPECT_TRUE(out.open(QIODevice::WriteOnly));
        out.write(text);
        return out.fileName().toStdString();
    }
};

TEST_F(IniFileTest, readsSectionsWithTrimmedKeysAndValues)
{
    // The second x replaces the first, and the last line counts although no line break ends it.
    IniFile file(write("[ b ]\r\n"
                       " name \t=  a = b \r\n"
                       "; comment=1\n"
                       " ;note\n"
                       "x = 3,5\n"
                       "x = 12.5 m\n"
                       "empty =\n"
                       "[a]\n"
                       "old=1\n"
                       "[a]\n"
                       "name=first")
                     .c_str());
    EXPECT_EQ(file.getSectionNames(), (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(file.getString("name", ""), "first") << "the first section in name order is chosen";
    EXPECT_EQ(file.getString("old", "none"), "none") << "a section that comes again starts anew";

    file.setSection("b");
    EXPECT_EQ(file.getString("name", ""), "a = b");
    EXPECT_EQ(file.getString("; comment", "none"), "none");
    EXPECT_EQ(file.getDouble("x", 1), 12.5);
    // Text that is no number gives 0, whereas an empty value gives the default.
    EXPECT_EQ(file.getDouble("name", 1), 0);
    EXPECT_EQ(file.getDouble("empty", 7), 7);
    EXPECT_EQ(file.getString(";note", "default"), "default");
}

TEST_F(IniFileTest, answersEverythingWithTheDefaultWhenThereIsNothingToRead)
{
    IniFile missing(dir.filePath("missing.ini").toUtf8().constData());
    EXPECT_EQ(missing.getString("key", "default"), "default");

    // Header lines without a closing bracket don't keep the key after them from being read.
    IniFile damaged(write("[\n[x\nkey=1\n").c_str());
    EXPECT_EQ(damaged.getSectionNames(), (std::vector<std::string>{""}));
    EXPECT_EQ(damaged.getDouble("key", 0), 1);
}
