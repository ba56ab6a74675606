/*
 * Keeps a sign's measured text in step with its style: load() and setKind() go through setStyle(),
 * which measures before styleChanged() tells the subclass.
 */
#include "geoobjects/drawing/POIDrawable.h"

#include "engine/DispOpenGL.h"

POIDrawable::POIDrawable(POI &owner, bool is2D) : m_owner(owner), m_is2D(is2D) {}

void POIDrawable::setStyle(const SignStyle &style)
{
    m_style = style;
    updateTextExtent();
    styleChanged();
}

void POIDrawable::setKind(int kind, const QString &text)
{
    SignStyle style = m_style;
    style.kind = kind;
    style.text = text;
    setStyle(style);
}

void POIDrawable::updateTextExtent()
{
    QString line = m_style.text;
    // Control characters become spaces, so a text of two lines is measured and drawn as one; the
    // style keeps its breaks.
    for (QChar &c : line) {
        if (c < ' ')
            c = ' ';
    }
    m_text = line.toStdString();
    m_extent = SignFont::measure(m_text);
    m_style.textDescent = m_extent.descent;
    if (!m_is2D)
        m_style.height = m_extent.height + 10;
}

void POIDrawable::updatePicture(int size)
{
    m_picture.update(m_style.pictureFile, size, display->hasRenderTarget());
}

bool POIDrawable::load(XML_File &element)
{
    // Reading into a copy keeps the present look if loading fails.
    SignStyle style = m_style;
    if (!style.load(element, m_is2D))
        return false;
    setStyle(style);
    return true;
}
