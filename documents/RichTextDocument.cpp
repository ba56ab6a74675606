#include "documents/RichTextDocument.h"

#include "platform/ReadFile.h"
#include "platform/RunInCopy.h"

#include <QBuffer>
#include <QDataStream>
#include <QImageReader>
#include <QTextFrame>
#include <QTextOption>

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
QByteArray embeddedBytes(const QUrl &name)
{
    const QByteArray text = QByteArray::fromPercentEncoding(name.toEncoded());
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
QImage readPicture(const QUrl &name, qint64 &mostPixels)
{
    QBuffer bytes;
    bytes.setData(name.scheme() == "data"
                      ? embeddedBytes(name)
                      : readFile(name.isRelative() ? name.path() : name.toLocalFile())
                            .value_or(QByteArray()));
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

/// In a narrow column a text is longest. With pictures that float, it can take a thousand times
/// longer in some other one.
bool fitsAnyWidth(QTextDocument &document)
{
    constexpr double narrow = 200, wide = 3000, highest = 2'500'000; // pixels
    const QVector<QTextFormat> formats = document.allFormats();
    const bool hasFloats = std::any_of(formats.begin(), formats.end(), [](const auto &format) {
        return format.intProperty(QTextFormat::CssFloat) != QTextFrameFormat::InFlow;
    });
    for (double width = narrow; width == narrow || (hasFloats && width < wide); width *= 1.2) {
        document.setTextWidth(width);
        if (document.size().height() > highest)
            return false;
    }
    return true;
}

} // namespace

bool RichTextDocument::setText(const QString &text)
{
    m_pictures.clear();
    const bool isRich = Qt::mightBeRichText(text);
    const bool isLaidOut = tryOut(text, isRich);
    if (isLaidOut && isRich)
        setHtml(text);
    else
        setPlainText(isLaidOut ? text : beginningOf(text));
    return isLaidOut;
}

bool RichTextDocument::tryOut(const QString &text, bool isRich)
{
    if (!isRich && text.size() <= mostPlain)
        return true;
    if (isRich && text.contains("img", Qt::CaseInsensitive))
        readPictures(text);

    const auto layOut = [&](QIODevice &answer) {
        RichTextDocument trial;
        trial.m_pictures = m_pictures;
        trial.setBaseUrl(baseUrl());
        trial.setDefaultFont(defaultFont());
        trial.setDefaultTextOption(defaultTextOption());
        isRich ? trial.setHtml(text) : trial.setPlainText(text);
        if (fitsAnyWidth(trial))
            answer.putChar('y');
    };
    bool isLaidOut = false;
    runInCopy(500, layOut, [&](QIODevice &answer) { isLaidOut = answer.getChar(nullptr); });
    return isLaidOut;
}

QString RichTextDocument::beginningOf(const QString &text)
{
    return text.size() > mostPlain ? text.left(mostPlain) + "\n[...]" : text;
}

void RichTextDocument::readPictures(const QString &html)
{
    const auto read = [&](QIODevice &device) {
        QDataStream answers(&device);
        RichTextDocument trial;
        trial.setHtml(html);
        qint64 mostPixels = 40 << 20; // of all pictures: fifty photographs
        for (const QTextFormat &format : trial.allFormats()) {
            const QUrl name = baseUrl().resolved(format.toImageFormat().name());
            if (!format.isImageFormat() || m_pictures.contains(name))
                continue;
            m_pictures[name] = {};
            answers << name;
            send(readPicture(name, mostPixels), answers);
        }
    };
    runInCopy(1500, read, [&](QIODevice &device) {
        QDataStream answers(&device);
        for (QUrl name; (answers >> name).status() == QDataStream::Ok;)
            m_pictures[name] = receivePicture(answers);
    });
}

QVariant RichTextDocument::loadResource(int type, const QUrl &name)
{
    if (type != ImageResource)
        return {};
    return m_pictures.contains(name) ? m_pictures[name] : standIn();
}
