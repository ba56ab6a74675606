/*
 * Cuts, checks and cleans file names by one shared pattern of refused characters.
 */
#include "platform/FileName.h"

#include <QRegularExpression>

namespace {

const QRegularExpression &refusedCharacter()
{
    static const QRegularExpression refused(R"([<>:"/\\|?*\x00-\x1F])");
    return refused;
}

} // namespace

QString fileNameOf(const QString &path)
{
    // Without a separator both searches give -1, and the whole path is the name.
    return path.mid(std::max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1);
}

bool isPlainFileName(const QString &name)
{
    return !name.isEmpty() && name != "." && name != ".." && fileNameOf(name) == name
           && !name.contains(QChar::Null);
}

bool isDeviceFileName(const QString &name)
{
    return !name.contains(refusedCharacter());
}

QString toDeviceFileName(QString name)
{
    return name.replace(refusedCharacter(), "_");
}

QString toFileName(const QString &name)
{
    constexpr int longest = 200; // bytes; no disk takes more than 255, with number and extension
    QString file = toDeviceFileName(name.simplified().left(longest));
    // The first cut counts characters, this one bytes: 200 times "ä" is 400 bytes and shrinks to
    // 100 letters. Half a surrogate pair left at the end goes too.
    while (file.toUtf8().size() > longest || (!file.isEmpty() && file.crbegin()->isHighSurrogate()))
        file.chop(1);
    return file.startsWith('.') ? file.replace(0, 1, '_') : file;
}
