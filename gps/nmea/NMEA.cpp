/*
 * Collects bytes from the port into sentences on a thread of its own and publishes the position
 * found in them. The owner's thread opens, starts and closes; the two share the stop flag, and the
 * position with its age under a mutex. The port is used by one side at a time, because closePort
 * waits for the thread before it closes.
 */
#include "gps/nmea/NMEA.h"

#include "gps/nmea/NmeaSentence.h"

namespace {

constexpr int longestSentence = 4096;
constexpr int readTimeoutMs = 1000, idlePauseMs = 200;
constexpr int stepMs = 20; ///< every wait is made of these, so that stopping holds nobody up

} // namespace

bool NMEA::openPort(int port, int baud, int dataBits, int stopBitsCode, int parityCode)
{
    closePort();
    // No lock is needed, since the thread has ended by now.
    m_position.reset();
    return m_port.open(port, {baud, dataBits, stopBitsCode, parityCode});
}

void NMEA::startReading()
{
    if (isRunning())
        return;
    // Set before start, or run could find it false and return at once.
    m_keepRunning = true;
    start();
}

bool NMEA::closePort()
{
    requestStop();
    wait();
    return m_port.close();
}

bool NMEA::getPosition(P2D &position, int oldestMs) const
{
    const std::lock_guard lock(m_positionMutex);
    if (!m_position || m_positionAge.hasExpired(oldestMs))
        return false;
    position = *m_position;
    return true;
}

void NMEA::run()
{
    while (m_keepRunning) {
        if (m_port.reopen() && readSentence()) {
            // A new fix for each sentence, so that both coordinates come from the same one.
            NmeaFix fix;
            dispatchSentence(m_sentence, fix);
            if (fix.longitude && fix.latitude) {
                const std::lock_guard lock(m_positionMutex);
                m_position = P2D(*fix.longitude, *fix.latitude);
                m_positionAge.start();
            }
            continue;
        }
        for (int paused = 0; paused < idlePauseMs && m_keepRunning; paused += stepMs)
            msleep(stepMs);
    }
}

/// False, and what it has collected is dropped, when no byte comes or the thread is to stop.
bool NMEA::readSentence()
{
    QByteArray text; // empty between sentences
    for (char byte = 0; readByte(byte);) {
        // A "$" begins anew even within a sentence, so a cut one is dropped.
        if (byte == '$') {
            text = "$";
        } else if (!text.isEmpty() && (byte == '\r' || text.size() == longestSentence)) {
            m_sentence = QString::fromLatin1(text.constData(), text.size());
            return true;
        } else if (!text.isEmpty()) {
            text += byte;
        }
    }
    return false;
}

bool NMEA::readByte(char &byte)
{
    auto result = SerialPort::Read::Nothing;
    for (int waited = 0;
         result == SerialPort::Read::Nothing && waited < readTimeoutMs && m_keepRunning;
         waited += stepMs)
        result = m_port.readByte(byte, stepMs);
    return result == SerialPort::Read::Byte;
}
