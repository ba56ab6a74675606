#pragma once

#include <QByteArray>
#include <QString>
#include <QStringList>

/// The text of a data file: UTF-8 where that is valid, else Windows-1252.
QString decodeText(const QByteArray &bytes);

/// Its lines, ended by LF or CR LF.
QStringList decodeLines(const QByteArray &bytes);

/// For files that older programs read: Windows-1252, with "?" for what that does not have.
QByteArray encodeWindows1252(const QString &text);
