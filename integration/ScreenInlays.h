#pragma once

#include "engine/Simple2DDraw.h"
#include "integration/InlayLayout.h"

#include <QString>

class QFont;

/// Gives \a overlay the text in white, pixel for pixel, with a dark rim that sets it off from a
/// light map. Returns its size.
QSize renderTextOverlay(Simple2D &overlay, const QString &text, const QFont &font);

/// One or two lines of text over the 3D view; the rider's has a picture in place of the second.
class InlayPOI
{
public:
    /// Hidden. Its overlays belong to \a drawer.
    InlayPOI(int id, Simple2DDraw &drawer);

    int getId() const { return m_box.id; }
    void setShown(bool isShown);
    bool isShown() const;
    /// For the rider's inlay \a text2 names the picture file. False when nothing has changed.
    bool setText(const QString &text1, const QString &text2);

    const InlayBox &getBox() const { return m_box; }
    void place(const InlayBox &box);

private:
    InlayBox m_box;
    Simple2D *m_line1, *m_second = nullptr;
    QString m_text1, m_text2;
};

/// The figures of a training along the edges of a display, drawn as long as this lives. An id that
/// no inlay has is passed over.
class ScreenInlays : private Simple2DDraw
{
public:
    /// The background of the bottom row lies in "Media/" of \a installFolder.
    ScreenInlays(DispOpenGL &view, const QString &installFolder);

    bool setText(int id, const QString &text1, const QString &text2); ///< true: it has changed
    void setShown(int id, bool isShown);
    void showBottomBackground();
    void hideFigures(); ///< all but camera and rider, and the background
    void layOut();

private:
    void draw() override; ///< lays out anew: a window gets its size later than it asks for it
    InlayPOI *find(int id);

    Simple2D *m_background;
    QString m_backgroundFile;
    std::vector<InlayPOI> m_inlays;
};
