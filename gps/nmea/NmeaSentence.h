#pragma once

#include <QString>
#include <optional>

/// The newest values that a receiver has sent.
struct NmeaFix
{
    struct Time
    {
        int hour = 0, minute = 0, second = 0; ///< the second may be a 60th
    };

    std::optional<double> longitude, latitude; ///< degrees, east and north positive
    std::optional<Time> utcTime;
    std::optional<int> satellites;
    std::optional<double> altitude; ///< metres
    std::optional<double> speedKnots;
    std::optional<double> course; ///< degrees
};

/// Enters what a GGA, GLL or RMC sentence of any talker says; of one that calls its fix void, only
/// the time and the satellites. Other sentences, and fields that can't be read, change nothing. The
/// sentence goes from its "$" to before its line end. False only for a wrong checksum; it need not
/// have one.
bool dispatchSentence(const QString &sentence, NmeaFix &fix);
