/*
 * Writes the prefixed message on construction, whether or not it is thrown.
 */
#include "core/SharedException.h"

#include <cstdio>

SharedException::SharedException(const std::string &message, int) : m_text("Exception: " + message)
{
    std::fprintf(stderr, "%s\n", m_text.c_str());
    std::fflush(stderr);
}
