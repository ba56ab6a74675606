#include "base/CipherKeys.h"

#include "platform/InstallValues.h"

#include <algorithm>
#include <cstdio>

namespace {

bool parse(const QByteArray &text, std::uint8_t (&key)[20])
{
    const QByteArray bytes = QByteArray::fromHex(text);
    if (bytes.size() != sizeof key || bytes.toHex() != text.toLower())
        return false;
    std::copy(bytes.begin(), bytes.end(), key);
    return true;
}

bool parse(const QByteArray &text, std::uint32_t &key)
{
    bool isNumber = false;
    const std::uint32_t number = text.toUInt(&isNumber, 16);
    if (isNumber)
        key = number;
    return isNumber;
}

/// \a length: 0 for any.
bool parse(const QByteArray &text, std::string &key, int length)
{
    if (text.isEmpty() || (length != 0 && text.size() != length))
        return false;
    key = text.toStdString();
    return true;
}

} // namespace

const CipherKeys &CipherKeys::get()
{
    static const CipherKeys keys = from(InstallValues::installed());
    return keys;
}

CipherKeys CipherKeys::from(const InstallValues &values)
{
    const auto read = [&values](const char *name, auto &key, auto... form) {
        const QString text = values.text("SOFTWARE\\Orbiscape\\Keys", name);
        if (!text.isNull() && !parse(text.toUtf8(), key, form...))
            std::fprintf(stderr, "The install value %s is no key of its kind.\n", name);
    };
    CipherKeys keys;
    read("CONTAINER", keys.container);
    read("DATABASE", keys.databasePages);
    read("BLOB", keys.blob, 16);
    read("PYRAMID", keys.pyramid, 0);
    read("PICTURE_SEED", keys.pictureSeed);
    read("PICTURE_MULTIPLIER", keys.pictureMultiplier);
    read("ROW_SEED", keys.rowSeed);
    return keys;
}
