#pragma once

#include "base/shapes/BBox2D.h"
#include "gps/nmea/NMEA.h"

#include <QTimer>

/// The live position for the GUI thread: it looks at the newest fix of its reading thread at every
/// tick of a timer.
class NMEAGPS : public QObject
{
    Q_OBJECT

public:
    NMEAGPS();

    /// Only positions in this box of longitudes and latitudes are passed on; at first it is empty.
    void setArea(const BBox2D &area) { m_area = area; }
    void setPollInterval(int milliseconds) { m_pollTimer.setInterval(milliseconds); }
    /// While it reads, the port is opened anew; false when that fails.
    bool setPortSettings(int port, int baud, int dataBits, int stopBitsCode, int parityCode);

    /// Starting is false when it reads already or the port can't be opened.
    bool setRunning(bool on);
    bool isRunning() const { return m_pollTimer.isActive(); }

    bool readFix(P2D &position) const;

signals:
    void sigFlyToCoordinates(double longitude, double latitude);

public slots:
    void slotPoll();

private:
    bool startReading();

    NMEA m_nmea;
    int m_port = 0;
    SerialPort::Mode m_mode;
    QTimer m_pollTimer;
    BBox2D m_area;
};
