#pragma once

#include "HalcyonGui/profile/HeightProfile.h"
#include "platform/SheetFile.h"

#include <QCoreApplication>

/// The samples of a profile for other programs: distance and height in whole metres, and for a
/// point of the line its number.
class ProfileTables
{
    Q_DECLARE_TR_FUNCTIONS(WinHeightProfile)

public:
    static QString toText(const HeightProfile &profile);
    static Sheet toSheet(const HeightProfile &profile);
};
