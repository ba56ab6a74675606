/*
 * Reads a file held in memory line by line and reverses bytes in place, whole or within elements.
 */
#include "base/FileReading.h"

#include "base/C_Str.h"

#include <gtest/gtest.h>

TEST(FileReadingTest, passesOverEmptyLinesAndComments)
{
    const std::string text = "# a comment\n#" + std::string(600, '-') + "\n\n   VERTICES\r\n"
                             + std::string(600, 'x') + "\n3";
    FILE *file = fmemopen(const_cast<char *>(text.data()), text.size(), "r");
    C_Str line;
    EXPECT_EQ(readNextLine(file, line), 1);
    EXPECT_EQ(line, "VERTICES\r\n");
    EXPECT_EQ(readNextLine(file, line), 1);
    // The 600 characters and their line end make 601: 499 now and 102 with the next call.
    EXPECT_EQ(line.length(), 499u);
    EXPECT_EQ(readNextLine(file, line), 1);
    EXPECT_EQ(line.length(), 102u);
    EXPECT_EQ(readNextLine(file, line), 1);
    EXPECT_EQ(line, "3");
    EXPECT_EQ(readNextLine(file, line), 0);
    // At the end of the file the line keeps its old content.
    EXPECT_EQ(line, "3");
    std::fclose(file);
}

TEST(FileReadingTest, turnsBytesAround)
{
    char bytes[] = "1234";
    reverseBytes(bytes, 4);
    EXPECT_STREQ(bytes, "4321");
    // Two elements of two bytes: 43 becomes 34 and 21 becomes 12.
    reverseElementBytes(bytes, 2, 2);
    EXPECT_STREQ(bytes, "3412");
    reverseBytes(bytes, 1);
    reverseBytes(bytes, 0);
    EXPECT_STREQ(bytes, "3412");
}
