#pragma once

#include <QString>
#include <set>

struct StoredTraining;

/// What an export can hold beside the time, in the order of its columns.
enum class CsvPart {
    CommonInfo, ///< the lines before the table
    Power,
    Distance,
    Speed,
    Energy,
    RPM,
    Pitch,
    Gear,
    Pulse,
    PulsePercent
};

/// A training for spreadsheets: cells between ";", numbers in the user's locale, and one line for
/// each second, in which its samples are averaged.
QString toCsv(StoredTraining stored, const std::set<CsvPart> &parts);
