/*
 * Keeps one error text under a mutex, with a flag that says whether it is still unread; a newer
 * error replaces an older one.
 */
#include "resources/handles/CBaseObject.h"

#include <cstdarg>
#include <cstdio>

void CBaseObject::init()
{
    const std::lock_guard lock(m_errorMutex);
    m_noError = true;
}

void CBaseObject::setError(const char *format, ...)
{
    char text[1024];
    va_list arguments;
    va_start(arguments, format);
    // Longer texts are cut to 1023 characters.
    vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);

    const std::lock_guard lock(m_errorMutex);
    m_errorText = text;
    m_noError = false;
}

std::string CBaseObject::getLastError()
{
    const std::lock_guard lock(m_errorMutex);
    if (m_noError)
        return "no error";
    m_noError = true;
    return m_errorText;
}
