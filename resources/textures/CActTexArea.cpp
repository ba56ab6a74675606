/*
 * Stores where the map area and the frames lie and derives from them the scales, the offsets and a
 * projective matrix, which toArea() applies. setCArea() has to come before setDArea(), whose
 * corners are stored relative to it and are not recomputed later.
 */
#include "resources/textures/CActTexArea.h"

namespace {

// Written as a negation so that NaN sizes count as degenerate too.
bool isDegenerate(const BBox2D &box)
{
    return !(box.width() > 0 && box.height() > 0);
}

} // namespace

void CActTexArea::setCArea(const P2D &p1, const P2D &p2)
{
    cArea = BBox2D(p1, p2);
}

void CActTexArea::setDArea(const P2D &p0, const P2D &p1, const P2D &p2, const P2D &p3)
{
    if (isDegenerate(cArea))
        return;
    const auto relative = [this](const P2D &p) {
        return V2D((p.x - cArea.min.x) / cArea.width(), (p.y - cArea.min.y) / cArea.height());
    };
    const V2D q0 = relative(p0), q1 = relative(p1), q2 = relative(p2), q3 = relative(p3);
    areaOrigin = q0;
    areaEdgeU = q1 - q0;
    areaEdgeV = q2 - q0;
    areaFarCorner = q3;
    isParallelogram = q3 == q1 + q2 - q0;
    isFullArea =
        isParallelogram && q0 == V2D(0, 0) && areaEdgeU == V2D(1, 0) && areaEdgeV == V2D(0, 1);

    // The projective map: w = 1 + s u + t v bends the parallelogram to the fourth corner.
    const V2D alongV = q1 - q3, alongU = q2 - q3, rest = q0 - q1 + q3 - q2;
    // For a parallelogram rest is 0, hence s = t = 0 and the map is affine. Corners (0, 0), (1,
    // 0), (0, 1), (2, 2) give s = t = -1/3: at (1, 1) w is 1/3, and (2/3, 2/3) / w is (2, 2).
    const double determinant = cross(alongV, alongU);
    const double s = determinant != 0 ? cross(rest, alongU) / determinant : 0;
    const double t = determinant != 0 ? cross(alongV, rest) / determinant : 0;
    const V2D u = areaEdgeU + s * q1, v = areaEdgeV + t * q2;
    const double matrix[4][4] = {{u.x, v.x, 0, q0.x}, {u.y, v.y, 0, q0.y}, {}, {s, t, 0, 1}};
    std::copy(&matrix[0][0], &matrix[0][0] + 16, &areaMatrix[0][0]);
}

void CActTexArea::setCFrame(const P2D &p1, const P2D &p2)
{
    cFrame = BBox2D(p1, p2);
    updateFrames();
}

void CActTexArea::setDFrame(const P2D &p1, const P2D &p2)
{
    dFrame = BBox2D(p1, p2);
    updateFrames();
}

void CActTexArea::updateFrames()
{
    // Guards the divisions; the previous values stay.
    if (isDegenerate(cFrame) || isDegenerate(dFrame))
        return;
    frameScaleX = cFrame.width() / dFrame.width();
    frameScaleY = cFrame.height() / dFrame.height();
    frameOffsetX = (dFrame.min.x - cFrame.min.x) / cFrame.width();
    frameOffsetY = (dFrame.min.y - cFrame.min.y) / cFrame.height();
    framesUnset = false;
}

P2D CActTexArea::toArea(double u, double v) const
{
    const auto row = [&](const double *m) { return m[0] * u + m[1] * v + m[3]; };
    const double w = row(areaMatrix[3]);
    return {row(areaMatrix[0]) / w, row(areaMatrix[1]) / w};
}
