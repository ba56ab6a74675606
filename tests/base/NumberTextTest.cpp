/*
 * Checks the conversion between numbers and text independently of the user's locale, and the fixed
 * sequence of the random generator. Input that does not fit is never an error here: it gives zero,
 * the nearest limit or infinity.
 */
#include "base/NumberText.h"
#include "base/Random.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

/// The test program also runs as a German user, with a decimal comma.
TEST(NumberTextTest, writesAPointWhateverTheLocale)
{
    EXPECT_EQ(formatFixed(0.1, 10), "0.1000000000");
    EXPECT_EQ(formatFixed(-1234567.5), "-1234567.500000");
    // A tie goes to the even digit.
    EXPECT_EQ(formatFixed(2.5, 0), "2");
    EXPECT_EQ(formatGeneral(49.123456789), "49.1235");
    EXPECT_EQ(formatGeneral(1e-7), "1e-07");
    EXPECT_EQ(formatShortest(0.1), "0.1");
    // The largest double has 309 digits before the point, so 309 + 1 + 400 = 710 characters.
    EXPECT_EQ(formatFixed(std::numeric_limits<double>::max(), 400).size(), 710u);
}

TEST(NumberTextTest, readsTheNumberAtTheFront)
{
    struct Case
    {
        const char *text;
        double value;
        std::size_t length;
    };
    const double infinity = std::numeric_limits<double>::infinity();
    // The length counts leading blanks as well, so " \t+.5e1" is 7, and stays 0 without a number.
    // An exponent without digits is left unread, while one too large is read whole and gives
    // infinity.
    const Case cases[] = {
        {"3.25 m", 3.25, 4},
        {"3,25", 3, 1},
        {" \t+.5e1x", 5, 7},
        {"-7.", -7, 3},
        {"", 0, 0},
        {"m 3", 0, 0},
        {"+-5", 0, 0},
        {"1e", 1, 1},
        {"1e999", infinity, 5},
        {"-1e999", -infinity, 6},
        {"1e-999", 0, 6},
    };
    for (const Case &c : cases) {
        // A start value that no case expects, so a length left unset would be noticed.
        std::size_t length = 99;
        EXPECT_EQ(parseDouble(c.text, &length), c.value) << c.text;
        EXPECT_EQ(length, c.length) << c.text;
    }
}

TEST(NumberTextTest, aWholeNumberTooLargeBecomesTheNearest)
{
    EXPECT_EQ(parseInt(" -12;7"), -12);
    EXPECT_EQ(parseInt("+5"), 5);
    EXPECT_EQ(parseInt("x"), 0);
    EXPECT_EQ(parseInt("3000000000"), std::numeric_limits<int>::max());
    EXPECT_EQ(parseInt("-3000000000"), std::numeric_limits<int>::min());
    EXPECT_EQ(parseInt64("-3000000000"), -3000000000);
    EXPECT_EQ(parseUInt64("18446744073709551615"), std::numeric_limits<std::uint64_t>::max());
}

TEST(RandomTest, givesTheSequenceThatStoredMeshesCountOn)
{
    Random random(1);
    for (int expected : {41, 18467, 6334, 26500, 19169})
        EXPECT_EQ(random.next(), expected);
}
