#pragma once

#include "base/BBox2D.h"

#include <array>
#include <map>
#include <string>
#include <vector>

/// The city names of one frame: they come in while the tiles are drawn; in the end large cities get
/// their place first, and names that would cover others move down or are left out.
class CityLabels
{
public:
    static constexpr int classCount = 5;

    struct Label
    {
        BBox2D box;
        std::string name;
        P2D start; ///< of the text
        double size;
        int sizeClass; ///< 1 (the largest) to 5
    };

    void add(Label label);
    /// The labels that found a place, in the order of drawing, where they found it.
    std::vector<Label> place() const;

    void drawCityLabels(); ///< and forgets all

    static int getUnderline(int sizeClass);

private:
    std::array<std::multimap<double, Label>, classCount> m_labels; ///< by their top edge
};
