/*
 * Feeds configuration texts to DesignRegistry and checks the symbol and street designs it returns.
 * A text is a series of blocks that open with POI or STREET, go on in pairs of a key line and a
 * value line, and close with END. read stores each text as test.cfg in the working folder and
 * loads it from there.
 */
#include "mapdata/features/DesignRegistry.h"

#include <QFile>
#include <gtest/gtest.h>

namespace {

// Reading fails unless street classes 1 to 9 all have a design, so texts that should succeed need
// these blocks first.
QByteArray allStreets()
{
    QByteArray text;
    for (char streetClass = '1'; streetClass <= '9'; ++streetClass)
        text += QByteArray("STREET\n") + streetClass + "\nEND\n\n";
    return text;
}

bool read(DesignRegistry &designs, const QByteArray &text)
{
    QFile file("test.cfg");
    EXPECT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(text);
    file.close();
    return designs.readDesignConfig("test.cfg");
}

} // namespace

TEST(DesignRegistryTest, readsSymbolsAndStreets)
{
    DesignRegistry designs;
    // An unknown key uses up its value line, so the POI after UNKNOWN opens no block. The unclosed
    // block for 5541 is dropped without making the reading fail.
    ASSERT_TRUE(read(designs, allStreets()
                                  + "# Tankstelle\nPOI\n5540\nICONFILE\ntank.png\n"
                                    "BORDERCOLOR\n0.5 1 0\nUNKNOWN\nPOI\nEND\n\n"
                                    "POI\n5541\nICONFILE\nnever closed"));
    const FeaturePOIDesign *poi = designs.getPoiDesign(5540);
    ASSERT_TRUE(poi);
    EXPECT_EQ(poi->iconFile, "tank.png");
    // 0.5 * 255 is 127.5, which rounds up to 128.
    EXPECT_EQ(poi->borderColor.getRed255(), 128);
    for (const int type : {5541, -1, 10000})
        EXPECT_FALSE(designs.getPoiDesign(type)) << type;

    // Street 4 alone is enough here, as the registry keeps the classes from the first reading.
    ASSERT_TRUE(read(designs, "STREET\n4\nBACKCOLOR\n1 0 0\nWIDTH\n3 2.5\nWIDTH\n4 1.0099999\n"
                              "WIDTH\n31 9\nWIDTH\n-1 9\nEND\n\n"));
    const StreetDesign *street = designs.getStreetDesign(4);
    ASSERT_TRUE(street);
    EXPECT_EQ(street->lineColor.getGreen255(), 0);
    // Levels -1 and 31 are out of range, so their widths are ignored and 1 is returned. A width of
    // 1.0099999 becomes exactly 1.
    const std::pair<int, float> widths[] = {{-1, 1.f}, {2, 1.f}, {3, 2.5f}, {4, 1.f}, {31, 1.f}};
    for (const auto &[level, width] : widths)
        EXPECT_EQ(street->getWidth(level), width) << level;
}

TEST(DesignRegistryTest, faultsEndReadingAndKeepWhatWasRead)
{
    const QByteArray good = "POI\n1\nEND\n\n";
    const std::pair<const char *, QByteArray> cases[] = {
        {"no streets", ""},
        {"END outside a block", "END\n\n" + allStreets()},
        {"a block in a block", "POI\n2\nSTREET\n1\n" + allStreets()},
        {"a width outside a block", "WIDTH\n1 1\n" + allStreets()},
        {"a width for a symbol", "POI\n2\nWIDTH\n1 1\nEND\n\n" + allStreets()},
        {"an icon for a street", "STREET\n2\nICONFILE\na.png\nEND\n\n" + allStreets()},
        {"street class 0", "STREET\n0\nEND\n\n" + allStreets()},
        {"no value line", allStreets() + "POI"},
    };
    for (const auto &[name, text] : cases) {
        SCOPED_TRACE(name);
        DesignRegistry designs;
        EXPECT_FALSE(read(designs, good + text));
        EXPECT_TRUE(designs.getPoiDesign(1));
    }
    EXPECT_FALSE(DesignRegistry().readDesignConfig("missing.cfg"));
}
