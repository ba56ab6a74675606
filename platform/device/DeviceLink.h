#pragma once

#include <QDateTime>
#include <QString>
#include <map>
#include <optional>
#include <vector>

/// A PDA or navigation device that is mounted as a folder. Paths on the device begin with "\",
/// take "\" between their names, and are found whatever their letter case.
class DeviceLink
{
public:
    struct Entry
    {
        QString name;
        bool isFolder = false, isReadOnly = false, isHidden = false;
        qint64 size = 0;
        QDateTime created, modified, read;
    };
    struct Space
    {
        qint64 available = 0, total = 0, free = 0; ///< bytes
    };

    static constexpr int maxPathLength = 259;
    /// The install value that names the device's folder.
    static constexpr const char *settingKey = "SOFTWARE\\Orbiscape\\Device";
    static constexpr const char *settingName = "FOLDER";

    /// The device in the folder that AEROLUX_DEVICE or else the install value names. Without
    /// either it is a removable volume, one with the navigator on it first, and of several the
    /// \a last one.
    static std::optional<DeviceLink> find(const std::optional<DeviceLink> &last);

    /// False once its disk has been pulled out, whatever lies in its place, and true when it is
    /// back. Ask before each use: the other operations go to the folder as it is.
    bool isPresent() const;
    bool operator==(const DeviceLink &other) const
    {
        return m_disks == other.m_disks && m_isCardAlone == other.m_isCardAlone;
    }

    /// Where \a path lies among the PC's files, existing or not. Empty for a path that is too long
    /// or would lead out of the device.
    QString localPath(const QString &path) const;
    std::optional<std::vector<Entry>> list(const QString &folder) const;
    std::optional<Space> space(const QString &folder) const;
    QStringList storageCards() const; ///< each like "\Storage Card\"

private:
    explicit DeviceLink(const QString &folder);
    bool isAboveTheCard(const QString &path) const;
    bool isOtherDisk(const QString &path) const;

    QString m_folder;
    /// What tells the folder's disk, and each card that is mounted in it, from any other; by their
    /// paths.
    std::map<QString, QString> m_disks;
    /// A card reader shows the storage card alone, and so do many devices: the folder is then
    /// "\Storage Card", and the device's root holds nothing else.
    bool m_isCardAlone;
};

/// With one "\" between them.
QString joinDevicePath(const QString &folder, const QString &name);
