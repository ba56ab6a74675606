#pragma once

#include "engine/Simple2D.h"

#include <QFont>
#include <QString>
#include <map>
#include <memory>

/// Smooth short texts over a view. Each is made once and kept while it is in use.
class TextPictures
{
public:
    enum Anchor { Left, Center, Right };

    explicit TextPictures(const QFont &font) : m_font(font) {}

    /// Draws in pixels from the lower left corner; (\a x, \a y) is on the text's middle line.
    void draw(const QString &text, double x, double y, Anchor anchor);
    QSize size(const QString &text) const; ///< in pixels

private:
    struct Picture
    {
        Simple2D item;
        double width = 0;
    };

    QFont m_font;
    std::map<std::pair<QString, double>, std::unique_ptr<Picture>>
        m_pictures; ///< by text and ratio
};
