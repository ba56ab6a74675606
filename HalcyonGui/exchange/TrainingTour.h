#pragma once

#include "base/algebra/Vector.h"

#include <QByteArray>
#include <QSize>
#include <vector>

class Camera;
class Path;

/// A line as the training software rides it: sampled every 10 m on the terrain of the 3D view. The
/// three texts are the contents of a tour's files.
class TrainingTour
{
public:
    static constexpr QSize pictureSize{525, 350};
    static constexpr double maxLength = 1e7; ///< metres; only a damaged line is longer

    /// \a line has two points at least.
    explicit TrainingTour(const Path &line);

    QByteArray fineProfile() const;   ///< ".OHP": distance and height of each sample
    QByteArray coarseProfile() const; ///< ".FHP": smoothed, and in at most 250 steps
    /// ".PM": the pixel of each sample in the picture that \a camera takes, from the upper left. A
    /// sample that it does not show has the pixel of the last one that it does.
    QByteArray picturePositions(const Camera &camera) const;

private:
    double m_length;
    std::vector<P3D> m_scenePoints;
    std::vector<P2D> m_profile; ///< distance and height, metres
};
