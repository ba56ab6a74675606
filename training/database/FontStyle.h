#pragma once

#include <QFont>

/// A font's style as it is stored: 1 bold, 2 italic, 4 struck out, 8 underlined.
inline int fontStyleFlags(const QFont &font)
{
    return (font.weight() > QFont::Normal ? 1 : 0) | (font.style() != QFont::StyleNormal ? 2 : 0)
           | (font.strikeOut() ? 4 : 0) | (font.underline() ? 8 : 0);
}

inline void applyFontStyleFlags(QFont *font, int flags)
{
    font->setWeight(flags & 1 ? QFont::Bold : QFont::Normal);
    font->setStyle(flags & 2 ? QFont::StyleItalic : QFont::StyleNormal);
    font->setStrikeOut(flags & 4);
    font->setUnderline(flags & 8);
}
