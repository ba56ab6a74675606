#pragma once

#include "pdaexport/browser/QtDirectoryBrowserItem.h"
#include "platform/device/DeviceLink.h"

// The rows for the device's files. Whoever makes one adds it to the view or to its parent.

/// What all of them share. Without a connection a folder is empty.
class QtDirectoryBrowserRapiItem : public QtDirectoryBrowserItem
{
public:
    QString path() const override { return m_devicePath; }

protected:
    QtDirectoryBrowserRapiItem(QtDirectoryBrowser *view, const QString &name, const QString &path);
    QtDirectoryBrowserRapiItem(QtDirectoryBrowserItem *parent, Kind kind,
                               const DeviceLink::Entry &entry);

    QString createdText() const override;
    QString modifiedText() const override;
    QString readText() const override;
    QString flagsText() const override;
    QIcon makeIcon(bool open) const override;
    void readChildren() override;

    const DeviceLink::Entry &entry() const { return m_entry; }

private:
    QString m_devicePath;
    DeviceLink::Entry m_entry;
};

/// At the top level: the device's root under the label \a name, or the folder whose path that is.
class QtDirectoryBrowserItemRapiDevice : public QtDirectoryBrowserRapiItem
{
public:
    QtDirectoryBrowserItemRapiDevice(QtDirectoryBrowser *view, const QString &name);

protected:
    QString typeText() const override { return "Gerät"; }
    QIcon makeIcon(bool) const override { return QIcon(":/icons/handheld.svg"); }
};

class QtDirectoryBrowserItemRapiDirectory : public QtDirectoryBrowserRapiItem
{
public:
    QtDirectoryBrowserItemRapiDirectory(QtDirectoryBrowserItem *parent,
                                        const DeviceLink::Entry &entry)
        : QtDirectoryBrowserRapiItem(parent, RapiDirectory, entry)
    {
    }

protected:
    QString typeText() const override { return "Verzeichnis"; }
};

class QtDirectoryBrowserItemRapiFile : public QtDirectoryBrowserRapiItem
{
public:
    QtDirectoryBrowserItemRapiFile(QtDirectoryBrowserItem *parent, const DeviceLink::Entry &entry)
        : QtDirectoryBrowserRapiItem(parent, RapiFile, entry)
    {
    }

protected:
    QString sizeText() const override { return formatSize(entry().size); }
    QString typeText() const override { return "Datei"; }
};
