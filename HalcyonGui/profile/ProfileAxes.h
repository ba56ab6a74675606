#pragma once

/// From 0 to a round number of metres just beyond the line's length, in five to ten ticks.
struct DistanceAxis
{
    int tickCount = 10;
    int metresPerTick = 1;

    static DistanceAxis forLength(double metres);
    int length() const { return tickCount * metresPerTick; }
};

/// In metres; it is always divided into ten.
struct HeightAxis
{
    static constexpr int tickCount = 10;
    int lowerLimit = 0;
    int upperLimit = 0;

    static HeightAxis forHeights(double lowest, double highest);
    double heightOfTick(int tick) const; ///< counted from the top
};

int getNumDigits(double value);          ///< of its whole part
int getValueOf(int value, int position); ///< the digit at that place from the left, from 1 on
