/*
 * Carries out each transfer with a Gpsbabel made for that one call, and converts between its
 * GpsContent and the text of GarminText.
 */
#include "gps/babel/GpsbabelGarminLink.h"

#include "gps/babel/Gpsbabel.h"
#include "gps/devices/GarminText.h"

namespace {

Gpsbabel receiverAt(int port)
{
    // A port without a device gives an empty name, with which the transfer fails before gpsbabel
    // is started.
    return {"garmin", port == GarminLink::usbPort ? "usb:" : Gpsbabel::serialDevice(port)};
}

} // namespace

std::optional<QByteArray> GpsbabelGarminLink::read(List list, int port)
{
    const auto content = receiverAt(port).read(list == Tracks   ? Gpsbabel::Tracks
                                               : list == Routes ? Gpsbabel::Routes
                                                                : Gpsbabel::Waypoints);
    if (!content)
        return std::nullopt;
    // Empty bytes mean that the receiver answered but holds no tracks; only a failed transfer
    // gives nullopt.
    if (list == Tracks)
        return content->tracks.empty() ? QByteArray() : GarminText::write(content->tracks);
    if (list == Routes)
        return content->routes.empty() ? QByteArray() : GarminText::write(content->routes);
    return GarminText::write(content->waypoints);
}

bool GpsbabelGarminLink::write(List list, int port, const QByteArray &text)
{
    GpsContent content;
    // Just the one matching list is filled, and Gpsbabel::write() derives from that what to send.
    // Text that cannot be read never reaches the receiver.
    const bool isRead = list == Tracks   ? GarminText::read(text, content.tracks)
                        : list == Routes ? GarminText::read(text, content.routes)
                                         : GarminText::read(text, content.waypoints);
    return isRead && receiverAt(port).write(content);
}
