#include "mapdata/EntryKey.h"

#include "base/LittleEndian.h"

#define CRYPTOPP_ENABLE_NAMESPACE_WEAK 1
#include <cryptopp/md5.h>

#include <algorithm>

Md5Words md5Words(std::string_view key)
{
    CryptoPP::byte digest[CryptoPP::Weak::MD5::DIGESTSIZE];
    CryptoPP::Weak::MD5().CalculateDigest(
        digest, reinterpret_cast<const CryptoPP::byte *>(key.data()), key.size());

    Md5Words words;
    for (std::size_t i = 0; i < words.size(); ++i)
        words[i] = loadLittleEndian<std::uint32_t>(digest + 4 * i);
    return words;
}

std::uint32_t lookup2(std::string_view key, std::uint32_t initialValue)
{
    std::uint32_t a = 0x9E3779B9, b = a, c = initialValue;
    const auto mix = [&] {
        a -= b, a -= c, a ^= c >> 13;
        b -= c, b -= a, b ^= a << 8;
        c -= a, c -= b, c ^= b >> 13;
        a -= b, a -= c, a ^= c >> 12;
        b -= c, b -= a, b ^= a << 16;
        c -= a, c -= b, c ^= b >> 5;
        a -= b, a -= c, a ^= c >> 3;
        b -= c, b -= a, b ^= a << 10;
        c -= a, c -= b, c ^= b >> 15;
    };

    std::uint8_t block[12];
    std::size_t left = key.size();
    const char *next = key.data();
    for (; left >= sizeof block; left -= sizeof block, next += sizeof block) {
        a += loadLittleEndian<std::uint32_t>(next);
        b += loadLittleEndian<std::uint32_t>(next + 4);
        c += loadLittleEndian<std::uint32_t>(next + 8);
        mix();
    }

    // The lowest byte of c counts the characters, so what is left of c begins one byte higher.
    std::fill(std::begin(block), std::end(block), std::uint8_t(0));
    std::copy_n(next, std::min<std::size_t>(left, 8), block);
    if (left > 8)
        std::copy_n(next + 8, left - 8, block + 9);
    a += loadLittleEndian<std::uint32_t>(block);
    b += loadLittleEndian<std::uint32_t>(block + 4);
    c += loadLittleEndian<std::uint32_t>(block + 8) + std::uint32_t(key.size());
    mix();
    return c;
}
