#pragma once

#include <QString>
#include <algorithm>

/// Without the characters that no XML file can hold: one of them would make the file unreadable.
inline QString storableInXml(QString text)
{
    const auto isForbidden = [](QChar c) {
        return (c < ' ' && c != '\t' && c != '\n' && c != '\r') || c.unicode() >= 0xFFFE;
    };
    text.resize(std::remove_if(text.begin(), text.end(), isForbidden) - text.begin());
    return text;
}
