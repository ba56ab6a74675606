/*
 * Fills the registry from a text file of line pairs, a name and then its value, and hands out its
 * designs by number. readDesignConfig() drives one Block: a POI or STREET pair opens it, the pairs
 * that follow set its fields, and END moves the finished design into the map for its kind. A fault
 * ends the reading at once, while blocks already closed stay in the maps. getDesignRegistry() does
 * this reading once, for one shared registry.
 */
#include "mapdata/features/DesignRegistry.h"

#include "base/NumberText.h"
#include "platform/Paths.h"

#include <array>
#include <iostream>
#include <memory>
#include <optional>

namespace {

// Highest index into a street's widths, so a WIDTH line can't make that list longer than 31
// entries.
constexpr int lastLevel = 30;

/// The numbers at the front of a line; those that are missing or no numbers are 0.
template <std::size_t count>
std::array<double, count> parseNumbers(std::string_view text)
{
    // All start at 0, so stopping at the first piece that is no number leaves the rest 0.
    std::array<double, count> numbers{};
    for (double &number : numbers) {
        std::size_t length = 0;
        number = parseDouble(text, &length);
        if (length == 0)
            break;
        // Cuts off what was just parsed: from "12 3.5" the first pass takes 12, the second 3.5.
        text.remove_prefix(length);
    }
    return numbers;
}

ColorRGBA parseColor(std::string_view text)
{
    // Only three components are read; the file can't set a fourth.
    const auto [r, g, b] = parseNumbers<3>(text);
    return {r, g, b};
}

/// The designs between a "POI" or "STREET" line and its "END".
struct Block
{
    int key = 0; ///< POI type or street class
    std::optional<FeaturePOIDesign> poi;
    std::optional<StreetDesign> street;

    // open() fills exactly one of the two designs, and that one tells the kind of the block.
    bool isOpen() const { return poi || street; }
    bool open(const std::string &kind, const std::string &value);
    bool set(const std::string &key, const std::string &value);
};

bool Block::open(const std::string &kind, const std::string &value)
{
    std::size_t length = 0;
    key = parseInt(value, &length);
    if (kind == "STREET") {
        street.emplace();
        return key >= 1;
    }
    poi.emplace();
    // A POI block without a number is still read to its END, but the key -1 keeps it out of the
    // registry.
    if (length == 0)
        key = -1;
    return true;
}

/// False for a line that has no business in this block.
bool Block::set(const std::string &name, const std::string &value)
{
    if (name == "ICONFILE") {
        if (poi && !value.empty())
            poi->iconFile = value;
        // An empty icon name is accepted anywhere and changes nothing; a real one needs an open
        // POI block.
        return poi || value.empty();
    }
    if (name == "WIDTH") {
        if (!street)
            return false;
        const auto [level, width] = parseNumbers<2>(value);
        // Levels outside 0 to 30 are skipped without an error. The test comes before the casts,
        // which need a value that fits an index.
        if (level >= 0 && level <= lastLevel) {
            // "12 3.5" on an empty list makes 13 entries and puts 3.5 into the last; levels never
            // named keep the default value.
            if (street->widths.size() <= level)
                street->widths.resize(std::size_t(level) + 1);
            street->widths[std::size_t(level)] = width;
        }
        return true;
    }
    if (name == "BACKCOLOR" || name == "BORDERCOLOR") {
        if (!isOpen())
            return false;
        const bool isBorder = name == "BORDERCOLOR";
        // BACKCOLOR means the background of a POI symbol but the line itself for a street.
        ColorRGBA &color = poi ? (isBorder ? poi->borderColor : poi->backgroundColor)
                               : (isBorder ? street->borderColor : street->lineColor);
        color = parseColor(value);
    }
    // Unknown names are ignored, even outside a block.
    return true;
}

} // namespace

bool DesignRegistry::readDesignConfig(const std::string &path)
{
    const std::unique_ptr<FILE, int (*)(FILE *)> file(openFile(path, "r"), std::fclose);
    if (!file)
        return false;

    Block block;
    std::string name, value;
    while (readTextLine(file.get(), name)) {
        // Skips this one line only, without a value line. Every other name, END included, takes
        // the next line with it.
        if (name.size() < 2 || name[0] == '#')
            continue;
        if (!readTextLine(file.get(), value))
            return false;
        if (name == "POI" || name == "STREET") {
            if (block.isOpen() || !block.open(name, value))
                return false;
        } else if (name == "END") {
            if (!block.isOpen())
                return false;
            // Classes above the last one are read and dropped. A later block for the same class
            // replaces the earlier one.
            if (block.street && block.key <= lastStreetClass)
                m_streetDesigns.insert_or_assign(block.key, *block.street);
            if (block.poi && block.key >= 0 && block.key <= lastPoiType)
                m_poiDesigns.insert_or_assign(block.key, *block.poi);
            // Closes the block, so that the next one starts without values of this one.
            block = Block();
        } else if (!block.set(name, value)) {
            return false;
        }
    }

    int classes = 0;
    // Every class from 1 to 9 must have its design; missing POI designs don't count as a fault.
    for (int streetClass = 1; streetClass <= lastStreetClass; ++streetClass)
        classes += m_streetDesigns.count(streetClass);
    return classes == lastStreetClass;
}

FeaturePOIDesign *DesignRegistry::getPoiDesign(int poiType)
{
    // Features keep this pointer. Map elements don't move when others are added, so it stays valid
    // as long as the registry does.
    const auto found = m_poiDesigns.find(poiType);
    return found == m_poiDesigns.end() ? nullptr : &found->second;
}

const StreetDesign *DesignRegistry::getStreetDesign(int streetClass) const
{
    const auto found = m_streetDesigns.find(streetClass);
    return found == m_streetDesigns.end() ? nullptr : &found->second;
}

DesignRegistry &getDesignRegistry()
{
    // Never deleted, so design pointers held by features are still good while the process ends.
    // After a failed read the partly filled registry is used all the same.
    static DesignRegistry *const registry = [] {
        auto *designs = new DesignRegistry;
        if (!designs->readDesignConfig("Features/designs.cfg"))
            std::cerr << "Lesefehler beim Einlesen des Design-Configs!\n";
        return designs;
    }();
    return *registry;
}
