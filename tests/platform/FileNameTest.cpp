#include "platform/FileName.h"

#include <gtest/gtest.h>

TEST(FileNameTest, whatTheUserHasNamedGetsAFileOnEveryDisk)
{
    const struct
    {
        QString name, file;
    } cases[] = {
        {" Rund\num/über \"Köln\" a\\b ", "Rund um_über _Köln_ a_b"},
        {"Rund: Köln <12|30> *neu*?", "Rund_ Köln _12_30_ _neu__"},
        {"a\x01z", "a_z"},
        {"...und zurück", "_..und zurück"}, // a first dot hides it
        {QString(300, 'x'), QString(200, 'x')},
        {QString(300, u'ü'), QString(100, u'ü')},
        {QString(199, 'x') + u8"\U0001F3D4", QString(199, 'x')},
        {"", ""},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(toFileName(c.name), c.file);
        EXPECT_TRUE(isDeviceFileName(c.file));
    }
}
