#pragma once

/// Pixels of 1 (luminance), 2 (and alpha), 3 (RGB) or 4 (RGBA) bytes: change of channels and size.
/// Rows lie one after another from top to bottom without gaps. False, with the destination
/// untouched, when a channel count has no such meaning or a size is below 1.

using RowConverter = void (*)(int pixelCount, const unsigned char *source,
                              unsigned char *destination);
using AccumulatedRowConverter = void (*)(int pixelCount, const double *source,
                                         unsigned char *destination);

/// Null when there is no such conversion. Fractions are cut off.
RowConverter convertRow(int sourceChannels, int destinationChannels);
AccumulatedRowConverter convertAccumulatedRow(int sourceChannels, int destinationChannels);

using Resampler = bool (*)(int sourceChannels, int sourceWidth, int sourceHeight,
                           const unsigned char *source, int destinationChannels,
                           int destinationWidth, int destinationHeight, unsigned char *destination);

/// Each pixel is the mean of the source area that it covers.
bool resampleArea(int sourceChannels, int sourceWidth, int sourceHeight,
                  const unsigned char *source, int destinationChannels, int destinationWidth,
                  int destinationHeight, unsigned char *destination);

bool resampleNearest(int sourceChannels, int sourceWidth, int sourceHeight,
                     const unsigned char *source, int destinationChannels, int destinationWidth,
                     int destinationHeight, unsigned char *destination);

Resampler selectResampler(int mode); ///< 1: resampleNearest, else resampleArea

/// Without half-pixel offset, so that the same size gives the same picture.
bool resampleBilinear(int channels, int sourceWidth, int sourceHeight, const unsigned char *source,
                      int destinationWidth, int destinationHeight, unsigned char *destination);

/// Half the size, a side of 1 staying 1: each pixel is the mean of 2 x 2, rounded down. Pictures
/// with a ring of \a border pixels get one again, copied from the pixels inside.
void halvePixels(int channels, int width, int height, const unsigned char *source,
                 unsigned char *destination, int border = 0);

/// Clears the canvas and copies the picture to column \a x, row \a y; what lies outside is cut.
bool placeInCanvas(int channels, int width, int height, const unsigned char *source,
                   int canvasWidth, int canvasHeight, unsigned char *canvas, int x, int y);
