/*
 * Holds the one shared settings object, made at the first instance() call and deleted by
 * destroyInstance(), after which earlier pointers are invalid. The administrator's password is
 * kept as a digest; the digest of a fixed marker stands for no password.
 */
#include "training/courses/SLConfig.h"

#include "training/database/Md5Hex.h"

#include <utility>

namespace {

SLConfig *theConfig = nullptr;

constexpr char noPassword[] = "unsetAdminGuardMark";

} // namespace

SLConfig *SLConfig::instance()
{
    if (!theConfig)
        theConfig = new SLConfig;
    return theConfig;
}

void SLConfig::destroyInstance()
{
    delete std::exchange(theConfig, nullptr);
}

SLConfig::SLConfig() : m_adminPassword(md5Hex(noPassword)) {}

void SLConfig::setDefaults()
{
    // Voice, sound file and studio settings survive the reset; everything else, the devices and
    // m_unchanged included, starts anew.
    SLConfig defaults;
    defaults.voice = voice;
    defaults.maxPulseSoundFile = maxPulseSoundFile;
    defaults.m_studio = m_studio;
    *this = defaults;
}

QString SLConfig::getGlobalDataFolder(bool withSeparator) const
{
    const QString &folder = globalDataFolder;
    const bool isComplete = folder.isEmpty() || folder.endsWith('/') || folder.endsWith('\\');
    return withSeparator && !isComplete ? folder + '/' : folder;
}

bool SLConfig::isAdminPasswordUnset() const
{
    return m_adminPassword == md5Hex(noPassword);
}

bool SLConfig::checkAdminPassword(const QString &password) const
{
    return m_adminPassword == md5Hex(password.repeated(3));
}

void SLConfig::setAdminPassword(const QString &password)
{
    // checkAdminPassword() must build the same form: "ab" is hashed as "ababab".
    m_adminPassword = md5Hex(password.isEmpty() ? noPassword : password.repeated(3));
}

int SLConfig::getKeyPosition(int deviceHandle) const
{
    for (const SLDevice &device : m_devices) {
        if (device.handle == deviceHandle)
            return device.keyPosition;
    }
    return 0;
}

void SLConfig::setKeyPosition(int deviceHandle, int keyPosition)
{
    for (SLDevice &device : m_devices) {
        if (device.handle == deviceHandle) {
            device.keyPosition = keyPosition;
            return;
        }
    }
    // Reached only for a handle not yet listed, so setKeyPosition() adds no second entry for one.
    m_devices.push_back({deviceHandle, keyPosition});
}
