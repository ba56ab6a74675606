#pragma once

#include <cryptopp/seal.h>

#include <cstddef>
#include <cstdint>

/// A keystream that follows the byte position: each byte is combined with the key byte of its own
/// place, so any part of the data can be transformed alone. The same step enciphers and deciphers.
/// Copies are cheap and independent of each other.
class StreamCipher
{
public:
    explicit StreamCipher(const std::uint8_t (&key)[20]) { m_cipher.SetKeyWithIV(key, 20, key, 4); }

    void seek(std::uint64_t position) { m_cipher.Seek(position); }
    void transform(void *data, std::size_t length)
    {
        auto *bytes = static_cast<CryptoPP::byte *>(data);
        m_cipher.ProcessData(bytes, bytes, length);
    }

private:
    CryptoPP::SEAL<CryptoPP::LittleEndian>::Encryption m_cipher;
};
