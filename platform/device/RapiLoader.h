#pragma once

#include "platform/SafeFile.h"
#include "platform/device/DeviceLink.h"

#include <QFile>
#include <QStringList>
#include <memory>

/// The one connection to a device, and the operations on its files. Without a connection each of
/// them fails; none shows a message. What was begun for one device never reaches another: a closed
/// connection opens to the same device again, until another is looked for. GUI thread only.
class RapiLoader
{
public:
    enum Attribute : quint32 { Directory = 0x10, Normal = 0x80, Unknown = 0xFFFFFFFF };

    static RapiLoader *instance();

    /// Connects to the device that is there now; while a DeviceHold lives, to the one found last.
    bool searchDevice();
    /// Grows with every other device that a search has found, or other cards in it.
    int deviceNumber() const { return m_deviceNumber; }

    bool CeRapiInitEx(); ///< to the device found last
    void CeRapiUninit() { m_isConnected = false; }
    const DeviceLink *link() const; ///< null without a connection, and when the device has gone

    std::optional<std::vector<DeviceLink::Entry>> CeFindAllFiles(const QString &folder,
                                                                 bool foldersOnly) const;
    Attribute CeGetFileAttributes(const QString &path) const;
    bool CeCreateDirectory(const QString &path) const; ///< one level
    bool CeDeleteFile(const QString &path) const;

    /// Both null when it fails. A new file takes the place of an older one with its commit().
    std::unique_ptr<QFile> CeOpenFile(const QString &path) const;
    std::unique_ptr<SafeFile> CeCreateFile(const QString &path) const;

    QString localPath(const QString &path) const; ///< as DeviceLink tells it

private:
    friend class DeviceHold;
    RapiLoader() = default;

    std::optional<DeviceLink> m_link; ///< found last
    bool m_isConnected = false;
    int m_deviceNumber = 0, m_holds = 0;
};

/// While it lives no other device is looked for: a long transfer may lose its device and go on when
/// it is back.
class DeviceHold
{
public:
    DeviceHold() { ++RapiLoader::instance()->m_holds; }
    ~DeviceHold() { --RapiLoader::instance()->m_holds; }
    Q_DISABLE_COPY(DeviceHold)
};

/// Whether there is a connection afterwards. One is only made with \a connect, and only to the
/// device found last.
bool rapiInit(bool connect);
void rapiUninit();
/// The same for whoever begins something new with a device, such as a window that opens: it may be
/// another one than before.
bool rapiSearch();

/// Questions about the device. Each makes the connection that it needs.
class RapiDeviceInfo
{
public:
    RapiDeviceInfo();

    /// In bytes; they stay as they were when it fails.
    bool queryFreeSpace(const QString &path, qint64 &freeToCaller, qint64 &totalBytes,
                        qint64 &totalFree) const;
    bool fileExists(const QString &path) const; ///< closes the connection
    /// The navigator's folder "Maps" or "Tracks": on the card, or else below the card's "App",
    /// where it need not exist. Closes the connection.
    QString navigatorFolder(const QString &name) const;

    QStringList storageCards; ///< each like "\Storage Card\"
};

/// Connects, and makes the last level of \a folder unless it is there.
bool ensureDeviceFolder(const QString &folder);

QString formatStorageSize(quint64 bytes); ///< " 1.50 MB"
