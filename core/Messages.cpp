/*
 * Sends messages and questions to the functions in one shared hook, and falls back to standard
 * error for each function that is not set. The hook is plain static data without a lock.
 */
#include "core/Messages.h"

#include "platform/EndProcess.h"

#include <cstdio>

static MessageHook messageHook;

static void print(const QString &caption, const QString &text)
{
    std::fprintf(stderr, "%s: %s\n", qUtf8Printable(caption), qUtf8Printable(text));
}

MessageHook setMessageHook(MessageHook hook)
{
    // After the swap the parameter holds the former hook, which a caller can install again later.
    std::swap(messageHook, hook);
    return hook;
}

void tellUser(const QString &caption, const QString &text)
{
    (messageHook.tell ? messageHook.tell : print)(caption, text);
}

bool askUser(const QString &caption, const QString &text)
{
    // askUserWithAbort() comes here too when it has no function of its own.
    if (messageHook.ask)
        return messageHook.ask(caption, text);
    print(caption, text);
    return false;
}

bool askUserWithAbort(const QString &caption, const QString &text)
{
    return messageHook.askWithAbort ? messageHook.askWithAbort(caption, text)
                                    : askUser(caption, text);
}

void tellUserAndExit(const QString &caption, const QString &text)
{
    (messageHook.fatal ? messageHook.fatal : print)(caption, text);
    endProcess(-1);
}
