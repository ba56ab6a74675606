/*
 * Turns the text of a pyramid description into fields and back, and builds the file names of its
 * tiles. Loading takes one line at a time; a line that equals a known section header hands the
 * reader to that section's function, which takes its values and leaves the reader behind them.
 * Checks and defaults follow when the whole text is through, since sections may come in varying
 * order. Saving writes the same section syntax.
 */
#include "resources/files/MpfDescription.h"

#include "base/CipherKeys.h"
#include "base/NumberText.h"
#include "resources/files/FileBytes.h"
#include "resources/pictures/PictureCodec.h"

#include <cstring>
#include <sstream>
#include <string_view>

namespace {

/// Takes lines and values from the front of a text. The first value that can't be read ends it.
class Reader
{
public:
    // Only views the text: the bytes must outlive the reader and the lines it hands out.
    explicit Reader(std::string_view text) : m_rest(text) {}

    bool isAtEnd() const { return m_rest.empty(); }

    std::string_view line()
    {
        const size_t end = std::min(m_rest.find('\n'), m_rest.size());
        std::string_view line = m_rest.substr(0, end);
        // Steps over the line break as well; the last line may have none, hence the limit.
        m_rest.remove_prefix(std::min(end + 1, m_rest.size()));
        if (!line.empty() && line.back() == '\r')
            line.remove_suffix(1);
        return line;
    }

    // Stops in front of the blank that ends the word. The remainder of that line is then met by
    // line() as a line of its own, mostly an empty one, which matches no header. At the end of the
    // text the word becomes empty.
    void read(std::string &word)
    {
        skipBlanks();
        const size_t end = std::min(m_rest.find_first_of(blanks), m_rest.size());
        word = m_rest.substr(0, end);
        m_rest.remove_prefix(end);
    }

    void read(int &value)
    {
        size_t length = 0;
        skipBlanks();
        value = parseInt(m_rest, &length);
        finish(length);
    }

    // Goes through int so that a number out of range is noticed instead of wrapped: 70000 would
    // turn into 4464. It gives 0 and ends the text, just as an unreadable number does.
    void read(uint16_t &value)
    {
        int number = 0;
        read(number);
        const bool fits = number >= 0 && number <= UINT16_MAX;
        value = fits ? uint16_t(number) : 0;
        if (!fits)
            m_rest = {};
    }

    /// "(x,y)", with any three characters in place of these.
    void read(P2D &point)
    {
        mark();
        read(point.x);
        mark();
        read(point.y);
        mark();
    }

    void read(P3D &point)
    {
        mark();
        read(point.x);
        mark();
        read(point.y);
        mark();
        read(point.z);
        mark();
    }

    // The comma fold reads strictly from left to right. For a single value the plain overloads win
    // over this template, so the inner calls don't come back here.
    template <class First, class... Others>
    void read(First &first, Others &...others)
    {
        read(first);
        (read(others), ...);
    }

    // Takes nothing but blanks, so a list of points can be read to its end without a count, and
    // the header behind it is still whole.
    bool isPointNext()
    {
        skipBlanks();
        return !m_rest.empty() && m_rest.front() == '(';
    }

private:
    void read(double &value)
    {
        size_t length = 0;
        skipBlanks();
        value = parseDouble(m_rest, &length);
        finish(length);
    }
    // A length of 0 means that no number was found. Dropping the rest makes later reads come back
    // empty and ends the loop in load(), so values can't slip into the wrong fields.
    void finish(size_t length)
    {
        if (length == 0)
            m_rest = {};
        m_rest.remove_prefix(length);
    }
    // Takes one character of any sort, but blanks in front of it don't count. Points therefore
    // need a real separator: "(1 25)" would lose the 2 as its mark and give y = 5.
    void mark()
    {
        skipBlanks();
        m_rest.remove_prefix(std::min<size_t>(1, m_rest.size()));
    }
    void skipBlanks()
    {
        // With nothing but blanks left the search gives npos, which the limit turns into the whole
        // rest.
        m_rest.remove_prefix(std::min(m_rest.find_first_not_of(blanks), m_rest.size()));
    }

    static constexpr const char *blanks = " \t\r\n\v\f";
    std::string_view m_rest;
};

void readDArea(MpfDescription &mpf, Reader &in, bool isInPixels)
{
    P2D corners[4];
    for (P2D &corner : corners) {
        in.read(corner);
        // Flips the row: with sizeY 1024, y = 100 becomes 924. It uses sizeY as read so far, and
        // the resolution steps in for a missing size only after the loop, so [SIZE] has to stand
        // before [PIXEL AREA].
        if (isInPixels)
            corner.y = mpf.sizeY - corner.y;
    }
    mpf.activeArea.setDArea(corners[0], corners[1], corners[2], corners[3]);
}

// The setter is a template argument, not a captured value, so each instance is a plain function
// that fits the pointer in Section.
template <void (CActTexArea::*Set)(const P2D &, const P2D &)>
void readBox(MpfDescription &mpf, Reader &in)
{
    P2D p1, p2;
    in.read(p1, p2);
    (mpf.activeArea.*Set)(p1, p2);
}

struct Section
{
    std::string_view header;
    void (*read)(MpfDescription &mpf, Reader &in);
};

// Headers are compared with the whole line, letter case included. All are different, so their
// order here doesn't matter.
const Section sections[] = {
    {"[BASENAME]", [](MpfDescription &mpf, Reader &in) { in.read(mpf.baseName); }},
    {"[PASSWORD]",
     [](MpfDescription &mpf, Reader &in) {
         in.read(mpf.password);
         // A word of one or two characters doesn't count as a password; without the flag load()
         // clears it at the end.
         if (mpf.password.size() > 2)
             mpf.flags |= MpfDescription::hasPassword;
     }},
    {"[FILE ENCRYPTED]",
     [](MpfDescription &mpf, Reader &) {
         // The section has no value of its own: the key comes from the program. It shares the
         // password field with [PASSWORD], so of the two the later section in the file decides.
         mpf.flags |= MpfDescription::isEnciphered | MpfDescription::hasPassword;
         mpf.password = CipherKeys::get().pyramid;
     }},
    {"[LOWRESPIC]", [](MpfDescription &mpf, Reader &in) { in.read(mpf.lowResPicture); }},
    {"[RESOLUTION]",
     [](MpfDescription &mpf, Reader &in) { in.read(mpf.resolutionX, mpf.resolutionY); }},
    {"[SIZE]", [](MpfDescription &mpf, Reader &in) { in.read(mpf.sizeX, mpf.sizeY); }},
    {"[PARTS]", [](MpfDescription &mpf, Reader &in) { in.read(mpf.partsX, mpf.partsY); }},
    {"[OFFSET]", [](MpfDescription &mpf, Reader &in) { in.read(mpf.offsetX, mpf.offsetY); }},
    {"[FILEFORMAT]", [](MpfDescription &mpf, Reader &in) { in.read(mpf.fileFormat); }},
    {"[MAXLEVEL]", [](MpfDescription &mpf, Reader &in) { in.read(mpf.maxLevel); }},
    {"[CREATELOWRES]",
     [](MpfDescription &mpf, Reader &in) {
         mpf.flags |= MpfDescription::createsLowRes;
         in.read(mpf.createLowRes);
     }},
    {"[ISDERANGED]",
     [](MpfDescription &mpf, Reader &) { mpf.flags |= MpfDescription::hasSplitNames; }},
    {"[SPLITFILENAMES]",
     [](MpfDescription &mpf, Reader &in) {
         mpf.flags |= MpfDescription::hasSplitNames;
         for (std::string &name : mpf.splitNames)
             in.read(name);
     }},
    {"[MODE]", [](MpfDescription &mpf, Reader &in) { in.read(mpf.mode); }},
    {"[NO MODE]", [](MpfDescription &mpf, Reader &) { mpf.mode = "-"; }},
    {"[C AREA]", readBox<&CActTexArea::setCArea>},
    {"[D AREA]", [](MpfDescription &mpf, Reader &in) { readDArea(mpf, in, false); }},
    {"[PIXEL AREA]", [](MpfDescription &mpf, Reader &in) { readDArea(mpf, in, true); }},
    {"[C FRAME]", readBox<&CActTexArea::setCFrame>},
    {"[D FRAME]", readBox<&CActTexArea::setDFrame>},
    {"[BBOXES]",
     [](MpfDescription &mpf, Reader &in) {
         while (in.isPointNext()) {
             P3D p1, p2;
             in.read(p1, p2);
             mpf.boxes.emplace_back(p1, p2);
         }
     }},
};

// Gives the first fault found, or null. Unread fields are still 0, so a missing section shows up
// here as well.
const char *findFault(const MpfDescription &mpf)
{
    const int64_t maxParts = 1 << 20; // far more than tiles can be named
    if (mpf.maxLevel == 0)
        return "max mipmap level is zero";
    // Multiplied in 64 bits, because 65536 by 65536 doesn't fit an int. The limit also bounds the
    // loop over the boxes in save().
    if (mpf.partsX < 1 || mpf.partsY < 1 || int64_t(mpf.partsX) * mpf.partsY > maxParts)
        return "no Parts";
    if (mpf.resolutionX < 1 || mpf.resolutionY < 1)
        return "no resoultion";
    if (!mpf.splitNames[0].empty() && (mpf.partsX != 1 || mpf.partsY != 1))
        return "split filenames are incorrect";
    return nullptr;
}

} // namespace

bool MpfDescription::load(const std::string &file, std::string &error)
{
    *this = MpfDescription();
    const auto bytes = readFileBytes(file);
    if (!bytes) {
        error = "couldn't open MPF file " + file + ".";
        return false;
    }

    Reader in({reinterpret_cast<const char *>(bytes->data()), bytes->size()});
    while (!in.isAtEnd()) {
        const std::string_view line = in.line();
        // The section moves the reader on, while the line stays valid as a view into the bytes.
        // Lines that match nothing, such as "#" comments, are passed over.
        for (const Section &section : sections) {
            if (line == section.header)
                section.read(*this, in);
        }
    }
    if (const char *fault = findFault(*this)) {
        error = fault;
        return false;
    }
    if (!(flags & hasPassword))
        password.clear();
    // Must wait until all sections are read, as [RESOLUTION] may come behind the place where a
    // size would stand.
    sizeX = sizeX ? sizeX : resolutionX;
    sizeY = sizeY ? sizeY : resolutionY;
    return true;
}

// With base name "area", offsets (10, 20) and tile (1, 2), the name is made for column 11 and row
// 22.
std::string MpfDescription::tileFile(int column, int row, int level) const
{
    return baseName + '.' + makeTileName(column + offsetX, row + offsetY, level) + '.'
           + tileExtension();
}

const char *MpfDescription::tileExtension() const
{
    constexpr const char *extensions[] = {"tiff", "jpc", "png", "pne", "epf"};
    // Enciphered tiles are epf whatever the format field says. A number past the table falls back
    // to tiff.
    const size_t format = flags & isEnciphered ? 4 : fileFormat;
    return extensions[format < std::size(extensions) ? format : 0];
}

bool MpfDescription::save(const std::string &file) const
{
    std::ostringstream out;
    // Another global locale could write decimal commas or group digits, and "(x,y)" could not be
    // read back.
    out.imbue(std::locale::classic());
    // The default of 6 digits would turn a coordinate like 3456789.125 into 3.45679e+06.
    out.precision(15);
    out << "# Mipmap-Pyramid-File\n\n"
        << "[BASENAME]\n"
        << baseName << "\n\n"
        << "[LOWRESPIC]\n"
        << lowResPicture << "\n\n";
    // Only the marker is written, not the key; load() fetches that from the program again.
    if (flags & isEnciphered)
        out << "[FILE ENCRYPTED]\n\n";
    else if (flags & hasPassword)
        out << "[PASSWORD]\n" << password << "\n\n";
    out << "[RESOLUTION]\n" << resolutionX << '\n' << resolutionY << "\n\n";
    // Left out when equal to the resolution, which load() puts in by itself.
    if (sizeX && sizeY && (sizeX != resolutionX || sizeY != resolutionY))
        out << "[SIZE]\n" << sizeX << '\n' << sizeY << "\n\n";
    out << "[PARTS]\n" << partsX << '\n' << partsY << "\n\n";
    if (fileFormat)
        out << "[FILEFORMAT]\n" << fileFormat << "\n\n";
    out << "[MAXLEVEL]\n" << maxLevel << "\n\n";
    const BBox2D &area = activeArea.cArea;
    if (area.min != P2D(0, 0) || area.max != P2D(1, 1)) {
        out << "[C AREA]\n(" << area.min.x << ',' << area.min.y << ")\n(" << area.max.x << ','
            << area.max.y << ")\n\n";
    }
    // The "-" holds the place of an empty mode. Without it load() would take the next word,
    // "[BBOXES]", as the mode and miss the boxes.
    out << "[MODE]\n" << (mode.empty() ? "-" : mode) << "\n\n[BBOXES]\n";
    // Writes one entry per tile even when fewer boxes are known, so that an entry's place still
    // tells its tile.
    for (size_t i = 0; i < size_t(partsX) * size_t(partsY); ++i)
        writeBoxCorners(out, i < boxes.size() ? &boxes[i] : nullptr);

    const std::string text = out.str();
    return writeFileBytes(file, text.data(), text.size());
}
