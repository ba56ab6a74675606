#pragma once

#include <QString>
#include <map>
#include <string>

/// The driver library of the devices, loaded once for the process.
class KorvaniLibrary
{
public:
    /// Its name in the install folder.
    static constexpr const char *fileName = "libkorvani.so";

    /// Loads it at the first call, from an absolute path alone; later calls give the same object
    /// whatever the path.
    static KorvaniLibrary *instance(const QString &path);
    static void destroyInstance();

    bool isLoaded() const { return m_module != nullptr; }
    /// The address of an entry point; null when there is none. One caller at a time.
    void *resolve(const char *name);

private:
    explicit KorvaniLibrary(const QString &path);
    ~KorvaniLibrary();

    void *m_module;
    std::map<std::string, void *, std::less<>> m_entries;
};
