#include "sample/training/SampleTraining.h"

#include "platform/WriteFile.h"
#include "sample/training/SampleCourses.h"
#include "sample/training/SampleHelp.h"
#include "sample/training/SampleMedia.h"
#include "sample/training/SamplePhrases.h"
#include "training/devices/DemoInterface.h"
#include "training/devices/KorvaniLibrary.h"
#include "training/plugin/ModuleFiles.h"

#include <QCoreApplication>
#include <QDir>

namespace {

/// Id, lowest and highest value, step, lowest and highest incline, kind, an unused number, the
/// factors of speed, power and energy; name, type code, an unused text, flags.
const char models[] = "27 25 400 5   0 0  2 0 21.3 1 4 Übungsrad   ER1    - M\n"
                      "61 1  16  1   0 0  3 0 0    1 8 Übungsboot  RUDER1 - -\n"
                      "30 1  20  0.1 0 12 4 0 0    1 0 Übungsband  LB1    - -\n"
                      "75 25 400 5   0 10 5 0 9.5  1 4 Übungscross CRV1   - -\n";

bool writeSimulatedDevices(const QString &dataDir)
{
    const QString file = dataDir + ModuleFiles::simulatedDevices;
    if (dataDir.isEmpty() || QFile::exists(file))
        return true;
    QDir().mkpath(dataDir);
    DemoInterface devices(nullptr);
    devices.setConfigFile(QFile::encodeName(file));
    for (int kind = DeviceKind::Ergometer; kind <= DeviceKind::Last; ++kind)
        devices.addDevice(kind);
    return QFile::exists(file);
}

} // namespace

bool writeStandInDriver(const QString &installDir)
{
    // It is built beside the programs.
    QFile library(QCoreApplication::applicationDirPath() + "/../lib/" + KorvaniLibrary::fileName);
    return QDir().mkpath(installDir) && library.open(QIODevice::ReadOnly)
           && writeFile(installDir + KorvaniLibrary::fileName, library.readAll())
           && writeFile(installDir + ModuleFiles::deviceModels, QByteArray(models));
}

bool writeTrainingFolder(const QString &installDir, const QString &dataDir)
{
    return writeStandInDriver(installDir) && writeSimulatedDevices(dataDir)
           && writeSampleCourses(installDir) && writeSampleMedia(installDir)
           && writeFile(installDir + ModuleFiles::phrases, samplePhrases())
           && writeSampleHelp(installDir);
}
