/*
 * Makes names unique within one transfer by adding endings to those already given out. Tracks,
 * routes and waypoints share one set of names and one counter, so the ending depends on all the
 * repetitions before it.
 */
#include "gps/devices/TransferNames.h"

#include <QRegularExpression>
#include <climits>

namespace {

const QRegularExpression &invalidCharacter()
{
    static const QRegularExpression pattern("[^a-zA-Z0-9+-]");
    return pattern;
}

QChar letter(int number)
{
    return QChar('A' + number % 26);
}

/// "AA" to "ZZ", then "BAA" and so on.
QString letters(int number)
{
    return (number < 26 * 26 ? QString(letter(number / 26)) : letters(number / 26))
           + letter(number);
}

} // namespace

bool hasInvalidCharacters(const QString &name)
{
    return name.contains(invalidCharacter());
}

QString replaceInvalidCharacters(QString name)
{
    return name.replace(invalidCharacter(), "-");
}

QString TransferNames::addTrack(const QString &name)
{
    // The letter runs fastest: 25 gives "Z0", 26 "A1".
    return add(name, trackNameLength,
               [](int number) -> QString { return letter(number) + QString::number(number / 26); });
}

QString TransferNames::addRoute(const QString &name)
{
    return add(name, INT_MAX, letters);
}

QString TransferNames::addWaypoint(const QString &name, int length)
{
    return add(name, length, letters);
}

QString TransferNames::add(QString name, int length, QString (*ending)(int))
{
    // A shortened name may be taken as well, hence the loop. With length 6 a second "Camp" becomes
    // "Cam-AA", and if that is used too, "Cam-AB".
    while (m_used.contains(name)) {
        const QString end = '-' + ending(m_endings++);
        name = name.left(length - end.size()) + end;
    }
    m_used += name;
    return name;
}
