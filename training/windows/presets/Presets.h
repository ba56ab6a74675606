#pragma once

#include <QPolygonF>

class SLUser;

/// What a rider has set for his trainings. It is kept until he logs out.
struct Presets
{
    /// A value that stays while it is switched off.
    struct Choice
    {
        bool on = false;
        double value = 0;
    };

    /// The maximum pulse is his limit, and then on; else the one for his age.
    static Presets of(const SLUser &user);

    Choice maxPulse{false, 180};
    Choice targetPulse{false, 130};
    int startPower = 25; ///< W, where the pulse regulator begins
    int maxSpeed = 15;   ///< km/h, how far it drives a treadmill
    int maxIncline = 15; ///< percent

    Choice time{false, 1800};   ///< s
    Choice distance{false, 10}; ///< km
    Choice energy{false, 1000}; ///< kJ
    Choice cadence{false, 70};
    int coolDownMinPower = 25; ///< W

    QPolygonF comparisonCurve; ///< pulse over seconds; empty: none
};
