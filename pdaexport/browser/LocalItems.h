#pragma once

#include "pdaexport/browser/QtDirectoryBrowserItem.h"

#include <QFileInfo>

// The rows for the PC's files. Whoever makes one adds it to the view or to its parent.

/// What all of them share.
class QtDirectoryBrowserLocalItem : public QtDirectoryBrowserItem
{
public:
    QString path() const override { return m_info.absoluteFilePath(); }
    void markAllStale() override;
    /// Hidden folders are not listed, but one that is asked for by its name is shown from then on.
    QtDirectoryBrowserItem *findEntry(const QString &name) override;

protected:
    QtDirectoryBrowserLocalItem(QtDirectoryBrowser *view, const QString &path);
    QtDirectoryBrowserLocalItem(QtDirectoryBrowserItem *parent, Kind kind, const QFileInfo &info);

    QString nameText() const override;
    QString createdText() const override;
    QString modifiedText() const override;
    QString readText() const override;
    QString ownerText() const override { return m_info.owner(); }
    QString groupText() const override { return m_info.group(); }
    QString flagsText() const override;
    QIcon makeIcon(bool open) const override;
    void readChildren() override;

    const QFileInfo &fileInfo() const { return m_info; }

private:
    QFileInfo m_info;
};

/// A volume or another start path, at the top level.
class QtDirectoryBrowserItemDevice : public QtDirectoryBrowserLocalItem
{
public:
    QtDirectoryBrowserItemDevice(QtDirectoryBrowser *view, const QString &path)
        : QtDirectoryBrowserLocalItem(view, path)
    {
    }

protected:
    QString typeText() const override { return "Laufwerk"; }
    QString createdText() const override { return {}; }
    QString modifiedText() const override { return {}; }
    QString readText() const override { return {}; }
    QString flagsText() const override { return {}; }
    QIcon makeIcon(bool open) const override;
};

class QtDirectoryBrowserItemDirectory : public QtDirectoryBrowserLocalItem
{
public:
    QtDirectoryBrowserItemDirectory(QtDirectoryBrowserItem *parent, const QFileInfo &info);

protected:
    QString typeText() const override { return "Verzeichnis"; }
};

/// A file or a symbolic link.
class QtDirectoryBrowserItemFile : public QtDirectoryBrowserLocalItem
{
public:
    QtDirectoryBrowserItemFile(QtDirectoryBrowserItem *parent, const QFileInfo &info)
        : QtDirectoryBrowserLocalItem(parent, File, info)
    {
    }

protected:
    QString sizeText() const override;
    QString typeText() const override;
};
