#pragma once

#include <QMap>
#include <QTextDocument>
#include <QUrl>

/// A document for rich text that comes from a file. Such a text can name any local file as a
/// picture or a style sheet: only regular files of a picture's size are read, and only as many as
/// a page has use for. A grey square stands for every other picture.
class RichTextDocument : public QTextDocument
{
public:
    using QTextDocument::QTextDocument;

    /// False for a text whose layout would take minutes, such as twenty tables one inside the
    /// other.
    static bool canLayOut(const QString &html);

    /// Forgets the files too.
    void clear() override;

protected:
    QVariant loadResource(int type, const QUrl &name) override;

private:
    QByteArray readBytes(const QUrl &name);
    QPixmap readPicture(const QUrl &name);
    bool takeMemory(qint64 bytes);

    QMap<std::pair<int, QUrl>, QVariant> m_resources;
    qint64 m_takenMemory = 0;
};
