#include "documents/RichTextDocument.h"

#include "platform/ReadFile.h"

#include <QBuffer>
#include <QFileInfo>
#include <QImageReader>
#include <QPixmap>
#include <QRegularExpression>
#include <QTextBlock>
#include <QTextFrame>

namespace {

constexpr qint64 largestFile = 64 << 20;
constexpr qint64 mostStyles = 4 << 10;   ///< for all style sheets of one text
constexpr qint64 mostMemory = 256 << 20; ///< for the files and the pixels of one text

/// A null picture would make the layout read the file itself.
QPixmap standIn()
{
    QPixmap square(16, 16);
    square.fill(Qt::lightGray);
    return square;
}

/// "data:image/png;base64,..."
QByteArray embeddedBytes(const QUrl &name)
{
    const QByteArray text = QByteArray::fromPercentEncoding(name.toEncoded());
    const int comma = text.indexOf(',');
    const QByteArray content = text.mid(comma + 1);
    return text.left(comma).endsWith(";base64") ? QByteArray::fromBase64(content) : content;
}

/// Reading a table takes as long as it has rows times columns. This is about the most that the
/// text's rows, cells and spans can make of them.
qint64 mostTableCells(const QString &html)
{
    static const QRegularExpression part(R"(<\s*t([rdh])|(?:col|row)span\s*=\s*["']?([^\s"'>]*))",
                                         QRegularExpression::CaseInsensitiveOption);
    qint64 rows = 1, cells = 0, columns = 0, spanned = 0;
    for (auto found = part.globalMatch(html); found.hasNext() && spanned < USHRT_MAX;) {
        const QRegularExpressionMatch match = found.next();
        if (match.capturedLength(1) == 0) {
            bool isNumber = false;
            const int span = match.capturedRef(2).toUShort(&isNumber);
            spanned += isNumber ? std::max(span - 1, 0) : USHRT_MAX;
        } else if (match.captured(1).toLower() == "r") {
            ++rows;
            cells = 0;
        } else {
            columns = std::max(columns, ++cells);
        }
    }
    return (rows + spanned) * (columns + spanned);
}

/// How many tags are open at once, but for those that the next one of their kind ends.
int tagDepth(const QString &html)
{
    static const QRegularExpression tag(
        R"(<\s*(/?)(?!(?:p|li|d[dt]|t[rdh]|[bh]r|img|meta|link|input|col)\b)[a-z])",
        QRegularExpression::CaseInsensitiveOption);
    int depth = 0, deepest = 0;
    for (auto found = tag.globalMatch(html); found.hasNext();) {
        depth = std::max(0, depth + (found.next().capturedLength(1) > 0 ? -1 : 1));
        deepest = std::max(deepest, depth);
    }
    return deepest;
}

/// Each selector of a style sheet is held against each tag, and often against all around it.
double stylingEffort(const QString &html)
{
    static const QRegularExpression sheet(R"(<\s*style.*?(?:</\s*style|$))",
                                          QRegularExpression::CaseInsensitiveOption
                                              | QRegularExpression::DotMatchesEverythingOption);
    int selectors = 0;
    for (auto found = sheet.globalMatch(html); found.hasNext();) {
        const QString rules = found.next().captured();
        selectors += rules.count(',') + rules.count('{');
    }
    const double depth = selectors > 0 ? tagDepth(html) : 0;
    return selectors * double(html.count('<')) * (1 + depth * depth / 30);
}

/// Letters of metres, lines, pictures and margins of kilometres.
bool isAbsurd(int property, const QVariant &value)
{
    const bool isFontSize =
        property == QTextFormat::FontPointSize || property == QTextFormat::FontPixelSize;
    const double largest = isFontSize ? 200 : 5000;
    if (value.userType() == qMetaTypeId<QTextLength>())
        return std::abs(value.value<QTextLength>().rawValue()) > largest;
    const bool isNumber = value.type() == QVariant::Double || value.type() == QVariant::Int;
    return isNumber && std::abs(value.toDouble()) > largest;
}

/// Or more of them than a page has use for: the layout tries where each picture beside the text
/// fits, and loads each font in each size.
bool hasAbsurdFormats(const QTextDocument &document)
{
    constexpr int mostFormats = 1000;
    const QVector<QTextFormat> formats = document.allFormats();
    return formats.size() > mostFormats
           || std::any_of(formats.begin(), formats.end(), [](const QTextFormat &format) {
                  const QMap<int, QVariant> values = format.properties();
                  for (auto value = values.begin(); value != values.end(); ++value) {
                      if (isAbsurd(value.key(), *value))
                          return true;
                  }
                  return false;
              });
}

/// Points from the top to the bottom, if each letter had a line of its own, as in a narrow column.
double mostHeight(const QTextDocument &document)
{
    double height = 0;
    for (QTextBlock block = document.begin(); block.isValid(); block = block.next()) {
        const QTextBlockFormat lines = block.blockFormat();
        height += std::abs(lines.topMargin()) + std::abs(lines.bottomMargin());
        for (auto part = block.begin(); !part.atEnd(); ++part) {
            const QTextCharFormat format = part.fragment().charFormat();
            const double size = std::max({10., format.fontPointSize(),
                                          format.doubleProperty(QTextFormat::FontPixelSize),
                                          format.toImageFormat().height()});
            height += part.fragment().length() * size * std::max(1., lines.lineHeight() / 100);
        }
    }
    return height;
}

bool hasFramesDeeperThan(int levels, const QTextFrame &frame)
{
    const QList<QTextFrame *> inner = frame.childFrames();
    return std::any_of(inner.begin(), inner.end(), [&](const QTextFrame *child) {
        return levels == 0 || hasFramesDeeperThan(levels - 1, *child);
    });
}

} // namespace

bool RichTextDocument::canLayOut(const QString &html)
{
    constexpr int mostTags = 10'000, mostPictures = 500, mostListItems = 2000, mostCells = 25'000,
                  mostLevels = 5;
    constexpr double mostStyling = 3'000'000;
    constexpr double mostPoints = 2'500'000; // the toolkit never ends with eight million pixels
    static const QRegularExpression picture(R"(<\s*img\b)",
                                            QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression listItem(R"(<\s*li\b)",
                                             QRegularExpression::CaseInsensitiveOption);
    if (html.size() > largestFile || html.count('<') > mostTags || stylingEffort(html) > mostStyling
        || html.count(picture) > mostPictures || html.count(listItem) > mostListItems
        || mostTableCells(html) > mostCells)
        return false;
    RichTextDocument trial; // has no layout until one is asked for
    trial.setHtml(html);
    return trial.characterCount() <= mostCharacters && !hasAbsurdFormats(trial)
           && mostHeight(trial) <= mostPoints && !hasEndlessWord(trial.toRawText())
           && !hasFramesDeeperThan(mostLevels, *trial.rootFrame());
}

QString RichTextDocument::beginningOf(const QString &text)
{
    const int most = hasEndlessWord(text) ? mostCharacters / 4 : mostCharacters;
    return text.size() > most ? text.left(most) + "\n[...]" : text;
}

bool RichTextDocument::hasEndlessWord(const QString &text)
{
    constexpr int longestWord = 5000;
    int length = 0;
    return std::any_of(text.begin(), text.end(), [&length](QChar c) {
        const bool isEnd = c == ' ' || c == '\n' || c == QChar::ParagraphSeparator
                           || c == QChar::LineSeparator || c == QChar::ObjectReplacementCharacter;
        length = isEnd ? 0 : length + 1;
        return length > longestWord;
    });
}

void RichTextDocument::clear()
{
    QTextDocument::clear();
    m_resources.clear();
    m_takenMemory = m_takenStyles = 0;
}

QVariant RichTextDocument::loadResource(int type, const QUrl &name)
{
    QVariant &resource = m_resources[{type, name}];
    if (resource.isValid())
        return resource;
    if (type == ImageResource) {
        const QPixmap picture = readPicture(name);
        return resource = picture.isNull() ? standIn() : picture;
    }
    const QByteArray text = readBytes(name);
    m_takenStyles += text.size();
    return resource = m_takenStyles <= mostStyles ? text : QByteArray();
}

QByteArray RichTextDocument::readBytes(const QUrl &name)
{
    if (name.scheme() == "data")
        return embeddedBytes(name);
    const QFileInfo file(name.isRelative() ? name.path() : name.toLocalFile());
    if (!file.isFile() || file.size() == 0 || file.size() > largestFile || !takeMemory(file.size()))
        return {};
    return readFile(file.filePath()).value_or(QByteArray());
}

QPixmap RichTextDocument::readPicture(const QUrl &name)
{
    QBuffer bytes;
    bytes.setData(readBytes(name));
    QImageReader reader(&bytes);
    if (reader.format().startsWith("svg")) // it names further files, and can declare entities
        return {};
    const QSize size = reader.size();
    const qint64 pixels = qint64(size.width()) * size.height();
    if (size.isEmpty() || !takeMemory(std::min(pixels, mostMemory) * qint64(sizeof(QRgb))))
        return {};
    return QPixmap::fromImage(reader.read());
}

bool RichTextDocument::takeMemory(qint64 bytes)
{
    if (bytes > mostMemory - m_takenMemory)
        return false;
    m_takenMemory += bytes;
    return true;
}
