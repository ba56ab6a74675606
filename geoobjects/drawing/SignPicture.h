#pragma once

#include "resources/handles/CHandle.h"

#include <QString>

/// The texture of a picture sign. Signs with the same picture in the same view share it; it is
/// locked for as long as one of them has it.
class SignPicture
{
public:
    /// \a suffix keeps the textures of the two views apart.
    explicit SignPicture(const char *suffix) : m_suffix(suffix) {}
    SignPicture(const SignPicture &) = delete;
    SignPicture &operator=(const SignPicture &) = delete;
    ~SignPicture() { release(); }

    /// Loads the file into \a size x \a size texels, or the default picture when it can't be read.
    /// The file that was last asked for is not tried again.
    void update(const QString &file, int size);
    bool bind() const;                            ///< false without a picture
    double getAspect() const { return m_aspect; } ///< height by width

private:
    bool load(const QString &file, int size);
    void release();

    const char *m_suffix;
    QString m_wantedFile;
    FileHandle m_file;
    TextureHandle m_texture;
    double m_aspect = 1;
};
