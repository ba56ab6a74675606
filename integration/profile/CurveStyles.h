#pragma once

#include <QColor>
#include <QPixmap>
#include <qwt_symbol.h>

class QComboBox;

/// The colours, widths and point markers that the curves of a path can have, and their pictures.
namespace CurveStyles {

constexpr int colorCount = 12;
constexpr int maxWidth = 5;

QColor color(int index); ///< invalid outside 0 to 11
QPixmap swatch(int index);
/// For an item of the marker box; the first is no symbol.
QwtSymbol::Style symbol(int marker);

/// Each gives the items of a box their pictures. The first colour item is "off".
void setColorIcons(QComboBox &box);
void setWidthIcons(QComboBox &box);
void setMarkerIcons(QComboBox &box);

} // namespace CurveStyles
