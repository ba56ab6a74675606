/*
 * Draws the figures of a training as overlays on the 3D view. The constructor makes them hidden
 * and enters this object in the view's group of screen overlays; from then on draw() collects the
 * boxes of the visible inlays, has layOutInlays() arrange them and moves the overlays before they
 * are drawn. Text becomes an image only when it changes, and its size is kept in the box for the
 * next layout.
 */
#include "integration/ScreenInlays.h"

#include "engine/DispOpenGL.h"
#include "engine/RenderQueue.h"
#include "engine/Simple2D.h"

#include <QGuiApplication>
#include <QPainter>
#include <QPainterPath>

namespace {

Simple2D *addHiddenOverlay(Simple2DDraw &drawer)
{
    auto *overlay = new Simple2D;
    overlay->setVisible(false);
    drawer.add(overlay);
    return overlay;
}

} // namespace

QSize renderTextOverlay(Simple2D &overlay, const QString &text, const QFont &font)
{
    const QFontMetrics metrics(font);
    const QSize size(metrics.horizontalAdvance(text), metrics.height());
    // At least 1 by 1, so that an empty text still gives an image to paint on. At a pixel ratio of
    // 2, a text of 100 by 40 gets an image of 200 by 80.
    QImage image(size.expandedTo({1, 1}) * qApp->devicePixelRatio(), QImage::Format_RGBA8888);
    image.setDevicePixelRatio(qApp->devicePixelRatio());
    image.fill(Qt::transparent);
    QPainterPath letters;
    letters.addText(0, metrics.ascent(), font, text);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    // The rim goes first: its pen is 4 wide and centred on the outline, so the white filling then
    // covers the inner half and 2 remain outside.
    painter.strokePath(
        letters, QPen(QColor(20, 32, 46, 190), 4, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.fillPath(letters, Qt::white);
    painter.end();

    // Four bytes a pixel leave no padding at the end of a row, so the bits can go over as one
    // block.
    overlay.setImage(image.constBits(), image.width(), image.height(), 4);
    const int longerSide = std::max(size.width(), size.height());
    overlay.setSize(longerSide, longerSide);
    return size;
}

// --- One inlay

InlayPOI::InlayPOI(int id, Simple2DDraw &drawer)
    : m_box{id, {0, 0}, 0, {}, {}}, m_line1(addHiddenOverlay(drawer))
{
    // For other ids m_second stays null, which the methods below check.
    if (Inlay::isInRow(id) || id == Inlay::Rider)
        m_second = addHiddenOverlay(drawer);
    if (id == Inlay::Rider)
        m_second->setSize(48, 48);
}

void InlayPOI::setShown(bool isShown)
{
    m_line1->setVisible(isShown);
    if (m_second)
        m_second->setVisible(isShown);
}

bool InlayPOI::isShown() const
{
    return m_line1->isVisible();
}

bool InlayPOI::setText(const QString &text1, const QString &text2)
{
    const QFont font("Arial", getId() == Inlay::Message ? 40 : 30, QFont::Bold);
    // Compared before the members are overwritten. Without a second overlay a new text2 is stored
    // but doesn't count as a change.
    const bool isFirstNew = text1 != m_text1, isSecondNew = m_second && text2 != m_text2;
    m_text1 = text1;
    m_text2 = text2;
    if (isFirstNew)
        m_box.line1 = renderTextOverlay(*m_line1, text1, font);
    if (isSecondNew && getId() == Inlay::Rider)
        m_second->loadImage(text2);
    else if (isSecondNew)
        m_box.width2 = renderTextOverlay(*m_second, text2, font).width();
    return isFirstNew || isSecondNew;
}

void InlayPOI::place(const InlayBox &box)
{
    m_line1->setPosition(box.first.x(), box.first.y());
    if (m_second)
        m_second->setPosition(box.second.x(), box.second.y());
}

// --- All of them

ScreenInlays::ScreenInlays(DispOpenGL &view, const QString &installFolder)
    : m_background(addHiddenOverlay(*this)),
      m_backgroundFile(installFolder + "Media/background.tif")
{
    // layOut() hands the boxes on in this order, which isn't that of the numbers: 6 comes after 9.
    for (const int id : {-1, -2, 1, 2, 3, 4, 5, 7, 9, 6, 10, 8, 15})
        m_inlays.push_back(InlayPOI(id, *this));
    view.getRenderQueue()->getGroup(RenderQueue::ScreenOverlays)->add(this);
}

InlayPOI *ScreenInlays::find(int id)
{
    const auto found = std::find_if(m_inlays.begin(), m_inlays.end(),
                                    [id](const InlayPOI &inlay) { return inlay.getId() == id; });
    return found == m_inlays.end() ? nullptr : &*found;
}

bool ScreenInlays::setText(int id, const QString &text1, const QString &text2)
{
    InlayPOI *inlay = find(id);
    return inlay && inlay->setText(text1, text2);
}

void ScreenInlays::setShown(int id, bool isShown)
{
    if (InlayPOI *inlay = find(id))
        inlay->setShown(isShown);
}

void ScreenInlays::showBottomBackground()
{
    if (m_background->isVisible())
        return;
    // Loaded anew whenever the background comes back after hideFigures(), but not while it is
    // visible.
    m_background->loadImage(m_backgroundFile);
    m_background->setVisible(true);
}

void ScreenInlays::hideFigures()
{
    for (InlayPOI &inlay : m_inlays) {
        if (inlay.getId() != Inlay::Camera && inlay.getId() != Inlay::Rider)
            inlay.setShown(false);
    }
    m_background->setVisible(false);
}

void ScreenInlays::draw()
{
    layOut();
    Simple2DDraw::draw();
}

void ScreenInlays::layOut()
{
    // Copies: the layout moves the overlays, while the boxes in m_inlays keep only id and text
    // sizes.
    std::vector<InlayBox> boxes;
    for (const InlayPOI &inlay : m_inlays) {
        if (inlay.isShown())
            boxes.push_back(inlay.getBox());
    }
    const QSize view(display->getWidth(), display->getHeight());
    const int rowTop = layOutInlays(boxes, view);
    // find() can't give null here, since the ids come from m_inlays itself.
    for (const InlayBox &box : boxes)
        find(box.id)->place(box);
    // With a view 800 wide and a rowTop of 120, the position is 400, 60 and the size 800 by 120.
    m_background->setPosition(view.width() / 2, rowTop / 2);
    m_background->setSize(view.width(), rowTop);
}
