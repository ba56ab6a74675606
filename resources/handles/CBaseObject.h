#pragma once

#include <mutex>
#include <string>

/// Root of the resources, their tables and managers: keeps the text of the last error until
/// somebody asks for it. Any thread.
class CBaseObject
{
public:
    CBaseObject() = default;
    virtual ~CBaseObject() = default;
    CBaseObject(const CBaseObject &) = delete;
    CBaseObject &operator=(const CBaseObject &) = delete;

    /// Back to the state of a new object.
    virtual void init();

    /// Outside texts go through "%s".
    void setError(const char *format, ...) __attribute__((format(printf, 2, 3)));

    /// The last error, once; then "no error".
    std::string getLastError();

private:
    std::mutex m_errorMutex;
    std::string m_errorText;
    bool m_noError = true;
};
