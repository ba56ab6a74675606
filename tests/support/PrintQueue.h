/*
 * Plays a CUPS server on a local socket, so that printing needs no real one. The constructor
 * listens, points CUPS_SERVER at the socket and starts a thread, which accepts one client at a
 * time: read() collects a request, serve() replies and the connection is closed. A GET receives
 * the printer description, anything else a reply in the printing protocol. A test steers the
 * result of a new job through the atomic answer, which the thread reads.
 */
#pragma once

#include <QTemporaryDir>

#include <atomic>
#include <thread>

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

/// The print service of this process, with one printer, "Papier": it leaves 6 mm of a sheet white
/// at the sides, 13 mm above and below. Has to be there before the first QPrinter.
class PrintQueue
{
public:
    /// What it answers to a job: a status of the Internet Printing Protocol, 0 when it takes it.
    std::atomic<int> answer = 0;

    PrintQueue()
    {
        sockaddr_un address{AF_UNIX, {}};
        const QByteArray path = m_dir.filePath("socket").toLocal8Bit();
        qstrncpy(address.sun_path, path, sizeof address.sun_path);
        if (bind(m_socket, reinterpret_cast<sockaddr *>(&address), sizeof address) != 0
            || listen(m_socket, 8) != 0)
            qFatal("No print service at %s", path.constData());
        // The socket already listens, so a client can connect even before the thread reaches
        // accept().
        qputenv("CUPS_SERVER", path);
        m_thread = std::thread([this] {
            for (int client; (client = accept(m_socket, nullptr, nullptr)) >= 0; close(client))
                serve(client);
        });
    }
    ~PrintQueue()
    {
        // This wakes the thread from accept(), which then fails and ends the loop. Without it
        // join() would wait forever; the socket is closed only when the thread no longer uses it.
        shutdown(m_socket, SHUT_RDWR);
        m_thread.join();
        close(m_socket);
    }

private:
    static QByteArray attribute(char type, const QByteArray &name, const QByteArray &value)
    {
        const auto sized = [](const QByteArray &text) {
            // The empty array in front makes each + append a byte; two chars alone would be added
            // as numbers. "de" becomes 0, 2, 'd', 'e'.
            return QByteArray{} + char(text.size() >> 8) + char(text.size()) + text;
        };
        return type + sized(name) + sized(value);
    }

    /// Up to the end of the document that may follow the head.
    static QByteArray read(int client)
    {
        QByteArray request;
        for (char buffer[4096];;) {
            // Without a blank line indexOf() gives -1 and end is 3, so end > 4 means that the head
            // is complete.
            const int end = request.indexOf("\r\n\r\n") + 4;
            const int length = request.indexOf("Content-Length: ");
            // A request is over at the end of the head for GET, at the empty last chunk, or when
            // as many bytes have come as Content-Length says. The 16 skips that name with its
            // colon and blank.
            if (end > 4
                && (request.startsWith("GET") || request.endsWith("\r\n0\r\n\r\n")
                    || (length > 0 && request.size() >= end + atoi(request.data() + length + 16))))
                return request.mid(request.startsWith("GET") ? 0 : end);
            // Such a client holds its document back until told to go on. The size check limits
            // this to the moment before any of it has come.
            if (end > 4 && request.size() == end && request.contains("100-continue"))
                write(client, "HTTP/1.1 100 Continue\r\n\r\n");
            const auto count = ::read(client, buffer, sizeof buffer);
            if (count <= 0)
                return {};
            request.append(buffer, int(count));
        }
    }

    static void write(int client, const QByteArray &bytes)
    {
        // A client that has hung up must not end the test process with SIGPIPE.
        send(client, bytes.data(), size_t(bytes.size()), MSG_NOSIGNAL);
    }

    void serve(int client) const
    {
        const QByteArray request = read(client);
        QByteArray reply = description;
        if (!request.startsWith("GET")) {
            // Byte 3 is the low byte of the operation. Only the creation of a job can be refused;
            // other requests get status 0 whatever the answer is.
            const int createJob = 5,
                      status = request.mid(3, 1) == QByteArray(1, createJob) ? answer.load() : 0;
            // Bytes 4 to 7 are the request's number, which the client expects back. A status of
            // 0x0506 goes out as 5, 6.
            reply = QByteArray("\2\0", 2) + char(status >> 8) + char(status) + request.mid(4, 4)
                    + '\1' + attribute('\x47', "attributes-charset", "utf-8")
                    + attribute('\x48', "attributes-natural-language", "de") + '\2'
                    + attribute('\x21', "job-id", QByteArray("\0\0\0\1", 4)) + '\4'
                    + attribute('\x42', "printer-name", "Papier")
                    + attribute('\x45', "printer-uri-supported", "ipp://localhost/printers/Papier")
                    + '\3';
        }
        write(client, "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Type: application/ipp\r\n"
                      "Content-Length: "
                          + QByteArray::number(reply.size()) + "\r\n\r\n" + reply);
    }

    static constexpr char description[] = R"(*PPD-Adobe: "4.3"
*FormatVersion: "4.3"
*LanguageVersion: English
*LanguageEncoding: ISOLatin1
*PCFileName: "PAPIER.PPD"
*Manufacturer: "Test"
*ModelName: "Papier"
*ShortNickName: "Papier"
*NickName: "Papier"
*OpenUI *PageSize: PickOne
*DefaultPageSize: A4
*PageSize A4: ""
*CloseUI: *PageSize
*DefaultImageableArea: A4
*ImageableArea A4: "18 36 577 806"
*DefaultPaperDimension: A4
*PaperDimension A4: "595 842"
)";

    // Declared before the socket and the thread, the folder is removed last, after the destructor
    // has stopped both.
    QTemporaryDir m_dir;
    int m_socket = socket(AF_UNIX, SOCK_STREAM, 0);
    std::thread m_thread;
};
