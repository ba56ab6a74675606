#pragma once

#include "training/courses/SLCameraPositions.h"
#include "training/courses/SLStudioModusConfig.h"

#include <QFont>
#include <QMap>
#include <array>

class QDomDocument;
class QDomElement;

/// How the panel of a device is mounted: 0 not known, 1 to 3 its three positions.
struct SLDevice
{
    int handle = -1;
    int keyPosition = 0;
};

/// The settings of the training module on this machine, kept in "velmont.xml". GUI thread only.
class SLConfig
{
public:
    enum class ReadResult {
        Read,     ///< also when there is no file yet
        Restored, ///< the file is damaged; the copy from the last write() was read in its place
        Damaged,  ///< there is no good copy either: the defaults, and a password in any case
    };

    static SLConfig *instance();
    static void destroyInstance();

    /// Sets the defaults, then what the file says. Anything but Read is for the caller to tell.
    ReadResult read(const QString &path);
    /// Takes over the password and what it guards, when they have changed in the file since.
    void readGuardsAgain(const QString &path);
    /// Of what another running copy has written meanwhile, all stays that was not changed here too.
    /// False leaves the old file. A damaged one is kept beside the new one, as "<path>.damaged".
    bool write(const QString &path);

    bool autoLogout = false;
    int autoLogoutTime = 5; ///< minutes
    bool exitNeedsAdmin = false;
    bool manageUserNeedsAdmin = false;
    bool studioModeNeedsAdmin = false;
    bool passwordRequired = false;
    int minimumPassword = 2;
    QString globalDataFolder; ///< of the database and the users' courses; empty: the data folder
    int lastDevice = -1;      ///< its handle
    int lastUser = -1;        ///< the ID of who has logged in last
    std::array<quint32, 4> voice{}; ///< all zero: none chosen
    QFont studioModusFont{"Arial", 20, QFont::Bold};
    QString maxPulseSoundFile;
    int mainXPos = 100;
    int mainYPos = 100;
    static constexpr int firstWidth = 800;
    int mainWidth = firstWidth;
    int mainHeight = 600;
    int mainState = 0; ///< Qt::WindowStates

    QString getGlobalDataFolder(bool withSeparator) const;

    bool isAdminPasswordUnset() const;
    bool checkAdminPassword(const QString &password) const;
    void setAdminPassword(const QString &password); ///< an empty one removes it

    int getKeyPosition(int deviceHandle) const;
    void setKeyPosition(int deviceHandle, int keyPosition);

    SLStudioModusConfig *getStudioModusConfig() { return &m_studio; }
    SLCameraPositions *getCameraPositions() { return &m_cameras; }

private:
    SLConfig();

    void setDefaults();
    void readElement(const QDomElement &root);
    QDomDocument toDocument() const;

    QString m_adminPassword; ///< its digest
    std::vector<SLDevice> m_devices;
    SLStudioModusConfig m_studio;
    SLCameraPositions m_cameras;
    /// The elements of the file by their names, as these settings were when last read or written.
    QMap<QString, QString> m_unchanged;
};
