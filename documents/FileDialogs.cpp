#include "documents/FileDialogs.h"

#include "documents/Letters.h"
#include "platform/ReplaceFile.h"

#include <QAbstractButton>
#include <QHeaderView>
#include <QMessageBox>
#include <QTreeView>

void addFileExtension(QString &fileName, const QString &extension)
{
    if (!fileName.endsWith(extension, Qt::CaseInsensitive))
        fileName += extension;
}

FileDialog::FileDialog(QWidget *parent, const QString &caption, const QString &folder)
    : QFileDialog(parent, caption, folder)
{
    resize(forLetters(QSize(640, 440)));
    if (const auto *files = findChild<QTreeView *>("treeView")) { // not in the desktop's own
        files->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
        files->header()->setSectionResizeMode(0, QHeaderView::Stretch);
    }
}

/// When it asks again, it is where the user had it.
void FileDialog::hideEvent(QHideEvent *event)
{
    QFileDialog::hideEvent(event);
    move(pos());
}

void setFiltersToOpen(QFileDialog &dialog, const QString &filters)
{
    QStringList widened;
    for (const QString &filter : filters.split(";;")) {
        const QString given = filter.mid(filter.lastIndexOf('(') + 1);
        QString patterns;
        for (const QChar c : given) {
            if (c.isLetter())
                patterns += QString("[%1%2]").arg(c.toLower()).arg(c.toUpper());
            else if (c != ')')
                patterns += c;
        }
        widened += filter + " (" + patterns + ')';
    }
    dialog.setOption(QFileDialog::HideNameFilterDetails); // the last brackets, with these patterns
    dialog.setNameFilters(widened);
}

QString askForFileToOpen(QWidget *parent, const QString &caption, const QString &folder,
                         const QString &filters, const QString &proposal)
{
    FileDialog dialog(parent, caption, folder);
    setFiltersToOpen(dialog, filters);
    dialog.setFileMode(QFileDialog::ExistingFile);
    dialog.selectFile(proposal);
    return dialog.exec() == QDialog::Accepted ? dialog.selectedFiles().value(0) : QString();
}

bool refuseLongName(QWidget *parent, const QString &fileName)
{
    if (hasUsableName(fileName))
        return false;
    QMessageBox::warning(
        parent, QObject::tr("Speichern"),
        QObject::tr("Der Dateiname ist zu lang.\nBitte wählen Sie einen kürzeren."));
    return true;
}

int askToReplace(QWidget *parent, const QString &question, const QString &caption)
{
    QMessageBox box(
        QMessageBox::Information, caption.isEmpty() ? QObject::tr("Rückfrage") : caption,
        question.isEmpty() ? QObject::tr("Eine Datei mit diesem Namen existiert bereits.\nWollen "
                                         "Sie diese wirklich überschreiben?")
                           : question,
        QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, parent);
    // The plug-in's host may have loaded no translation of the toolkit's words.
    box.button(QMessageBox::Yes)->setText(QObject::tr("&Ja"));
    box.button(QMessageBox::No)->setText(QObject::tr("&Nein"));
    box.button(QMessageBox::Cancel)->setText(QObject::tr("Abbrechen"));
    box.setDefaultButton(QMessageBox::Yes);
    return box.exec();
}

FileToWrite askForFileToWrite(QWidget *parent, const QString &caption, const QString &folder,
                              const QString &proposal, const std::vector<FileType> &types,
                              const QString &question, const QString &questionCaption)
{
    QStringList filters;
    for (const FileType &type : types)
        filters += type.filter;

    FileDialog dialog(parent, caption, folder);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setOption(QFileDialog::DontConfirmOverwrite); // the extension is still to come
    dialog.setNameFilters(filters);
    dialog.selectFile(proposal);

    while (dialog.exec() == QDialog::Accepted && !dialog.selectedFiles().isEmpty()) {
        FileToWrite file{dialog.selectedFiles().first(),
                         std::max(0, filters.indexOf(dialog.selectedNameFilter()))};
        const FileType &type = types[file.type];
        addFileExtension(file.fileName, type.extension);
        const QStringList targets =
            type.targetsOf ? type.targetsOf(file.fileName) : QStringList(file.fileName);
        dialog.selectFile(file.fileName);
        if (std::any_of(targets.begin(), targets.end(),
                        [&](const QString &target) { return refuseLongName(parent, target); }))
            continue;
        if (std::none_of(targets.begin(), targets.end(), qOverload<const QString &>(QFile::exists)))
            return file;

        const int answer = askToReplace(parent, question, questionCaption);
        if (answer == QMessageBox::Yes)
            return file;
        if (answer != QMessageBox::No)
            break;
    }
    return {};
}
