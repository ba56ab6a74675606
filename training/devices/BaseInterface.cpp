/*
 * Passes the driver lock on to the poll thread, if one is set.
 */
#include "training/devices/BaseInterface.h"

#include "training/devices/KeyPollThread.h"

void BaseInterface::lockDriver() const
{
    if (m_pollThread)
        m_pollThread->lock();
}

void BaseInterface::unlockDriver() const
{
    if (m_pollThread)
        m_pollThread->unlock();
}
