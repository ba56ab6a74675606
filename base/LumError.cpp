#include "base/LumError.h"

#include "platform/Paths.h"

#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <string>

namespace {

/// Whoever sets the output may also choose a terminal or "/dev/null".
FILE *openOutput(const std::string &name, const char *mode)
{
    return std::fopen(resolvePath(name).c_str(), mode);
}

struct Reporter
{
    std::recursive_mutex mutex;
    int printLevel = 2;
    int waitLevel = 9;
    int breakLevel = 9;
    std::string outputName = "(not initialized)";
    bool toFile = false;
    bool initialised = false;
    bool printSet = false;
    bool waitSet = false;
    bool breakSet = false;

    void setOutput(const std::string &name)
    {
        FILE *file = openOutput(name, "w");
        toFile = file != nullptr;
        outputName = toFile ? name : "stderr";
        if (file)
            std::fclose(file);
    }
};

/// Never destroyed: reports come until the very end of the process.
Reporter &reporter()
{
    static Reporter &instance = *new Reporter;
    return instance;
}

const char *heading(int level)
{
    static const char *const headings[] = {"\nWarning", "\nError", "\nFatal Error"};
    return level >= 0 && level <= 8 ? headings[level / 3] : "";
}

void writeReport(FILE *out, int level, const char *where, const char *format, va_list values)
{
    std::fputs(heading(level), out);
    if (level >= 0)
        std::fprintf(out, " in %s: ", where);
    std::vfprintf(out, format, values);
    std::fputc('\n', out);
}

void waitForReturnKey()
{
    std::printf("press return-key to continue ...");
    std::fflush(stdout);
    std::getchar();
    std::printf("continued.\n");
}

void setLevel(const char *where, int level, int lowest, int &threshold, bool &isSet)
{
    if (level < lowest || level > 9) {
        LumError(4, where, "value out of range");
        return;
    }
    std::lock_guard lock(reporter().mutex);
    threshold = level;
    isSet = true;
}

int getLevel(const int &threshold)
{
    std::lock_guard lock(reporter().mutex);
    return threshold;
}

} // namespace

void LumError(int level, const char *where, const char *format, ...)
{
    Reporter &r = reporter();
    std::unique_lock lock(r.mutex);
    if (!r.initialised)
        LumError_init();
    if (level < r.printLevel)
        return;

    FILE *file = r.toFile ? openOutput(r.outputName, "a") : nullptr;
    va_list values;
    va_start(values, format);
    writeReport(file ? file : stderr, level, where, format, values);
    va_end(values);
    if (file)
        std::fclose(file);

    const bool breaks = level >= r.breakLevel;
    const bool waits = level >= r.waitLevel;
    lock.unlock(); // exit handlers may report, too
    if (breaks)
        std::exit(1);
    if (waits)
        waitForReturnKey();
}

void LumError_setErrorLevelPrint(int level)
{
    setLevel("LumError_setErrorLevelPrint()", level, -1, reporter().printLevel,
             reporter().printSet);
}

void LumError_setErrorLevelWait(int level)
{
    setLevel("LumError_setErrorLevelWait()", level, 0, reporter().waitLevel, reporter().waitSet);
}

void LumError_setErrorLevelBreak(int level)
{
    setLevel("LumError_setErrorLevelBreak()", level, 0, reporter().breakLevel, reporter().breakSet);
}

int LumError_getErrorLevelPrint()
{
    return getLevel(reporter().printLevel);
}

int LumError_getErrorLevelWait()
{
    return getLevel(reporter().waitLevel);
}

int LumError_getErrorLevelBreak()
{
    return getLevel(reporter().breakLevel);
}

void LumError_setOutputFile(const char *name)
{
    if (!name)
        return;
    Reporter &r = reporter();
    std::lock_guard lock(r.mutex);
    r.setOutput(name);
    r.initialised = true;
}

void LumError_printConfiguration()
{
    const Reporter &r = reporter();
    std::lock_guard lock(reporter().mutex);
    std::fprintf(stderr,
                 "\n*** LumError configuration ***\n"
                 "InitFlag     %d\n"
                 "PrintFlag    %d\n"
                 "WaitFlag     %d\n"
                 "BreakFlag    %d\n"
                 "ErrorLevelPrint = %d\n"
                 "ErrorLevelWait  = %d\n"
                 "ErrorLevelBreak = %d\n"
                 "output goes to: %s.\n",
                 r.initialised, r.printSet, r.waitSet, r.breakSet, r.printLevel, r.waitLevel,
                 r.breakLevel, r.outputName.c_str());
}

void LumError_init()
{
    Reporter &r = reporter();
    std::lock_guard lock(r.mutex);
    if (const char *level = std::getenv("ERRORLEVEL"); level && !r.printSet)
        r.printLevel = std::atoi(level);
    const char *output = std::getenv("ERROUT");
    r.setOutput(output ? output : "");
    r.initialised = true;
}
