#pragma once

#include <QByteArray>

#include <fcntl.h>
#include <poll.h>
#include <termios.h>
#include <unistd.h>

/// The far end of a serial line, which is "Com \a port" while it exists; the other ports are not
/// there.
class PseudoTerminal
{
public:
    explicit PseudoTerminal(int port = 1)
    {
        if (m_far < 0 || unlockpt(m_far) != 0)
            qFatal("There is no pseudo terminal.");
        // Held open, so that the line outlasts its users, and raw, so that it does not echo.
        m_near = open(ptsname(m_far), O_RDWR | O_NOCTTY | O_CLOEXEC);
        termios mode = state();
        cfmakeraw(&mode);
        tcsetattr(m_near, TCSANOW, &mode);
        qputenv("AEROLUX_SERIAL_PORTS", QByteArray(port - 1, ':').append(ptsname(m_far)));
    }
    ~PseudoTerminal()
    {
        unplug();
        close(m_near);
    }

    bool send(const QByteArray &bytes) const
    {
        return write(m_far, bytes.data(), bytes.size()) == bytes.size();
    }
    /// What has come, after waiting a moment for it.
    QByteArray receive() const
    {
        pollfd waiting{m_far, POLLIN, 0};
        char bytes[4096];
        const auto count = poll(&waiting, 1, 20) > 0 ? read(m_far, bytes, sizeof bytes) : 0;
        return {bytes, std::max(0, int(count))};
    }
    void unplug() { close(std::exchange(m_far, -1)); }

    termios state() const
    {
        termios mode{};
        tcgetattr(m_near, &mode);
        return mode;
    }

private:
    int m_far = posix_openpt(O_RDWR | O_NOCTTY | O_CLOEXEC);
    int m_near = -1;
};
