#pragma once

#include <QPoint>
#include <QSize>
#include <vector>

/// The inlays with a place of their own. Those from 2 to 10 are values and share the bottom row.
namespace Inlay {
enum : int { Message = -2, Camera = -1, Rider = 1, Place = 15 };

constexpr bool isInRow(int id)
{
    return id >= 2 && id <= 10;
}
} // namespace Inlay

/// An inlay that is shown, in pixels from the lower left corner of the view.
struct InlayBox
{
    int id = 0;
    QSize line1;
    int width2 = 0;       ///< of the second line, if it has one
    QPoint first, second; ///< centres: of the first line, and of the second line or the picture
};

/// Gives the boxes their places; the row keeps their order. Returns the height of the row.
int layOutInlays(std::vector<InlayBox> &boxes, const QSize &view);
