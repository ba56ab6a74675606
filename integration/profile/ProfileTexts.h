#pragma once

#include "integration/profile/ProfileCurve.h"
#include "platform/SheetFile.h"

#include <QCoreApplication>
#include <QStringList>
#include <optional>
#include <vector>

class PathPoint;
class ProfileData;

/// Profiles as texts and tables, for the read-outs and the exports of the profile diagram.
/// "x" is in the unit of the x axis, minutes or kilometres.
struct ProfileTexts
{
    Q_DECLARE_TR_FUNCTIONS(WinProfile)

public:
    using Profiles = std::vector<const ProfileData *>;

    /// The 21 columns of the data overview; "-" stands for what the path does not have.
    static QStringList overviewLabels(bool paceMode);
    static QStringList overviewCells(const ProfileData &data, bool paceMode);

    /// Nothing before the start and past the end.
    static std::optional<PathPoint> pointAt(const ProfileData &data, double x, bool timeAxis);
    /// The values of the six curves, then what lies behind and ahead on the other axis.
    static QStringList valuesAt(const ProfileData &data, double x, ProfileAxes axes);

    /// A heading and a line for each sample; empty when the path has no such curve to draw.
    static QString curveText(const ProfileData &data, int curve, ProfileAxes axes);
    /// One curve of each path, every three seconds or 30 metres up to the end of the longest.
    static Sheet curveSheet(const Profiles &profiles, int curve, ProfileAxes axes);
};
