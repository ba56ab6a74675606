#pragma once

#include "training/database/SLTraining.h"
#include "training/database/SLUser.h"

#include <functional>
#include <memory>
#include <optional>

class SLPath;

/// A training with all that protocol and export tell of it.
struct StoredTraining
{
    /// Mean, largest value (at least 0) and smallest value; all 0 without samples.
    struct Statistics
    {
        double mean = 0, maximum = 0, minimum = 0;
    };
    using Value = std::function<double(const SLTrainingData &)>;

    SLTraining training;
    SLUser owner;
    std::vector<SLTrainingData> samples;
    const SLPath *course = nullptr; ///< null when it is no longer known
    quint16 language = 0;
    int deviceKind = 0;
    QString deviceType, deviceModel;

    /// Nothing when the training or its owner is gone.
    static std::optional<StoredTraining> load(int id);

    /// A pulse of 0 is no reading: \a onlyPositive leaves such samples out.
    Statistics statistics(const Value &value, bool onlyPositive = false) const;
    QString courseName() const; ///< the training's own without a course

    /// Which values the device and the course have given.
    bool hasPowerAndRate() const;
    bool hasIncline() const;

    /// A fitness course with the mean power of each whole minute.
    std::unique_ptr<SLPath> toPowerCourse() const;
};

/// Numbers as protocol and export write them.
QString wholeText(double value);               ///< cut towards zero
QString fixedText(double value, int decimals); ///< in the user's locale
QString durationText(int seconds);             ///< "01:02:05"
