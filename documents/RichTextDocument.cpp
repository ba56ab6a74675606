#include "documents/RichTextDocument.h"

#include "platform/ReadFile.h"
#include "platform/RunInCopy.h"

#include <QAbstractTextDocumentLayout>
#include <QBuffer>
#include <QCryptographicHash>
#include <QDataStream>
#include <QImageReader>
#include <QPainter>
#include <QRegularExpression>
#include <QTextBlock>
#include <QTextFrame>
#include <QTextLayout>
#include <QTextOption>

#include <sys/time.h>

namespace {

constexpr int mostPlain = 10'000; ///< letters that are laid out at once, whatever they are

/// A null picture would make the layout read the file itself.
QPixmap standIn()
{
    QPixmap square(16, 16);
    square.fill(Qt::lightGray);
    return square;
}

/// "data:image/png;base64,..."
QByteArray embeddedBytes(const QString &name)
{
    const QByteArray text = QByteArray::fromPercentEncoding(name.toLatin1());
    const int comma = text.indexOf(',');
    const QByteArray content = text.mid(comma + 1);
    return text.left(comma).endsWith(";base64") ? QByteArray::fromBase64(content) : content;
}

qint64 pixelsOf(const QSize &size)
{
    return qint64(size.width()) * size.height();
}

/// A large photograph is read as a half, a quarter or an eighth of its size, several times as fast.
/// The result is that divisor.
int shrinkPhotograph(QImageReader &reader)
{
    constexpr int enoughPixels = 2 << 20;
    const QSize size = reader.size();
    int divisor = 1;
    while (reader.format() == "jpeg" && divisor < 8 && pixelsOf(size / divisor) > enoughPixels)
        divisor *= 2;
    if (divisor > 1) {
        reader.setScaledSize({size.width() / divisor, size.height() / divisor});
        reader.setQuality(0); // for a better one, the toolkit would use threads
    }
    return divisor;
}

/// No picture when it has more than \a mostPixels, from which it takes its own.
QImage readPicture(const QString &name, const QUrl &url, qint64 &mostPixels)
{
    QBuffer bytes;
    bytes.setData(
        name.startsWith("data:", Qt::CaseInsensitive)
            ? embeddedBytes(name)
            : readFile(url.isRelative() ? url.path() : url.toLocalFile()).value_or(QByteArray()));
    QImageReader reader(&bytes);
    if (reader.format().startsWith("svg")) // it names further files, and can declare entities
        return {};
    const int divisor = shrinkPhotograph(reader);
    if (pixelsOf(reader.size() / divisor) > mostPixels)
        return {};
    QImage picture = reader.read();
    picture.setDevicePixelRatio(1. / divisor); // it is shown in its own size
    mostPixels -= pixelsOf(picture.size());    // an icon can be larger than it says
    return mostPixels >= 0 ? picture : QImage();
}

/// For one that can't be read. A grey square would fill the whole area.
QImage noBackground()
{
    QImage transparent(1, 1, QImage::Format_ARGB32_Premultiplied);
    transparent.fill(Qt::transparent);
    return transparent;
}

/// Pixels as they are: to convert them, the toolkit would use threads, which a copy does not have.
void send(const QImage &picture, QDataStream &answers)
{
    answers << picture.size() << picture.devicePixelRatio() << int(picture.format())
            << picture.colorTable();
    answers.writeRawData(reinterpret_cast<const char *>(picture.constBits()),
                         int(picture.sizeInBytes()));
}

QPixmap receivePicture(QDataStream &answers)
{
    QSize size;
    double pixelRatio = 1;
    int format = 0;
    QVector<QRgb> colours;
    answers >> size >> pixelRatio >> format >> colours;
    QImage picture(size, QImage::Format(format));
    if (picture.isNull() && !size.isEmpty()) // no memory: what follows would be taken for answers
        answers.skipRawData(INT_MAX);
    const int bytes = int(picture.sizeInBytes());
    if (picture.isNull()
        || answers.readRawData(reinterpret_cast<char *>(picture.bits()), bytes) != bytes)
        return standIn();
    picture.setColorTable(colours);
    picture.setDevicePixelRatio(pixelRatio);
    return QPixmap::fromImage(std::move(picture));
}

/// Whether the text can be used in its present width:
/// - The toolkit paints the selected lines of a paragraph as one shape. If hundreds lie on each
///   other, that takes no time, minutes or all of its stack, and a few pixels of the width decide.
/// - Further down than eight million pixels, it may look for a line's place for ever.
bool isSound(const QTextDocument &document)
{
    constexpr int mostInOnePlace = 100, lowest = 8'000'000;
    int inOnePlace = 0;
    for (QTextBlock block = document.begin(); block.isValid(); block = block.next()) {
        if (std::abs(document.documentLayout()->blockBoundingRect(block).bottom()) > lowest)
            return false;
        const QTextLayout &layout = *block.layout();
        double taken = -lowest; // by the upper quarter of each line so far
        for (int i = 0; i < layout.lineCount(); ++i) {
            const QTextLine line = layout.lineAt(i);
            inOnePlace += line.y() <= taken;
            taken = std::max(taken, line.y() + line.height() / 4);
        }
    }
    return inOnePlace <= mostInOnePlace;
}

/// Whether a few pixels of the width can decide how long the text takes: with pictures that float,
/// and with lines that lie on each other.
bool dependsOnWidth(const QTextDocument &document)
{
    const QVector<QTextFormat> formats = document.allFormats();
    return std::any_of(formats.begin(), formats.end(), [](const QTextFormat &format) {
        const QTextBlockFormat block = format.toBlockFormat();
        const int type = block.lineHeightType();
        return format.intProperty(QTextFormat::CssFloat) != QTextFrameFormat::InFlow
               || type == QTextBlockFormat::FixedHeight
               || block.lineHeight() < (type == QTextBlockFormat::ProportionalHeight ? 50 : 0);
    });
}

/// In a narrow column a text is longest. False when it is not sound in one of the widths.
bool layOutNarrowAndWide(QTextDocument &document, double wide)
{
    const double step = dependsOnWidth(document) ? 1.2 : wide;
    for (double width = 200; width < wide; width *= step) {
        document.setTextWidth(width);
        document.size();
        if (!isSound(document))
            return false;
    }
    return true;
}

/// A screenful that takes longer ends the copy: nobody could scroll there or write. In a column 500
/// wide it shows about as much of a text as a window does.
void paintEveryScreenful(QTextDocument &document, const QSize &screen)
{
    constexpr itimerval longest = {{}, {0, 500'000}};
    document.setTextWidth(500);

    QImage picture(screen, QImage::Format_RGB32);
    QPainter painter(&picture);
    const QSizeF size = document.size();
    for (double top = 0; top < size.height(); top += screen.height()) {
        for (double left = 0; left < size.width(); left += screen.width()) {
            painter.setTransform(QTransform::fromTranslate(-left, -top));
            QAbstractTextDocumentLayout::PaintContext context;
            context.clip = {{left, top}, screen};
            setitimer(ITIMER_VIRTUAL, &longest, nullptr);
            document.documentLayout()->draw(&painter, context);
        }
    }
}

/// \a text with a new name for all that \a pattern finds.
QString rename(const QString &text, const QRegularExpression &pattern,
               const std::function<QString(const QString &)> &newName)
{
    QString result;
    int end = 0;
    for (auto found = pattern.globalMatch(text); found.hasNext();) {
        const QRegularExpressionMatch name = found.next();
        result += text.midRef(end, name.capturedStart() - end);
        result += newName(name.captured());
        end = name.capturedEnd();
    }
    return result += text.midRef(end);
}

} // namespace

bool RichTextDocument::setText(const QString &text)
{
    m_ownNames.clear();
    m_pictures.clear();
    const bool isRich = Qt::mightBeRichText(text);
    const std::optional<QString> tried = tryOut(text, isRich, patienceToShow);
    if (tried && isRich)
        setHtml(*tried);
    else if (tried || text.size() <= mostPlain)
        setPlainText(text);
    else
        setPlainText(text.left(mostPlain) + "\n[...]");
    return tried.has_value();
}

std::optional<QString> RichTextDocument::tryOut(const QString &text, bool isRich, double patience)
{
    if (!isRich && text.size() <= mostPlain)
        return text;
    const QString tried = isRich ? withShortNames(text) : text;
    static const QRegularExpression picture("<img|background",
                                            QRegularExpression::CaseInsensitiveOption);
    if (isRich && tried.contains(picture) && !readPictures(tried))
        return std::nullopt;

    constexpr QSize screen(3000, 2000);
    const auto use = [&](QIODevice &answer) {
        RichTextDocument trial;
        trial.m_pictures = m_pictures;
        trial.setBaseUrl(baseUrl());
        trial.setDefaultFont(defaultFont());
        trial.setDefaultTextOption(defaultTextOption());
        isRich ? trial.setHtml(tried) : trial.setPlainText(tried);
        if (!layOutNarrowAndWide(trial, screen.width()))
            return;
        withOwnNames(trial.toHtml());
        paintEveryScreenful(trial, screen);
        answer.putChar('y');
    };
    bool isUsable = false;
    runInCopy(int(patience * std::min(1500 + text.size() / 300, 4000)), use,
              [&](QIODevice &answer) { isUsable = answer.getChar(nullptr); });
    return isUsable ? std::optional(tried) : std::nullopt;
}

/// By its content: a picture that comes twice has one name, and no text has it by chance.
QString RichTextDocument::withShortNames(const QString &html)
{
    static const QRegularExpression embedded(
        R"((=\s*["']|url\(\s*["']?)\Kdata:image/[^"'<>)&]++(?=["')]))",
        QRegularExpression::CaseInsensitiveOption);
    return rename(html, embedded, [this](const QString &own) {
        const QByteArray mark = QCryptographicHash::hash(own.toLatin1(), QCryptographicHash::Sha1);
        const QString name = "embedded:" + mark.toHex();
        m_ownNames[name] = own;
        return name;
    });
}

QString RichTextDocument::withOwnNames(const QString &html) const
{
    static const QRegularExpression embedded("embedded:[0-9a-f]{40}");
    return rename(html, embedded,
                  [this](const QString &name) { return m_ownNames.value(name, name); });
}

bool RichTextDocument::readPictures(const QString &html)
{
    const auto read = [&](QIODevice &device) {
        QDataStream answers(&device);
        RichTextDocument trial;
        trial.setHtml(html);
        answers << true;
        qint64 mostPixels = 40 << 20; // of all pictures: fifty photographs
        for (const QTextFormat &format : trial.allFormats()) {
            const QString name = format.stringProperty(
                format.isImageFormat() ? QTextFormat::ImageName : QTextFormat::BackgroundImageUrl);
            const QUrl url = baseUrl().resolved(name);
            if (name.isEmpty() || m_pictures.contains(url))
                continue;
            m_pictures[url] = {};
            QImage picture = readPicture(m_ownNames.value(name, name), url, mostPixels);
            if (picture.isNull() && !format.isImageFormat())
                picture = noBackground();
            answers << url;
            send(picture, answers);
        }
    };
    bool isRead = false;
    runInCopy(4000, read, [&](QIODevice &device) {
        QDataStream answers(&device);
        answers >> isRead;
        for (QUrl url; (answers >> url).status() == QDataStream::Ok;)
            m_pictures[url] = receivePicture(answers);
    });
    return isRead;
}

QVariant RichTextDocument::loadResource(int type, const QUrl &name)
{
    if (type != ImageResource)
        return {};
    return m_pictures.contains(name) ? m_pictures[name] : standIn();
}
