#pragma once

#include "engine/DrawableObject.h"
#include "geoobjects/drawing/SignFont.h"
#include "geoobjects/drawing/SignPicture.h"
#include "geoobjects/drawing/SignStyle.h"

class POI;

/// What the signs of a point object in the two views have in common: their look, and the text and
/// the picture that follow from it. Drawing never changes the look.
class POIDrawable : public DrawableObject
{
public:
    bool selected = false;

    POI &getOwner() const { return m_owner; }
    int getDrawType() const { return m_style.kind; }
    const SignStyle &getStyle() const { return m_style; }
    void setStyle(const SignStyle &style);
    void setPictureFileName(const QString &file) { m_style.pictureFile = file; }

    const std::string &getText() const { return m_text; } ///< UTF-8, in one line
    const SignFont::Extent &getTextExtent() const { return m_extent; }
    const SignPicture &getPicture() const { return m_picture; }
    /// Asks for the picture when its name has changed. Prints and exports wait for it.
    void updatePicture(int size);

    void save(XML_File &element) const { m_style.save(element, m_is2D); }
    bool load(XML_File &element);

protected:
    POIDrawable(POI &owner, bool is2D);

    /// With the text that a new sign of that kind shows.
    void setKind(int kind, const QString &text);
    virtual void styleChanged() {}

private:
    void updateTextExtent();

    POI &m_owner;
    bool m_is2D;
    SignStyle m_style;
    std::string m_text;
    SignFont::Extent m_extent;
    SignPicture m_picture;
};
