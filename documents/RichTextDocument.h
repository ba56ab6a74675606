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
    /// other. It is to be shown as plain text.
    static bool canLayOut(const QString &html);
    /// As much of a plain text as can be laid out at once: all of it, unless it fills a book.
    static QString beginningOf(const QString &text);
    /// To look for its end anew in each line that it fills would take minutes.
    static bool hasEndlessWord(const QString &text);

    /// Forgets the files too.
    void clear() override;

protected:
    QVariant loadResource(int type, const QUrl &name) override;

private:
    static constexpr int mostCharacters = 200'000;

    QByteArray readBytes(const QUrl &name);
    QPixmap readPicture(const QUrl &name);
    bool takeMemory(qint64 bytes);

    QMap<std::pair<int, QUrl>, QVariant> m_resources;
    qint64 m_takenMemory = 0, m_takenStyles = 0;
};
