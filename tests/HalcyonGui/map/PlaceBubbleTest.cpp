/*
 * Feeds describePlace with feature records and compares the complete text for towns, addresses and
 * a place without a name.
 */
#include "HalcyonGui/map/PlaceBubble.h"

#include "mapdata/FeatureData.h"

#include <gtest/gtest.h>

TEST(PlaceBubbleTest, tellsWhatIsKnownOfAPlace)
{
    const auto place = [](const char *name, int type, const char *address, int population) {
        return FeaturePOIData{1,     name,    type,   "Weg", "3", 0,
                              "Ort", address, "0123", "",    "",  population};
    };
    // Type 4444 gives the name and a population unless that is 0. For type 1 the address, split at
    // its run of blanks, replaces street and number; without a name nothing is told.
    const struct
    {
        const char *kind;
        FeaturePOIData place;
        const char *text;
    } cases[] = {
        {"town", place("Altdorf", 4444, "", 12000), "Altdorf\n12000 Einwohner"},
        {"town without population", place("Altdorf", 4444, "", 0), "Altdorf"},
        {"address", place("Post", 1, "Hauptstr. 1     12345 Ort", 0),
         "Post\n(Ort)\nHauptstr. 1\n12345 Ort\n0123"},
        {"street alone", place("Post", 1, "", 0), "Post\n(Ort)\nWeg 3\n0123"},
        {"no name", place("", 1, "", 0), ""},
    };
    for (const auto &c : cases)
        EXPECT_EQ(describePlace(c.place).toStdString(), c.text) << c.kind;
}
