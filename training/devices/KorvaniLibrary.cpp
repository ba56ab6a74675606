#include "training/devices/KorvaniLibrary.h"

#include "platform/QtPaths.h"

#include <QFileInfo>
#include <dlfcn.h>
#include <utility>

namespace {

KorvaniLibrary *library = nullptr;

/// A bare name would be looked for all over the system.
QByteArray fullPath(const QString &path)
{
    return QFile::encodeName(QFileInfo(resolvePath(path)).absoluteFilePath());
}

} // namespace

KorvaniLibrary::KorvaniLibrary(const QString &path)
    : m_module(dlopen(fullPath(path), RTLD_NOW | RTLD_LOCAL))
{
}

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
