#pragma once

#include "base/shapes/BBox2D.h"

#include <array>
#include <map>
#include <string>
#include <vector>

/// The city names of one frame: they come in while the tiles are drawn; in the end large cities get
/// their place first, and names that would cover others move down a little or are left out.
class CityLabels
{
public:
    struct Label
    {
        BBox2D box;
        std::string name;
        P2D start;     ///< of the text
        double size;   ///< of the letters
        int sizeClass; ///< 1 (the largest cities) to 5
    };

    /// More names than any screen shows. Placing them takes the square of their number.
    static constexpr std::size_t capacity = 10'000;

    /// \a adminLevel is the size class; 0 and above 4 count as 5. \a size suits class 4.
    void add(const std::string &name, const P2D &centre, int adminLevel, double size);
    void add(Label label) { m_labels[label.sizeClass].emplace(label.box.max.y, std::move(label)); }
    /// The labels that find a place, in the order of drawing and where they find it.
    std::vector<Label> place() const;

    void drawCityLabels(); ///< and forgets all

private:
    std::map<int, std::multimap<double, Label>> m_labels; ///< by class and top edge
};
