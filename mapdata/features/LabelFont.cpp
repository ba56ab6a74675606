/*
 * Turns texts into textured quads. getRun() sets a text once and remembers its glyphs, positions
 * and width, for measuring as well as drawing. Drawing picks a picture size from the current
 * matrices unless one is given, makes the pictures still missing and then puts out the quads.
 * Pictures of all sizes share one texture, filled row by row; when it is full, it is emptied and
 * refilled as texts need it.
 */
#include "mapdata/features/LabelFont.h"

#include "platform/DefaultFont.h"

#include <GL/gl.h>
#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <cmath>
#include <iostream>

namespace {

constexpr int textureSize = 1024;
constexpr std::size_t maxRuns = 5000;
constexpr int smallestSize = 12, largestSize = 160; ///< of the pictures, pixels an em

/// How many pixels a length of 1 takes on the screen.
double getPixelsPerUnit()
{
    double model[16], projection[16];
    GLint viewport[4];
    glGetDoublev(GL_MODELVIEW_MATRIX, model);
    glGetDoublev(GL_PROJECTION_MATRIX, projection);
    glGetIntegerv(GL_VIEWPORT, viewport);
    // The hypotenuse is the length of the turned x axis, so the label's angle doesn't matter. A
    // scale of 0.5, a projection factor of 0.002 and a viewport 1000 wide give 0.5 pixels. The
    // label's own scale must be in the matrix by now.
    return std::hypot(model[0], model[1]) * projection[0] * viewport[2] / 2;
}

/// Twice the size on the screen: then letters are smooth at every angle.
int choosePictureSize()
{
    const double size = 2 * getPixelsPerUnit() * LabelFont::pixelSize;
    // Steps of 4 let similar zooms share pictures: 133.3 becomes 136.
    return int(std::clamp<double>(size, smallestSize, largestSize) + 3) / 4 * 4;
}

} // namespace

LabelFont *LabelFont::instance()
{
    // Runs once, so a failure is final and reported a single time.
    static LabelFont *const font = [] {
        const QRawFont raw(QString::fromStdString(defaultFontFile()), pixelSize,
                           QFont::PreferNoHinting);
        if (raw.isValid())
            return new LabelFont(raw);
        std::cerr << "Fehler beim Anlegen des Fonts im FeatureText!\n";
        return static_cast<LabelFont *>(nullptr);
    }();
    return font;
}

const LabelFont::Run &LabelFont::getRun(const std::string &text)
{
    // This destroys runs handed out before, so a caller may not keep one across another getRun().
    if (m_runs.size() >= maxRuns)
        m_runs.clear();
    const auto [entry, isNew] = m_runs.try_emplace(text);
    Run &run = entry->second;
    if (!isNew)
        return run;

    const QVector<quint32> glyphs = m_font.glyphIndexesForString(QString::fromStdString(text));
    const QVector<QPointF> advances =
        m_font.advancesForGlyphIndexes(glyphs, QRawFont::KernedAdvances);
    run.glyphs.assign(glyphs.begin(), glyphs.end());
    for (const QPointF &advance : advances) {
        // The position is taken before the advance is added: advances of 10 and 12 give positions
        // 0 and 10 and a width of 22.
        run.positions.push_back(run.width);
        run.width += advance.x();
    }
    return run;
}

void LabelFont::draw(const std::string &text)
{
    draw(text, choosePictureSize());
}

void LabelFont::draw(const std::string &text, int size)
{
    const Run &run = getRun(text);
    // Pictures must be ready before glBegin(), as OpenGL allows no texture upload until glEnd().
    // If even the emptied texture is too small, glyphs without a picture are skipped below.
    if (!preparePictures(run, size)) {
        clearTexture();
        preparePictures(run, size);
    }
    glEnable(GL_TEXTURE_2D);
    glBindTexture(GL_TEXTURE_2D, m_texture);
    glBegin(GL_QUADS);
    for (std::size_t i = 0; i < run.glyphs.size(); ++i) {
        const auto found = m_pictures.find({size, run.glyphs[i]});
        if (found == m_pictures.end())
            continue;
        const auto &[texels, place] = found->second;
        // The pairs index left, top, right, bottom: 0 and 3 are the lower left corner, and the
        // rest follow counter-clockwise.
        for (const auto &[x, y] : {std::pair(0, 3), {2, 3}, {2, 1}, {0, 1}}) {
            glTexCoord2f(texels[x], texels[y]);
            glVertex2d(run.positions[i] + place[x], place[y]);
        }
    }
    glEnd();
}

/// False when the texture is full.
bool LabelFont::preparePictures(const Run &run, int size)
{
    if (m_texture == 0)
        clearTexture();
    for (const quint32 glyph : run.glyphs) {
        if (m_pictures.count({size, glyph}) == 0 && !addPicture(glyph, size))
            return false;
    }
    return true;
}

bool LabelFont::addPicture(quint32 glyph, int size)
{
    const double scale = size / pixelSize;
    const QPainterPath outline =
        QTransform::fromScale(scale, scale).map(m_font.pathForGlyph(glyph));
    // The extra pixel all round keeps linear filtering from mixing in a neighbour's edge.
    const QRect area = outline.boundingRect().toAlignedRect().adjusted(-1, -1, 1, 1);
    // A full row is closed, and the next starts below its highest picture.
    if (m_rowX + area.width() > textureSize) {
        m_rowX = 0;
        m_rowY += m_rowHeight;
        m_rowHeight = 0;
    }
    if (area.width() > textureSize || m_rowY + area.height() > textureSize)
        return false;

    QImage image(area.size(), QImage::Format_Alpha8);
    image.fill(0);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.translate(-area.topLeft());
    painter.fillPath(outline, Qt::black);
    painter.end();

    glBindTexture(GL_TEXTURE_2D, m_texture);
    // QImage pads its lines to 4 bytes, so a picture 13 pixels wide has lines of 16, and the
    // upload must expect the same.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glTexSubImage2D(GL_TEXTURE_2D, 0, m_rowX, m_rowY, area.width(), area.height(), GL_ALPHA,
                    GL_UNSIGNED_BYTE, image.constBits());

    const float texel = 1.f / textureSize, unit = float(1 / scale);
    // Qt's y points down and the label's up, hence the minus: a top at -30 lies 30 pixels above
    // the baseline.
    m_pictures[{size, glyph}] = {{m_rowX * texel, m_rowY * texel, (m_rowX + area.width()) * texel,
                                  (m_rowY + area.height()) * texel},
                                 {area.left() * unit, -area.top() * unit,
                                  (area.left() + area.width()) * unit,
                                  -(area.top() + area.height()) * unit}};
    m_rowX += area.width();
    m_rowHeight = std::max(m_rowHeight, area.height());
    return true;
}

void LabelFont::clearTexture()
{
    m_pictures.clear();
    m_rowX = m_rowY = m_rowHeight = 0;
    if (m_texture == 0)
        glGenTextures(1, &m_texture);
    glBindTexture(GL_TEXTURE_2D, m_texture);
    // The default filter for shrinking wants mipmaps; as there are none, the texture would be
    // incomplete without this line.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    // Zeros make the gaps between pictures transparent; a null pointer would leave them undefined.
    const std::vector<unsigned char> empty(textureSize * textureSize);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_ALPHA, textureSize, textureSize, 0, GL_ALPHA,
                 GL_UNSIGNED_BYTE, empty.data());
}
