#include "platform/SheetFile.h"

#include "tests/support/FullDisk.h"
#include "tests/support/SheetReader.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

TEST(SheetFileTest, keepsNumbersAndTextsApartAndSurvivesAFailedWrite)
{
    const QTemporaryDir dir;
    const QString file = dir.filePath("Höhe.xlsx");
    Sheet sheet{"Werte", {"Höhe", "Name"}, {{1.5, QString("=1+1")}, {{}, -2.0}}};
    ASSERT_TRUE(writeSheetFile(file, sheet));
    EXPECT_FALSE(writeSheetFile(dir.filePath("missing/a.xlsx"), sheet));
    sheet.name = "no/name";
    EXPECT_FALSE(writeSheetFile(file, sheet));

    EXPECT_EQ(sheetCells(file).join(' ').toStdString(),
              "A1='Höhe' B1='Name' A2=1.5 B2='=1+1' B3=-2");
    EXPECT_TRUE(workbookPart(file, "workbook.xml").contains("name=\"Werte\""));
}

TEST(SheetFileTest, aSheetThatTheTemporaryFolderCutsIsNotWritten)
{
    const QTemporaryDir dir;
    const QString file = dir.filePath("a.xlsx");
    const Sheet sheet{"Werte", {"Höhe"}, std::vector<Sheet::Row>(2000, {1.5})};
    ASSERT_TRUE(writeSheetFile(file, sheet));
    for (const rlim_t room : {1'000, 40'000}) { // the second holds all but the unpacked rows
        const FullDisk full(room);
        EXPECT_FALSE(writeSheetFile(file, sheet)) << room;
    }
    EXPECT_EQ(sheetCells(file).size(), 2001);
}
