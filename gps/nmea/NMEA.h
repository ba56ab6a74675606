#pragma once

#include "base/algebra/Vector.h"
#include "gps/nmea/SerialPort.h"

#include <QElapsedTimer>
#include <QThread>
#include <atomic>
#include <mutex>
#include <optional>

/// The thread that reads a receiver's sentences from a serial port and keeps the newest position.
/// When the port fails it waits for it to come back. Nothing is ever sent. Its operations are for
/// the one thread that owns it.
class NMEA : public QThread
{
public:
    ~NMEA() override { closePort(); }

    /// Stops reading and forgets the position. For the codes see SerialPort::Mode.
    bool openPort(int port, int baud, int dataBits, int stopBitsCode, int parityCode);
    void startReading();
    void requestStop() { m_keepRunning = false; }
    /// Waits for the thread, which notices within some hundredths of a second.
    bool closePort();

    /// Longitude and latitude of one and the same moment; false until they have come, and when the
    /// newest are older than \a oldestMs: the receiver has lost its satellites, or its cable.
    bool getPosition(P2D &position, int oldestMs) const;

protected:
    void run() override;

private:
    bool readSentence();
    bool readByte(char &byte);

    SerialPort m_port;
    std::atomic<bool> m_keepRunning = false;
    QString m_sentence; ///< the reading thread's own
    mutable std::mutex m_positionMutex;
    std::optional<P2D> m_position;
    QElapsedTimer m_positionAge;
};
