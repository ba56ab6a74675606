/*
 * Pins down how C_Str copies, searches, edits, parses and reads lines, mostly by tables of an
 * input, the result and the text left over. The functions that take something from the front
 * change the text they are called on, so both result and rest are compared. Misuse is expected to
 * be reported on standard error while the string stays usable, which is why such calls run inside
 * reported().
 */
#include "base/C_Str.h"

#include "Reported.h"

#include <gtest/gtest.h>

#include <sstream>

TEST(C_StrTest, aCopyChangesAlone)
{
    const C_Str abc("abc");
    C_Str copy = abc;
    copy += "d";
    EXPECT_EQ(copy, "abcd");
    EXPECT_EQ(abc, "abc");
    // A number alone gives that many blanks; with a text it limits the length, and 9 stops at the
    // end of "abc".
    EXPECT_EQ(C_Str(3), "   ");
    EXPECT_EQ(C_Str("abc", 2), "ab");
    EXPECT_EQ(C_Str("abc", 9), "abc");
}

TEST(C_StrTest, findsAndEdits)
{
    const C_Str abc("abc");
    EXPECT_EQ(abc.substring(5, 2), "");
    EXPECT_EQ(abc.substring(1, 10), "bc");
    EXPECT_EQ(abc.pos(""), 0u);
    EXPECT_EQ(abc.pos("abcd"), C_Str::npos);
    EXPECT_EQ(abc - "b", "ac");
    EXPECT_EQ(abc - "x", "abc");
    // An index equal to the length is already out of range: it is reported and yields a
    // terminator.
    EXPECT_EQ(reported([&] { EXPECT_EQ(abc[3], '\0'); }),
              "\nFatal Error in C_Str::operator[](size_t i): expr\n");

    C_Str text = abc;
    text.del(1, C_Str::npos);
    EXPECT_EQ(text, "a");
    // Position 1 is the end of "a", where inserting appends. Position 4 lies beyond the three
    // characters of "abc", so nothing is inserted.
    text.ins("bc", 1);
    text.ins("x", 4);
    EXPECT_EQ(text, "abc");
}

TEST(C_StrTest, replacesOnlyWhatComesToAnEnd)
{
    C_Str text("banana");
    EXPECT_EQ(text.replace("a", "b"), 3);
    EXPECT_EQ(text, "bbnbnb");
    // The replacement contains the text searched for, so replacing could go on forever; it is
    // refused and the text kept.
    EXPECT_NE(reported([&] { EXPECT_EQ(text.replace("b", "bb"), 0); }), "");
    EXPECT_EQ(text, "bbnbnb");
    text = std::string(2000, 'a');
    // Replacing stops after 1024 hits with a report, which leaves 2000 - 1024 = 976 characters.
    EXPECT_NE(reported([&] { EXPECT_EQ(text.replace("a", ""), 1024); }), "");
    EXPECT_EQ(text.length(), 2000u - 1024);
}

/// Each takes something from the front of a text. The program also runs with a decimal comma.
TEST(C_StrTest, takesNumbersFromTheFront)
{
    struct Case
    {
        double (*take)(C_Str &, Lumbool &);
        const char *text;
        double value;
        Lumbool found;
        const char *rest;
    };
    const auto extractInt = [](C_Str &s, Lumbool &ok) -> double { return s.extractInt(ok); };
    const auto extractUnsigned = [](C_Str &s, Lumbool &ok) -> double {
        return s.extractUnsigned(ok);
    };
    const auto extractIntCSV = [](C_Str &s, Lumbool &ok) -> double { return s.extractIntCSV(ok); };
    const auto extractDouble = [](C_Str &s, Lumbool &ok) { return s.extractDouble(ok); };
    const auto getInt = [](C_Str &s, Lumbool &ok) -> double { return s.getInt(ok); };
    const auto getUnsigned = [](C_Str &s, Lumbool &ok) -> double { return s.getUnsigned(ok); };
    const auto getDouble = [](C_Str &s, Lumbool &ok) { return s.getDouble(ok); };

    // The extract functions cut off what they read, the get functions leave the text alone.
    // Leading blanks go even when no number follows ("  x" leaves "x"), and the CSV form also
    // drops the separator, found number or not. A second decimal point does not count but is
    // consumed: "1.2.3 " gives 1.2 and leaves " ".
    const Case cases[] = {
        {extractInt, "  -12;7", -12, 1, ";7"},
        {extractInt, "x12", 0, 0, "x12"},
        {extractInt, "  x", 0, 0, "x"},
        {extractInt, "  -x", 0, 0, "-x"},
        {extractInt, "", 0, 0, ""},
        {extractUnsigned, "-5", 0, 0, "-5"},
        {extractIntCSV, "  -12;7", -12, 1, "7"},
        {extractIntCSV, ";7", 0, 0, "7"},
        {extractDouble, "3,25 m", 3.25, 1, " m"},
        {extractDouble, "-1.5e3", -1.5, 1, "e3"},
        {extractDouble, "1.2.3 ", 1.2, 1, " "},
        {getInt, "\t+-5 rest", -5, 1, "\t+-5 rest"},
        {getInt, "-+5", 0, 0, "-+5"},
        {getUnsigned, "-5", 5, 1, "-5"},
        {getDouble, "3,25", 3.25, 1, "3,25"},
    };
    for (const Case &c : cases) {
        C_Str text(c.text);
        // Neither 0 nor 1, so a function that forgot to set the flag would be noticed.
        Lumbool found = 7;
        EXPECT_EQ(c.take(text, found), c.value) << c.text;
        EXPECT_EQ(found, c.found) << c.text;
        EXPECT_EQ(text, c.rest) << c.text;
    }
}

TEST(C_StrTest, takesWordsFromTheFront)
{
    struct Case
    {
        C_Str (C_Str::*take)();
        const char *text, *word, *rest;
    };
    // Bytes above 0x7F belong to a word like letters do. The CSV functions stop at the semicolon
    // and remove it, and an empty field gives an empty text.
    const Case cases[] = {
        {&C_Str::extractWord, " ;ab_1 c", "ab_1", " c"},
        {&C_Str::extractWord, " ; ", "", ""},
        {&C_Str::extractWordCSV, "\x47\x72\xF6\xDF\x65\x3B\x31\x32", "\x47\x72\xF6\xDF\x65", "12"},
        {&C_Str::extractStringCSV, "a;b", "a", "b"},
        {&C_Str::extractStringCSV, ";b", "", "b"},
        {&C_Str::extractStringCSV, "a b", "a b", ""},
        {&C_Str::extractFilename, "  ./maps/a-b.png rest", "/maps/a-b.png", " rest"},
    };
    for (const Case &c : cases) {
        C_Str text(c.text);
        EXPECT_EQ((text.*c.take)(), c.word) << c.text;
        EXPECT_EQ(text, c.rest) << c.text;
    }
    EXPECT_EQ(C_Str("a b").countWords(), 2);
}

TEST(C_StrTest, dropsBlanksAndSeparators)
{
    struct Case
    {
        void (C_Str::*drop)();
        const char *rest;
    };
    // rmBlank keeps the carriage return, while rmLeadingBlank removes it along with the other
    // blanks in front. rmLeadingNoneBlank changes nothing here, because the text begins with a
    // blank.
    const Case cases[] = {
        {&C_Str::rmBlank, "\r.a/B;c_"},
        {&C_Str::rmSeparator, "a/Bc_"},
        {&C_Str::rmLeadingBlank, ".a/ B;\tc_"},
        {&C_Str::rmLeadingSeparator, "a/ B;\tc_"},
        {&C_Str::rmLeadingNoneBlank, " \r\n.a/ B;\tc_"},
        {&C_Str::toUpper, " \r\n.A/ B;\tC_"},
        {&C_Str::toLower, " \r\n.a/ b;\tc_"},
    };
    for (const Case &c : cases) {
        C_Str text(" \r\n.a/ B;\tc_");
        (text.*c.drop)();
        EXPECT_EQ(text, c.rest);
    }
}

TEST(C_StrTest, readsLinesOfAnyLength)
{
    // A carriage return before the line end is dropped. The line of 600 is cut at 499 with a
    // report, the next read gives the remaining 101, and the last line counts without a line end.
    std::istringstream in("one\r\n\n" + std::string(600, 'x') + "\nlast");
    C_Str line;
    EXPECT_TRUE(in >> line);
    EXPECT_EQ(line, "one");
    EXPECT_TRUE(in >> line);
    EXPECT_EQ(line, "");
    EXPECT_NE(reported([&] { EXPECT_TRUE(in >> line); }), "");
    EXPECT_EQ(line.length(), 499u);
    EXPECT_TRUE(in >> line);
    EXPECT_EQ(line.length(), 101u);
    EXPECT_TRUE(in >> line);
    EXPECT_EQ(line, "last");
    EXPECT_FALSE(in >> line);
}
