#pragma once

#include "mapdata/features/NamePosition.h"

#include <deque>
#include <string>
#include <vector>

/// The street names of one frame: candidates come in while the tiles are drawn; those that fit
/// beside each other are drawn in the end.
class StreetNameLabels
{
public:
    struct Label
    {
        std::string text;
        V2D textSize; ///< on the map
        NamePosition position;
    };
    /// Beyond so many candidates no further ones are taken.
    static constexpr std::size_t capacity = 10'000;

    /// Adds the places of one street's name that meet \a view. The ends of a street go before
    /// everything collected so far, the rest behind it.
    void add(const std::string &text, const V2D &textSize,
             const std::vector<NamePosition> &positions, const BBox2D &view);
    /// Those that overlap none chosen before them.
    std::vector<const Label *> choose() const;

    /// Draws what fits, in letters of \a size, and forgets everything.
    void placeStreetNames(double size);

private:
    std::deque<Label> m_candidates;
};
