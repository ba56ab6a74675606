#include "Sample.h"

#include "mapdata/DatabasePageCipher.h"
#include "resources/files/FileBytes.h"
#include "resources/pictures/PictureLoader.h"
#include "resources/pictures/ShuffleTable.h"

#include <QCoreApplication>
#include <QTemporaryDir>

#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <chrono>
#include <csignal>
#include <cstring>
#include <filesystem>
#include <iostream>

/// Reads files of all kinds in hundreds of damaged forms, as the map program does. Each must end in
/// a picture or none, a record or none: no crash, no hang, no report of a sanitizer.
///
///     damage                        names the kinds
///     damage KIND [FIRST [LAST]]    reads the damaged forms of a kind; number 0 is the sound one

namespace {

constexpr int formCount = 400;
constexpr int timeLimit = 20;       ///< seconds for a file, on a busy machine with sanitizers
constexpr long memoryLimit = 1'000; ///< MiB for the process
constexpr int outOfMemory = 3;      ///< exit code of a reader that needs more

/// What the reading process tells the one that watches it.
struct Progress
{
    int number;
    int found; ///< forms that still gave something
    double longest;
};

/// A folder of its own for each file: the program remembers what it has read by its name.
std::string makeFolder(const std::string &parent, int number)
{
    const std::string folder = parent + '/' + std::to_string(number) + '/';
    std::filesystem::create_directory(folder);
    return folder;
}

long usedMemory()
{
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024;
}

void readForms(const Sample &sample, const Bytes &sound, const std::string &parent, int last,
               Progress &progress)
{
    for (; progress.number <= last; ++progress.number) {
        const int number = progress.number;
        const std::string folder = makeFolder(parent, number);
        sample.write(folder, number == 0 ? sound : damage(sound, number).bytes);

        const auto start = std::chrono::steady_clock::now();
        alarm(timeLimit);
        const bool isFound = sample.read(folder);
        alarm(0);
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;

        if (usedMemory() > memoryLimit)
            _exit(outOfMemory);
        if (number == 0 && !isFound) {
            std::cerr << "The sound file gives nothing.\n";
            _exit(1);
        }
        progress.found += isFound;
        progress.longest = std::max(progress.longest, time.count());
        std::filesystem::remove_all(folder);
    }
}

/// Runs in a process of its own; what it says goes to the file \a log.
int readInChild(const Sample &sample, const Bytes &sound, const std::string &parent, int last,
                Progress &progress, const std::string &log)
{
    const pid_t child = fork();
    if (child == 0) {
        if (!std::freopen(log.c_str(), "w", stderr) || !std::freopen("/dev/null", "w", stdout))
            _exit(1);
        readForms(sample, sound, parent, last, progress);
        std::exit(0); // looks for leaks
    }
    int status = 0;
    waitpid(child, &status, 0);
    return status;
}

std::string describe(int status)
{
    if (WIFSIGNALED(status))
        return WTERMSIG(status) == SIGALRM ? "no end within the time limit"
                                           : strsignal(WTERMSIG(status));
    return WEXITSTATUS(status) == outOfMemory ? "too much memory" : "ended the process";
}

/// The sanitizer's report, else what the child said last.
std::string findReport(const std::string &log)
{
    const Bytes bytes = readFile(log);
    const std::string text(bytes.begin(), bytes.end());
    const size_t maxLength = 4000, lastWords = 300;
    size_t start = text.size() - std::min(text.size(), lastWords);
    for (const char *sign : {"runtime error: ", "ERROR: "})
        start = std::min(start, text.find(sign));
    return text.substr(start, maxLength);
}

bool check(const Sample &sample, int first, int last)
{
    QTemporaryDir dir;
    const std::string parent = dir.path().toStdString(), log = parent + "/log";
    const Bytes sound = sample.make(makeFolder(parent, -1));

    auto &progress = *static_cast<Progress *>(
        mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    progress = {first, 0, 0};
    int faults = 0;
    while (progress.number <= last) {
        const int status = readInChild(sample, sound, parent, last, progress, log);
        if (status == 0)
            break;
        ++faults;
        const int number = progress.number++;
        std::cout << sample.name << ' ' << number << " ("
                  << (number > last ? "all" : damage(sound, number).what)
                  << "): " << describe(status) << '\n'
                  << findReport(log) << std::endl;
    }
    std::cout << sample.name << ": " << last - first + 1 << " forms, " << progress.found
              << " readable, the longest took " << int(progress.longest * 1000) << " ms, " << faults
              << " faults" << std::endl;
    return faults == 0;
}

Samples allSamples()
{
    Samples all;
    for (const auto &group :
         {exchangeSamples, geometrySamples, pictureSamples, tileSamples, containerSamples,
          recordSamples, courseSamples, rideSamples, gpsSamples, heartRateSamples}) {
        const Samples samples = group();
        all.insert(all.end(), samples.begin(), samples.end());
    }
    return all;
}

void prepareReaders()
{
    dbPageCipherInit();
    setDbPageCipherHooks(dbPageKeystreamSeek, dbPageTransform, dbPageTransform);
    ShuffleTable::build(1);
    silenceTiffWarnings();
}

} // namespace

/// Any report ends the process, and so does a single allocation beyond all that readers need.
extern "C" const char *__asan_default_options()
{
    return "allocator_may_return_null=1:max_allocation_size_mb=1100:quarantine_size_mb=16";
}
extern "C" const char *__ubsan_default_options()
{
    return "halt_on_error=1:print_stacktrace=1";
}

/// The picture library loses a comment line of 4 KiB with each damaged PNM file.
extern "C" const char *__lsan_default_suppressions()
{
    return "leak:AcquireString";
}

std::function<void(const std::string &, const Bytes &)> asFile(std::string name)
{
    return [name = std::move(name)](const std::string &folder, const Bytes &content) {
        writeFile(folder + name, content);
    };
}

void writeFile(const std::string &file, const Bytes &content)
{
    writeFileBytes(file, content.data(), content.size());
}

void writeText(const std::string &file, const std::string &text)
{
    writeFileBytes(file, text.data(), text.size());
}

Bytes readFile(const std::string &file)
{
    return readFileBytes(file).value_or(Bytes());
}

int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    prepareReaders();
    const int first = argc > 2 ? std::stoi(argv[2]) : 0;
    const int last = argc > 3 ? std::stoi(argv[3]) : argc > 2 ? first : formCount;
    for (const Sample &sample : allSamples()) {
        if (argc < 2)
            std::cout << sample.name << '\n';
        else if (sample.name == argv[1])
            return check(sample, first, last) ? 0 : 1;
    }
    if (argc < 2)
        return 0;
    std::cerr << "There is no kind " << argv[1] << ".\n";
    return 2;
}
