/*
 * Saves and copies a small picture while prepared answers stand in for the user, then checks the
 * files, the messages and the clipboard. Each PictureExport asks a function for its picture. The
 * answers have to be queued before save() and in the order in which the dialogs appear. Relative
 * names land in a temporary folder that the fixture makes the current one.
 */
#include "HalcyonGui/map/PictureExport.h"

#include "tests/support/Dialogs.h"

#include <QApplication>
#include <QClipboard>
#include <QDir>
#include <QTemporaryDir>
#include <gtest/gtest.h>

/// Saves a picture while a user answers the dialogs.
struct PictureExportTest : testing::Test
{
    QTemporaryDir dir;
    QString folderBefore = QDir::currentPath();
    QImage picture{64, 64, QImage::Format_RGB32};

    void SetUp() override
    {
        QDir::setCurrent(dir.path());
        picture.fill(Qt::green);
    }
    // Leaves the temporary folder before the destructor of dir removes it.
    void TearDown() override { QDir::setCurrent(folderBefore); }

    QStringList files() const { return QDir().entryList(QDir::Files); }
};

const QString bitmap = "Windows Bitmap (*.bmp)", jpeg = "JPEG-Image (*.jpg)";

TEST_F(PictureExportTest, theFilterDecidesFormatAndEnding)
{
    // An ending that fits the filter is kept whatever its case. A foreign one counts as part of
    // the name, so karte.jpg saved as a bitmap becomes karte.jpg.bmp.
    const struct
    {
        QString typed, filter, file;
        const char *magic;
    } cases[] = {
        {"karte", bitmap, "karte.bmp", "BM"},
        {"karte.BMP", bitmap, "karte.BMP", "BM"},
        {"karte.jpg", bitmap, "karte.jpg.bmp", "BM"},
        {"karte", jpeg, "karte.jpg", "\xff\xd8"},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.file.toStdString());
        PictureExport pictures(nullptr, "Karte2D", ImageCaption::Product, [&] { return picture; });
        Dialogs::expectFile(c.typed, c.filter);
        pictures.save();
        QFile file(c.file);
        ASSERT_TRUE(file.open(QIODevice::ReadOnly));
        // The first two bytes show that the content, and not just the name, follows the filter.
        EXPECT_EQ(file.read(2), c.magic);
        file.remove();
    }
}

TEST_F(PictureExportTest, anExistingFileIsOnlyOverwrittenWhenTheUserSaysSo)
{
    PictureExport pictures(nullptr, "Karte2D", ImageCaption::Product, [&] { return picture; });
    const auto writeOld = [] {
        QFile file("alt.bmp");
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write("old");
    };
    writeOld();
    Dialogs::expectFile("alt", bitmap);
    Dialogs::expectMessage("überschreiben", QMessageBox::Cancel);
    pictures.save();
    // Three bytes are the length of "old", so the file was left alone.
    EXPECT_EQ(QFileInfo("alt.bmp").size(), 3);

    Dialogs::expectFile("alt", bitmap);
    Dialogs::expectMessage("überschreiben", QMessageBox::No);
    // No leads back to the file dialog, which needs a second answer; Cancel above ended the
    // saving.
    Dialogs::expectFile("neu", bitmap);
    pictures.save();
    EXPECT_EQ(QFileInfo("alt.bmp").size(), 3);
    EXPECT_EQ(files(), QStringList({"alt.bmp", "neu.bmp"}));

    Dialogs::expectFile("alt", bitmap);
    Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
    pictures.save();
    EXPECT_GT(QFileInfo("alt.bmp").size(), 3);
    EXPECT_EQ(Dialogs::messages().size(), 3);

    Dialogs::expectFile({});
    pictures.save();
    // One entry for each of the five file dialogs. Cancelling leaves the first proposal, declining
    // brings back the refused file, and a successful save proposes the name typed last.
    EXPECT_EQ(Dialogs::proposedFiles(),
              QStringList({"Karte2D", "Karte2D", "alt.bmp", "neu", "alt"}));
}

TEST_F(PictureExportTest, withoutAPictureNothingIsSavedOrCopied)
{
    QApplication::clipboard()->setText("before");
    PictureExport pictures(nullptr, "Karte2D", ImageCaption::Product, [] { return QImage(); });
    pictures.copy();
    EXPECT_EQ(QApplication::clipboard()->text(), "before");
    Dialogs::expectFile("karte", bitmap);
    pictures.save();
    EXPECT_EQ(files(), QStringList());
}

TEST_F(PictureExportTest, aFileThatCanNotBeWrittenIsReported)
{
    PictureExport pictures(nullptr, "Karte2D", ImageCaption::Product, [&] { return picture; });
    ASSERT_TRUE(QDir().mkdir("ordner.bmp"));
    // The folder "fehlt" does not exist, so the file cannot be created.
    Dialogs::expectFile("ordner.bmp/fehlt/karte", bitmap);
    Dialogs::expectMessage("Datei");
    pictures.save();
    EXPECT_EQ(Dialogs::messages(), QStringList("Datei konnte nicht gespeichert werden!"));
}

TEST_F(PictureExportTest, theClipboardGetsTheCaptionedPicture)
{
    PictureExport pictures(nullptr, "Karte2D", ImageCaption::Product, [&] { return picture; });
    pictures.copy();
    // The caption must not change the size of the picture.
    EXPECT_EQ(QApplication::clipboard()->pixmap().size(), picture.size());
}
