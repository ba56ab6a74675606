/*
 * Checks XML_File against real files in a temporary folder and against strings. A save goes
 * through openForSave(), writes on the root or its children, and close(), which puts the result on
 * disk; the tests then compare the bytes or load them again. Loading tests feed in hand-made text
 * and look at the value, the default and lastError(). Handles taken from one root share its open
 * state, so the order of opening, making children and closing matters, and several tests pin down
 * exactly that.
 */
#include "core/XML_File.h"

#include "core/ProgramKind.h"
#include "tests/support/FullDisk.h"
#include "tests/support/XmlAttacks.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QTextCodec>
#include <gtest/gtest.h>

// The exact first line of a saved file. It also serves as the start of an input in the encoding
// test.
static const char declaration[] = "<?xml version=\"1.0\" encoding=\"utf-8\" ?>\n";

// GoogleTest makes a new fixture for each test, so a test begins with an empty folder and an
// unopened root.
struct XML_FileTest : testing::Test
{
    QTemporaryDir dir;
    // Built from dir, so it must stay declared after it: members are initialised in order of
    // declaration.
    QString file = dir.filePath("test.xml");
    XML_File root;

    // The map program setting outlives the fixture. Resetting it here also covers a test that an
    // ASSERT ends early; otherwise later date tests would get midnight instead of their default.
    void TearDown() override { setMapProgram(false); }

    void write(const QByteArray &text)
    {
        // The destructor closes the file, so the bytes are there when the helper returns. A failed
        // ASSERT leaves only the helper, not the calling test.
        QFile out(file);
        ASSERT_TRUE(out.open(QIODevice::WriteOnly));
        out.write(text);
    }
    QByteArray content() const
    {
        QFile in(file);
        // A file that can't be opened gives the same empty array as an empty file.
        return in.open(QIODevice::ReadOnly) ? in.readAll() : QByteArray();
    }
    /// Opens the text as the content of the root element.
    void load(const QString &elements)
    {
        // The root here has no FileFormat attribute, which loading accepts.
        ASSERT_TRUE(root.openStringForLoad("<Root>" + elements + "</Root>", "Test"));
    }
    /// Closes what was written and opens it again for reading.
    void reload()
    {
        // Needs a preceding openForSave() on the same path; a root opened as a string would leave
        // nothing in the file to load.
        ASSERT_TRUE(root.close());
        ASSERT_TRUE(root.openForLoad(file, "Test"));
    }
};

TEST_F(XML_FileTest, writesTheLayoutThatStoredFilesHave)
{
    ASSERT_TRUE(root.openForSave(file, "Test"));
    XML_File values = root.addChild("Values");
    values.writeString("Text", "a < b & ü");
    values.writeString("Empty", "");
    values.writeInt("Int", -7);
    // The largest 64-bit value, 2^64 - 1, which a detour through a signed type would turn into -1.
    values.writeUInt64("Id", 18446744073709551615u);
    values.writeBool("Flag", true);
    values.writeDouble("Tenth", 0.1);
    values.writeCDATA("Note", "<b>");
    // Without indexed lists, the index becomes part of the tag: "Item" and 2 give Item_2.
    values.addListChild("Item", 2).writeInt("N", 1);
    ASSERT_TRUE(root.close());

    // Compared byte by byte, so indentation (one space per level), the short form of empty
    // elements, the capital in True and the ten decimals are all part of the format.
    EXPECT_EQ(content(), QByteArray(declaration)
                             + "<Root FileFormat=\"Test\">\n"
                               " <Values>\n"
                               "  <Text>a &lt; b &amp; ü</Text>\n"
                               "  <Empty/>\n"
                               "  <Int>-7</Int>\n"
                               "  <Id>18446744073709551615</Id>\n"
                               "  <Flag>True</Flag>\n"
                               "  <Tenth>0.1000000000</Tenth>\n"
                               "  <Note><![CDATA[<b>]]></Note>\n"
                               "  <Item_2>\n"
                               "   <N>1</N>\n"
                               "  </Item_2>\n"
                               " </Values>\n"
                               "</Root>\n");
}

TEST_F(XML_FileTest, readsBackWhatItWrote)
{
    const QDateTime moment({2024, 2, 29}, {23, 5, 9, 70});
    // "]]>" would end a CDATA section early, so the writer has to get round it. The second group
    // has brackets before and a ">" after the sequence, so a replacement must not leave or form
    // another one.
    const QString note = "Ende: ]]> und ]]]]>> weiter";
    ASSERT_TRUE(root.openForSave(file, "Test"));
    root.writeString("Empty", "");
    // XML 1.0 does not allow the character U+0001. The writer drops it and keeps the text around
    // it.
    root.writeString("Control", QString("vor\x01nach"));
    root.writeCDATA("Note", note);
    root.writeUInt64("Id", 18446744073709551615u);
    root.writeDouble("Tenth", 0.1);
    root.writeP2D("Point", {9.123456789, -50});
    root.writeColor("Color", {0.25, 0.5, 1, 0.5});
    root.writeDateTime("Moment", moment);
    reload();

    EXPECT_EQ(root.readString("Empty", "default"), "");
    EXPECT_EQ(root.readString("Control"), "vornach");
    EXPECT_EQ(root.readCDATA("Note"), note);
    EXPECT_EQ(root.readUInt64("Id"), 18446744073709551615u);
    // readDouble() gives float precision: 0.1 comes back as about 0.1000000015. The coordinates of
    // a point below keep their full double value.
    EXPECT_EQ(root.readDouble("Tenth"), double(0.1f));
    EXPECT_EQ(root.readP2D("Point").x, 9.123456789);
    EXPECT_EQ(root.readColor("Color").g, 0.5f);
    // Written with alpha 0.5 but read as opaque: alpha does not survive the round trip.
    EXPECT_EQ(root.readColor("Color").a, 1.0f);
    EXPECT_EQ(root.readDateTime("Moment"), moment);
}

TEST_F(XML_FileTest, whatCantBeReadIsTheDefault)
{
    load("<Sign>+5</Sign><Word>true</Word><Huge>1e39</Huge><Not>x</Not><Marker>&lt;|/*></Marker>"
         "<Half X='1'/><Nested X='9,5' Y='1'/>");
    // The unsigned reader refuses any sign, while the signed one takes "+5" as 5.
    EXPECT_EQ(root.readUInt64("Sign", 3), 3u);
    EXPECT_EQ(root.readInt("Sign", 3), 5);
    // Only the default decides here, as lower-case "true" is not a value. Asking with both
    // defaults shows that the result is neither parsed nor fixed.
    EXPECT_TRUE(root.readBool("Word", true));
    EXPECT_FALSE(root.readBool("Word", false));
    // 1e39 is a valid double but lies beyond the float range, which ends near 3.4e38.
    EXPECT_EQ(root.readDouble("Huge", 4), 4);
    EXPECT_EQ(root.readInt("Not", 4), 4);
    EXPECT_EQ(root.readPath("Marker", "none"), "none");
    // A point is read whole or not at all: X is there, but without Y the default 7 is returned
    // instead of 1.
    EXPECT_EQ(root.readP2D("Half", {7, 8}).x, 7);
    // A decimal comma does not make a number.
    EXPECT_EQ(root.readP2D("Nested", {7, 8}).x, 7);
    EXPECT_EQ(root.readInt("Missing", 5), 5);
    // Must stand before readP3D(), which does record an error for a missing element.
    EXPECT_EQ(root.lastError(), "") << "plain values may be missing without a word";
    EXPECT_EQ(root.readP3D("Missing", {1, 2, 3}).z, 3);
    EXPECT_EQ(root.lastError(), "Das Element /Root/Missing wurde nicht gefunden!");
}

TEST_F(XML_FileTest, compoundValuesMayAlsoStandInChildElements)
{
    // The same values as the attribute form, with X, Y or Year, Month, Day as elements of their
    // own.
    load("<P><X>1.5</X><Y>2</Y></P><D><Year>2020</Year><Month>5</Month><Day>7</Day></D>");
    EXPECT_EQ(root.readP2D("P").x, 1.5);
    EXPECT_EQ(root.readDate("D"), QDate(2020, 5, 7));
}

TEST_F(XML_FileTest, aMissingTimeIsMidnightInTheMapProgramOnly)
{
    load("<Moment><Date Year='2020' Month='5' Day='7'/></Moment>");
    const QDateTime fallback({1999, 1, 1}, {1, 2});
    // Outside the map program, a date without a time makes the whole value unreadable, so even the
    // date comes from the default.
    EXPECT_EQ(root.readDateTime("Moment", fallback), fallback);
    setMapProgram(true);
    EXPECT_EQ(root.readDateTime("Moment", fallback), QDateTime({2020, 5, 7}, {0, 0}));
}

TEST_F(XML_FileTest, findsANestedElementBeforeALaterDirectChild)
{
    load("<First><Deep><Name>nested</Name></Deep></First><Name>direct</Name>");
    // The search goes depth first in document order, so First/Deep/Name is met before the direct
    // child.
    EXPECT_EQ(root.readString("Name"), "nested");
    // The search starts below the element, so an element does not find itself.
    EXPECT_EQ(root.getChild("Name").readString("Name", "none"), "none");
    EXPECT_EQ(root.getChild("First").readString("Name"), "nested");
}

TEST_F(XML_FileTest, aFileThatDeclaresEntitiesOrAttributesIsRefusedAtOnce)
{
    // Looks like a declaration but is CDATA text, and the references need no declaration. It must
    // load by itself, or the refusals below would prove nothing.
    const QByteArray sound = "<Root><A><![CDATA[<!ENTITY a 'b'>]]>&amp;&#65;</A></Root>";
    std::vector<XmlAttack> attacks = xmlAttacks();
    attacks.push_back({"one that is never used", "<!ENTITY a 'b'>", ""});
    // About 1.2 MB of elements, but 300,000 times a default of 4000 characters would make 1.2 GB
    // once the parser fills it in.
    attacks.push_back({"a long default value, often",
                       "<!ATTLIST b c CDATA '" + QByteArray(4000, 'x') + "'>",
                       QByteArray("<b/>").repeated(300'000)});
    for (const XmlAttack &attack : attacks) {
        SCOPED_TRACE(attack.what);
        const QByteArray text = attack.appliedTo(sound);
        // In UTF-16 a search for the plain bytes of "<!ENTITY" finds nothing, so the check has to
        // work on the decoded text.
        write(QTextCodec::codecForName("UTF-16")->fromUnicode(text));
        EXPECT_FALSE(root.openForLoad(file, "Test"));
        EXPECT_FALSE(root.openStringForLoad(text, "Test"));
        QDomDocument document;
        EXPECT_FALSE(parseXmlDocument(text, document));
    }

    // A DOCTYPE alone is allowed, as is ELEMENT, and an ATTLIST inside a comment does not count.
    write("<!DOCTYPE Root [<!ELEMENT A ANY> <!-- <!ATTLIST A b CDATA 'c'> -->]>" + sound);
    ASSERT_TRUE(root.openForLoad(file, "Test"));
    EXPECT_EQ(root.readString("A"), "<!ENTITY a 'b'>&A");
}

TEST_F(XML_FileTest, anElementHasAThousandAttributesAtMost)
{
    // Each value is a ">", so a count that takes it for the end of the tag would stop at one. The
    // names differ because XML forbids repeated attributes.
    const auto withAttributes = [](int count) {
        QString element = "<A";
        for (int i = 0; i < count; ++i)
            element += QString(" a%1='>'").arg(i);
        return element + "/>";
    };
    const QString few = withAttributes(1000), many = withAttributes(1001);
    // The limit holds for one element: two with 1000 each are fine. Equals signs in comments,
    // instructions, CDATA or values must not count, and the last case checks that such text
    // doesn't hide the real tag behind it.
    const struct
    {
        const char *what;
        QString text;
        bool isSound;
    } cases[] = {
        {"as many as there may be", "<R>" + few + few + "</R>", true},
        {"in a comment", "<!--" + QString(many).remove("--") + "--><R/>", true},
        {"in an instruction", "<?a " + many + "?><R/>", true},
        {"as a text", "<R><![CDATA[]]" + many + "]]></R>", true},
        {"in a value", "<R a='" + QString("=").repeated(1001) + "'/>", true},
        {"too many", "<R>" + many + "</R>", false},
        {"behind texts that look like markup",
         "<!DOCTYPE R [<!ELEMENT R ANY>]><!--'<!--><R a='<!--'><![CDATA[<![CDATA[]]>'" + many
             + "</R>",
         false},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.what);
        for (const char *encoding : {"UTF-8", "UTF-16", "UTF-32"}) {
            write(QTextCodec::codecForName(encoding)->fromUnicode(c.text));
            EXPECT_EQ(XML_File().openForLoad(file, "Test"), c.isSound) << encoding;
        }
    }

    // A declaration does not bring the text past the count.
    const QByteArray declared = "<?xml version='1.0' encoding='UTF-16LE'?>";
    // Both starts are single-byte text followed by UTF-16LE, so a count in the wrong encoding
    // would miss the attributes.
    for (const QByteArray &start :
         {"<?xml version='1.0'?>" + declared, "\xEF\xBB\xBF\xEF\xBB\xBF" + declared}) {
        write(start + QTextCodec::codecForName("UTF-16LE")->fromUnicode(many));
        EXPECT_FALSE(XML_File().openForLoad(file, "Test"));
    }
}

TEST_F(XML_FileTest, theTextIsTheSameInEveryEncodingThatProgramsWrite)
{
    const QByteArray mark = "\xEF\xBB\xBF";
    // Bytes to begin with and the encoding of the rest. A byte order mark or UTF-16 bytes win over
    // the declaration, and text that names no encoding and isn't UTF-8 is taken as windows-1252.
    const struct
    {
        QByteArray start;
        const char *encoding;
    } cases[] = {
        {"", "UTF-8"},
        {"\r\n", "UTF-8"},
        {mark, "UTF-8"},
        {mark + mark + declaration, "UTF-8"},
        {"", "windows-1252"},
        {"<?xml version='1.0'?>", "windows-1252"},
        {"<?xml version='1.0' encoding='ISO-8859-1'?>", "ISO-8859-1"},
        {"<?xml version='1.0' encoding='IBM850'?>", "IBM850"},
        {"", "UTF-16"},
        {"<?xml version='1.0' encoding='utf-8'?>", "UTF-16"},
    };
    // The line breaks put the "ß" more than 9000 characters in, so an encoding chosen from the
    // first part must hold for the rest.
    const QString text = "<Root><A>Öl für Zürich</A>" + QString(9000, '\n') + "<B>ß</B></Root>";
    for (const auto &c : cases) {
        SCOPED_TRACE(c.start.toStdString() + c.encoding);
        const QTextCodec *codec = QTextCodec::codecForName(c.encoding);
        // The mark is already made of bytes and must not pass through the codec again.
        write(c.start.startsWith(mark) ? c.start + text.toUtf8()
                                       : codec->fromUnicode(QString(c.start) + text));
        XML_File read;
        ASSERT_TRUE(read.openForLoad(file, "Test"));
        EXPECT_EQ(read.readString("A"), "Öl für Zürich");
        EXPECT_EQ(read.readString("B"), "ß");
    }
}

TEST_F(XML_FileTest, aFileLargerThanAnyThatIsWrittenIsNotReadAtAll)
{
    write("<Root/>");
    // The LL is needed, as 3 << 30 does not fit a 32-bit int. The second size is one byte below 1
    // GiB and is still refused.
    ASSERT_TRUE(QFile::resize(file, 3LL << 30));
    EXPECT_FALSE(root.openForLoad(file, "Test"));
    ASSERT_TRUE(QFile::resize(file, (1LL << 30) - 1));
    EXPECT_FALSE(root.openForLoad(file, "Test"));
}

TEST_F(XML_FileTest, relativePathsGoOnFromTheFolderOfTheFile)
{
    write("<Root><Link> *relative*bilder/a.png </Link><Abs>/tmp/b.png</Abs></Root>");
    ASSERT_TRUE(root.openForLoad(file, "Test"));
    // A copied handle knows the folder as well. Spaces around the path are dropped.
    XML_File child = root;
    EXPECT_EQ(child.readPath("Link"), QDir(dir.path()).absolutePath() + "/bilder/a.png");
    EXPECT_EQ(child.readPath("Abs"), "/tmp/b.png");

    XML_File text;
    ASSERT_TRUE(text.openStringForLoad("<Root><Link>*RELATIVE*a.png</Link></Root>", "Test"));
    // A string has no folder, so only the marker is removed, whatever its case.
    EXPECT_EQ(text.readPath("Link"), "a.png");
}

TEST_F(XML_FileTest, listsAreReadByIndexInEitherLayout)
{
    // L_x, L_-1 and LL_5 are no items of L, so index 5 below must fail. The items are out of order
    // to show that the number in the tag counts, not the position.
    load("<L_0><V>a</V></L_0><L_2><V>c</V></L_2><L_1><V>b</V></L_1><L_1><V>B</V></L_1><L_x/>"
         "<L_-1/><LL_5/>");
    EXPECT_EQ(root.getListChild("L", 0).readString("V"), "a");
    EXPECT_EQ(root.getListChild("L", 1).readString("V"), "B") << "the later one counts";
    EXPECT_EQ(root.getListChild("L", 2).readString("V"), "c");
    for (const int index : {-1, 3, 5}) {
        EXPECT_FALSE(root.getListChild("L", index).isValid());
        EXPECT_EQ(root.lastError(), "Fehlerhafter Index bei Listenelement L.");
    }

    ASSERT_TRUE(root.close());
    ASSERT_TRUE(root.openForSave(file, "Test"));
    root.setIndexedLists(true);
    // With a gap between 0 and 7, reading 70 back proves that the index itself is stored.
    for (const int index : {0, 7})
        root.addListChild("L", index).writeInt("V", index * 10);
    reload();
    EXPECT_EQ(root.getListChild("L", 7).readInt("V"), 70);
    root.setIndexedLists(false);
    XML_File other = root.getChild("L");
    EXPECT_FALSE(other.getListChild("L", 0).isValid());
    EXPECT_EQ(other.lastError(), "Das Element /Root/L/L wurde nicht gefunden!");
}

TEST_F(XML_FileTest, refusesElementNamesThatAreNotNewOrNotPlain)
{
    ASSERT_TRUE(root.openStringForSave("Test"));
    XML_File parent = root.addChild("P");
    EXPECT_TRUE(parent.addChild("A").isValid());
    // A repeated name, an empty one, a space, a letter outside ASCII, and a list-like name whose
    // index is no plain number.
    for (const QString name : {"A", "", "a b", "ü", "L_-1"}) {
        EXPECT_FALSE(parent.addChild(name).isValid());
        EXPECT_EQ(parent.lastError(),
                  "In Element /Root/P ist der Elementname " + name + " nicht eindeutig!");
    }
    // createChild() with false skips the check once, setChecking(false) for the parent from then
    // on. With the first A that makes the three counted below.
    EXPECT_TRUE(parent.createChild("A", false).isValid());
    parent.setChecking(false);
    EXPECT_TRUE(parent.addChild("A").isValid());
    EXPECT_EQ(root.closeToString().count("<A/>"), 3);
}

TEST_F(XML_FileTest, everyMisuseIsRefusedWithItsMessage)
{
    EXPECT_FALSE(root.close());
    EXPECT_EQ(root.lastError(), "Datei nicht geöffnet!");
    ASSERT_TRUE(root.openForSave(file, "Test"));
    EXPECT_FALSE(root.openForSave(file, "Test"));
    EXPECT_EQ(root.lastError(), "Datei bereits zum Speichern geöffnet!");
    EXPECT_FALSE(root.openForLoad(file, "Test"));
    // A null string tells failure apart from an empty result, and the file stays open for saving.
    EXPECT_TRUE(root.closeToString().isNull());
    EXPECT_EQ(root.lastError(), "Datei wurde nicht zum Speichern als String geöffnet!");

    XML_File child = root.addChild("A");
    EXPECT_FALSE(child.openForSave(file, "Test"));
    EXPECT_EQ(child.lastError(), "Nur der Root der XML-Struktur kann gespeichert werden!");
    EXPECT_FALSE(child.getChild("B").isValid());
    // Reading from a file opened for saving gives the default, although A exists.
    EXPECT_EQ(root.readInt("A", 5), 5);

    // Succeeds only because none of the refused calls above disturbed the open save.
    reload();
    root.writeInt("New", 1);
    EXPECT_EQ(root.lastError(), "In eine zum Lesen geöffnete Datei kann nicht geschrieben werden!");
    XML_File missing = root.getChild("Missing");
    missing.writeInt("New", 1);
    // An invalid handle belongs to no open file, hence another message than for the valid root.
    EXPECT_EQ(missing.lastError(), "Datei wurde nicht zum Schreiben geöffnet!");
    EXPECT_TRUE(root.close());
    EXPECT_FALSE(root.isValid());
}

TEST_F(XML_FileTest, aFailedWriteKeepsTheOldFile)
{
    write("old");
    // Opening succeeds even though the folder doesn't exist, since the path is first used in
    // close().
    ASSERT_TRUE(root.openForSave(dir.filePath("missing/test.xml"), "Test"));
    EXPECT_FALSE(root.close());
    EXPECT_EQ(root.lastError(),
              "Datei " + dir.filePath("missing/test.xml") + " konnte nicht geschrieben werden.");
    EXPECT_FALSE(root.openForLoad(file, "Test"));
    EXPECT_EQ(root.lastError(), "Datei " + file + " kann nicht gelesen werden!");
    EXPECT_EQ(content(), "old");
    EXPECT_TRUE(root.openForSave(file, "Test")) << "a failure leaves the object usable";
    EXPECT_EQ(content(), "old") << "nothing is written before close()";
}

TEST_F(XML_FileTest, aDiskThatFillsUpOnTheWayIsToldAtTheEndAndLeavesNothingBehind)
{
    write("old");
    const FullDisk full(1'000'000);
    // An item with a four-digit index takes 38 bytes, so the first round writes about 380 KB and
    // the second over 4 MB. Only the first fits.
    for (const int count : {10'000, 100'000}) {
        ASSERT_TRUE(root.openForSave(file, "Test"));
        XML_File list = root.addChild("List");
        for (int i = 0; i < count; ++i)
            list.addListChild("N", i).writeInt("I", i);
        EXPECT_EQ(root.close(), count == 10'000);
    }
    // No partial or temporary file remains beside the target.
    EXPECT_EQ(QDir(dir.path()).entryList(QDir::Files), QStringList("test.xml"));
    EXPECT_TRUE(content().endsWith("</Root>\n")) << "the one that had room";
}

TEST_F(XML_FileTest, anElementIsWholeWhenTheNextOneBesideItIsMade)
{
    ASSERT_TRUE(root.openStringForSave("Test"));
    // Making Second completes First and everything in it, so both older handles can no longer
    // write, while second still can.
    XML_File first = root.addChild("First"), deep = first.addChild("Deep");
    XML_File second = root.addChild("Second");
    for (XML_File *late : {&first, &deep}) {
        late->writeInt("Late", 1);
        EXPECT_TRUE(late->lastError().endsWith(" ist fehlerhaft erzeugt worden!"));
    }
    second.writeInt("N", 2);
    EXPECT_EQ(root.closeToString(), "<Root FileFormat=\"Test\">\n <First>\n  <Deep/>\n </First>\n"
                                    " <Second>\n  <N>2</N>\n </Second>\n</Root>\n");
    // Closing the root ends the last open handle too.
    second.writeInt("Late", 1);
    EXPECT_TRUE(second.lastError().endsWith(" ist fehlerhaft erzeugt worden!"));
}

TEST_F(XML_FileTest, anEndlesslyDeepFileIsRefused)
{
    // A reader that calls itself for each level would run out of stack at such a depth.
    const int depth = 1'000'000;
    const QString text = QString("<a>").repeated(depth) + QString("</a>").repeated(depth);
    EXPECT_FALSE(root.openStringForLoad(text, "Test"));
    write(text.toLatin1());
    EXPECT_FALSE(root.openForLoad(file, "Test"));
}

TEST_F(XML_FileTest, textsComeAsOneCharacterForEachByte)
{
    ASSERT_TRUE(root.openStringForSave("Test"));
    root.writeString("A", "ü");
    // "ü" is two bytes in UTF-8 and so comes as two characters; toLatin1() turns them back into
    // those bytes.
    EXPECT_EQ(root.closeToString().toLatin1(), "<Root FileFormat=\"Test\">\n <A>ü</A>\n</Root>\n");
}

TEST_F(XML_FileTest, aFileThatNamesNoEncodingMayBeOfAnOlderProgram)
{
    // The byte DC is "Ü" in windows-1252 and not valid UTF-8 here. The literal is split because
    // "be" would otherwise be read as more digits of the escape.
    write("<Root><NAME>\xDC"
          "bersicht</NAME></Root>");
    ASSERT_TRUE(root.openForLoad(file, "Test"));
    EXPECT_EQ(root.readString("NAME"), "Übersicht");

    // The same byte forces the fallback encoding, whose parse must keep the depth limit as well.
    write(QByteArray("<a>").repeated(2000) + "\xDC" + QByteArray("</a>").repeated(2000));
    EXPECT_FALSE(XML_File().openForLoad(file, "Test")) << "the depth limit holds";
}

TEST_F(XML_FileTest, aTimeInTheHourThatTheClockSkipsComesBack)
{
    const QByteArray zone = qgetenv("TZ");
    // A POSIX rule, independent of installed zone data: summer time starts on the last Sunday of
    // March. On 31 March 2024 the clock goes from 2:00 to 3:00, so 2:30 does not exist.
    qputenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3");
    load(R"(<T><Date Year="2024" Month="3" Day="31"/>
            <Time Hour="2" Minute="30" Second="0" Millisecond="0"/></T>)");
    const QDateTime read = root.readDateTime("T");
    EXPECT_EQ(read.time(), QTime(2, 30));
    // 2:30 counted in winter time, one hour ahead of UTC, is 1:30 UTC.
    EXPECT_EQ(read, QDateTime({2024, 3, 31}, {1, 30}, Qt::UTC));
    // A null array means that TZ was not set, which differs from set but empty.
    zone.isNull() ? qunsetenv("TZ") : qputenv("TZ", zone);
}
