#pragma once

#include <QString>
#include <memory>

/// The picture of a sign, as small as signs are drawn. It is read on a thread of its own, and all
/// signs with the same picture share it. Drawing thread only.
class SignPicture
{
public:
    SignPicture() = default;
    SignPicture(const SignPicture &) = delete;
    SignPicture &operator=(const SignPicture &) = delete;

    /// Has the file read into \a size x \a size texels, or the default picture when that fails.
    /// Does not wait unless \a isWaiting. The file that was last asked for is not tried again.
    void update(const QString &file, int size, bool isWaiting);
    bool isRead() const;      ///< false as long as it is being read
    bool bind() const;        ///< false without a picture, or as long as it is being read
    double getAspect() const; ///< height by width

    /// True once after pictures have arrived: the views are to be drawn again.
    static bool takeArrivals();

private:
    class Texture;

    static std::shared_ptr<Texture> request(const QString &file, int size);

    QString m_wantedFile;
    std::shared_ptr<Texture> m_texture;
};
