#include "training/windows/settings/ModuleStorage.h"

#include "platform/QtPaths.h"
#include "training/courses/SLConfig.h"
#include "training/database/SLUserDB.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/ModuleFiles.h"
#include "training/windows/common/Prompts.h"

namespace {

QString settingsFile()
{
    return ApplicationProxy::instance()->getDataDir() + ModuleFiles::settings;
}

bool hasSettings()
{
    return QFile::exists(resolvePath(settingsFile()));
}

bool hadSettings = false; ///< when they were read

} // namespace

QString ModuleStorage::readSettings()
{
    hadSettings = hasSettings();
    switch (SLConfig::instance()->read(settingsFile())) {
    case SLConfig::ReadResult::Restored:
        return tr("Die Datei %1 ist beschädigt. Es gelten die zuletzt gespeicherten Einstellungen.")
            .arg(settingsFile());
    case SLConfig::ReadResult::Damaged:
        return tr("Die Datei %1 ist beschädigt. Es gelten die Grundeinstellungen. Wird das "
                  "Administrator-Passwort nicht mehr angenommen, entfernen Sie diese Datei.")
            .arg(settingsFile());
    default:
        return {};
    }
}

void ModuleStorage::readGuardsAgain()
{
    SLConfig::instance()->readGuardsAgain(settingsFile());
}

bool ModuleStorage::writeSettings()
{
    return SLConfig::instance()->write(settingsFile());
}

void ModuleStorage::writeSettings(QWidget *parent)
{
    if (!writeSettings()) {
        Prompts::warn(
            parent,
            tr("Die Einstellungen konnten nicht in %1 gespeichert werden!").arg(settingsFile()));
    }
}

QString ModuleStorage::databaseFile()
{
    const QString folder = SLConfig::instance()->getGlobalDataFolder(true);
    return (folder.isEmpty() ? ApplicationProxy::instance()->getDataDir() : folder)
           + ModuleFiles::userDatabase;
}

QString ModuleStorage::openDatabase()
{
    // They say where it lies, and may lie on a disk that has come only now.
    if (!hadSettings && hasSettings())
        readSettings();
    SLUserDB *database = SLUserDB::instance();
    database->close();
    if (database->open(databaseFile()))
        return {};
    return tr("Die Benutzerdatenbank %1 konnte nicht geöffnet werden:\n%2")
        .arg(databaseFile(), database->lastError());
}
