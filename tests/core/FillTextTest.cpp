/*
 * Pins that values fill places in order and are not scanned again themselves, while surplus places
 * and a lone percent sign stay.
 */
#include "core/FillText.h"

#include <gtest/gtest.h>

TEST(FillTextTest, aTranslationWithOtherPlacesStillShows)
{
    const struct
    {
        const char *text, *filled;
    } cases[] = {
        {"Datei %s, Zeile %i", "Datei a%s.xml, Zeile 7"},
        {"no places", "no places"},
        {"%s, %s, %s, 100 %", "a%s.xml, 7, %s, 100 %"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(fillText(c.text, {"a%s.xml", "7"}), c.filled);
}
