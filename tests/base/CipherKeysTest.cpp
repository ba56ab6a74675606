/*
 * Reads cipher keys from install values and compares them with the built-in ones, which stay in
 * force where a value is malformed.
 */
#include "base/CipherKeys.h"

#include "platform/InstallValues.h"

#include <gtest/gtest.h>

TEST(CipherKeysTest, anInstallValueReplacesItsKeyUnlessItIsMalformed)
{
    InstallValues values;
    const std::pair<const char *, QString> texts[] = {{"CONTAINER", QString("aB").repeated(20)},
                                                      {"DATABASE", "1234"},
                                                      {"BLOB", "too short"},
                                                      {"ROW_SEED", "0x11"}};
    for (const auto &[name, text] : texts)
        values.set("SOFTWARE\\Orbiscape\\Keys", name, text);

    const CipherKeys keys = CipherKeys::from(values), usual;
    // Twenty times "aB" makes 40 hex digits, so 20 bytes, and index 19 is the last of them.
    EXPECT_EQ(keys.container[19], 0xAB);
    EXPECT_EQ(keys.rowSeed, 17u);
    EXPECT_EQ(keys.databasePages[0], usual.databasePages[0]);
    EXPECT_EQ(keys.blob, usual.blob);
}
