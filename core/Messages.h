#pragma once

#include <QString>
#include <functional>

/// How code without windows talks to the user. The program fills the hook at start-up; without one
/// a message goes to standard error and every question is answered with No.
struct MessageHook
{
    /// A warning with one button.
    std::function<void(const QString &caption, const QString &text)> tell;
    /// Yes or No, No being the default; true for Yes.
    std::function<bool(const QString &caption, const QString &text)> ask;
    /// The same with a third button, Abort, which counts as No. Without it, ask is used.
    std::function<bool(const QString &caption, const QString &text)> askWithAbort;
    /// The last words before the program ends.
    std::function<void(const QString &caption, const QString &text)> fatal;
};

/// Installs the hook and returns the one before.
MessageHook setMessageHook(MessageHook hook);

void tellUser(const QString &caption, const QString &text);
bool askUser(const QString &caption, const QString &text);
bool askUserWithAbort(const QString &caption, const QString &text);
/// Tells the user and ends the process with code -1. A hook that throws keeps it alive.
[[noreturn]] void tellUserAndExit(const QString &caption, const QString &text);
