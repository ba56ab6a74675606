#include "platform/RunInCopy.h"

#include <QFile>

#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

constexpr unsigned longestWork = 2, longestExtra = 5; ///< seconds, also when the computer is busy

// What is left to the copy, of processor time.
itimerval workTime = {{}, {0, 300'000}}, extraTime = {{}, {1, 500'000}};

/// Ends this process when \a time is over, or when it has hung for \a seconds.
void startTime(const itimerval &time, unsigned seconds)
{
    setitimer(ITIMER_PROF, &time, nullptr);
    alarm(seconds);
}

/// An exception must not reach the callers: the program would go on twice.
[[noreturn]] void workAsCopy(const std::function<void(QIODevice &)> &work, int pipe) noexcept
{
    for (int signal = 1; signal < NSIG; ++signal)
        std::signal(signal, SIG_DFL); // a crash is no crash of the program
    sigset_t none;
    sigemptyset(&none);
    sigprocmask(SIG_SETMASK, &none, nullptr);
    prctl(PR_SET_DUMPABLE, 0);

    startTime(workTime, longestWork);
    QFile answers;
    answers.open(pipe, QIODevice::WriteOnly | QIODevice::Unbuffered);
    work(answers);
    _exit(0);
}

/// False when the copy has hung.
bool runOnce(const std::function<void(QIODevice &)> &work,
             const std::function<void(QIODevice &)> &read)
{
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0)
        return true;
    const pid_t copy = fork();
    if (copy == 0)
        workAsCopy(work, ends[1]);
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

void runInCopy(const std::function<void(QIODevice &)> &work,
               const std::function<void(QIODevice &)> &read)
{
    if (!runOnce(work, read))
        runOnce(work, read);
}

void takeExtraTime(const std::function<void()> &part)
{
    getitimer(ITIMER_PROF, &workTime);
    startTime(extraTime, longestExtra);
    part();
    getitimer(ITIMER_PROF, &extraTime);
    startTime(workTime, longestWork);
}
