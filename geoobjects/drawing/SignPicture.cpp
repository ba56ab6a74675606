/*
 * Reads pictures on a thread of their own and turns them into textures on the drawing thread.
 * update() gets a shared texture from request(), which starts a reading unless a sign still holds
 * that picture in that size. The answer comes back through a future, and the first bind() after
 * that uploads it. haveArrived tells the views that drawing again is worth it.
 */
#include "geoobjects/drawing/SignPicture.h"

#include "engine/Gl.h"
#include "geoobjects/drawing/SignPictureFile.h"
#include "geoobjects/drawing/SignStyle.h"
#include "mapdata/Future.h"
#include "resources/textures/COGLTextureObjectManager.h"

#include <QThreadPool>
#include <atomic>
#include <map>

#ifdef __SANITIZE_THREAD__
#include <sanitizer/tsan_interface.h>
#endif

namespace {

std::atomic<bool> haveArrived = false;

/// One thread, so that of many large pictures only one is in memory. Never destroyed: it may still
/// read while the program ends.
QThreadPool &readers()
{
    static auto *pool = [] {
        auto *threads = new QThreadPool;
        threads->setMaxThreadCount(1);
        return threads;
    }();
    return *pool;
}

/// Reads a picture for as long as somebody wants it.
class Reading : public QRunnable
{
public:
    Reading(const QString &file, int size) : m_file(file), m_size(size) {}
    // To be called before start(), after which the pool may already have deleted the object.
    Future<SignPictureFile> getAnswer() { return m_answer.get_future(); }

    /// The readers own it from here on.
    void start(std::weak_ptr<const void> wanted)
    {
        m_wanted = std::move(wanted);
#ifdef __SANITIZE_THREAD__
        __tsan_release(this); // the pool's locks are hidden from the sanitizer
#endif
        readers().start(this);
    }

    void run() override
    {
#ifdef __SANITIZE_THREAD__
        __tsan_acquire(this);
#endif
        // If all signs have dropped the picture while it was queued, the file is not opened. The
        // answer is set before the flag: the other way round, a view could use up the flag, find
        // nothing to draw and not be told again.
        m_answer.set_value(m_wanted.expired() ? SignPictureFile()
                                              : SignPictureFile::read(m_file, m_size));
        haveArrived = true;
    }

private:
    const QString m_file;
    const int m_size;
    // It is only asked whether it has expired and never locked, so the reading thread cannot
    // become the last owner and release a texture name there.
    std::weak_ptr<const void> m_wanted;
    Promise<SignPictureFile> m_answer;
};

unsigned upload(const ImageRegionResult &picture)
{
    unsigned name = 0;
    COGLTextureObjectManager::instance()->acquireTextureName(GL_TEXTURE_2D, GL_RGBA, picture.width,
                                                             picture.height, true, name);
    glBindTexture(GL_TEXTURE_2D, name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    // This filter needs all the smaller levels, which gluBuild2DMipmaps makes.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    gluBuild2DMipmaps(GL_TEXTURE_2D, GL_RGBA, picture.width, picture.height, GL_RGBA,
                      GL_UNSIGNED_BYTE, picture.pixels->data());
    return name;
}

} // namespace

class SignPicture::Texture
{
public:
    explicit Texture(Future<SignPictureFile> file) : m_file(std::move(file)) {}
    Texture(const Texture &) = delete;
    Texture &operator=(const Texture &) = delete;
    ~Texture() { COGLTextureObjectManager::instance()->releaseTextureName(m_name); }

    bool isRead() const { return isReady(m_file); }
    void waitUntilRead() const { m_file.wait(); }
    bool isUsable() const { return isRead() && m_file.get().width > 0; }
    double getAspect() const
    {
        // Taken from the size of the file, as the picture may have been scaled to a square: 400 x
        // 300 gives 0.75.
        return isUsable() ? double(m_file.get().height) / m_file.get().width : 1;
    }

    bool bind()
    {
        if (!isUsable())
            return false;
        // Uploaded once, when it is first needed, since the reading thread does no OpenGL work.
        if (m_name == 0)
            m_name = upload(m_file.get().picture);
        glBindTexture(GL_TEXTURE_2D, m_name);
        return m_name != 0;
    }

private:
    Future<SignPictureFile> m_file;
    unsigned m_name = 0;
};

void SignPicture::update(const QString &file, int size, bool isWaiting)
{
    if (file != m_wantedFile || !m_texture) {
        m_wantedFile = file;
        m_texture = request(file, size);
    }
    if (isWaiting)
        m_texture->waitUntilRead();
    // m_wantedFile keeps the name of the failed file, so the next update() does not ask for it
    // again. Without waiting, the default picture is only requested by an update() that comes
    // after the failure.
    if (m_texture->isRead() && !m_texture->isUsable()) {
        m_texture = request(SignStyle::defaultPicture(), size);
        if (isWaiting)
            m_texture->waitUntilRead();
    }
}

bool SignPicture::isRead() const
{
    return m_texture && m_texture->isRead();
}

bool SignPicture::bind() const
{
    return m_texture && m_texture->bind();
}

double SignPicture::getAspect() const
{
    return m_texture ? m_texture->getAspect() : 1;
}

bool SignPicture::takeArrivals()
{
    // Reading and clearing are one step, so an arrival in between is not lost.
    return haveArrived.exchange(false);
}

std::shared_ptr<SignPicture::Texture> SignPicture::request(const QString &file, int size)
{
    // Weak pointers, so the table keeps no texture alive: once the last sign lets go, the next
    // request reads the file anew.
    static std::map<std::pair<QString, int>, std::weak_ptr<Texture>> textures;
    std::weak_ptr<Texture> &known = textures[{file, size}];
    if (auto texture = known.lock())
        return texture;

    auto *reading = new Reading(file, size);
    auto texture = std::make_shared<Texture>(reading->getAnswer());
    known = texture;
    // The texture has to exist before this, or the reading would find it expired and give up.
    reading->start(texture);
    return texture;
}
