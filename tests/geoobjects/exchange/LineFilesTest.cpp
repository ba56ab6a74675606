#include "tests/geoobjects/Objects.h"
#include "tests/support/Folder.h"

#include <QLocale>

struct LineFilesTest : ObjectsFixture
{
    Folder folder;
    const QByteArray header = "# Path2D file format V1.0 - Orbiscape\n";
};

TEST_F(LineFilesTest, aPathFileHoldsEachPointInItsOwnZone)
{
    const Path &line = add(makeGeoPath("Weg", {{9, 50}, {10.49, 50}, {10.5, 50}, {-5, 40}}));
    ASSERT_TRUE(line.writePath2DFile(folder / "tour.alt.pth"));
    const QStringList rows = QString::fromStdString(folder.read("tour.alt.pth")).split('\n');
    ASSERT_EQ(rows.size(), 7);
    EXPECT_EQ(rows.mid(0, 4).join('\n'),
              header + "Pathsize: 4\nselectedPoint: 0\n3500074.18 \t 5540406.66");
    EXPECT_TRUE(rows[4].startsWith("3606898.72 \t ") && rows[5].startsWith("4392563.90 \t "));

    Path back;
    ASSERT_TRUE(back.readPath2DFile(folder / "tour.alt.pth"));
    EXPECT_EQ(back.getName(), "tour");
    EXPECT_EQ(back.getSelectedPoint(), 0);
    EXPECT_EQ(placesOf(&back, 6), placesOf(&line, 6));
}

TEST_F(LineFilesTest, aPathFileIsReadOnlyWhenItIsComplete)
{
    const struct
    {
        const char *what;
        QByteArray text;
        int points, selected; ///< -1 points: refused
    } cases[] = {
        {"no points", header + "Pathsize: 0\nselectedPoint: 0", 0, 0},
        {"CR LF, a blank, more columns, an empty row",
         header + "Pathsize: 2\r\nselectedPoint: 1\r\n3500000 5540000\r\n\r\n3500000\t5540000\tx",
         2, 1},
        {"selection beyond the end", header + "Pathsize: 1\nselectedPoint: 1\n3500000 5540000", 1,
         -1},
        {"a point is missing", header + "Pathsize: 2\nselectedPoint: 0\n3500000 5540000", -1, -1},
        {"a single number", header + "Pathsize: 1\nselectedPoint: 0\n3500000", -1, -1},
        {"no zone", header + "Pathsize: 1\nselectedPoint: 0\n1e300 5540000", -1, -1},
        {"header in capitals", header.toUpper() + "Pathsize: 0\nselectedPoint: 0", -1, -1},
        {"header alone", header, -1, -1},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.what);
        Path line;
        EXPECT_EQ(line.readPath2DFile(folder.write("a.pth", c.text)), c.points >= 0);
        EXPECT_EQ(line.getNumPoints(), std::max(c.points, 0));
        EXPECT_EQ(line.getSelectedPoint(), c.selected);
    }
}

TEST_F(LineFilesTest, coordinateTextsOfBothSystemsReadBack)
{
    const Path &line = add(makeGeoPath("Weg", {{6.125, 49.6}, {6.2, 49.75}}));
    ASSERT_TRUE(line.writeCoordinateText(folder / "geo.txt", CoordSystem::Geographic));
    ASSERT_TRUE(line.writeCoordinateText(folder / "grid.txt", CoordSystem::LuRef));
    EXPECT_EQ(folder.read("geo.txt"), "49.60000000,6.12500000\r\n49.75000000,6.20000000\r\n");
    EXPECT_NEAR(std::stod(folder.read("grid.txt")), 76900, 200);
    for (const char *name : {"geo.txt", "grid.txt"}) {
        Path back;
        ASSERT_TRUE(back.readCoordinateText(folder / name));
        EXPECT_EQ(placesOf(&back, 6), "6.125/49.6 6.2/49.75");
    }
    EXPECT_FALSE(line.writeCoordinateText(folder / "no/folder.txt", CoordSystem::Geographic));
}

TEST_F(LineFilesTest, theSeparatorOfACoordinateTextIsFound)
{
    const struct
    {
        const char *what, *text, *places; ///< null: refused
    } cases[] = {
        {"a point is no group separator", "50.123,8.6\n", "8.6/50.123"},
        {"decimal commas", "50,1;8,6\n50,2 ; 8,7\n", "8.6/50.1 8.7/50.2"},
        {"commas in a third column", "50.1\t8.6\ta,b\n", "8.6/50.1"},
        {"comments and short rows", "  # a b\n; x y\n* 1 2\n1,2\n\n50.1|-8.6", "-8.6/50.1"},
        {"a coordinate of 0", "50.1,8.6\n0.0,8.6\n", nullptr},
        {"two separators", "50.1/8.6\n50.1:8.6\n", nullptr},
        {"not on earth", "50.1,nan\n", nullptr},
    };
    const QLocale before;
    QLocale::setDefault(QLocale::German);
    for (const auto &c : cases) {
        SCOPED_TRACE(c.what);
        Path line;
        EXPECT_EQ(line.readCoordinateText(folder.write("a.txt", c.text)), c.places != nullptr);
        EXPECT_EQ(placesOf(&line), c.places ? c.places : "");
    }
    QLocale::setDefault(before);
}
