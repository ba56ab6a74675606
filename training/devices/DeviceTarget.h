#pragma once

#include "platform/Clock.h"

#include <cmath>
#include <optional>

/// What a device is asked for: its load or its incline. One rule holds for all courses:
///
/// - The course says what the device should be at now. Nothing older is ever asked, and nothing
///   remembers what was refused.
/// - The setting is what the device last took, or has told since: by a new target, or by a speed
///   that it keeps far away from it. Once the device has stood it is 0.
/// - The course's value is asked for until the device has taken it, or the rider has set something
///   himself. Then the device is left alone until that value changes, and a change moves the
///   setting only in its own direction.
/// - A limit only lowers the setting, and a key moves it by one step. But a device that has just
///   stood may still tell what it was set to before: no key moves it then, and no limit a slow one.
/// - While the reports contradict the setting nothing is asked, except at a start and at the end.
///   If they turn out to tell what he has set himself, that also ends a raise that the course has
///   brought meanwhile; a reduction is still asked for.
class DeviceTarget
{
public:
    /// What the device tells with new data, as far as it does.
    struct Report
    {
        std::optional<double> target;
        std::optional<double> actual; ///< it may still be on its way
        double tolerance;             ///< targets that differ by less are the same
        double reach;                 ///< so near to its target it has reached it
    };

    double limit = HUGE_VAL; ///< of the rider and his training

    double setting() const { return m_setting; }
    double asked() const { return m_asked; }   ///< by the course
    bool isClear() const { return m_isClear; } ///< the reports agree with the setting
    bool hasJustStood() const;
    bool isAbove(double highest) const; ///< and has to be lowered to that
    /// It is at what the course says, or still to be asked for it: he has set nothing himself.
    bool isOnCourse() const { return !isSame(m_asked, m_settled) || isSame(m_setting, m_settled); }

    // What happens to it.
    void begin() { settle(NAN); }        ///< whatever it is at, it has to be asked
    void interrupt() { m_last.reset(); } ///< the next report may be an old one
    void noteStop(double told); ///< what it tells while it stands is no news when it runs again
    void noteReport(const Report &report);
    void noteTaken(double value);
    void noteKey(double value); ///< has moved the course there; the next report asks for it

    /// Whether to ask for \a value, which the course says now.
    bool isDue(double value);
    /// The device stays as it is until the course says something else than that.
    void settle(double value) { m_asked = m_heard = m_settled = value; }

private:
    static bool isSame(double a, double b) { return std::abs(a - b) < 1e-4; }
    double distanceTo(double value) const { return std::abs(value - m_setting); }
    void noteOwn(double value);
    bool isStarting() const;
    bool wouldRaise(double value) const;

    double m_setting = 0;
    double m_told = 0; ///< the target that goes with the setting; some devices tell only ours
    std::optional<Report> m_last;
    bool m_isClear = true;
    double m_steady = 0; ///< the actual value, which has not moved far from there
    std::uint32_t m_steadySince = clockMilliseconds(); ///< what it tells before that is old
    bool m_approaches = true;                          ///< it moves towards the setting
    std::optional<std::uint32_t> m_stood; ///< when it last did, if it has taken nothing since
    double m_asked = NAN;                 ///< the course's latest value
    double m_heard = NAN;      ///< the one that his own setting ends: never a reduction that waits
    double m_settled = NAN;    ///< and the one that is done with; none since a start
    std::uint32_t m_begin = 0; ///< when it was first asked since
};
