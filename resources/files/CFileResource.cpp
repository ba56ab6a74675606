#include "resources/files/CFileResource.h"

#include "platform/Paths.h"

bool CFileResource::openByName(const std::string &name)
{
    FileOpenOptions options;
    options.fileName = name;
    return open(options);
}

bool CFileResource::isFileReadable() const
{
    FILE *file = openFile(m_fileName, "rb");
    if (!file)
        return false;
    fclose(file);
    return true;
}

bool CFileResource::failMissing()
{
    setError("file '%s' doesn't exist.", m_fileName.c_str());
    return false;
}

void CFileResource::setFileName(const std::string &name)
{
    if (name != m_fileName) // a reload passes the same name while others may be reading it
        m_fileName = name;
}
