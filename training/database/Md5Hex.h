#pragma once

#include <QCryptographicHash>
#include <QString>

/// The MD5 digest of the text's UTF-8 bytes as 32 upper-case hexadecimal digits.
inline QString md5Hex(const QString &text)
{
    return QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Md5).toHex().toUpper();
}
