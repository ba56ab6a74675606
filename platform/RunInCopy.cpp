#include "platform/RunInCopy.h"

#include <QFile>

#include <cerrno>
#include <csignal>
#include <ctime>
#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

/// Comes every two seconds. However busy the computer is, who works gets on in that time.
void endWhenHung(int signal)
{
    constexpr clock_t aMillisecond = CLOCKS_PER_SEC / 1000;
    static clock_t before = 0;
    const clock_t worked = clock(); // processor time
    if (worked - before < aMillisecond) {
        std::signal(signal, SIG_DFL);
        raise(signal);
    }
    before = worked;
}

/// In kB, the most that this copy has had. It begins with what the program uses now.
long memoryTaken()
{
    rusage use;
    getrusage(RUSAGE_SELF, &use);
    return use.ru_maxrss;
}

/// Ends this process when it has worked for \a milliseconds, takes as much memory again as the
/// program and 500 MB, or does nothing at all. With a limit of the system's, the toolkit would find
/// no memory instead, and leave out text without a word.
void limitTimeAndMemory(int milliseconds)
{
    static const clock_t mostTime = milliseconds * (CLOCKS_PER_SEC / 1000);
    static const long mostMemory = 2 * memoryTaken() + 500'000;
    std::signal(SIGPROF, [](int) {
        if (clock() > mostTime || memoryTaken() > mostMemory)
            _exit(1);
    });
    const itimerval often = {{0, 10'000}, {0, 10'000}};
    setitimer(ITIMER_PROF, &often, nullptr);
    std::signal(SIGALRM, endWhenHung);
    const itimerval everyTwoSeconds = {{2, 0}, {2, 0}};
    setitimer(ITIMER_REAL, &everyTwoSeconds, nullptr);
}

/// An exception must not reach the callers: the program would go on twice.
[[noreturn]] void workAsCopy(int milliseconds, const std::function<void(QIODevice &)> &work,
                             int pipe) noexcept
{
    for (int signal = 1; signal < NSIG; ++signal)
        std::signal(signal, SIG_DFL); // a crash is no crash of the program
    sigset_t none;
    sigemptyset(&none);
    sigprocmask(SIG_SETMASK, &none, nullptr);
    prctl(PR_SET_DUMPABLE, 0);

    limitTimeAndMemory(milliseconds);
    QFile answers;
    answers.open(pipe, QIODevice::WriteOnly | QIODevice::Unbuffered);
    work(answers);
    _exit(0);
}

/// False when the copy has hung.
bool runOnce(int milliseconds, const std::function<void(QIODevice &)> &work,
             const std::function<void(QIODevice &)> &read)
{
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0)
        return true;
    const pid_t copy = fork();
    if (copy == 0) {
        close(ends[0]); // or it would hang when nobody reads on
        workAsCopy(milliseconds, work, ends[1]);
    }
    close(ends[1]);
    QFile answers;
    answers.open(ends[0], QIODevice::ReadOnly | QIODevice::Unbuffered, QFile::AutoCloseHandle);
    read(answers);
    answers.close();
    int status = 0;
    while (copy > 0 && waitpid(copy, &status, 0) < 0 && errno == EINTR) {
    }
    return !WIFSIGNALED(status) || WTERMSIG(status) != SIGALRM;
}

} // namespace

void runInCopy(int milliseconds, const std::function<void(QIODevice &)> &work,
               const std::function<void(QIODevice &)> &read)
{
    if (!runOnce(milliseconds, work, read))
        runOnce(milliseconds, work, read);
}
