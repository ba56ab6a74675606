#pragma once

#include "platform/ReadFile.h"
#include "platform/WriteFile.h"

#include <QDir>
#include <QTemporaryDir>

#include <gtest/gtest.h>

/// A folder for the files of one test.
struct Folder
{
    QString operator/(const QString &name) const { return dir.filePath(name); }

    /// Makes the folders on the way, too; the result is the whole path.
    QString write(const QString &name, const QByteArray &bytes) const
    {
        QDir().mkpath(QFileInfo(*this / name).path());
        EXPECT_TRUE(writeFile(*this / name, bytes));
        return *this / name;
    }
    std::string read(const QString &name) const
    {
        return readFile(*this / name).value_or("(missing)").toStdString();
    }
    /// The names in it, sorted, with blanks between them.
    std::string list(const QString &subfolder = ".") const
    {
        return QDir(*this / subfolder)
            .entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot, QDir::Name)
            .join(' ')
            .toStdString();
    }

    QTemporaryDir dir;
};
