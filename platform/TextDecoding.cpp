/*
 * Converts between bytes and text, trying UTF-8 strictly first and falling back to Windows-1252
 * for the whole input.
 */
#include "platform/TextDecoding.h"

#include <QTextCodec>

QString decodeText(const QByteArray &bytes)
{
    QTextCodec::ConverterState state;
    const QString text = QTextCodec::codecForName("UTF-8")->toUnicode(bytes, bytes.size(), &state);
    // remainingChars catches a sequence that is cut off at the end.
    if (state.invalidChars == 0 && state.remainingChars == 0)
        return text;
    return QTextCodec::codecForName("windows-1252")->toUnicode(bytes);
}

QStringList decodeLines(const QByteArray &bytes)
{
    QStringList lines = decodeText(bytes).split('\n');
    // "a\n" splits into "a" and ""; the empty one is no line.
    if (lines.last().isEmpty())
        lines.removeLast();
    for (QString &line : lines) {
        if (line.endsWith('\r'))
            line.chop(1);
    }
    return lines;
}

QByteArray encodeWindows1252(const QString &text)
{
    return QTextCodec::codecForName("Windows-1252")->fromUnicode(text);
}
