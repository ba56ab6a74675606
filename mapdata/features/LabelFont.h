#pragma once

#include <QRawFont>
#include <array>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

/// The letters of map labels: smooth pictures in one texture, made when they are first needed, in a
/// size that suits the screen. GUI thread only.
///
/// Lengths are in units of the font at 100 points and 96 dots per inch.
class LabelFont
{
public:
    /// The system's font for labels; null when it has none.
    static LabelFont *instance();

    explicit LabelFont(const QRawFont &font) : m_font(font) {}

    double getHeight() const { return m_font.ascent() + m_font.descent(); }
    double getDescent() const { return m_font.descent(); }
    double getWidth(const std::string &text) { return getRun(text).width; }

    /// Draws at the origin, to the right, in the current colour. The texture is bound afterwards.
    void draw(const std::string &text);
    /// The same from pictures of \a size pixels an em, for a view with perspective.
    void draw(const std::string &text, int size);

    static constexpr double pixelSize = 100 * 96 / 72.;

private:
    /// A text as the font sets it.
    struct Run
    {
        std::vector<quint32> glyphs;
        std::vector<double> positions;
        double width = 0;
    };
    /// A letter's picture in the texture, and where it belongs.
    struct Picture
    {
        std::array<float, 4> texels; ///< left, top, right, bottom as shares of the texture
        std::array<float, 4> place;  ///< the same around the letter's origin
    };
    using Pictures = std::map<std::pair<int, quint32>, Picture>; ///< by size and glyph

    const Run &getRun(const std::string &text);
    bool preparePictures(const Run &run, int size);
    bool addPicture(quint32 glyph, int size);
    void clearTexture();

    QRawFont m_font;
    std::unordered_map<std::string, Run> m_runs;
    Pictures m_pictures;
    unsigned m_texture = 0;
    int m_rowX = 0, m_rowY = 0, m_rowHeight = 0; ///< where the next picture goes
};
