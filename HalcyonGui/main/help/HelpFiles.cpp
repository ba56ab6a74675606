/*
 * Finds the help file for an entry and shows it by the first means that works. showHelp() tries
 * the external viewers, then an HTML page in a window of its own, and at last tells the user why
 * neither was possible.
 */
#include "HalcyonGui/main/help/HelpFiles.h"

#include "core/ConfigManager.h"
#include "core/Messages.h"
#include "platform/OpenDocument.h"
#include "platform/QtPaths.h"

#include <QFileInfo>
#include <QPointer>
#include <QStandardPaths>
#include <QTextBrowser>

namespace {

struct Help
{
    // Gives the free functions here a translation context.
    Q_DECLARE_TR_FUNCTIONS(Help)
};

bool startViewer(const QString &path)
{
    for (const char *viewer : {"xchm", "kchmviewer"}) {
        if (startProgram(QStandardPaths::findExecutable(viewer), {path}))
            return true;
    }
    return false;
}

/// One window serves all pages: not every computer has a web browser.
bool showPage(const QString &path)
{
    if (!QFileInfo(path).isFile())
        return false;
    // The window deletes itself on closing. QPointer turns null then, so the next page gets a new
    // window instead of a dangling pointer.
    static QPointer<QTextBrowser> window;
    if (!window) {
        window = new QTextBrowser;
        window->setAttribute(Qt::WA_DeleteOnClose);
        window->document()->setDocumentMargin(16);
        window->resize(770, 560);
    }
    window->setSource(QUrl::fromLocalFile(path));
    // The title is that of the page just loaded, so setSource() has to come first.
    window->setWindowTitle(window->documentTitle());
    window->showNormal();
    window->raise();
    return true;
}

} // namespace

QString localizedHelpFile(const QString &entry)
{
    const ConfigManager &settings = *ConfigManager::instance();
    if (entry == "hlp" || settings.getTranslationCount() < 2)
        return entry;
    // With the language code "de", "manual" becomes "manual_de.chm".
    return entry + '_' + settings.getLanguageCode() + ".chm";
}

void showHelp(const QString &file)
{
    const QFileInfo help(resolvePath(file));
    if (help.isFile() && startViewer(help.absoluteFilePath()))
        return;
    // completeBaseName() drops only the last suffix: "map.v2.chm" leads to "map.v2.html" in the
    // same folder.
    if (showPage(resolvePath(help.absolutePath() + '/' + help.completeBaseName() + ".html")))
        return;
    // If the file exists, it was a viewer that was lacking; otherwise the file itself.
    const QString reason =
        help.isFile() ? Help::tr("Zum Anzeigen von \"%1\" wird xchm oder kchmviewer benötigt.")
                      : Help::tr("Die Hilfe \"%1\" konnte nicht geöffnet werden.");
    tellUser(Help::tr("Hilfe"), reason.arg(file));
}
