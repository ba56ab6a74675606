#pragma once

#include "base/algebra/Vector.h"

#include <QImage>
#include <QStringList>
#include <vector>

/// A picture of the overview map and where it lies, as its description file tells.
struct SurveyMapData
{
    enum Kind { Relief = 0, SheetLines = 1, Roads = 2 }; ///< any other: a detail picture

    QString name; ///< of the picture file in the overview folder
    int detailLevel = 0;
    int left = 0, top = 0, right = 0, bottom = 0; ///< grid metres
    int kind = Relief;
    int pixelWidth = 0, pixelHeight = 0;
    QString maskContainer; ///< holds the areas of the products; empty: none are marked
    float tintRed = 0, tintGreen = 0, tintBlue = 0, tintAlpha = 0; ///< 0 to 1

    /// The conversions need an area and a size.
    bool isValid() const;
    P2D toGrid(const QPointF &pixel) const;
    QPointF toPixel(const P2D &grid) const;
};

/// The valid descriptions ("*.txt") in the folder, the smallest file first.
std::vector<SurveyMapData> readSurveyMaps(const QString &folder);

/// What a product's mask may be named after; the first name that has one counts.
using ProductNames = QStringList;

/// The record's picture, tinted where the masks of \a products cover it fully; null when it can't
/// be read. Masks that are missing or do not fit are passed over.
QImage loadSurveyPicture(const QString &folder, const SurveyMapData &record,
                         const std::vector<ProductNames> &products);
