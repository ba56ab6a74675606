/*
 * Fills a rider's first maximum pulse from his stored data; with neither value set, 180 stays,
 * switched off.
 */
#include "training/windows/presets/Presets.h"

#include "training/database/SLUser.h"

Presets Presets::of(const SLUser &user)
{
    Presets presets;
    if (user.getLimitPulse() >= 1)
        presets.maxPulse = {true, double(user.getLimitPulse())};
    else if (user.getMaxPulse() > 0)
        presets.maxPulse.value = user.getMaxPulse();
    return presets;
}
