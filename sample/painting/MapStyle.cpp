/*
 * Keeps the drawing sizes for a range of scales in a constant table, picks the row that suits a
 * scale and turns a building into its corners in a picture. References from forScale point into
 * that table and stay valid.
 */
#include "sample/painting/MapStyle.h"

#include <algorithm>

namespace {

// clang-format off
constexpr MapStyle styles[] = {
    // m/px  lines   roads                          rail brook houses trees  town vill haml water land number
    {  2,    10,  {11, 9, 8, 6.5, 2.0, 1.4},        4.0, 1.5, true,  true,   34,  24,  15,  16,  15,  11},
    {  4,    10,  { 8, 7, 6, 4.0, 1.4, 1.0},        3.4, 1.2, true,  true,   28,  20,  13,  14,  13,  10},
    {  8,    20,  { 6, 5, 4, 2.0, 0.8, 0.6},        2.8, 0.9, true,  false,  24,  16,  11,  12,  11,   9},
    { 16,    50,  {4.5, 3.6, 2.6, 0.8, 0, 0},       2.2, 0.7, false, false,  20,  13,   0,  11,  10,   8},
    { 32,   100,  {3.2, 2.2, 1.4, 0, 0, 0},         1.6, 0.5, false, false,  17,  10,   0,  10,   0,   0},
    { 64,     0,  {2.2, 1.4, 0.7, 0, 0, 0},         1.1, 0.4, false, false,  14,   0,   0,   0,   0,   0},
    {128,     0,  {1.5, 0.9, 0, 0, 0, 0},           0,   0.4, false, false,  11,   0,   0,   0,   0,   0},
    {256,     0,  {1.0, 0.6, 0, 0, 0, 0},           0,   0.3, false, false,   0,   0,   0,   0,   0,   0},
};
// clang-format on

} // namespace

const MapStyle &MapStyle::forScale(double metresPerPixel)
{
    // The first row at least as coarse wins, so rows must stay in ascending order: 5 m/px gets the
    // row for 8. The search ends before the last row, which thus serves anything coarser, such as
    // 300.
    return *std::find_if(std::begin(styles), std::end(styles) - 1, [&](const MapStyle &style) {
        return style.metresPerPixel >= metresPerPixel;
    });
}

QPolygonF outline(const Building &building, const MapFrame &frame)
{
    const V2D front = building.width / 2 * building.front;
    const V2D side = building.depth / 2 * V2D(-building.front.y, building.front.x);
    QPolygonF corners;
    // Neighbouring corners differ in one sign, so the polygon runs round the building; in another
    // order its sides would cross.
    for (const V2D &corner : {front + side, front - side, -1 * (front + side), side - front})
        corners << frame.pixel(building.centre + corner);
    return corners;
}
