#include "core/XmlReader.h"

#include <QBuffer>
#include <QRegularExpression>
#include <QTextCodec>
#include <limits>

namespace {

/// Looks at the text before the reader does, which compares each attribute with all others of its
/// element, and with all that the document type declares.
class AttributeCounter
{
public:
    /// False when there are too many, or when the document type declares some.
    bool accepts(const QString &text)
    {
        return std::all_of(text.begin(), text.end(), [this](QChar c) { return accepts(c); });
    }

private:
    enum Place { Content, Tag, Value, Comment, RawText, Instruction };

    bool accepts(QChar c)
    {
        constexpr int mostAttributes = 1000;
        m_latest = m_latest << 16 | c.unicode();
        switch (m_place) {
        case Content:
            if (c == '<')
                startTag();
            return true;
        case Tag:
            return !endsWith("<!AT") && (c != '=' || ++m_attributes <= mostAttributes)
                   && followTag(c);
        case Value:
            return c != m_quote || enter(Tag);
        case Comment:
            return !endsWith("-->") || enter(Content);
        case RawText:
            return !endsWith("]]>") || enter(Content);
        case Instruction:
            return !endsWith("?>") || enter(Content);
        }
        return true;
    }

    void startTag()
    {
        m_place = Tag;
        m_attributes = 0;
    }

    /// Or a declaration; those in a document type follow its "[".
    bool followTag(QChar c)
    {
        if (endsWith("<!--"))
            return enter(Comment);
        if (endsWith("<![C"))
            return enter(RawText);
        if (endsWith("<?"))
            return enter(Instruction);
        if (c == '>' || (c == '[' && !endsWith("<![")))
            return enter(Content);
        if (c == '<')
            startTag();
        if (c == '"' || c == '\'') {
            m_quote = c;
            m_place = Value;
        }
        return true;
    }

    bool enter(Place place)
    {
        m_place = place;
        m_latest = 0;
        return true;
    }

    /// For up to four characters, all of them read since the place was entered.
    bool endsWith(const char *end) const
    {
        quint64 wanted = 0, mask = 0;
        for (; *end; ++end) {
            wanted = wanted << 16 | quint64(*end);
            mask = mask << 16 | 0xFFFF;
        }
        return (m_latest & mask) == wanted;
    }

    Place m_place = Content;
    quint64 m_latest = 0; ///< the last four characters
    int m_attributes = 0;
    QChar m_quote;
};

QByteArray declaredEncoding(const QByteArray &start)
{
    static const QRegularExpression declaration(R"(^<\?xml[^>]*\sencoding\s*=\s*["']([^"']*)["'])");
    return declaration.match(QString::fromLatin1(start)).captured(1).toLatin1();
}

/// That of UTF-16 without a mark, too. Null for an unknown name.
QTextCodec *codecOf(const QByteArray &start)
{
    if (QTextCodec *marked = QTextCodec::codecForUtfText(start, nullptr))
        return marked;
    if (start.startsWith(QByteArray("<\0", 2)))
        return QTextCodec::codecForName("UTF-16LE");
    if (start.startsWith(QByteArray("\0<", 2)))
        return QTextCodec::codecForName("UTF-16BE");
    const QByteArray name = declaredEncoding(start);
    return QTextCodec::codecForName(name.isEmpty() ? "UTF-8" : name);
}

} // namespace

/// The document in UTF-8, up to the first fault.
class XmlReader::Text : public QIODevice
{
public:
    Text(QIODevice &source, const QByteArray &encoding)
        : m_source(source), m_isStrict(encoding.isEmpty())
    {
        const QByteArray start = source.peek(blockSize);
        QTextCodec *codec = m_isStrict ? codecOf(start) : QTextCodec::codecForName(encoding);
        m_isGuessed = m_isStrict && declaredEncoding(start).isEmpty();
        if (codec && source.size() <= largestFile)
            m_decoder.reset(codec->makeDecoder());
        open(ReadOnly | Unbuffered);
    }

    bool hasUnknownEncoding() const { return m_isGuessed && m_isInvalid; }
    bool isSequential() const override { return true; }

private:
    static constexpr int blockSize = 1 << 13;

    /// As much as is asked for: the reader takes less for the end.
    qint64 readData(char *data, qint64 maxSize) override
    {
        while (m_decoder && m_ready.size() < maxSize)
            readBlock();
        const int size = int(std::min<qint64>(maxSize, m_ready.size()));
        std::copy_n(m_ready.constData(), size, data);
        m_ready.remove(0, size);
        return size;
    }

    void readBlock()
    {
        const QByteArray block = m_source.read(blockSize);
        QString text = m_decoder->toUnicode(block);
        m_isInvalid =
            m_isStrict
            && (m_decoder->hasFailure() || (block.isEmpty() && m_decoder->needsMoreData()));
        if (m_isFirst) {
            // The reader would take the bytes for what the declaration says. Nor may it find one
            // behind the one that is dropped.
            while (text.startsWith(QChar::ByteOrderMark)) // some programs write it twice
                text.remove(0, 1);
            if (text.startsWith("<?xml"))
                text.remove(0, text.indexOf("?>") + 2);
            text.prepend('\n');
            m_isFirst = false;
        }
        if (block.isEmpty() || m_isInvalid || !m_counter.accepts(text))
            m_decoder.reset();
        else
            m_ready += m_encoder.fromUnicode(text);
    }

    qint64 writeData(const char *, qint64) override { return -1; }

    QIODevice &m_source;
    bool m_isStrict;
    std::unique_ptr<QTextDecoder> m_decoder; ///< none at the end
    QTextEncoder m_encoder{QTextCodec::codecForName("UTF-8"), QTextCodec::IgnoreHeader};
    AttributeCounter m_counter;
    QByteArray m_ready;
    bool m_isGuessed = false, m_isFirst = true, m_isInvalid = false;
};

XmlReader::XmlReader(QIODevice &source, const QByteArray &encoding)
    : m_text(std::make_unique<Text>(source, encoding))
{
    setDevice(m_text.get());
    setNamespaceProcessing(false);
    skipProlog();
}

XmlReader::~XmlReader() = default;

void XmlReader::skipProlog()
{
    // The document type can use its entities itself, before we get to see it. The predefined ones
    // do not count against the limit.
    setEntityExpansionLimit(std::numeric_limits<int>::min());
    while (!atEnd() && !isStartElement()) {
        if (readNext() == DTD && !entityDeclarations().isEmpty())
            raiseError("The document declares entities.");
    }
}

bool XmlReader::hasUnknownEncoding() const
{
    return m_text->hasUnknownEncoding();
}

QByteArray XmlReader::toUtf8(const QByteArray &document)
{
    QBuffer source;
    source.setData(document);
    source.open(QIODevice::ReadOnly);
    return Text(source, {}).readAll();
}
