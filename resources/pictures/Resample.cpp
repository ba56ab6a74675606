/*
 * Changes the channels and the size of packed 8-bit pictures. The area and nearest resamplers
 * build a row in the source's channels and then pass it to a converter picked from a table of
 * template instances; the other functions keep the channel count. A null converter doubles as the
 * test for a bad channel count, made before anything is written. The functions share no state, and
 * the caller provides a destination that is large enough.
 */
#include "resources/pictures/Resample.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <vector>

namespace {

/// S source and D destination channels. Even counts end in alpha, from 3 on there are colours.
template <class T, int S, int D>
void convertPixels(int pixelCount, const T *source, unsigned char *destination)
{
    // Equal channels of bytes need no conversion. Doubles take the loop below even then, since
    // each has to be cut to a byte.
    if constexpr (S == D && sizeof(T) == 1) {
        std::copy_n(source, size_t(pixelCount) * S, destination);
        return;
    }
    for (; pixelCount > 0; --pixelCount, source += S, destination += D) {
        if constexpr (S >= 3 && D >= 3) {
            for (int k = 0; k < 3; ++k)
                destination[k] = (unsigned char)source[k];
        } else {
            T grey = source[0];
            // Green counts twice. Bytes are summed as int, so 4 x 255 doesn't overflow: (10, 20,
            // 31) gives 81 / 4 = 20. With doubles the 20.25 is kept until the cast.
            if constexpr (S >= 3)
                grey = T((source[0] + 2 * source[1] + source[2]) / 4);
            for (int k = 0; k < (D >= 3 ? 3 : 1); ++k)
                destination[k] = (unsigned char)grey;
        }
        // An alpha the source lacks becomes opaque; one that the destination lacks is dropped,
        // without blending the colours.
        if constexpr (D % 2 == 0)
            destination[D - 1] = S % 2 == 0 ? (unsigned char)source[S - 1] : 255;
    }
}

// Second half of the choice: the source count is fixed as S by converter(), the destination count
// becomes D here. Each pair has its own loop, so no channel test runs per pixel.
template <class T, int S>
auto converterTo(int channels) -> void (*)(int, const T *, unsigned char *)
{
    switch (channels) {
    case 1:
        return convertPixels<T, S, 1>;
    case 2:
        return convertPixels<T, S, 2>;
    case 3:
        return convertPixels<T, S, 3>;
    case 4:
        return convertPixels<T, S, 4>;
    default:
        return nullptr;
    }
}

template <class T>
auto converter(int sourceChannels, int channels) -> void (*)(int, const T *, unsigned char *)
{
    switch (sourceChannels) {
    case 1:
        return converterTo<T, 1>(channels);
    case 2:
        return converterTo<T, 2>(channels);
    case 3:
        return converterTo<T, 3>(channels);
    case 4:
        return converterTo<T, 4>(channels);
    default:
        return nullptr;
    }
}

/// The source pixels under each destination pixel along one axis. Lengths are counted in units of
/// 1 / (source size x destination size) of the axis: whole numbers, so that sums stay exact and an
/// even area keeps its colour.
struct Taps
{
    struct Tap
    {
        int source;
        double length;
    };
    std::vector<Tap> taps;
    // One entry more than there are pixels, so that the last pixel finds its end like the others.
    std::vector<size_t> first; ///< of each destination pixel, and the end

    // Destination pixel p covers p x sourceSize to (p + 1) x sourceSize, source pixel s covers s x
    // size to (s + 1) x size; the length is their overlap. From 3 to 2 pixels, pixel 0 gets source
    // 0 with length 2 and source 1 with 1, pixel 1 gets source 1 with 1 and source 2 with 2. The
    // lengths of a pixel add up to sourceSize.
    Taps(int64_t sourceSize, int64_t size)
    {
        for (int64_t pixel = 0; pixel < size; ++pixel) {
            const int64_t begin = pixel * sourceSize, end = begin + sourceSize;
            first.push_back(taps.size());
            for (int64_t s = begin / size; s * size < end; ++s) {
                const int64_t length = std::min((s + 1) * size, end) - std::max(s * size, begin);
                taps.push_back({int(s), double(length)});
            }
        }
        first.push_back(taps.size());
    }

    template <class Use>
    void forEach(int pixel, Use use) const
    {
        for (size_t i = first[size_t(pixel)]; i < first[size_t(pixel) + 1]; ++i)
            use(taps[i].source, taps[i].length);
    }
};

// Shrinks or stretches one source row to width destination pixels. The sums are not divided yet:
// they are too large by the source width, which resampleArea() takes out together with the height.
void sumColumns(const Taps &columns, int width, int channels, const unsigned char *row,
                double *sums)
{
    std::fill_n(sums, size_t(width) * size_t(channels), 0.0);
    for (int x = 0; x < width; ++x, sums += channels) {
        columns.forEach(x, [&](int source, double length) {
            const unsigned char *pixel = row + size_t(source) * size_t(channels);
            for (int k = 0; k < channels; ++k)
                sums[k] += length * pixel[k];
        });
    }
}

/// Along one axis, the two source pixels that each pixel of the halved picture is made of.
std::vector<std::pair<size_t, size_t>> pairsOf(int size, int border)
{
    std::vector<std::pair<size_t, size_t>> pairs;
    // An odd last pixel is left out: size 5 without border gives (0, 1) and (2, 3). Size 1 gives
    // (0, 0), the same pixel twice, so that halvePixels() can still divide by 4.
    const int inner = size - 2 * border, half = std::max(inner / 2, 1);
    for (int i = -border; i < half + border; ++i) {
        // Clamping makes the new ring repeat the outermost inner pairs, and the old ring is never
        // read. Size 6 with border 1 gives (1, 2), (1, 2), (3, 4), (3, 4).
        const int first = 2 * std::clamp(i, 0, half - 1);
        pairs.emplace_back(first + border, std::min(first + 1, inner - 1) + border);
    }
    return pairs;
}

bool areSizesGood(int sourceWidth, int sourceHeight, int width, int height)
{
    return sourceWidth > 0 && sourceHeight > 0 && width > 0 && height > 0;
}

} // namespace

RowConverter convertRow(int sourceChannels, int destinationChannels)
{
    return converter<unsigned char>(sourceChannels, destinationChannels);
}

AccumulatedRowConverter convertAccumulatedRow(int sourceChannels, int destinationChannels)
{
    return converter<double>(sourceChannels, destinationChannels);
}

bool resampleArea(int sourceChannels, int sourceWidth, int sourceHeight,
                  const unsigned char *source, int destinationChannels, int destinationWidth,
                  int destinationHeight, unsigned char *destination)
{
    const auto convert = convertAccumulatedRow(sourceChannels, destinationChannels);
    if (!convert || !areSizesGood(sourceWidth, sourceHeight, destinationWidth, destinationHeight))
        return false;

    const size_t sourceRow = size_t(sourceWidth) * size_t(sourceChannels);
    const size_t destinationRow = size_t(destinationWidth) * size_t(destinationChannels);
    // Nothing to average: the rows only change their channels, without a detour through doubles.
    if (sourceWidth == destinationWidth && sourceHeight == destinationHeight) {
        const auto convertBytes = convertRow(sourceChannels, destinationChannels);
        for (int y = 0; y < sourceHeight; ++y)
            convertBytes(sourceWidth, source + size_t(y) * sourceRow,
                         destination + size_t(y) * destinationRow);
        return true;
    }

    const Taps columns(sourceWidth, destinationWidth), rows(sourceHeight, destinationHeight);
    // The column lengths of a pixel add up to the source width and its row lengths to the height,
    // so this is the total weight of every destination pixel.
    const double area = double(sourceWidth) * sourceHeight;
    std::vector<double> sums(size_t(destinationWidth) * size_t(sourceChannels));
    std::vector<double> row(sums.size());
    // Keeps the column sums of the last source row for reuse. When 2 rows become 4, row 0 is
    // summed once for destination rows 0 and 1. It starts at -1, which no row has.
    int summedRow = -1; // neighbours share at most this one
    for (int y = 0; y < destinationHeight; ++y) {
        std::fill(sums.begin(), sums.end(), 0.0);
        rows.forEach(y, [&](int sourceY, double length) {
            if (sourceY != summedRow)
                sumColumns(columns, destinationWidth, sourceChannels,
                           source + size_t(sourceY) * sourceRow, row.data());
            summedRow = sourceY;
            for (size_t i = 0; i < sums.size(); ++i)
                sums[i] += length * row[i];
        });
        // One division at the very end: weights rounded earlier could turn an even 200 into
        // 199.99, which the converter would cut to 199.
        for (double &sum : sums)
            sum /= area;
        convert(destinationWidth, sums.data(), destination + size_t(y) * destinationRow);
    }
    return true;
}

bool resampleNearest(int sourceChannels, int sourceWidth, int sourceHeight,
                     const unsigned char *source, int destinationChannels, int destinationWidth,
                     int destinationHeight, unsigned char *destination)
{
    const auto convert = convertRow(sourceChannels, destinationChannels);
    if (!convert || !areSizesGood(sourceWidth, sourceHeight, destinationWidth, destinationHeight))
        return false;

    // The source pixel under the centre of the destination pixel: from 4 to 2 pixels these are 1
    // and 3, from 2 to 4 they are 0, 0, 1, 1. As 2 x pixel + 1 is less than 2 x size, the result
    // stays below sourceSize. 64 bits keep the product from overflowing.
    const auto nearest = [](int64_t pixel, int sourceSize, int size) {
        return size_t((2 * pixel + 1) * sourceSize / (2 * int64_t(size)));
    };
    const size_t channels = size_t(sourceChannels);
    std::vector<unsigned char> row(size_t(destinationWidth) * channels);
    for (int y = 0; y < destinationHeight; ++y) {
        const unsigned char *sourceRow =
            source + nearest(y, sourceHeight, destinationHeight) * size_t(sourceWidth) * channels;
        for (int x = 0; x < destinationWidth; ++x)
            memcpy(&row[size_t(x) * channels],
                   sourceRow + nearest(x, sourceWidth, destinationWidth) * channels, channels);
        convert(destinationWidth, row.data(), destination);
        destination += size_t(destinationWidth) * size_t(destinationChannels);
    }
    return true;
}

Resampler selectResampler(int mode)
{
    return mode == 1 ? resampleNearest : resampleArea;
}

bool resampleBilinear(int channels, int sourceWidth, int sourceHeight, const unsigned char *source,
                      int destinationWidth, int destinationHeight, unsigned char *destination)
{
    // The converter itself is not used; asking for it checks that there are 1 to 4 channels.
    if (!convertRow(channels, channels)
        || !areSizesGood(sourceWidth, sourceHeight, destinationWidth, destinationHeight))
        return false;

    // The right neighbour of the last column is the next pixel in memory. From here on there is
    // none below: the pixel is taken as it is.
    const int64_t rowBytes = int64_t(sourceWidth) * channels;
    // A blended byte i reads as far as i + rowBytes + channels, which has to stay inside the
    // source. With 4 x 3 grey pixels the limit is 6: byte 5 still reads 5, 6, 9 and 10 of 12,
    // while bytes 6 to 11 are copied. With a single row the limit is negative and everything is
    // copied.
    const int64_t unblended = rowBytes * (sourceHeight - 1) - 2 * channels;
    for (int y = 0; y < destinationHeight; ++y) {
        // Multiplied before divided, so that equal sizes give whole numbers and fractions of
        // exactly 0. From 3 to 6 rows, row 1 lies at 0.5, halfway between source rows 0 and 1.
        const double v = double(y) * sourceHeight / destinationHeight;
        const int64_t sourceY = int64_t(v);
        const double fy = v - double(sourceY);
        for (int x = 0; x < destinationWidth; ++x) {
            const double u = double(x) * sourceWidth / destinationWidth;
            const int64_t sourceX = int64_t(u);
            const double fx = u - double(sourceX);
            const int64_t first = sourceY * rowBytes + sourceX * channels;
            for (int64_t i = first; i < first + channels; ++i) {
                const unsigned char *p = source + i;
                if (i >= unblended) {
                    *destination++ = *p;
                    continue;
                }
                const double top = p[0] * (1 - fx) + p[channels] * fx;
                const double below = p[rowBytes] * (1 - fx) + p[rowBytes + channels] * fx;
                *destination++ = (unsigned char)(top * (1 - fy) + below * fy);
            }
        }
    }
    return true;
}

void halvePixels(int channels, int width, int height, const unsigned char *source,
                 unsigned char *destination, int border)
{
    const auto columns = pairsOf(width, border), rows = pairsOf(height, border);
    const size_t row = size_t(width) * size_t(channels);
    // The destination is filled strictly in order, so its width and height are the numbers of
    // pairs, including the ring.
    for (const auto &[top, bottom] : rows) {
        const unsigned char *upper = source + top * row, *lower = source + bottom * row;
        for (const auto &[first, second] : columns) {
            const size_t left = first * size_t(channels), right = second * size_t(channels);
            // The four bytes are added as int, at most 1020: 1, 2, 2, 2 gives 7 / 4 = 1.
            for (size_t k = 0; k < size_t(channels); ++k)
                *destination++ = (unsigned char)((upper[left + k] + upper[right + k]
                                                  + lower[left + k] + lower[right + k])
                                                 / 4);
        }
    }
}

bool placeInCanvas(int channels, int width, int height, const unsigned char *source,
                   int canvasWidth, int canvasHeight, unsigned char *canvas, int x, int y)
{
    if (!convertRow(channels, channels) || !areSizesGood(width, height, canvasWidth, canvasHeight))
        return false;

    const size_t pixel = size_t(channels);
    memset(canvas, 0, size_t(canvasWidth) * size_t(canvasHeight) * pixel);
    // The visible part in canvas coordinates, right and bottom excluded. A picture 5 wide at x =
    // -2 on a canvas 4 wide fills columns 0 to 2 from its own columns 2 to 4. The sums are 64-bit
    // because x + width may exceed int.
    const int left = std::max(x, 0),
              right = int(std::min<int64_t>(int64_t(x) + width, canvasWidth));
    const int top = std::max(y, 0),
              bottom = int(std::min<int64_t>(int64_t(y) + height, canvasHeight));
    // A picture beside the canvas has left >= right; without this test the negative width would
    // become a huge size_t in memcpy. The canvas then stays cleared and the call still succeeds.
    for (int row = top; left < right && row < bottom; ++row) {
        memcpy(canvas + (size_t(row) * size_t(canvasWidth) + size_t(left)) * pixel,
               source + (size_t(row - y) * size_t(width) + size_t(left - x)) * pixel,
               size_t(right - left) * pixel);
    }
    return true;
}
