/*
 * Holds the speeds assumed for five gradients, interpolates between them, and keeps them with the
 * user's named profiles in an XML file. One table of keys and members serves reading, writing and
 * comparing. Speeds are metres a second throughout; km/h and pace exist only in speedText() and
 * parseSpeed().
 */
#include "integration/profile/SpeedProfile.h"

#include "core/XML_File.h"

#include <QFile>
#include <QLocale>
#include <algorithm>
#include <cmath>

namespace {

const char fileFormat[] = "Orbiscape_SpeedProfile_Data";
constexpr int maxStoredProfiles = 10000;

// A new speed needs an entry here to be stored and compared; speedFor() names its fields itself.
// Under a renamed key, values in existing files are no longer found.
constexpr struct
{
    const char *key;
    double AssumedSpeeds::*speed;
} storedSpeeds[] = {
    {"Speed0", &AssumedSpeeds::speed0},     {"Speed5", &AssumedSpeeds::speed5},
    {"Speed10", &AssumedSpeeds::speed10},   {"SpeedM5", &AssumedSpeeds::speedM5},
    {"SpeedM10", &AssumedSpeeds::speedM10},
};

void readSpeeds(XML_File &element, AssumedSpeeds &speeds)
{
    for (const auto &[key, speed] : storedSpeeds)
        speeds.*speed = element.readDouble(key, speeds.*speed);
}

void writeSpeeds(XML_File &element, const AssumedSpeeds &speeds)
{
    for (const auto &[key, speed] : storedSpeeds)
        element.writeDouble(key, speeds.*speed);
}

/// Metres a second to minutes a kilometre, and back.
double invertPace(double value)
{
    // 1000 m / 60 s shortened: 2.5 m/s gives 100 / 15 = 6.67 minutes. Applied twice it returns the
    // value, so it serves both directions.
    return 100 / (6 * value);
}

} // namespace

AssumedSpeeds AssumedSpeeds::standard()
{
    // The order is that of the fields: level, 5 and 10 % uphill, then 5 and 10 % downhill.
    return {10 / 3.6f, 8 / 3.6f, 4 / 3.6f, 12 / 3.6f, 16 / 3.6f};
}

bool AssumedSpeeds::operator==(const AssumedSpeeds &other) const
{
    return std::all_of(std::begin(storedSpeeds), std::end(storedSpeeds), [&](const auto &stored) {
        return this->*stored.speed == other.*stored.speed;
    });
}

// The gradient is a fraction. For 0.03, k = int(2.6) = 2 and t = 0.6, so the standard speeds give
// 0.4 * 10 + 0.6 * 8 = 8.8 km/h.
double AssumedSpeeds::speedFor(double gradient) const
{
    const double gradients[] = {-0.10f, -0.05f, 0, 0.05f};
    const double speeds[] = {speedM10, speedM5, speed0, speed5, speed10};
    // Clamping k to 0..3 makes the outer classes extrapolate. fmax() and fmin() drop a NaN, so the
    // index stays in range then too.
    const int k = int(std::fmin(std::fmax(20 * gradient + 2, 0), 3));
    const double t = (gradient - gradients[k]) / 0.05;
    const double speed = (1 - t) * speeds[k] + t * speeds[k + 1];
    // Joins the straight line at speed10 with the same slope and stays positive, given a positive
    // speed10. At 0.15 the line gives 0 km/h, and this 4 * 4 / (8 - 0) = 2.
    return speed < speed10 ? speed10 * speed10 / (2 * speed10 - speed) : speed;
}

void SpeedProfile::read(XML_File &element)
{
    *this = {element.readString("Name"), {}};
    // The speeds were just reset, so one missing in the file becomes 0.
    readSpeeds(element, *this);
}

void SpeedProfile::write(XML_File &element) const
{
    element.writeString("Name", name);
    writeSpeeds(element, *this);
}

void SpeedSettings::load(const QString &file)
{
    // Cleared before the file is tried: without a file the list ends up empty, while assumedSpeeds
    // stay.
    speedProfiles.clear();
    XML_File root;
    if (!QFile::exists(file) || !root.openForLoad(file, fileFormat))
        return;
    if (XML_File current = root.getDirectChild("Current"); current.isValid())
        readSpeeds(current, assumedSpeeds);

    const int count = std::min(root.readInt("count"), maxStoredProfiles);
    // Leaving at the first index beyond count relies on ascending indexes. Of two profiles with
    // the same name the first is kept, as add() refuses the second.
    for (const int index : root.getListIndexes("Profile")) {
        if (index >= count)
            break;
        XML_File element = root.getListChild("Profile", index);
        SpeedProfile profile;
        profile.read(element);
        add(profile);
    }
    root.close();
}

bool SpeedSettings::save(const QString &file) const
{
    XML_File root;
    if (!root.openForSave(file, fileFormat))
        return false;
    XML_File current = root.addChild("Current");
    writeSpeeds(current, assumedSpeeds);
    root.writeInt("count", int(speedProfiles.size()));
    for (size_t index = 0; index < speedProfiles.size(); ++index) {
        XML_File element = root.addListChild("Profile", int(index));
        speedProfiles[index].write(element);
    }
    return root.close();
}

bool SpeedSettings::operator==(const SpeedSettings &other) const
{
    // The inherited == compares the speeds alone, so the name is checked separately. The order of
    // the profiles counts as well.
    const auto isSame = [](const SpeedProfile &a, const SpeedProfile &b) {
        return a.name == b.name && a == b;
    };
    return assumedSpeeds == other.assumedSpeeds
           && std::equal(speedProfiles.begin(), speedProfiles.end(), other.speedProfiles.begin(),
                         other.speedProfiles.end(), isSame);
}

bool SpeedSettings::add(const SpeedProfile &profile)
{
    const auto isNamedAlike = [&](const SpeedProfile &other) { return other.name == profile.name; };
    if (profile.name.isEmpty() || profile.name == "-"
        || std::any_of(speedProfiles.begin(), speedProfiles.end(), isNamedAlike))
        return false;
    speedProfiles.push_back(profile);
    return true;
}

QString speedText(double speed, bool paceMode)
{
    // The pace is in decimal minutes: 6.67 stands for 6 min 40 s.
    return paceMode ? QString::number(invertPace(speed), 'f', 2)
                    : QString::number(speed * kmhFactor, 'f', 1);
}

std::optional<double> parseSpeed(const QString &text, bool paceMode)
{
    bool isNumber = false;
    // The point that speedText() writes is understood first; the system's locale then gets its
    // turn, for a decimal comma for instance.
    double value = text.toDouble(&isNumber);
    if (!isNumber)
        value = QLocale::system().toDouble(text, &isNumber);
    const double highest = paceMode ? 16.66f : 600;
    // Written as a negated range so that "nan", which converts as a number, fails too. The lower
    // limit lies just under 0.1 to let 0.1 in, and keeps 0 away from invertPace().
    if (!isNumber || !(value > 0.099999f && value <= highest))
        return std::nullopt;
    return paceMode ? invertPace(value) : value / kmhFactor;
}
