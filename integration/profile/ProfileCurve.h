#pragma once

#include <QtAlgorithms>

/// What a diagram shows. A set of curves is a mask of these bits.
namespace ProfileCurve {

enum Bit {
    CurveHeight = 1,
    CurveGradient = 2,
    CurveSpeed = 4,
    CurvePulse = 8,
    CurvePower = 16,
    CurveCadence = 32,
};

constexpr int count = 6;

/// Diagrams, check boxes and tables have their curves in the order of the bits.
constexpr int bitOf(int index)
{
    return 1 << index;
}

inline int indexOf(int bit)
{
    return int(qCountTrailingZeroBits(quint32(bit)));
}

/// The curves of those among six check boxes that are checked.
template <class Boxes>
int checkedMask(const Boxes &boxes)
{
    int mask = 0;
    for (int index = 0; index < count; ++index)
        mask |= boxes[index]->isChecked() ? bitOf(index) : 0;
    return mask;
}

} // namespace ProfileCurve

/// How the curves are shown.
struct ProfileAxes
{
    bool timeAxis = false; ///< over minutes, else over kilometres
    bool paceMode = false; ///< speeds in minutes a kilometre, else in km/h

    bool operator==(const ProfileAxes &other) const
    {
        return timeAxis == other.timeAxis && paceMode == other.paceMode;
    }
};

/// Kilometres an hour for one metre a second.
constexpr double kmhFactor = 3.6f;
