/*
 * XORs bytes with a stream made from a repeated key and a running state, so a second pass with the
 * same key from the same start restores them.
 */
#include "resources/pictures/Keystream.h"

#include "base/CipherKeys.h"

namespace {

class Keystream
{
public:
    explicit Keystream(const std::string &key) : m_key(key) {}

    // Key position and state carry on from call to call, so several calls scramble like one over
    // the joined bytes. The key must not be empty.
    void apply(uint8_t *bytes, size_t length)
    {
        for (size_t i = 0; i < length; ++i) {
            bytes[i] ^=
                uint8_t(uint8_t(m_key[m_next]) ^ m_state ^ (m_state >> 8) ^ (m_state >> 16));
            m_next = m_next + 1 == m_key.size() ? 0 : m_next + 1;
            m_state *= m_multiplier;
            if (m_state == 0x80000000u)
                m_state = 0;
        }
    }

private:
    const std::string &m_key;
    const uint32_t m_multiplier = CipherKeys::get().pictureMultiplier;
    size_t m_next = 0;
    uint32_t m_state = CipherKeys::get().pictureSeed;
};

} // namespace

void keystreamXor(uint8_t *bytes, size_t length, const std::string &key)
{
    if (!key.empty())
        Keystream(key).apply(bytes, length);
}

void keystreamXorPicture(RawPicture &picture, const std::string &key)
{
    keystreamXor(picture.pixels.data(), picture.pixels.size(), key);
}

void keystreamXorPictureBottomUp(RawPicture &picture, const std::string &key)
{
    if (key.empty())
        return;
    // One stream serves all rows and starts at the last, so descrambling has to take the rows in
    // the same order.
    Keystream stream(key);
    for (int y = picture.height - 1; y >= 0; --y)
        stream.apply(picture.row(y), picture.rowBytes());
}
