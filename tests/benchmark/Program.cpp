/*
 * Runs the map program as a child process with a probe inside it and collects the numbers that the
 * probe prints. The benchmark's own executable plays both parts: runProgram() starts it again with
 * --probe, and isProbeProcess() recognises that call, chooses the probe and starts the map
 * program. Lines that begin with "probe " on standard output carry the numbers back, in the order
 * of the tell() calls.
 */
#include "Program.h"

#include "apps/aerolux/Start.h"
#include "core/ProgramKind.h"
#include "sample/installation/SampleInstallation.h"

#include <QApplication>
#include <QFile>
#include <QProcess>

#include <chrono>
#include <fstream>
#include <iostream>

#include <sys/resource.h>
#include <unistd.h>

namespace {

using Clock = std::chrono::steady_clock;

constexpr int edition = 6; ///< the one with a vector layer
// Milliseconds, so two minutes for the whole run of a probe.
constexpr int timeLimit = 120'000;

const Probe *chosenProbe = nullptr;
Clock::duration processStart;

void startProbe()
{
    if (chosenProbe)
        chosenProbe->start();
}

bool makeSample(SampleInstallation &sample)
{
    // The values file stands for the whole sample: once it exists, later runs on the same folder
    // use the sample as it is.
    if (QFile::exists(sample.valuesFile()))
        return true;
    setMapProgram(true);
    setlocale(LC_NUMERIC, "C");
    if (sample.write())
        return true;
    std::cout << "The sample region could not be made: " << qPrintable(sample.failure()) << '\n';
    return false;
}

} // namespace

// Qt calls this while the application object is constructed, so chosenProbe must be set before
// startAerolux(). In the benchmark itself it stays null and nothing starts.
Q_COREAPP_STARTUP_FUNCTION(startProbe)

std::vector<double> runProgram(const Probe &probe, const std::string &folder)
{
    SampleInstallation sample(QString::fromStdString(folder) + "sample", findEdition(edition));
    if (!makeSample(sample))
        return {};

    QProcess program;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("AEROLUX_INSTALL_VALUES", sample.valuesFile());
    environment.insert("AEROLUX_DATA", sample.dataFolder());
    environment.insert("AEROLUX_DOCUMENTS", sample.dataFolder());
    program.setProcessEnvironment(environment);
    program.setWorkingDirectory(sample.programFolder());
    // The child gets the raw ticks of the clock that it also reads itself, so its times include
    // the creation of the process.
    const auto now = Clock::now().time_since_epoch().count();
    program.start(QApplication::applicationFilePath(),
                  {"--probe", probe.name, QString::number(now)});
    // What was told before the time ran out is still returned. Callers therefore check how many
    // numbers they got.
    if (!program.waitForFinished(timeLimit))
        program.kill();

    std::vector<double> numbers;
    for (const QByteArray &line : program.readAllStandardOutput().split('\n')) {
        if (line.startsWith("probe "))
            numbers.push_back(line.mid(6).toDouble());
    }
    if (numbers.empty())
        std::cout << "The program told nothing:\n" << program.readAllStandardError().constData();
    return numbers;
}

void tell(double number)
{
    std::cout << "\nprobe " << number << std::endl; // the program leaves lines of its own open
}

double secondsSinceStart()
{
    return std::chrono::duration<double>(Clock::now().time_since_epoch() - processStart).count();
}

double usedMemory()
{
    long size = 0, resident = 0;
    // The second field counts resident pages: 25,000 pages of 4096 bytes give 102.4 MB.
    std::ifstream("/proc/self/statm") >> size >> resident;
    return double(resident) * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

bool isProbeProcess(int argc, char **argv)
{
    if (argc < 4 || argv[1] != std::string("--probe"))
        return false;
    for (const Probe *probe :
         {&crowdProbe, &editingProbe, &exportProbe, &firstPictureProbe, &flightProbe, &gpxProbe,
          &objectFlightProbe, &objectEditProbe, &posterProbe, &profileProbe, &rideProbe}) {
        if (argv[2] == std::string(probe->name))
            chosenProbe = probe;
    }
    processStart = Clock::duration(std::stoll(argv[3]));
    setpriority(PRIO_PROCESS, 0, -10); // as far as the user may: others are at work too
    startAerolux(argc, argv);
    return true;
}
