/*
 * Asks for the name of a file to write and, if something exists there, whether to replace it. The
 * file dialog runs in a loop: an unused name is returned at once, Yes returns a used one, No opens
 * the dialog again with that name, and Cancel at either step gives a default result.
 */
#include "HalcyonGui/widgets/FileDialogs.h"

#include "HalcyonGui/widgets/GuiFunctions.h"

#include <QFileDialog>
#include <QMessageBox>

int askToReplace(QWidget *parent, const QString &question, const QString &caption)
{
    return QMessageBox::information(
        parent, caption.isEmpty() ? QObject::tr("Rückfrage") : caption,
        question.isEmpty() ? QObject::tr("Eine Datei mit diesem Namen existiert bereits.\nWollen "
                                         "Sie diese wirklich überschreiben?")
                           : question,
        QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, QMessageBox::Yes);
}

FileToWrite askForFileToWrite(QWidget *parent, const QString &caption, const QString &folder,
                              const QString &proposal, const std::vector<FileType> &types,
                              const QString &question, const QString &questionCaption)
{
    QStringList filters;
    for (const FileType &type : types)
        filters += type.filter;

    QFileDialog dialog(parent, caption, folder);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setOption(QFileDialog::DontConfirmOverwrite); // the extension is still to come
    dialog.setNameFilters(filters);
    dialog.selectFile(proposal);

    while (dialog.exec() == QDialog::Accepted && !dialog.selectedFiles().isEmpty()) {
        // A filter that is not in the list gives -1, which becomes type 0; so there must be at
        // least one type.
        FileToWrite file{dialog.selectedFiles().first(),
                         std::max(0, filters.indexOf(dialog.selectedNameFilter()))};
        const FileType &type = types[file.type];
        addFileExtension(file.fileName, type.extension);
        // One name can stand for several files; a single one that exists is enough to ask.
        const QStringList targets =
            type.targetsOf ? type.targetsOf(file.fileName) : QStringList(file.fileName);
        if (std::none_of(targets.begin(), targets.end(), qOverload<const QString &>(QFile::exists)))
            return file;

        const int answer = askToReplace(parent, question, questionCaption);
        if (answer == QMessageBox::Yes)
            return file;
        // Escape counts as Cancel here and ends the loop.
        if (answer != QMessageBox::No)
            break;
        dialog.selectFile(file.fileName);
    }
    return {};
}
