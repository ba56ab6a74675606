#pragma once

#include <optional>

/// A rider's time, distance, energy or strokes. They grow as his device's own count does, which may
/// begin anew at any moment, or tell a false value.
class RideCount
{
public:
    double value() const { return m_value; }

    /// Of a training that is continued.
    void goOnFrom(double value) { m_value = value, m_reported = value; }

    /// Takes over the first report as it is. Afterwards no more than \a most is possible.
    void add(double reported, double most)
    {
        const double growth = reported - m_reported.value_or(0);
        if (!m_reported || (growth >= 0 && growth <= most))
            m_value += growth;
        m_reported = reported;
    }

private:
    double m_value = 0;
    std::optional<double> m_reported;
};
