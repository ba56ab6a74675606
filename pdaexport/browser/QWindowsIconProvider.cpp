#include "pdaexport/browser/QWindowsIconProvider.h"

#include <QApplication>
#include <QMimeDatabase>
#include <QStyle>

namespace QtDirectoryBrowserNamespace {

QIcon QWindowsIconProvider::shellIcon(const QString &path, bool useAttributes,
                                      bool isDirectory) const
{
    if (!useAttributes)
        return icon(QFileInfo(path));
    if (isDirectory)
        return icon(Folder);
    const QMimeType kind = QMimeDatabase().mimeTypeForFile(path, QMimeDatabase::MatchExtension);
    return QIcon::fromTheme(kind.iconName(), icon(File));
}

QIcon QWindowsIconProvider::shellOpenIcon(const QString &path, bool useAttributes,
                                          bool isDirectory) const
{
    if (useAttributes ? isDirectory : QFileInfo(path).isDir())
        return QApplication::style()->standardIcon(QStyle::SP_DirOpenIcon);
    return shellIcon(path, useAttributes, isDirectory);
}

} // namespace QtDirectoryBrowserNamespace
