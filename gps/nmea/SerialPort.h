#pragma once

#include <QString>

/// A serial port that is only read, and by nobody else meanwhile.
class SerialPort
{
public:
    struct Mode
    {
        int baud = 4800;
        int dataBits = 8;
        int stopBitsCode = 0; ///< 0 one, 1 one and a half (which this system can't), 2 two
        int parityCode = 0;   ///< 0 none, 1 odd, 2 even
    };
    enum class Read { Byte, Nothing, Failed };

    /// The device file of "Com 1", "Com 2", ...: the system's ports in the order of their names, or
    /// those that AEROLUX_SERIAL_PORTS lists, with ":" between them. Empty when there is none.
    static QString deviceName(int port);

    SerialPort() = default;
    SerialPort(const SerialPort &) = delete;
    SerialPort &operator=(const SerialPort &) = delete;
    ~SerialPort() { close(); }

    bool open(int port, const Mode &mode);
    /// Opens the same device file with the same settings, unless it is open.
    bool reopen();
    /// False when it was not open. It is not open afterwards in any case.
    bool close();
    /// A read that fails closes the port: a receiver whose plug has slipped gets its old name back
    /// only when nobody holds the device any more.
    Read readByte(char &byte, int timeoutMs);

private:
    QByteArray m_deviceFile;
    Mode m_mode;
    int m_file = -1;
};
