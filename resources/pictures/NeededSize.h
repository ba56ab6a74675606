#pragma once

#include <algorithm>

/// What a caller needs at least of a picture that he is going to scale down: the decoder may leave
/// out the rest, which saves the memory and much of the time. 0: the whole picture.
struct NeededSize
{
    int width = 0, height = 0;

    /// By how much a picture of that size can be divided; 1: not at all.
    int divisorOf(int pictureWidth, int pictureHeight) const
    {
        return width < 1 || height < 1
                   ? 1
                   : std::max(std::min(pictureWidth / width, pictureHeight / height), 1);
    }
};
