/*
 * Writes small keyword files and reads them back through ReadConfig. Each nextLine moves on to a
 * line that is neither blank nor a comment, and isKeyword and the getters then work on that line.
 * Faults end in the fatal message hook, which the fixture replaces by one that throws the text, so
 * that a test can catch and compare it.
 */
#include "core/ReadConfig.h"

#include "core/Messages.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

struct ReadConfigTest : testing::Test
{
    QTemporaryDir dir;
    QString file = dir.filePath("scene.cfg");
    MessageHook before;

    void SetUp() override
    {
        MessageHook hook;
        // Throwing keeps control from returning to the getter that reported the fault.
        hook.fatal = [](const QString &caption, const QString &text) {
            EXPECT_EQ(caption, "AeroluxQT - ReadConfig");
            throw text;
        };
        before = setMessageHook(hook);
    }
    void TearDown() override { setMessageHook(before); }

    void write(const QByteArray &text)
    {
        QFile out(file);
        ASSERT_TRUE(out.open(QIODevice::WriteOnly));
        out.write(text);
    }
};

TEST_F(ReadConfigTest, readsTheKeywordLinesOneByOne)
{
    // The text is Latin-1. The literal is split after \xDF because the e would otherwise count as
    // a further hex digit.
    write("# comment\r\n"
          "\r\n"
          "minHeight \t 12.5\r\n"
          "Name  Gr\xF6\xDF"
          "e \t b  \n"
          "TAB\t5\n"
          "SWITCH 2\n"
          "EYE 1 -2\t3.5\n"
          "SKY 0.1 0.2 0.3 0.4 x\n"
          "FOG 0.1 0.2 0.3 0.5\n"
          "LONG "
          + QByteArray(300, 'a')
          + "\n"
            "LAST");
    ReadConfig config(file);
    ASSERT_EQ(config.nextLine(), 1);
    EXPECT_TRUE(config.isKeyword("MINHEIGHT"));
    EXPECT_EQ(config.getFloat(), 12.5f);
    config.nextLine();
    EXPECT_EQ(config.getString(), QString("Größe \t b"));
    config.nextLine();
    EXPECT_TRUE(config.isKeyword("TAB\t5")) << "only a blank ends a keyword";
    config.nextLine();
    // Getters don't use up the values, so the same 2 reads as true and as the number.
    EXPECT_TRUE(config.getBool());
    EXPECT_EQ(config.getInt(), 2);
    config.nextLine();
    EXPECT_EQ(config.getP3D().z, 3.5);
    config.nextLine();
    EXPECT_EQ(config.getColorVar().b, 0.3f);
    // The fourth value, 0.4, does not become the alpha here; getRGBAColor below does take its
    // fourth.
    EXPECT_EQ(config.getColorVar().a, 1.0f);
    config.nextLine();
    EXPECT_EQ(config.getRGBAColor().a, 0.5f);
    config.nextLine();
    // Of the 300 letters 200 are kept.
    EXPECT_EQ(config.getString().size(), 200);
    ASSERT_EQ(config.nextLine(), 1);
    EXPECT_TRUE(config.isKeyword("LAST"));
    EXPECT_EQ(config.nextLine(), 0);
    // Reading on past the end is allowed and gives 0 again.
    EXPECT_EQ(config.nextLine(), 0);
    EXPECT_FALSE(config.isKeyword("LAST"));
}

TEST_F(ReadConfigTest, endsWithTheMessageThatNamesThePlace)
{
    const auto getInt = [](ReadConfig &c) { c.getInt(); };
    const auto getP3D = [](ReadConfig &c) { c.getP3D(); };
    const auto getColorVar = [](ReadConfig &c) { c.getColorVar(); };
    const auto getRGBAColor = [](ReadConfig &c) { c.getRGBAColor(); };
    struct Case
    {
        const char *fault;
        QByteArray values;
        std::function<void(ReadConfig &)> read;
        QString message;
    };
    const QString one = "war 1 Parameter gefordert,\nes wurden jedoch keiner / mehr gefunden.";
    // Counting stops one above the demanded number: six values for a colour of four are reported
    // as 5. A comment sign behind a value starts no comment but counts as surplus text.
    const Case cases[] = {
        {"no value", "", getInt, one},
        {"a comment behind the value", "1 # one", getInt, one},
        {"no number", "one", getInt, "trat beim Lesen des Integers \nein Fehler auf."},
        {"a comma", "1 2,5 3", getP3D, "trat bei Parameter Nr.2\nein Fehler auf."},
        {"a value too many", "1 2 3 4", getP3D,
         "waren 3 Parameter (für P3D) gefordert,\nes wurden jedoch 4 gefunden."},
        {"a value too few", "1 2", getColorVar,
         "waren 3 oder 4 Parameter (für Color) gefordert,\nes wurden jedoch 2 gefunden."},
        {"two too many count as one", "1 2 3 4 5 6", getRGBAColor,
         "waren 4 Parameter (für RGBAColor) gefordert,\nes wurden jedoch 5 gefunden."},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.fault);
        write("# comment\n\nKEY " + c.values + "\n");
        ReadConfig config(file);
        config.nextLine();
        try {
            c.read(config);
            ADD_FAILURE() << "went on";
        } catch (const QString &text) {
            EXPECT_EQ(text, "In Zeile 3\nzu Keyword 'KEY'\n" + c.message);
        }
    }
}

TEST_F(ReadConfigTest, endsWhenTheFileIsMissingOrNotYetOpened)
{
    // The constructor doesn't report a missing file; that happens at the first nextLine, and a
    // getter called before it has its own message.
    ReadConfig missing("missing.cfg");
    try {
        missing.getInt();
        ADD_FAILURE() << "went on";
    } catch (const QString &text) {
        EXPECT_EQ(text, "Funktion 'getInt()' aufgerufen, bevor\n"
                        "Datei mittels 'nextLine()' geöffnet wurde.");
    }
    EXPECT_THROW(missing.nextLine(), QString);
}
