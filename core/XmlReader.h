#pragma once

#include <QXmlStreamReader>
#include <memory>

/// Every reader of XML begins here: a stranger may have written the file, and some that are small
/// would keep the toolkit's reader busy for longer than anybody waits. A document that declares
/// entities or attributes, or gives an element more attributes than any has use for, ends in an
/// error, and so does one that is larger than any that the program writes.
class XmlReader : public QXmlStreamReader
{
public:
    /// In bytes. What saves a file keeps to it, too.
    static constexpr qint64 largestFile = 1 << 30;

    /// Stands at the root element, or has an error. \a source is open and outlives it. With an
    /// \a encoding it does not matter what the document says of itself. Prefixes stay part of the
    /// names.
    explicit XmlReader(QIODevice &source, const QByteArray &encoding = {});
    ~XmlReader();

    /// Whether it names no encoding and is no UTF-8, as what older programs wrote.
    bool hasUnknownEncoding() const;

    /// The whole document in UTF-8, for the toolkit's other readers. It is cut off where this one
    /// has its error.
    static QByteArray toUtf8(const QByteArray &document);

private:
    class Text;

    void skipProlog();

    std::unique_ptr<Text> m_text;
};
