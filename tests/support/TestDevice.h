#pragma once

#include "platform/device/RapiLoader.h"

#include <QDir>
#include <QDirIterator>
#include <QTemporaryDir>

/// A device with a storage card, a folder of the PC and an empty temporary folder. Files are named
/// "device/Storage Card/...", "pc/..." and "temp/...".
class TestDevice
{
public:
    TestDevice()
    {
        for (const char *folder : {"device/Storage Card", "pc", "temp"})
            makeFolder(folder);
        qputenv("AEROLUX_DEVICE", QFile::encodeName(path("device")));
        qputenv("AEROLUX_TEMP", QFile::encodeName(path("temp")));
        rapiUninit();
    }
    ~TestDevice()
    {
        qunsetenv("AEROLUX_DEVICE");
        qunsetenv("AEROLUX_TEMP");
    }

    void pullOut() { QDir().rename(path("device"), path("away")); }
    void plugIn() { QDir().rename(path("away"), path("device")); }
    /// With another device in the PC, which a search would find now.
    void pullOutAndPlugIn(const QString &other)
    {
        pullOut();
        makeFolder(other + "/Storage Card");
        qputenv("AEROLUX_DEVICE", QFile::encodeName(path(other)));
    }

    QString path(const QString &name) const { return m_dir.filePath(name); }
    void makeFolder(const QString &name) const { QDir().mkpath(path(name)); }
    void put(const QString &name, const QByteArray &bytes) const
    {
        QFile file(path(name));
        if (!QFileInfo(file).dir().mkpath(".") || !file.open(QIODevice::WriteOnly))
            qFatal("%s can't be written.", qPrintable(name));
        file.write(bytes);
    }
    QByteArray content(const QString &name) const
    {
        QFile file(path(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : "(missing)";
    }
    /// All files and all hidden folders, sorted, between "|".
    std::string files() const
    {
        QStringList names;
        QDirIterator entry(m_dir.path(), QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot,
                           QDirIterator::Subdirectories);
        while (entry.hasNext()) {
            const QFileInfo found(entry.next());
            if (found.isFile() || found.isHidden())
                names << QDir(m_dir.path()).relativeFilePath(found.filePath());
        }
        names.sort();
        return names.join('|').toStdString();
    }

private:
    QTemporaryDir m_dir;
};
