#pragma once

#include <QFileDialog>
#include <QStringList>
#include <functional>
#include <vector>

/// Appends the extension (".lft") unless the name ends with it in any letter case.
void addFileExtension(QString &fileName, const QString &extension);

/// The toolkit's dialog, in which sizes and times of the files are shown whole.
class FileDialog : public QFileDialog
{
public:
    FileDialog(QWidget *parent, const QString &caption, const QString &folder);

protected:
    void hideEvent(QHideEvent *event) override;
};

/// Has a dialog that opens files show those of \a filters, "GPX (*.gpx);;Alle (*)", in any letter
/// case: the desktop's own dialog heeds it.
void setFiltersToOpen(QFileDialog &dialog, const QString &filters);

/// Asks for a file to open, beginning with \a proposal in \a folder. Empty when the user has
/// cancelled.
QString askForFileToOpen(QWidget *parent, const QString &caption, const QString &folder,
                         const QString &filters, const QString &proposal = {});

/// A filter of a file dialog, and the extension that a name gets when it is chosen.
struct FileType
{
    QString filter;    ///< "JPEG-Image (*.jpg)"
    QString extension; ///< ".jpg"
    /// The files that are written for a chosen name, where that is not the name itself.
    std::function<QStringList(const QString &)> targetsOf = {};
};

struct FileToWrite
{
    QString fileName; ///< with its extension; empty when the user has cancelled
    int type = 0;     ///< index of the chosen one
};

/// Asks for the name of a file to write, beginning with \a proposal in \a folder. An existing file
/// is only named when the user has agreed to replace it; after "No" he is asked for another name.
/// \a question and \a questionCaption take the place of the usual ones.
FileToWrite askForFileToWrite(QWidget *parent, const QString &caption, const QString &folder,
                              const QString &proposal, const std::vector<FileType> &types,
                              const QString &question = {}, const QString &questionCaption = {});

// Its parts, for a dialog of another kind.

/// True, and the user knows, when a name is too long to write a file under it.
bool refuseLongName(QWidget *parent, const QString &fileName);
/// QMessageBox::Yes, No or Cancel.
int askToReplace(QWidget *parent, const QString &question = {}, const QString &caption = {});
