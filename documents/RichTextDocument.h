#pragma once

#include <QHash>
#include <QPixmap>
#include <QTextDocument>
#include <QUrl>

#include <optional>

/// A document for a text that comes from outside. Such a text can keep the toolkit busy for hours,
/// and name any local file as a picture: a copy of the program first reads the pictures, and does
/// with the text whatever a window may do with it. A grey square stands for a picture that can't be
/// read or takes too long.
class RichTextDocument : public QTextDocument
{
public:
    using QTextDocument::QTextDocument;

    /// Takes the place of setHtml() and setPlainText(). A text that takes too long is shown as it
    /// is written, and only its beginning: then the result is false.
    bool setText(const QString &text);
    /// Of setText(): it has more than whoever puts a text in, since the computer may be busier when
    /// that is shown again.
    static constexpr double patienceToShow = 1.5;
    /// What the user puts in, as it can be inserted here; none when it takes too long.
    std::optional<QString> tryOut(const QString &text, bool isRich, double patience = 1);
    /// Of a text from here, as rich text that others can read. An embedded picture's name is all of
    /// its content, and the toolkit handles names all the time: here it has a short one.
    QString withOwnNames(const QString &html) const;

protected:
    QVariant loadResource(int type, const QUrl &name) override;

private:
    QString withShortNames(const QString &html);
    bool readPictures(const QString &html); ///< false when the text itself takes too long

    QHash<QString, QString> m_ownNames; ///< of embedded pictures, by their short ones
    QHash<QUrl, QPixmap> m_pictures;
};
