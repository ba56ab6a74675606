#pragma once

#include "mapdata/features/NamePosition.h"

#include <deque>

/// The street names of one frame: candidates come in while the tiles are drawn; those that fit
/// beside each other are drawn in the end.
class StreetNameLabels
{
public:
    struct Label
    {
        std::string text;
        NamePosition position;
    };

    /// Adds the places of one street's name that meet \a view. The ends of a street go before
    /// everything collected so far, the rest behind it.
    void add(const std::string &text, const std::vector<NamePosition> &positions, double size,
             const BBox2D &view);
    /// In the order in which they get their place.
    const std::deque<Label> &getCandidates() const { return m_candidates; }
    /// Of the candidates, those that overlap none before them.
    std::vector<const Label *> choose(double size) const;

    void placeStreetNames(double size); ///< draws them and forgets all

private:
    std::deque<Label> m_candidates;
};
