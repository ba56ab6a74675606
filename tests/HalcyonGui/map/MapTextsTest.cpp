/*
 * Installs a translator that answers with the context it is asked for, then reads the same label
 * in both map windows to see that each looks up its text under its own context.
 */
#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"
#include "tests/support/Panel.h"
#include "tests/support/map/MainWindow.h"

#include <QLabel>
#include <QTranslator>
#include <gtest/gtest.h>

TEST(MapTextsTest, eachMapWindowHasItsOwnTranslations)
{
    struct : QTranslator
    {
        // Without loaded data the base class would report itself empty.
        bool isEmpty() const override { return false; }
        QString translate(const char *context, const char *text, const char *, int) const override
        {
            return text == QByteArray("Lade Daten") ? context : QString();
        }
    } contextNames;
    QCoreApplication::installTranslator(&contextNames);

    const MainWindow program;
    EXPECT_EQ(Panel{*program.window.getWin2D()}.get<QLabel>("DataLoading").text(), "Win2D");
    EXPECT_EQ(Panel{*program.window.getWin3D()}.get<QLabel>("DataLoading").text(), "Win3D");
}
