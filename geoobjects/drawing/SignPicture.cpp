#include "geoobjects/drawing/SignPicture.h"

#include "geoobjects/drawing/SignStyle.h"
#include "platform/QtPaths.h"
#include "resources/files/CFileManager.h"
#include "resources/textures/CTextureManager.h"

#include <QFileInfo>

void SignPicture::update(const QString &file, int size)
{
    if (file == m_wantedFile)
        return;
    m_wantedFile = file;
    if (!load(file, size) && !load(SignStyle::defaultPicture(), size))
        release();
}

bool SignPicture::bind() const
{
    return m_texture && CTextureManager::instance()->updateTexture(m_texture, 0);
}

bool SignPicture::load(const QString &file, int size)
{
    release();
    // The file manager would wait for a pipe, and remember a missing file after it is back.
    if (!QFileInfo(resolvePath(file)).isFile())
        return false;
    CFileManager *files = CFileManager::instance();
    m_file = files->openFile(QFile::encodeName(file).toStdString());
    if (!m_file)
        return false;
    files->lockFile(m_file);
    const int width = files->getImageWidth(m_file), height = files->getImageHeight(m_file);
    if (width <= 0 || height <= 0)
        return false;

    const std::string name = files->getFileName(m_file);
    TextureDesc description;
    description.set(name, files->isImageRGBA(m_file) ? PixelFormat::rgba : PixelFormat::rgb, 255, 0,
                    false, true, false, TextureType::picture);
    description.name = name + m_suffix;
    description.width = description.height = size;
    CTextureManager *textures = CTextureManager::instance();
    m_texture = textures->createTexture(description);
    textures->lockTexture(m_texture);
    // A file whose head is sound and whose pixels are not gets a handle all the same.
    if (!m_texture || !textures->isTextureAvailable(m_texture))
        return false;
    m_aspect = double(height) / width;
    return true;
}

void SignPicture::release()
{
    if (m_texture && CTextureManager::instance()->unlockTexture(m_texture) == 0)
        CTextureManager::instance()->deleteTexture(m_texture);
    if (m_file && CFileManager::instance()->unlockFile(m_file) == 0)
        CFileManager::instance()->deleteFile(m_file);
    m_texture = {};
    m_file = {};
    m_aspect = 1;
}
