#pragma once

#include "integration/profile/ProfileCurve.h"

#include <QString>
#include <optional>
#include <vector>

class XML_File;

/// How fast a line without speeds and times is taken to be travelled, in metres a second.
struct AssumedSpeeds
{
    double speed0 = 0;   ///< on level ground
    double speed5 = 0;   ///< 5 % uphill
    double speed10 = 0;  ///< 10 % uphill
    double speedM5 = 0;  ///< 5 % downhill
    double speedM10 = 0; ///< 10 % downhill

    static AssumedSpeeds standard(); ///< 10, 8, 4, 12 and 16 km/h
    bool operator==(const AssumedSpeeds &other) const;

    /// Beyond 10 % the outer classes go on; towards the slow end the speed never reaches 0.
    double speedFor(double gradient) const;
};

/// Assumed speeds that the user has given a name.
struct SpeedProfile : AssumedSpeeds
{
    SpeedProfile() = default;
    SpeedProfile(const QString &name, const AssumedSpeeds &speeds)
        : AssumedSpeeds(speeds), name(name)
    {
    }

    void read(XML_File &element);
    void write(XML_File &element) const;

    QString name;
};

/// The speeds in use and all profiles, as they are kept between runs.
struct SpeedSettings
{
    /// What the file lacks stays as it is; a profile with a name that add() refuses is dropped.
    void load(const QString &file);
    bool save(const QString &file) const;
    bool operator==(const SpeedSettings &other) const;

    /// False for an empty name, for "-" and for one that is there already.
    bool add(const SpeedProfile &profile);

    AssumedSpeeds assumedSpeeds = AssumedSpeeds::standard();
    std::vector<SpeedProfile> speedProfiles;
};

/// A speed as its field shows it: km/h, or minutes a kilometre.
QString speedText(double speed, bool paceMode);
/// Nothing for a text that is no number or no sensible speed.
std::optional<double> parseSpeed(const QString &text, bool paceMode);
