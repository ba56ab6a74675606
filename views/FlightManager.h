#pragma once

#include <QObject>
#include <cstdint>
#include <optional>

class GvGeoObject;
class Path;

/// Flies the camera of the 3D view along a line, a step with each idle tick. Its settings stay from
/// one line to the next. GUI thread only.
class FlightManager : public QObject
{
    Q_OBJECT

public:
    static FlightManager *instance();

    /// Not owned. When the line leaves the registry the flight ends and forgets it.
    void setPath(Path *line);
    Path *getPath() const { return m_path; }
    void setFlying(bool on);
    void setPositionPercent(int percent); ///< nothing without a line
    void setContinue(bool on) { m_isEndless = on; }

    /// 0 to 99: from 20 to nearly 1200 metres a second.
    void setSpeed(int value) { m_speed = value; }
    int getSpeed() const { return m_speed; }
    /// 0 to 99: from 100 to nearly 2000 metres above the ground.
    void setHeight(int value) { m_height = value; }
    int getHeight() const { return m_height; }
    /// The height then counts from the ground where the flight began; hills still lift the camera.
    void setConstantHeight(bool on) { m_isLevel = on; }
    bool getConstantHeight() const { return m_isLevel; }
    /// The least constant height, in hundreds of metres.
    void setMinimal(int value) { m_minimal = value; }

    /// Goes on by the time since the last step. Nothing without a line, or when not flying.
    void step(Path *line);

signals:
    void sigSetPosition(int percent); ///< after every step
    void sigDeactivateFlight();       ///< the flight has ended by itself

private:
    FlightManager() = default;

    void forget(GvGeoObject *object);
    void finish();
    void placeCamera(const Path &line, double length, double seconds);
    double easeEyeHeight(double ground, double seconds);

    Path *m_path = nullptr;
    bool m_isFlying = false, m_isEndless = false, m_isLevel = false;
    int m_speed = 7, m_height = 23, m_minimal = 0;

    double m_position = 0; ///< metres along the line
    std::uint32_t m_lastStep = 0;
    std::optional<double> m_eyeHeight; ///< none before the first step
    double m_ground = 0;               ///< from which the height counts
};
