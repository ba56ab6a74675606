/*
 * Places the inlays of a view in two passes: the first shares out the free width of the bottom
 * row, the second sets the centres. Boxes outside the row have fixed spots by identifier; one with
 * an unlisted identifier keeps the centres it came with.
 */
#include "integration/InlayLayout.h"

#include <algorithm>

namespace {

int widthOf(const InlayBox &box)
{
    return std::max(box.line1.width(), box.width2);
}

int gapInRow(const std::vector<InlayBox> &boxes, int viewWidth)
{
    // n boxes have n + 1 gaps, the margins included: three of 200 pixels in a view of 1000 leave
    // 400 / 4 = 100.
    int room = viewWidth, gaps = 1;
    for (const InlayBox &box : boxes) {
        if (Inlay::isInRow(box.id)) {
            room -= widthOf(box);
            ++gaps;
        }
    }
    return room / gaps;
}

} // namespace

int layOutInlays(std::vector<InlayBox> &boxes, const QSize &view)
{
    const int gap = gapInRow(boxes, view.width());
    int cursor = gap, rowTop = 0;
    for (InlayBox &box : boxes) {
        const int w = widthOf(box), h = box.line1.height(), top = view.height() - h / 2;
        if (Inlay::isInRow(box.id)) {
            box.first = {cursor + w / 2 + 1, h + 10};
            box.second = {box.first.x(), 2 * h + 20};
            cursor += w + gap;
            // For h = 20 the second line has its centre at 60 and ends at 70; 10 + 40 + 30 = 80
            // leaves 10 pixels above it.
            rowTop = std::max(rowTop, h / 2 + 2 * h + 30);
        } else if (box.id == Inlay::Camera) {
            box.first = {w / 2 + 10, top};
        } else if (box.id == Inlay::Rider) {
            box.first = {view.width() - w / 2 - 10, top};
            box.second = {view.width() - 2 * (w / 2) - 34, top};
        } else if (box.id == Inlay::Place) {
            box.first = {view.width() / 2, top};
        } else if (box.id == Inlay::Message) {
            box.first = {view.width() / 2, 3 * (view.height() / 4)};
        }
    }
    return rowTop;
}
