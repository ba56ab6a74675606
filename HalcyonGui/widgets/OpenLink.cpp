#include "HalcyonGui/widgets/OpenLink.h"

#include "HalcyonGui/widgets/AskAboutFiles.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "platform/OpenDocument.h"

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

/// "www.example.org" is an address, unless there is a file of that name.
QString withScheme(const QString &link)
{
    const bool isAddress =
        link.startsWith("www.", Qt::CaseInsensitive) && localDocument(link).isEmpty();
    return isAddress ? "http://" + link : link;
}

bool open(const QString &target, const QString &viewer)
{
    if (!viewer.isEmpty()) {
        const QString file = localDocument(target);
        return openInViewer(viewer, file.isEmpty() ? linkToPassOn(target) : file);
    }
    return openDocument(target);
}

/// Only a viewer gets what openDocument() refuses, such as the address of another program.
bool mayDoHarm(const QString &target, const QString &viewer)
{
    const OpeningRisk risk = riskOfOpening(target);
    const bool leadsSomewhere =
        !localDocument(target).isEmpty() || target.indexOf(':') > 1; // "C:" is a drive
    return risk == OpeningRisk::Unknown
           || (risk == OpeningRisk::Refused && !viewer.isEmpty() && leadsSomewhere);
}

bool askToOpen(QWidget *parent, const QString &target)
{
    const QString file = localDocument(target);
    return askAboutFiles(
        parent,
        QCoreApplication::translate(
            "ObjectPage", "Das Programm, das diese Datei öffnet, führt möglicherweise aus, was in "
                          "ihr steht. Öffnen Sie sie nur, wenn Sie wissen, von wem sie stammt.\n"
                          "Wollen Sie die Datei öffnen?"),
        {file.isEmpty() ? target : file});
}

} // namespace

void openLink(QWidget *parent, const QString &link, const QString &viewer)
{
    // A file's name may begin or end with a blank.
    const QString target = localDocument(link).isEmpty() ? withScheme(link.trimmed()) : link;
    const QString program = viewer.trimmed();
    if (mayDoHarm(target, program) && !askToOpen(parent, target))
        return;
    beginWaitCursor();
    const bool isOpen = !target.isEmpty() && open(target, program);
    endWaitCursor();
    if (!isOpen) {
        QMessageBox::warning(parent,
                             QCoreApplication::translate("ObjectPage", "Verknüpfung öffnen"),
                             QCoreApplication::translate(
                                 "ObjectPage", "Die Verknüpfung konnte nicht geöffnet werden!"));
    }
}
