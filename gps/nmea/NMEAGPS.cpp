/*
 * Passes the reading thread's newest position to the GUI at each tick of a timer, if it is fresh
 * and inside the area. setRunning starts the thread before the timer, and slotPoll only looks at
 * what the thread has left.
 */
#include "gps/nmea/NMEAGPS.h"

#include <iostream>

NMEAGPS::NMEAGPS()
{
    m_pollTimer.setInterval(1000);
    connect(&m_pollTimer, &QTimer::timeout, this, &NMEAGPS::slotPoll);
}

bool NMEAGPS::setPortSettings(int port, int baud, int dataBits, int stopBitsCode, int parityCode)
{
    m_port = port;
    m_mode = {baud, dataBits, stopBitsCode, parityCode};
    // When idle, the settings just wait for the next start. Otherwise a port of 0 or less ends the
    // reading and counts as success.
    if (!m_nmea.isRunning())
        return true;
    m_nmea.closePort();
    return port <= 0 || startReading();
}

bool NMEAGPS::setRunning(bool on)
{
    if (!on) {
        m_nmea.closePort();
        m_pollTimer.stop();
        return true;
    }
    if (m_nmea.isRunning() || m_port <= 0 || !startReading())
        return false;
    if (!m_pollTimer.isActive())
        m_pollTimer.start();
    return true;
}

bool NMEAGPS::startReading()
{
    if (!m_nmea.openPort(m_port, m_mode.baud, m_mode.dataBits, m_mode.stopBitsCode,
                         m_mode.parityCode)) {
        std::cout << "GPS: Error opening Comport" << std::endl;
        return false;
    }
    m_nmea.startReading();
    return true;
}

bool NMEAGPS::readFix(P2D &position) const
{
    // However rarely a receiver sends a position and the timer ticks, each is seen once at least.
    constexpr int longestSilenceMs = 5000;
    P2D newest;
    // At an interval of 1000 a fix may be 6000 ms old, so several ticks can pass on the same one.
    if (!m_nmea.getPosition(newest, m_pollTimer.interval() + longestSilenceMs)
        || !m_area.contains(newest))
        return false;
    position = newest;
    return true;
}

void NMEAGPS::slotPoll()
{
    P2D position;
    if (readFix(position))
        emit sigFlyToCoordinates(position.x, position.y);
}
