/*
 * Decodes position sentences with a table that tells where each type keeps its values.
 * dispatchSentence checks the sum, finds the layout and has decode write into the caller's fix,
 * where values that the sentence lacks stay as they were. Its true result means only that the sum
 * did not disagree, also for a type that the table does not know.
 */
#include "gps/nmea/NmeaSentence.h"

#include "gps/RecordFields.h"
#include "gps/nmea/NmeaChecksum.h"

#include <QStringList>

namespace {

/// The numbers of the fields; 0 for what the sentence does not have. A coordinate is followed by
/// its hemisphere.
const struct Layout
{
    const char *type;
    // Must reach the highest field in use, because decode indexes without a check: GLL reads field
    // 6 and asks for six commas.
    int commas; ///< at least: receivers of today add a field or two
    int quality, time, latitude, longitude, satellites, altitude, speed, course;
} layouts[] = {
    {"GGA", 14, 6, 1, 2, 4, 7, 9, 0, 0},
    {"RMC", 11, 2, 1, 3, 5, 0, 0, 7, 8},
    {"GLL", 6, 6, 5, 1, 3, 0, 0, 0, 0},
};

bool checkChecksum(const QString &sentence)
{
    // A sentence without a "*" has no sum to compare and passes.
    const int star = sentence.indexOf('*');
    return star < 0 || sentence.mid(star + 1, 2) == nmeaChecksumText(sentence);
}

QString sentenceType(const QString &sentence)
{
    // Skips the "$" and two letters of the talker: "$GPGGA" gives "GGA".
    return sentence.mid(3, 3);
}

std::optional<double> parseDouble(const QString &field)
{
    bool isNumber = false;
    const double number = field.toDouble(&isNumber);
    return isNumber && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

std::optional<int> parseInt(const QString &field)
{
    const auto number = parseDouble(field);
    return number ? std::optional(truncateToInt32(*number)) : std::nullopt;
}

std::optional<NmeaFix::Time> parseTime(const QString &field)
{
    // 123519.5 loses its fraction and splits into 12, 35 and 19. A field that is no number becomes
    // -1 and is refused below; second 60 is let through for leap seconds.
    const int digits = parseInt(field).value_or(-1);
    const NmeaFix::Time time{digits / 10000, digits / 100 % 100, digits % 100};
    if (digits < 0 || time.hour > 23 || time.minute > 59 || time.second > 60)
        return std::nullopt;
    return time;
}

int parseHemisphere(const QString &field)
{
    return field == "S" || field == "W" ? -1 : 1;
}

std::optional<double> parseDegreesMinutes(const QString &field, const QString &hemisphere)
{
    const auto number = parseDouble(field);
    if (!number)
        return std::nullopt;
    // 4807.038 is 48 degrees and 7.038 minutes, so 48.1173, negative for "S" or "W".
    const double degrees = std::trunc(*number / 100);
    return (degrees + (*number - degrees * 100) / 60) * parseHemisphere(hemisphere);
}

/// Without satellites many receivers repeat their last position, and mark it: a status of "V", or a
/// quality of 0.
bool isVoid(const QString &quality)
{
    // For a status of "A" parseInt has no value, which does not equal 0, so it is not void.
    return quality == "V" || parseInt(quality) == 0;
}

template <class Value>
void update(std::optional<Value> &value, const std::optional<Value> &newer)
{
    if (newer)
        value = newer;
}

void decode(const QStringList &fields, const Layout &layout, NmeaFix &fix)
{
    const auto field = [&](int number) {
        // Field 0 is the sentence's tag, so 0 is free to mean absent. The cut at "*" takes the
        // check sum off the last field.
        return number ? fields[number].section('*', 0, 0).trimmed() : QString();
    };
    const auto coordinate = [&](int number) {
        return parseDegreesMinutes(field(number), field(number + 1));
    };
    // Time and satellites are taken even from a void sentence, the rest is not.
    update(fix.utcTime, parseTime(field(layout.time)));
    update(fix.satellites, parseInt(field(layout.satellites)));
    if (isVoid(field(layout.quality)))
        return;
    update(fix.latitude, coordinate(layout.latitude));
    update(fix.longitude, coordinate(layout.longitude));
    update(fix.altitude, parseDouble(field(layout.altitude)));
    update(fix.speedKnots, parseDouble(field(layout.speed)));
    update(fix.course, parseDouble(field(layout.course)));
}

} // namespace

bool dispatchSentence(const QString &sentence, NmeaFix &fix)
{
    if (!checkChecksum(sentence))
        return false;
    for (const Layout &layout : layouts) {
        if (sentenceType(sentence) == layout.type && sentence.count(',') >= layout.commas)
            decode(sentence.split(','), layout, fix);
    }
    return true;
}
