#pragma once

#include <QMetaType>
#include <QVector>

/// One value shown for one rider.
struct DisplayData
{
    enum Type : int {
        Time = 2,     ///< s; like distance and energy, what is left while a goal counts down
        Distance = 3, ///< km
        Power = 4,    ///< W; the level of a rowing machine
        Speed = 5,    ///< km/h
        Energy = 6,   ///< kJ
        Rate = 7,     ///< of the pedals or strokes, per minute
        Pulse = 8,
        Gradient = 9, ///< percent
        Gear = 10,
        Strokes = 11,
        AverageStrokePower = 12,
        MaxStrokePower = 13,
        PulsePercent = 14, ///< of the pulse limit
        Place = 15         ///< in a studio race, from 1
    };

    int type = 0;
    double value = 0;
};

using DisplayDataList = QVector<DisplayData>;

Q_DECLARE_METATYPE(DisplayData)
