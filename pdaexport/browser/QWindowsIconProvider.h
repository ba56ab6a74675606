#pragma once

#include <QFileIconProvider>

namespace QtDirectoryBrowserNamespace {

/// The icons that the desktop has for folders and files.
class QWindowsIconProvider : public QFileIconProvider
{
public:
    QIcon pixmap(const QFileInfo &info) const { return shellIcon(info.filePath(), false, false); }
    QIcon openFolderPixmap(const QFileInfo &info) const
    {
        return shellOpenIcon(info.filePath(), false, false);
    }

    /// With \a useAttributes the name and \a isDirectory decide, and no disk is asked.
    QIcon shellIcon(const QString &path, bool useAttributes, bool isDirectory) const;
    QIcon shellOpenIcon(const QString &path, bool useAttributes, bool isDirectory) const;
};

} // namespace QtDirectoryBrowserNamespace
