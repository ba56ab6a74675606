/*
 * Runs the groups of measurements one after the other and turns their verdicts into the exit code:
 * 0 when all kept their limits, otherwise 1. The helpers for timing and judging that the groups
 * share are here too; they print a line for each figure. The same executable also serves as the
 * measured program, which is decided before anything else in main().
 */
#include "Figure.h"
#include "Program.h"

#include <QApplication>
#include <QTemporaryDir>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

namespace {

struct Group
{
    const char *name;
    bool (*measure)(const std::string &folder);
};

constexpr Group groups[] = {
    {"delaunay", measureDelaunay}, {"start", measureStart},
    {"flight", measureFlight},     {"containers", measureContainers},
    {"places", measurePlaces},     {"tiles", measureTiles},
    {"search", measureSearch},     {"objects", measureObjects},
    {"editing", measureEditing},   {"gpx", measureGpx},
    {"training", measureTraining}, {"export", measureExport},
    {"printing", measurePrinting}, {"profile", measureProfile},
    {"ride", measureRide},         {"crowds", measureCrowds},
};

/// Whatever else the machine does disturbs the figures.
void printLoad()
{
    double load = 0;
    // Asks for the first of the three averages, that of the last minute, which includes the
    // benchmark's own work.
    getloadavg(&load, 1);
    std::printf("The machine's load was %.1f on %u processors.\n", load,
                std::thread::hardware_concurrency());
}

} // namespace

double timeOf(const std::function<void()> &work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
        .count();
}

bool compare(const std::string &name, double limit, const std::function<void()> &program,
             const std::function<void()> &libraries)
{
    const int minRounds = 5;
    const double minTime = 2000;
    double ours = 1e9, theirs = 1e9, sum = 0;
    // At least five rounds, and more until two seconds are spent: two works of 100 ms each get
    // ten. Both run in every round, so a disturbance that lasts meets both, and the best time of
    // each counts. With 12 ms against 10 the ratio is 1.2, within a limit of 1.3.
    for (int round = 0; round < minRounds || sum < minTime; ++round) {
        const double a = timeOf(program), b = timeOf(libraries);
        ours = std::min(ours, a);
        theirs = std::min(theirs, b);
        sum += a + b;
    }
    const bool isGood = ours <= limit * theirs;
    std::printf("%-48s %9.2f ms, plain libraries %9.2f ms: %5.2f times, limit %.1f%s\n",
                name.c_str(), ours, theirs, ours / theirs, limit, isGood ? "" : "  TOO SLOW");
    std::fflush(stdout);
    return isGood;
}

double medianOf(std::vector<double> numbers)
{
    std::sort(numbers.begin(), numbers.end());
    // The numbers must not be empty. For an even count this is the upper of the two middle ones:
    // 1, 2, 3, 4 give 3.
    return numbers[numbers.size() / 2];
}

bool isWithin(const std::string &name, double limit, std::vector<double> figures, const char *unit)
{
    // A single figure is its own median, so callers can pass one value or a whole series.
    const double median = medianOf(std::move(figures));
    const bool isGood = median <= limit;
    std::printf("%-48s %9.2f %s, limit %.0f %s%s\n", name.c_str(), median, unit, limit, unit,
                isGood ? "" : "  TOO SLOW");
    std::fflush(stdout);
    return isGood;
}

/// benchmark [GROUP ...]: measures the groups of that name, or all.
int main(int argc, char **argv)
{
    // Must come before the QApplication below, as a process can have only one and the measured
    // program makes its own.
    if (isProbeProcess(argc, argv))
        return 1;
    QApplication application(argc, argv);
    const std::vector<std::string> wanted(argv + 1, argv + argc);
    const QTemporaryDir dir;
    bool isGood = true;
    for (const Group &group : groups) {
        // The folder is shared by the groups, so the sample region is made once. It ends in a
        // slash because they append file names directly. &= lets the later groups run after a
        // failure.
        if (wanted.empty() || std::count(wanted.begin(), wanted.end(), group.name))
            isGood &= group.measure(dir.path().toStdString() + '/');
    }
    printLoad();
    return isGood ? 0 : 1;
}
