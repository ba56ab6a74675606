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

/// Ends this process when it has worked for \a milliseconds, or does nothing at all.
void limitTime(int milliseconds)
{
    const itimerval time = {{}, {milliseconds / 1000, milliseconds % 1000 * 1000}};
    setitimer(ITIMER_PROF, &time, nullptr);
    std::signal(SIGALRM, endWhenHung);
    const itimerval everyTwoSeconds = {{2, 0}, {2, 0}};
    setitimer(ITIMER_REAL, &everyTwoSeconds, nullptr);
}

/// What the program has, as much again as it uses, and a little more: long texts are written out.
void limitMemory()
{
    constexpr rlim_t enough = 500 << 20;
    QFile sizes("/proc/self/statm");
    if (!sizes.open(QIODevice::ReadOnly))
        return;
    const QList<QByteArray> pages = sizes.readAll().split(' '); // all, and what is in use
    const rlim_t most = (pages[0].toULongLong() + pages[1].toULongLong()) * getpagesize() + enough;
    const rlimit limit = {most, most};
    setrlimit(RLIMIT_AS, &limit);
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

    limitTime(milliseconds);
    limitMemory();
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
