#include "HalcyonGui/main/help/HelpFiles.h"

#include "core/ConfigManager.h"
#include "core/Messages.h"
#include "platform/OpenDocument.h"
#include "platform/QtPaths.h"

#include <QFileInfo>
#include <QStandardPaths>

namespace {

struct Help
{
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

} // namespace

QString localizedHelpFile(const QString &entry)
{
    const ConfigManager &settings = *ConfigManager::instance();
    if (entry == "hlp" || settings.getTranslationCount() < 2)
        return entry;
    return entry + '_' + settings.getLanguageCode() + ".chm";
}

void showHelp(const QString &file)
{
    const QFileInfo help(resolvePath(file));
    if (help.isFile() && startViewer(help.absoluteFilePath()))
        return;
    if (openDocument(help.absolutePath() + '/' + help.completeBaseName() + ".html"))
        return;
    const QString reason =
        help.isFile() ? Help::tr("Zum Anzeigen von \"%1\" wird xchm oder kchmviewer benötigt.")
                      : Help::tr("Die Hilfe \"%1\" konnte nicht geöffnet werden.");
    tellUser(Help::tr("Hilfe"), reason.arg(file));
}
