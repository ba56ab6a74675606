/*
 * Holds what was measured at one moment of a training and can hand it on as a point for the map.
 * The setters store their value as it comes, without check or conversion, so the caller has to
 * deliver the unit the getter names. Units change only in toPathPoint(), which works on a copy and
 * leaves the sample alone. A new sample is all zeros, so a value that was never set looks like a
 * measured zero.
 */
#pragma once

#include "base/algebra/Vector.h"

// Enough for declaring toPathPoint(); whoever calls it has to include the full type.
class SLPathPoint;

/// One sample of a training.
class SLTrainingData
{
public:
    int getPointInTime() const { return m_pointInTime; } ///< seconds
    void setPointInTime(int value) { m_pointInTime = value; }
    double getDistance() const { return m_distance; } ///< km
    void setDistance(double value) { m_distance = value; }
    double getSpeed() const { return m_speed; } ///< km/h
    void setSpeed(double value) { m_speed = value; }
    double getPower() const { return m_power; } ///< W; the level when rowing
    void setPower(double value) { m_power = value; }
    double getEnergy() const { return m_energy; } ///< kJ
    void setEnergy(double value) { m_energy = value; }
    double getGrade() const { return m_grade; } ///< percent
    void setGrade(double value) { m_grade = value; }
    double getRpm() const { return m_rpm; }
    void setRpm(double value) { m_rpm = value; }
    double getPulse() const { return m_pulse; }
    void setPulse(double value) { m_pulse = value; }
    int getGear() const { return m_gear; }
    void setGear(int value) { m_gear = value; }
    double getPulsePercent() const { return m_pulsePercent; }
    void setPulsePercent(double value) { m_pulsePercent = value; }
    int getStrokes() const { return m_strokes; }
    void setStrokes(int value) { m_strokes = value; }
    double getAvPower() const { return m_avPower; }
    void setAvPower(double value) { m_avPower = value; }
    double getMaxPower() const { return m_maxPower; }
    void setMaxPower(double value) { m_maxPower = value; }
    int getStrokesPerMinute() const { return m_strokesPerMinute; }
    void setStrokesPerMinute(int value) { m_strokesPerMinute = value; }
    double getCoordX() const { return m_coordX; } ///< in the map's grid
    void setCoordX(double value) { m_coordX = value; }
    double getCoordY() const { return m_coordY; }
    void setCoordY(double value) { m_coordY = value; }
    P2D getCoordinates() const { return P2D(m_coordX, m_coordY); }
    // Sets both halves together, so that no position mixes an old and a new coordinate.
    void setCoordinates(double x, double y)
    {
        m_coordX = x;
        m_coordY = y;
    }

    /// With the inclination as a fraction and the speed in m/s, as the map wants them.
    SLPathPoint toPathPoint(bool withInclination, bool withPulse, bool withRpm, bool withStrokeRate,
                            bool withSpeed, bool withPower) const;

private:
    // Reaches the fields without getters, so renaming or retyping one can affect it.
    friend struct RecordColumns;

    // Whole seconds: samples within the same second get the same time on the path.
    int m_pointInTime = 0;
    double m_distance = 0;
    double m_speed = 0;
    double m_power = 0;
    double m_energy = 0;
    // A grade of 5 leaves toPathPoint() as 0.05.
    double m_grade = 0;
    double m_rpm = 0;
    double m_pulse = 0;
    int m_gear = 0;
    double m_pulsePercent = 0;
    int m_strokes = 0;
    double m_avPower = 0;
    double m_maxPower = 0;
    int m_strokesPerMinute = 0;
    double m_coordX = 0;
    double m_coordY = 0;
};
