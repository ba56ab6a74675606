#include "platform/ReplaceFile.h"

#include "platform/SafeFile.h"

#include <QFileInfo>

#include <cerrno>
#include <climits>
#include <cstdio>

#include <unistd.h>

namespace {

bool copyFile(const QString &source, const QString &target)
{
    constexpr qint64 blockSize = 1 << 20;
    QFile from(source);
    SafeFile to(target);
    if (!from.open(QIODevice::ReadOnly) || !to.open())
        return false;
    while (!from.atEnd()) {
        const QByteArray block = from.read(blockSize);
        if (block.isEmpty() || !to.write(block))
            return false;
    }
    return to.commit();
}

} // namespace

QString followLinks(const QString &path)
{
    constexpr int mostLinks = 40; // they can form a ring
    QFileInfo file(path);
    for (int i = 0; i < mostLinks && file.isSymLink(); ++i)
        file.setFile(file.symLinkTarget());
    return file.absoluteFilePath();
}

bool isReplaceable(const QString &target)
{
    const QFileInfo old(target);
    return !old.exists() || (old.isFile() && old.isWritable());
}

bool hasUsableName(const QString &target)
{
    constexpr int draftSuffix = 7; // ".XXXXXX"
    const QFileInfo file(followLinks(target));
    long longest = pathconf(QFile::encodeName(file.path()).constData(), _PC_NAME_MAX);
    if (longest < 0 || longest > NAME_MAX)
        longest = NAME_MAX; // a memory card promises six times what it takes
    return QFile::encodeName(file.fileName()).size() + draftSuffix <= longest;
}

bool syncFile(const QString &path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) && syncDescriptor(file.handle());
}

bool replaceFile(const QString &draft, const QString &target)
{
    const QString path = followLinks(target);
    if (!isReplaceable(path) || !syncFile(draft))
        return false;
    if (QFile::exists(path))
        QFile::setPermissions(draft, QFile::permissions(path)); // a memory card has none
    if (std::rename(QFile::encodeName(draft), QFile::encodeName(path)) == 0)
        return true;
    return errno == EXDEV && copyFile(draft, path); // the link leads to another disk
}
