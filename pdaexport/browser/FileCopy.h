#pragma once

#include "platform/SafeFile.h"

#include <QFile>
#include <QUrl>
#include <functional>
#include <memory>
#include <optional>

/// A file on the PC or on the device, which must be connected before it is asked about.
struct FilePlace
{
    QString path;
    bool isOnDevice = false;

    FilePlace entry(const QString &name) const; ///< of this folder
    bool exists() const;
    bool canBeWritten() const;                     ///< tried out, which leaves nothing behind
    bool isSameFile(const FilePlace &other) const; ///< whichever way each leads there

    /// For drags and the clipboard: the device's files have a scheme of their own.
    QUrl toUrl() const;
    static std::optional<FilePlace> fromUrl(const QUrl &url);
};

/// The copy of one file, step by step. Until commit() has succeeded the target is as it was, and
/// a copy that is given up leaves nothing behind.
class FileCopy
{
public:
    enum Result { Done, Failed, Cancelled };
    static constexpr int blockSize = 8192;

    bool openSource(const FilePlace &source);
    bool openTarget(const FilePlace &target);
    /// \a goOn hears each new percentage and cancels with false.
    Result copyBlocks(const std::function<bool(int percent)> &goOn);
    bool commit() { return m_target->commit(); }

private:
    std::unique_ptr<QFile> m_source;
    std::unique_ptr<SafeFile> m_target;
};
