/*
 * Reads regions of large pictures through PictureView, which is asked for just the window needed.
 * For each axis layOut works out which source pixels fill which output pixels; fillRegion scales
 * and converts that window, and place spreads it over the filled part, repeating edge pixels where
 * a border has no source. placeInCanvas then sets the part into the full output. The view is
 * opened anew in each call, so nothing decoded is kept between reads.
 */
#include "resources/files/CImageFileResourceECW.h"

#include "platform/PictureView.h"
#include "resources/pictures/RawPicture.h"

#include <cstring>

namespace {

/// One axis of a region: the source pixels from \a from to \a to fill the output from \a first on.
struct Axis
{
    int from, to;
    int first, count;
};

/// A border takes in the pixels around the window. Where the picture ends it gets none of its own.
Axis layOut(int from, int to, int pictureSize, int size, int border)
{
    Axis axis{from, to, 0, size};
    // The source pixels under one border, at the window's scale: pixels 256 to 511 for an output
    // of 132 with a border of 2 give 256 / 128 * 2 = 4. The division drops fractions, so a window
    // smaller than the inner output gives 0 and its border is filled by repetition. The size must
    // exceed both borders, or the divisor would not be positive.
    const int step = (to - from + 1) / (size - 2 * border) * border;
    // In the example from becomes 252. A window that starts at 0 has nothing before it: first
    // becomes 2 and count drops by 2.
    if (border && step > 0 && from >= step) {
        axis.from -= step;
    } else {
        axis.first = border;
        axis.count -= border;
    }
    // The widened end must still be a pixel of the picture. In the example 511 becomes 515 when
    // the picture has 1024 pixels; when it has 512, count drops by 2 instead.
    if (border && step > 0 && to < pictureSize - step)
        axis.to += step;
    else
        axis.count -= border;
    return axis;
}

/// Copies the picture to its place in the output; beyond its edges its last pixels repeat.
void place(const std::vector<unsigned char> &source, size_t channels, const Axis &x, const Axis &y,
           int width, int height, unsigned char *out)
{
    for (int row = 0; row < height; ++row) {
        // With first 2 and count 128, row 0 takes source row 0 and row 131 takes row 127.
        const int sourceRow = std::clamp(row - y.first, 0, y.count - 1);
        for (int column = 0; column < width; ++column, out += channels) {
            const int sourceColumn = std::clamp(column - x.first, 0, x.count - 1);
            const size_t pixel = size_t(sourceRow) * size_t(x.count) + size_t(sourceColumn);
            std::memcpy(out, &source[pixel * channels], channels);
        }
    }
}

} // namespace

bool CImageFileResourceECW::readHeader(Header &header)
{
    std::string error;
    const auto view = PictureView::open(getFileName(), error);
    if (!view && !isFileReadable())
        return failMissing();
    if (!view) {
        setError("Could not open view for file '%s'.", getFileName().c_str());
        return false;
    }
    header = {8, view->bands(), view->width(), view->height()};
    return true;
}

bool CImageFileResourceECW::readRegion(const ImageRegionRequest &request,
                                       std::vector<unsigned char> &pixels)
{
    std::string error;
    const auto view = PictureView::open(getFileName(), error);
    if (!view) {
        setError("Could not open view for file '%s'.\nError message: %s.", getFileName().c_str(),
                 error.c_str());
        return false;
    }

    // The part of the output that is filled.
    int width = request.dstX1 - request.dstX0, height = request.dstY1 - request.dstY0;
    // A destination rectangle without area, or one as large as the output, means the whole output.
    const bool isPart =
        width != 0 && height != 0 && (width != request.width || height != request.height);
    if (!isPart) {
        width = request.width;
        height = request.height;
    }
    const int channels = request.channels();
    auto part = RawPicture::create(width, height, channels);
    // Has to come before layOut, which divides by the size less both borders.
    if (!part || width <= 2 * request.borderX || height <= 2 * request.borderY)
        return false;

    // Four zeros stand for the whole picture. The corners are inclusive, hence the - 1 below.
    const bool isWhole = !request.srcX0 && !request.srcY0 && !request.srcX1 && !request.srcY1;
    const int x1 = isWhole ? view->width() - 1 : request.srcX1;
    const int y1 = isWhole ? view->height() - 1 : request.srcY1;
    const Axis x = layOut(request.srcX0, x1, view->width(), width, request.borderX);
    const Axis y = layOut(request.srcY0, y1, view->height(), height, request.borderY);
    auto window = view->read(x.from, y.from, x.to, y.to, x.count, y.count, error);
    if (!window) {
        setError("Error setting view in file '%s'.\nError message: %s.", getFileName().c_str(),
                 error.c_str());
        return false;
    }

    // Only format, alpha and size are set: the window is already cut out and includes the border
    // pixels that exist, so neither a source rectangle nor a border is passed on.
    ImageRegionRequest inner;
    inner.format = request.format;
    inner.alpha = request.alpha;
    inner.width = x.count;
    inner.height = y.count;
    std::vector<unsigned char> scaled;
    auto picture = RawPicture::fromBytes(window->width, window->height, window->bands,
                                         std::move(window->bytes));
    if (!fillRegion(inner, std::move(*picture), scaled))
        return false;
    place(scaled, size_t(channels), x, y, width, height, part->pixels.data());
    pixels.resize(size_t(request.width) * size_t(request.height) * size_t(channels));
    return placeInCanvas(channels, width, height, part->pixels.data(), request.width,
                         request.height, pixels.data(), isPart ? request.dstX0 : 0,
                         isPart ? request.dstY0 : 0);
}
