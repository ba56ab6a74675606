/*
 * Checks that filters for opening files match names in any letter case while the dialog still
 * shows the text that was given.
 */
#include "documents/FileDialogs.h"

#include <QComboBox>
#include <QFileDialog>
#include <gtest/gtest.h>

#include <fnmatch.h>

TEST(FileDialogsTest, filesToOpenAreShownInAnyLetterCaseUnderTheSameText)
{
    const struct
    {
        const char *shown, *file;
        bool isListed;
    } cases[] = {
        {"Images (*.png *.jpg)", "IMG_0001.JPG", true}, {"Images (*.png *.jpg)", "img.Png", true},
        {"Images (*.png *.jpg)", "tour.gpx", false},    {"7-Zip (alt) (*.7z)", "A.7Z", true},
        {"Alle Dateien (*)", "README", true},           {"*.qm", "DE.QM", true}};
    for (const auto &c : cases) {
        SCOPED_TRACE(c.shown);
        QFileDialog dialog;
        // The filter before it puts the tested one at index 1.
        setFiltersToOpen(dialog, QString("Andere (*.xyz);;") + c.shown);
        EXPECT_EQ(dialog.findChild<QComboBox *>("fileTypeCombo")->itemText(1), c.shown);

        // Takes the last bracket, as "7-Zip (alt) (*.7z)" has one in its name too.
        const QString brackets = dialog.nameFilters().value(1).section('(', -1).chopped(1);
        bool isListed = false; // as the desktop's dialog compares
        // Without flags fnmatch heeds letter case, so the patterns themselves must cover both.
        for (const QString &pattern : brackets.split(' '))
            isListed |= fnmatch(pattern.toUtf8(), c.file, 0) == 0;
        EXPECT_EQ(isListed, c.isListed);
    }
}
