/*
 * Colours the ground of the map from sampled fields. drawLand() lays the covers, the light on the
 * slopes and the lake over each other for each pixel, and for coarse scales draws a finer picture
 * and halves it. drawContours() then works on the finished picture and finds the lines from height
 * and slope alone, without tracing them. The constructor prepares the smoothed reliefs from which
 * it chooses by scale.
 */
#include "sample/painting/MapGround.h"

#include "sample/landscape/LandCover.h"
#include "sample/painting/Tint.h"

#include <algorithm>

namespace {

/// How much darker (below 0) or lighter a slope is than flat land, lit from the north-west.
float shade(float towardsEast, float towardsNorth, float exaggeration)
{
    // The product of the light's direction with the surface normal, less its value on flat land,
    // so level ground gives 0. A scaled rise of 0.5 to the east faces the light and gives about
    // 0.15, the same fall about -0.30.
    const float gx = exaggeration * towardsEast, gy = exaggeration * towardsNorth;
    constexpr float height = 0.70f, side = 0.505f; // of the light
    return (side * gx - side * gy + height) / std::sqrt(1 + gx * gx + gy * gy) - height;
}

} // namespace

QImage halved(const QImage &picture)
{
    QImage half(picture.width() / 2, picture.height() / 2, picture.format());
    // Adding 2 before the division rounds to the nearest: a sum of 42 gives 11, one of 41 gives
    // 10. Pixels are read as QRgb, so the picture needs a format of 32 bits; an odd last row or
    // column is dropped.
    const auto mean = [](QRgb a, QRgb b, QRgb c, QRgb d, int shift) {
        return ((a >> shift & 255) + (b >> shift & 255) + (c >> shift & 255) + (d >> shift & 255)
                + 2)
               / 4;
    };
    for (int y = 0; y < half.height(); ++y) {
        const auto *upper = reinterpret_cast<const QRgb *>(picture.constScanLine(2 * y));
        const auto *lower = reinterpret_cast<const QRgb *>(picture.constScanLine(2 * y + 1));
        auto *out = reinterpret_cast<QRgb *>(half.scanLine(y));
        for (int x = 0; x < half.width(); ++x, upper += 2, lower += 2) {
            out[x] = qRgb(int(mean(upper[0], upper[1], lower[0], lower[1], 16)),
                          int(mean(upper[0], upper[1], lower[0], lower[1], 8)),
                          int(mean(upper[0], upper[1], lower[0], lower[1], 0)));
        }
    }
    return half;
}

MapGround::MapGround(const Landscape &landscape) : m_landscape(landscape)
{
    m_reliefs.push_back(landscape.relief().ground());
    // drawContours() picks one of these by an index up to 3, so three steps have to follow the
    // original. Each is smoothed before it is coarsened, as detail finer than the new grid would
    // turn into false shapes.
    for (int i = 0; i < 3; ++i) {
        Field smoother = m_reliefs.back();
        smoother.smooth(6);
        m_reliefs.push_back(smoother.coarsened());
    }
}

QImage MapGround::draw(const MapFrame &frame, const QImage &gaps) const
{
    QImage picture = drawLand(frame, 2);
    if (MapStyle::forScale(frame.metresPerPixel).contours > 0)
        drawContours(picture, frame, gaps);
    return picture;
}

/// \a detail: how often the pixels may be divided.
QImage MapGround::drawLand(const MapFrame &frame, int detail) const
{
    // The fields have finer patterns than coarse pixels can show.
    constexpr double finest = 8;
    // At 32 m a pixel this goes through 16 to 8 m, and the result is halved twice. Detail bounds
    // the work: beyond 32 m the land is still drawn at only four times the width and height.
    if (frame.metresPerPixel > finest && detail > 0) {
        return halved(
            drawLand({frame.northWest, frame.metresPerPixel / 2, 2 * frame.width, 2 * frame.height},
                     detail - 1));
    }

    const double step = frame.metresPerPixel;
    const P2D first = frame.northWest + V2D(step / 2, -step / 2);
    // The slopes need a neighbour to the east and one to the south of the last pixels.
    const int columns = frame.width + 1, rows = frame.height + 1;
    const auto sample = [&](const Field &field) {
        return field.sample(first, step, columns, rows);
    };
    const LandCover &cover = m_landscape.cover();
    const std::vector<float> ground = sample(m_landscape.relief().ground()),
                             lake = sample(m_landscape.relief().lakeDepth()),
                             woods = sample(cover.woods()), meadows = sample(cover.meadows()),
                             builtUp = sample(cover.builtUp());

    static const Tint paper(MapColour::paper), meadow(MapColour::meadow), wood(MapColour::wood),
        woodEdge(MapColour::woodEdge), settled(MapColour::builtUp), water(MapColour::water),
        shore(MapColour::shore), shadow(MapColour::shadow), light(MapColour::light);
    // At 4 m a pixel this is 3, so a border passes from nothing to full cover while its field goes
    // from -1/6 to 1/6.
    const float sharpness = float(12 / step); // of the borders, which are some metres wide

    QImage picture(frame.width, frame.height, QImage::Format_RGB32);
    for (int y = 0; y < frame.height; ++y) {
        auto *out = reinterpret_cast<QRgb *>(picture.scanLine(y));
        for (int x = 0; x < frame.width; ++x) {
            const std::size_t i = std::size_t(y) * std::size_t(columns) + std::size_t(x);
            // The order counts: woods cover meadows, settled land covers both, and the light then
            // falls on the mixture.
            Tint tint = paper;
            tint.cover(meadow, share(0.5f + sharpness * meadows[i]));
            tint.cover(wood, share(0.5f + sharpness * woods[i]));
            tint.cover(woodEdge, 0.6f * share(1 - std::abs(sharpness * woods[i])));
            tint.cover(settled, share(0.5f + sharpness * builtUp[i] / 2));

            const float light1 =
                shade((ground[i + 1] - ground[i]) / float(step),
                      (ground[i] - ground[i + std::size_t(columns)]) / float(step), 1.9f);
            tint.cover(light1 < 0 ? shadow : light, share(light1 < 0 ? -0.85f * light1 : light1));

            // Further from the water neither colour could show, so the roots are saved.
            if (lake[i] > -10) {
                const float slope =
                    std::hypot(lake[i + 1] - lake[i], lake[i + std::size_t(columns)] - lake[i]);
                // Depth divided by its change per pixel gives the distance to the shore: a depth
                // of 0.5 with a slope of 0.25 lies 2 pixels out. The lower bound prevents a
                // division by zero where the lake bed is level.
                const float offshore = lake[i] / std::max(slope, 1e-3f); // pixels
                tint.cover(water, share(0.5f + offshore));
                tint.cover(shore, share(1.3f - std::abs(offshore)));
            }
            out[x] = tint.colour();
        }
    }
    return picture;
}

/// A pixel is brown by its distance to the next line, which height and slope tell.
void MapGround::drawContours(QImage &picture, const MapFrame &frame, const QImage &gaps) const
{
    const double step = frame.metresPerPixel;
    // The coarser the scale, the smoother the relief; on the original one, small bumps would crowd
    // the lines.
    const std::size_t smoothness = step > 16 ? 3 : step > 8 ? 2 : step > 4 ? 1 : 0;
    const P2D first = frame.northWest + V2D(-step / 2, step / 2); // one pixel more on each side
    const int columns = frame.width + 2, rows = frame.height + 2;
    const std::vector<float> ground = m_reliefs[smoothness].sample(first, step, columns, rows);
    const std::vector<float> lake =
        m_landscape.relief().lakeDepth().sample(first, step, columns, rows);

    const float interval = float(MapStyle::forScale(step).contours);
    static const Tint brown(MapColour::contour);
    for (int y = 0; y < frame.height; ++y) {
        auto *out = reinterpret_cast<QRgb *>(picture.scanLine(y));
        const uchar *gap = gaps.isNull() ? nullptr : gaps.constScanLine(y);
        for (int x = 0; x < frame.width; ++x) {
            const std::size_t i = std::size_t(y + 1) * std::size_t(columns) + std::size_t(x + 1);
            const float line = std::round(ground[i] / interval);
            // The differences span two pixels, hence the half in the slope below.
            const float dx = ground[i + 1] - ground[i - 1];
            const float dy = ground[i + std::size_t(columns)] - ground[i - std::size_t(columns)];
            const float slope = std::max(std::sqrt(dx * dx + dy * dy) / 2, 1e-4f); // a pixel
            const float away = std::abs(ground[i] - line * interval) / slope;
            const bool isStrong = int(line) % 5 == 0;
            float strength = share((isStrong ? 1.3f : 0.95f) - away) * (isStrong ? 0.85f : 0.62f);
            if (strength <= 0 || lake[i] > 0)
                continue;
            // One byte for each pixel of a mask as large as the picture: 255 keeps the line, 0
            // removes it, values between soften the rim.
            if (gap)
                strength *= gap[x] / 255.0f;
            Tint tint(out[x]);
            tint.cover(brown, strength);
            out[x] = tint.colour();
        }
    }
}
