#include "gps/nmea/SerialPort.h"

#include <QFile>
#include <QSerialPortInfo>

#include <fcntl.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <termios.h>
#include <unistd.h>

#include <map>

namespace {

QStringList deviceNames()
{
    if (qEnvironmentVariableIsSet("AEROLUX_SERIAL_PORTS"))
        return qEnvironmentVariable("AEROLUX_SERIAL_PORTS").split(':');

    QStringList names;
    for (const QSerialPortInfo &port : QSerialPortInfo::availablePorts())
        names += port.systemLocation();
    std::sort(names.begin(), names.end(), [](const QString &a, const QString &b) {
        return strverscmp(qPrintable(a), qPrintable(b)) < 0; // 2 before 10
    });
    return names;
}

bool configure(int file, const SerialPort::Mode &mode)
{
    static const std::map<int, speed_t> speeds{
        {110, B110},     {300, B300},     {600, B600},       {1200, B1200},
        {2400, B2400},   {4800, B4800},   {9600, B9600},     {19200, B19200},
        {38400, B38400}, {57600, B57600}, {115200, B115200}, {230400, B230400}};
    static const std::map<int, tcflag_t> sizes{{5, CS5}, {6, CS6}, {7, CS7}, {8, CS8}};
    static const std::map<int, tcflag_t> stopBits{{0, 0}, {2, CSTOPB}};
    static const std::map<int, tcflag_t> parities{{0, 0}, {1, PARENB | PARODD}, {2, PARENB}};

    termios state{};
    if (!speeds.count(mode.baud) || !sizes.count(mode.dataBits)
        || !stopBits.count(mode.stopBitsCode) || !parities.count(mode.parityCode)
        || tcgetattr(file, &state) != 0)
        return false;

    cfmakeraw(&state);
    state.c_iflag &= ~tcflag_t(IXOFF);
    state.c_cflag = CLOCAL | CREAD | sizes.at(mode.dataBits) | stopBits.at(mode.stopBitsCode)
                    | parities.at(mode.parityCode);
    return cfsetspeed(&state, speeds.at(mode.baud)) == 0 && tcsetattr(file, TCSANOW, &state) == 0
           && tcflush(file, TCIFLUSH) == 0 && ioctl(file, TIOCEXCL) == 0;
}

} // namespace

QString SerialPort::deviceName(int port)
{
    return port > 0 ? deviceNames().value(port - 1) : QString();
}

bool SerialPort::open(int port, const Mode &mode)
{
    close();
    m_deviceFile = QFile::encodeName(deviceName(port));
    m_mode = mode;
    return reopen();
}

bool SerialPort::reopen()
{
    if (m_file >= 0)
        return true;
    // Without O_NONBLOCK the call would wait for a carrier.
    m_file = ::open(m_deviceFile.constData(), O_RDONLY | O_NOCTTY | O_CLOEXEC | O_NONBLOCK);
    if (m_file >= 0 && !configure(m_file, m_mode))
        close();
    return m_file >= 0;
}

bool SerialPort::close()
{
    if (m_file < 0)
        return false;
    ioctl(m_file, TIOCNXCL);
    return ::close(std::exchange(m_file, -1)) == 0;
}

SerialPort::Read SerialPort::readByte(char &byte, int timeoutMs)
{
    pollfd waiting{m_file, POLLIN, 0};
    if (poll(&waiting, 1, timeoutMs) <= 0)
        return Read::Nothing;
    if (read(m_file, &byte, 1) == 1)
        return Read::Byte;
    close();
    return Read::Failed;
}
