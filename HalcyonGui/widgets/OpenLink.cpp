#include "HalcyonGui/widgets/OpenLink.h"

#include "HalcyonGui/widgets/GuiFunctions.h"
#include "platform/OpenDocument.h"
#include "platform/QtPaths.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QMessageBox>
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

bool open(const QString &target, const QString &viewer)
{
    if (target.isEmpty())
        return false;
    if (!viewer.isEmpty()) {
        const QString file = resolvePath(target); // the viewer knows no backslashes
        return openInViewer(viewer, QFileInfo::exists(file) ? file : target);
    }
    return openDocument(target)
           || (target.startsWith("www.", Qt::CaseInsensitive) && openDocument("http://" + target));
}

} // namespace

void openLink(QWidget *parent, const QString &link, const QString &viewer)
{
    beginWaitCursor();
    const bool isOpen = open(link.trimmed(), viewer.trimmed());
    endWaitCursor();
    if (!isOpen) {
        QMessageBox::warning(parent,
                             QCoreApplication::translate("ObjectPage", "Verknüpfung öffnen"),
                             QCoreApplication::translate(
                                 "ObjectPage", "Die Verknüpfung konnte nicht geöffnet werden!"));
    }
}
