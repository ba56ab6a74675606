/*
 * Builds the text editor dialog and the six edit pages and checks what shows only at run time:
 * connections that resolve, a minimum size within 300 by 390, and a Tab order that meets the name
 * before the lock button.
 */
#include "HalcyonGui/pages/WinAnnotationsPOI.h"
#include "HalcyonGui/pages/WinMarkerPOI.h"
#include "HalcyonGui/pages/WinNewPath.h"
#include "HalcyonGui/pages/WinPicPOI.h"
#include "HalcyonGui/pages/WinPolygon.h"
#include "HalcyonGui/pages/WinTextEditorDialog.h"
#include "HalcyonGui/pages/WinTextPOI.h"
#include "tests/HalcyonGui/pages/Pages.h"

using FormsTest = Pages;

TEST_F(FormsTest, everyConnectionFindsItsSlotAndEveryPageFitsTheDock)
{
    // Qt reports a failed connection merely as a message, so the handler must be in place while
    // the forms are constructed. The previous one returns straight after.
    const auto handler =
        qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &text) {
            EXPECT_FALSE(text.contains("connect")) << text.toStdString();
        });
    QWidget dock;
    const WinTextEditorDialog editor;
    const ObjectPage *pages[] = {new WinNewPath(&dock),   new WinPolygon(&dock),
                                 new WinTextPOI(&dock),   new WinPicPOI(&dock),
                                 new WinMarkerPOI(&dock), new WinAnnotationsPOI(&dock)};
    qInstallMessageHandler(handler);

    for (const ObjectPage *page : pages) {
        SCOPED_TRACE(page->metaObject()->className());
        EXPECT_LE(page->minimumSizeHint().width(), 300);
        EXPECT_LE(page->minimumSizeHint().height(), 390);

        QStringList reached; // with Tab
        // The focus chain is a ring, so the walk ends back at the page.
        for (const QWidget *next = page->nextInFocusChain(); next != page;
             next = next->nextInFocusChain())
            reached += next->objectName();
        EXPECT_LT(reached.indexOf("nameLineEdit"), reached.indexOf("lockButton"));
    }
}
