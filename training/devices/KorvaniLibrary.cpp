#include "training/devices/KorvaniLibrary.h"

#include "platform/QtPaths.h"

#include <QDir>
#include <dlfcn.h>
#include <utility>

namespace {

KorvaniLibrary *library = nullptr;

/// Null for a path that is not absolute, as when the module has no install folder: what lies in the
/// working folder may be anybody's, and an empty name would give the host program itself.
void *load(const QString &path)
{
    const QString found = resolvePath(path);
    return QDir::isAbsolutePath(found) ? dlopen(QFile::encodeName(found), RTLD_NOW | RTLD_LOCAL)
                                       : nullptr;
}

} // namespace

KorvaniLibrary::KorvaniLibrary(const QString &path) : m_module(load(path)) {}

KorvaniLibrary::~KorvaniLibrary()
{
    if (m_module)
        dlclose(m_module);
}

KorvaniLibrary *KorvaniLibrary::instance(const QString &path)
{
    if (!library)
        library = new KorvaniLibrary(path);
    return library;
}

void KorvaniLibrary::destroyInstance()
{
    delete std::exchange(library, nullptr);
}

void *KorvaniLibrary::resolve(const char *name)
{
    // Asked once: dlsym waits while a host unloads the plug-in, which waits for the poll thread.
    auto entry = m_entries.find(name);
    if (entry == m_entries.end())
        entry = m_entries.emplace(name, m_module ? dlsym(m_module, name) : nullptr).first;
    return entry->second;
}
