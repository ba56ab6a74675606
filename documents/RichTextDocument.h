#pragma once

#include <QMap>
#include <QPixmap>
#include <QTextDocument>
#include <QUrl>

/// A document for a text that comes from a file. Such a text can keep the toolkit busy for hours,
/// and name any local file as a picture: it is first tried out in a copy of the program, which also
/// reads the pictures. A grey square stands for those that take too long.
class RichTextDocument : public QTextDocument
{
public:
    using QTextDocument::QTextDocument;

    /// Takes the place of setHtml() and setPlainText(). A text that can't be laid out at once is
    /// shown as it is written, and only its beginning: then the result is false.
    bool setText(const QString &text);
    /// Reads the pictures of \a text. False when it can't be laid out at once.
    bool tryOut(const QString &text, bool isRich);
    /// What can be shown of any text.
    static QString beginningOf(const QString &text);

protected:
    QVariant loadResource(int type, const QUrl &name) override;

private:
    void readPictures(const QString &html);

    QMap<QUrl, QPixmap> m_pictures;
};
