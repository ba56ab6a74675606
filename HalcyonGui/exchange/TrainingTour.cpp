/*
 * Samples a line every 10 m and turns the samples into the texts of three tour files. The
 * constructor fills m_scenePoints and m_profile in step, so the same row of the fine profile and
 * of the picture positions belongs to the same sample. The coarse profile reduces the samples and
 * spaces them evenly again, with Way interpolating both along the line and between the heights.
 */
#include "HalcyonGui/exchange/TrainingTour.h"

#include "base/NumberText.h"
#include "core/ConfigManager.h"
#include "core/TerrainPoint.h"
#include "engine/Camera.h"
#include "geometry/curves/ReduceProfile.h"
#include "geoobjects/model/Path.h"

#include <optional>

namespace {

constexpr double sampleStep = 10, coarseStep = 100; ///< metres
constexpr double metresForEachSmoothedSample = 300;
constexpr int maxCoarsePoints = 250;

/// Points at rising distances from the start, and the straight ways between them.
struct Way
{
    std::vector<double> distances;
    std::vector<P2D> points;

    // Needs at least one point; a distance beyond either end gives the end point. In between, the
    // distance lies strictly above distances[next - 1], so doubled points never cause a division
    // by zero. With distances 0, 100 and 250, asking for 130 gives next = 2 and part = 30 / 150 =
    // 0.2.
    P2D at(double distance) const
    {
        const size_t next =
            std::lower_bound(distances.begin(), distances.end(), distance) - distances.begin();
        if (next == 0 || next == points.size())
            return next == 0 ? points.front() : points.back();
        const double part =
            (distance - distances[next - 1]) / (distances[next] - distances[next - 1]);
        return points[next - 1] + (points[next] - points[next - 1]) * part;
    }
};

Way wayOf(const Path &line)
{
    Way way;
    double distance = 0;
    for (const auto &point : line.getPoints()) {
        if (!way.points.empty())
            distance += (point->getPosition() - way.points.back()).length();
        way.distances.push_back(distance);
        way.points.push_back(point->getPosition());
    }
    return way;
}

QByteArray wholeNumberRow(const P2D &values)
{
    return QByteArray::number(int(values.x)) + ' ' + QByteArray::number(int(values.y)) + '\n';
}

std::optional<P2D> pixelOf(const P3D &point, const Camera &camera)
{
    const V3D fromEye = V3D(point) - camera.getEye(), forward = camera.getAxes().forward;
    P2D pixel;
    // A point behind the eye has no place in the picture, so the depth along the view is tested
    // before projecting.
    if (dot(fromEye, forward) <= 0.001 || !camera.project(point, pixel))
        return std::nullopt;
    pixel.y = camera.getHeight() - pixel.y;
    const BBox2D picture({0, 0}, P2D(camera.getWidth(), camera.getHeight()));
    return picture.contains(pixel) ? std::optional(pixel) : std::nullopt;
}

} // namespace

TrainingTour::TrainingTour(const Path &line) : m_length(line.getLength())
{
    const Way way = wayOf(line);
    const double heightScale = ConfigManager::instance()->heightScale();
    // The end gets a sample only when the length is a multiple of 10: 25 m gives 0, 10 and 20.
    for (double distance = 0; distance <= m_length; distance += sampleStep) {
        m_scenePoints.push_back(getTerrainPoint(way.at(distance)));
        // The profile takes the height without the scene's scale, while m_scenePoints keeps it for
        // the projection.
        m_profile.emplace_back(distance, m_scenePoints.back().z / heightScale);
    }
}

QByteArray TrainingTour::fineProfile() const
{
    QByteArray text;
    for (const P2D &sample : m_profile)
        text += wholeNumberRow(sample);
    return text;
}

QByteArray TrainingTour::coarseProfile() const
{
    Polygon2D profile(m_profile);
    float maxSlope = 0;
    const auto reduced = reduceProfile(profile, maxSlope, ReduceToCount, maxCoarsePoints, 0,
                                       int(m_length / metresForEachSmoothedSample));
    Way way;
    for (int i = 0; i < reduced->getNumVertices(); ++i) {
        // In this Way x is the distance and y the height, so at() yields heights.
        way.points.push_back(reduced->getPoint2D(i));
        way.distances.push_back(way.points.back().x);
    }

    const double end = way.distances.back();
    const int fullCount = int(end / coarseStep) + 1;
    // 30 km would need 301 rows, so the step becomes 30000 / 250 = 120 m and the last row stands
    // at 29880; 12.34 km keeps 100 m and gets 124 rows.
    const double step = fullCount > maxCoarsePoints ? end / maxCoarsePoints : coarseStep;
    std::string text;
    for (int i = 0; i < std::min(fullCount, maxCoarsePoints); ++i)
        text += formatFixed(i * step, 2) + ' ' + formatFixed(way.at(i * step).y, 2) + '\n';
    return QByteArray::fromStdString(text);
}

QByteArray TrainingTour::picturePositions(const Camera &camera) const
{
    std::vector<std::optional<P2D>> pixels;
    for (const P3D &point : m_scenePoints)
        pixels.push_back(pixelOf(point, camera));

    const auto firstShown =
        std::find_if(pixels.begin(), pixels.end(), [](const auto &p) { return p.has_value(); });
    // Samples before the first visible one take its pixel; if none is visible, all rows are "0 0".
    P2D last = firstShown == pixels.end() ? P2D(0, 0) : **firstShown;
    QByteArray text;
    for (const auto &pixel : pixels) {
        last = pixel.value_or(last);
        text += wholeNumberRow(last);
    }
    return text;
}
