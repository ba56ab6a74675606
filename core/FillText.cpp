/*
 * Copies the text piece by piece, with one value for each place found.
 */
#include "core/FillText.h"

#include <QRegularExpression>

QString fillText(const QString &text, const QStringList &values)
{
    static const QRegularExpression place("%[si]");
    QString filled;
    int end = 0; ///< of what is filled
    for (const QString &value : values) {
        const int start = text.indexOf(place, end);
        if (start < 0)
            break;
        // Only the source text is searched, so a "%s" inside a value stays.
        filled += text.mid(end, start - end) + value;
        end = start + 2;
    }
    return filled + text.mid(end);
}
