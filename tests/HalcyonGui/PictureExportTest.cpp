#include "HalcyonGui/PictureExport.h"

#include <QAbstractButton>
#include <QApplication>
#include <QClipboard>
#include <QDir>
#include <QFileDialog>
#include <QLineEdit>
#include <QMessageBox>
#include <QTemporaryDir>
#include <QTimer>
#include <gtest/gtest.h>

/// Saves a picture while a user answers the dialogs.
struct PictureExportTest : testing::Test
{
    QTemporaryDir dir;
    QString folderBefore = QDir::currentPath();
    QStringList questions; ///< what the message boxes said
    QStringList proposals; ///< what the file dialogs proposed
    QImage picture{64, 64, QImage::Format_RGB32};

    void SetUp() override
    {
        QDir::setCurrent(dir.path());
        picture.fill(Qt::green);
    }
    void TearDown() override { QDir::setCurrent(folderBefore); }

    /// What the user does with the next dialog.
    struct Answer
    {
        QString fileName; ///< empty: a message box, or cancel
        QString filter;
        QMessageBox::StandardButton button = QMessageBox::NoButton;
    };
    void answer(std::vector<Answer> answers)
    {
        if (answers.empty())
            return;
        QTimer::singleShot(0, [this, answers] {
            const Answer &next = answers.front();
            answer({answers.begin() + 1, answers.end()});
            QWidget *dialog = QApplication::activeModalWidget();
            if (auto *box = qobject_cast<QMessageBox *>(dialog)) {
                questions += box->text();
                box->button(next.button)->click();
            } else if (auto *files = qobject_cast<QFileDialog *>(dialog)) {
                proposals += QFileInfo(files->selectedFiles().value(0)).fileName();
                if (next.fileName.isEmpty())
                    return files->reject();
                if (!next.filter.isEmpty())
                    files->selectNameFilter(next.filter);
                files->findChild<QLineEdit *>()->setText(next.fileName);
                static_cast<QDialog *>(files)->accept();
            }
        });
    }
    QStringList files() const { return QDir().entryList(QDir::Files); }
};

const QString bitmap = "Windows Bitmap (*.bmp)", jpeg = "JPEG-Image (*.jpg)";

TEST_F(PictureExportTest, theFilterDecidesFormatAndEnding)
{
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
        answer({{c.typed, c.filter}});
        pictures.save();
        QFile file(c.file);
        ASSERT_TRUE(file.open(QIODevice::ReadOnly));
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
    answer({{"alt", bitmap}, {{}, {}, QMessageBox::Cancel}});
    pictures.save();
    EXPECT_EQ(QFileInfo("alt.bmp").size(), 3);

    answer({{"alt", bitmap}, {{}, {}, QMessageBox::No}, {"neu", bitmap}});
    pictures.save();
    EXPECT_EQ(QFileInfo("alt.bmp").size(), 3);
    EXPECT_EQ(files(), QStringList({"alt.bmp", "neu.bmp"}));

    answer({{"alt", bitmap}, {{}, {}, QMessageBox::Yes}});
    pictures.save();
    EXPECT_GT(QFileInfo("alt.bmp").size(), 3);
    EXPECT_EQ(questions.size(), 3);

    answer({{}});
    pictures.save();
    EXPECT_EQ(proposals, QStringList({"Karte2D", "Karte2D", "alt.bmp", "neu", "alt"}));
}

TEST_F(PictureExportTest, withoutAPictureNothingIsSavedOrCopied)
{
    QApplication::clipboard()->setText("before");
    PictureExport pictures(nullptr, "Karte2D", ImageCaption::Product, [] { return QImage(); });
    pictures.copy();
    EXPECT_EQ(QApplication::clipboard()->text(), "before");
    answer({{"karte", bitmap}});
    pictures.save();
    EXPECT_EQ(files(), QStringList());
}

TEST_F(PictureExportTest, aFileThatCanNotBeWrittenIsReported)
{
    PictureExport pictures(nullptr, "Karte2D", ImageCaption::Product, [&] { return picture; });
    ASSERT_TRUE(QDir().mkdir("ordner.bmp"));
    answer({{"ordner.bmp/fehlt/karte", bitmap}, {{}, {}, QMessageBox::Ok}});
    pictures.save();
    EXPECT_EQ(questions, QStringList("Datei konnte nicht gespeichert werden!"));
}

TEST_F(PictureExportTest, theClipboardGetsTheCaptionedPicture)
{
    PictureExport pictures(nullptr, "Karte2D", ImageCaption::Product, [&] { return picture; });
    pictures.copy();
    EXPECT_EQ(QApplication::clipboard()->pixmap().size(), picture.size());
}
