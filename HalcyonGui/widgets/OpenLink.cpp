#include "HalcyonGui/widgets/OpenLink.h"

#include "core/ConfigManager.h"
#include "platform/OpenDocument.h"
#include "platform/QtPaths.h"

#include <QFileInfo>
#include <QProcess>
#include <QStandardPaths>

namespace {

/// \a viewer is the path of a program, blanks and all, or a command with options.
bool openInViewer(const QString &viewer, const QString &link)
{
    QStringList words =
        QFileInfo(viewer).isFile() ? QStringList{viewer} : QProcess::splitCommand(viewer);
    if (words.isEmpty())
        return false;
    const QString name = words.takeFirst();
    const QString program = name.contains('/') ? name : QStandardPaths::findExecutable(name);
    const bool looksLikeOption = link.startsWith('-') || link.startsWith('+');
    return startProgram(program, words << (looksLikeOption ? "./" + link : link));
}

} // namespace

bool openLink(const QString &link)
{
    const QString target = link.trimmed();
    if (target.isEmpty())
        return false;
    const QString viewer = ConfigManager::instance()->picViewer.trimmed();
    if (!viewer.isEmpty()) {
        const QString file = resolvePath(target); // the viewer knows no backslashes
        return openInViewer(viewer, QFileInfo::exists(file) ? file : target);
    }
    return openDocument(target)
           || (target.startsWith("www.", Qt::CaseInsensitive) && openDocument("http://" + target));
}
