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
