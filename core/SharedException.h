#pragma once

#include <exception>
#include <string>

/// The program's own exception; whoever makes one also reports it on standard error.
class SharedException : public std::exception
{
public:
    SharedException(const std::string &message, int code);

    const char *what() const noexcept override { return m_text.c_str(); }

private:
    std::string m_text;
};
