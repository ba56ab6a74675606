#pragma once

#include <QHash>
#include <QStringList>

/// \a count texts that have one hash for the toolkit, as the program sets it up. Filling a hash
/// table with them takes the square of their number.
inline QStringList textsOfEqualHash(int count)
{
    qSetGlobalQHashSeed(0);
    QStringList texts;
    for (int i = 0; i < count; ++i) {
        QString text;
        for (int bit = 1; bit < count; bit *= 2)
            text += i & bit ? "Aa" : "BB";
        texts += text;
    }
    return texts;
}
