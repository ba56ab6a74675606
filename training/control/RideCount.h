#pragma once

#include <optional>

/// A rider's time, distance, energy or strokes. They grow as his device's own count does, which may
/// begin anew at any moment, or tell a false value.
class RideCount
{
public:
    double value() const { return m_value; }

    /// Takes the value over as it is: of a training that is continued, or of a record.
    void goOnFrom(double value) { m_value = value, m_reported = value; }

    /// After so many more \a seconds. Takes over the first report as it is; afterwards no more is
    /// possible than \a mostPerSecond since the count last moved: some tell only each 100 m.
    void add(double reported, double seconds, double mostPerSecond)
    {
        constexpr double tolerance = 2;
        m_seconds += seconds;
        const double growth = reported - m_reported.value_or(0);
        const double most = mostPerSecond * (m_seconds + tolerance);
        if (!m_reported || (growth >= 0 && growth <= most))
            m_value += growth;
        if (growth != 0)
            m_seconds = 0;
        m_reported = reported;
    }

private:
    double m_value = 0, m_seconds = 0;
    std::optional<double> m_reported;
};
