#pragma once

#include <QString>
#include <algorithm>
#include <cmath>
#include <cstdint>

// How names and numbers are fitted into the fields of files and devices.

/// Latin-1, with "?" for what that does not have. Control characters and the \a separators of the
/// format become blanks, so that no name can end its field early.
inline QByteArray toFieldText(const QString &text, const QByteArray &separators = {})
{
    QByteArray bytes = text.toLatin1();
    for (char &byte : bytes) {
        if (QChar(QLatin1Char(byte)).category() == QChar::Other_Control
            || separators.contains(byte))
            byte = ' ';
    }
    return bytes;
}

/// Toward zero. What is too large becomes the nearest number there is, what is no number 0.
inline std::int32_t truncateToInt32(double value)
{
    return std::isnan(value) ? 0 : std::int32_t(std::clamp<double>(value, INT32_MIN, INT32_MAX));
}

/// The text in a field of fixed size, which it may fill without a NUL.
template <std::size_t size>
QString readFixedText(const char (&field)[size])
{
    return QString::fromLatin1(field, int(qstrnlen(field, size)));
}

/// At most \a length characters, and NULs behind them.
template <std::size_t size>
void writeFixedText(char (&field)[size], const QString &text, std::size_t length = size - 1)
{
    const QByteArray bytes = toFieldText(text.left(int(std::min(length, size))));
    std::fill(std::copy(bytes.begin(), bytes.end(), field), field + size, '\0');
}
