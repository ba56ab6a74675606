#pragma once

#include <QSet>
#include <QString>

/// Every device takes the letters of ASCII, digits, "-" and "+".
bool hasInvalidCharacters(const QString &name);
QString replaceInvalidCharacters(QString name); ///< by "-"

/// The names of one transfer. One that was given before gets an ending, within the length.
class TransferNames
{
public:
    static constexpr int trackNameLength = 13;

    QString addTrack(const QString &name);                ///< "-A0", "-B0", ...
    QString addRoute(const QString &name);                ///< "-AA", "-AB", ... of any length
    QString addWaypoint(const QString &name, int length); ///< likewise

private:
    QString add(QString name, int length, QString (*ending)(int));

    QSet<QString> m_used;
    int m_endings = 0;
};
