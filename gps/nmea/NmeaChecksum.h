#pragma once

#include <QString>

/// The exclusive-or of what stands between the leading "$" and the "*" or the end of the sentence.
inline int nmeaChecksum(const QString &sentence)
{
    int sum = 0;
    for (int i = 1; i < sentence.size() && sentence[i] != '*'; ++i)
        sum ^= uchar(sentence[i].toLatin1()); // 0 beyond Latin-1
    return sum;
}

/// As it stands behind the "*": two digits, letters in capitals.
inline QString nmeaChecksumText(const QString &sentence)
{
    return QString::asprintf("%02X", nmeaChecksum(sentence));
}
