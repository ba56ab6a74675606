#include "training/courses/SLStudioModusConfig.h"

bool SLStudioModusConfig::getDeviceUser(int index, int &deviceHandle, int &userId) const
{
    if (index < 0 || index >= count())
        return false;
    deviceHandle = m_pairs[index].deviceHandle;
    userId = m_pairs[index].userId;
    return true;
}
