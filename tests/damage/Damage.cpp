/*
 * Turns a sound file and a number into one reproducible piece of damage. damage copies the bytes,
 * seeds a Dice from the number and lets it pick a change from the table for text or for binary
 * files; the change alters the copy in place and returns a description. XML text first goes
 * through the list from xmlAttacks, one number each. Dice is the one source of chance, so the
 * order and count of its draws belong to the result: one more draw gives the same number other
 * damage.
 */
#include "Damage.h"

#include "base/Random.h"
#include "tests/support/XmlAttacks.h"

#include <algorithm>

namespace {

class Dice
{
public:
    // The product wraps at 32 bits and spreads neighbouring numbers far apart: 1 gives 2654435761,
    // 2 gives 1013904226.
    explicit Dice(int number) : m_random(uint32_t(number) * 2654435761u) { m_random.next(); }

    // Gives 0 to count - 1, and 0 for a count of 0. The first draw has its own statement because
    // the operands of | may be evaluated in any order.
    size_t below(size_t count)
    {
        const auto high = size_t(m_random.next());
        return (high << 15 | size_t(m_random.next())) % std::max<size_t>(count, 1);
    }
    /// A place in the file, every other time near its beginning, where headers are.
    size_t position(const Bytes &bytes)
    {
        const size_t headerSize = 64;
        return below(below(2) ? bytes.size() : std::min(bytes.size(), headerSize));
    }
    // Takes a braced list as well, and a value listed twice comes up twice as often. The reference
    // may point into a temporary list, so the value must be copied within the same statement.
    template <class T, size_t count>
    const T &choose(const T (&values)[count])
    {
        return values[below(count)];
    }

private:
    Random m_random;
};

std::string at(size_t position)
{
    return " at " + std::to_string(position);
}

std::string cut(Bytes &bytes, Dice &dice)
{
    bytes.resize(dice.position(bytes));
    return "cut" + at(bytes.size());
}

std::string flipBit(Bytes &bytes, Dice &dice)
{
    const size_t position = dice.position(bytes), bit = dice.below(8);
    bytes[position] ^= uint8_t(1 << bit);
    return "bit " + std::to_string(bit) + " flipped" + at(position);
}

std::string scatterNoise(Bytes &bytes, Dice &dice)
{
    const size_t count = 2 + dice.below(15);
    for (size_t i = 0; i < count; ++i)
        bytes[dice.position(bytes)] = uint8_t(dice.below(256));
    return std::to_string(count) + " bytes of noise";
}

std::string setWord(Bytes &bytes, size_t position, uint64_t value, size_t size, bool isBigEndian)
{
    // Bytes past the end of the file are left out. The value 1 in four bytes becomes 0 0 0 1 if
    // big-endian and 1 0 0 0 otherwise.
    for (size_t i = 0; i < size && position + i < bytes.size(); ++i)
        bytes[position + i] = uint8_t(value >> 8 * (isBigEndian ? size - 1 - i : i));
    return std::to_string(value) + " in " + std::to_string(size) + " bytes" + at(position);
}

/// A size, count or offset that no file can have.
std::string setExtreme(Bytes &bytes, Dice &dice)
{
    const size_t size = dice.choose({2, 4, 4, 8});
    // For two bytes these are 65535 and 32767; the list below then adds 65534, 32768 and 4095.
    const uint64_t highest = ~uint64_t(0) >> (64 - 8 * size), highestSigned = highest >> 1;
    const uint64_t value = dice.choose({uint64_t(0), uint64_t(1), highest, highest - 1,
                                        highestSigned, highestSigned + 1, highest >> 4});
    return setWord(bytes, dice.position(bytes), value, size, dice.below(2));
}

/// Offsets that lead back to where the reader has been.
std::string pointBack(Bytes &bytes, Dice &dice)
{
    const size_t position = dice.position(bytes);
    return setWord(bytes, position, dice.below(position + 1), dice.choose({2, 4}), dice.below(2));
}

std::string repeatPiece(Bytes &bytes, Dice &dice)
{
    const size_t start = dice.position(bytes), times = dice.choose({1, 10, 1000});
    const size_t length = 1 + dice.below(std::min<size_t>(bytes.size() - start, 100));
    const Bytes piece(bytes.begin() + long(start), bytes.begin() + long(start + length));
    Bytes copies;
    for (size_t i = 0; i < times; ++i)
        copies.insert(copies.end(), piece.begin(), piece.end());
    // The copies go in before the original, so a piece repeated 10 times stands there 11 times.
    bytes.insert(bytes.begin() + long(start), copies.begin(), copies.end());
    return std::to_string(length) + " bytes repeated " + std::to_string(times) + " times"
           + at(start);
}

std::string dropPiece(Bytes &bytes, Dice &dice)
{
    const size_t start = dice.position(bytes), length = 1 + dice.below(bytes.size() - start);
    bytes.erase(bytes.begin() + long(start), bytes.begin() + long(start + length));
    return std::to_string(length) + " bytes dropped" + at(start);
}

/// One of the numbers in a text becomes one that nobody expects.
std::string changeNumber(Bytes &bytes, Dice &dice)
{
    const auto isDigit = [](uint8_t c) { return c >= '0' && c <= '9'; };
    // The search may start inside a number, and then only its tail changes: 5340 entered at the 4
    // with x chosen becomes 53x. A text without digits gets the new number at its end.
    auto start = std::find_if(bytes.begin() + long(dice.below(bytes.size())), bytes.end(), isDigit);
    if (start == bytes.end())
        start = std::find_if(bytes.begin(), bytes.end(), isDigit);
    const std::string number =
        dice.choose({"", "-1", "0", "1", "65536", "2147483647", "-2147483648", "4294967295",
                     "99999999999999999999", "1e308", "-1e-308", "nan", "inf", "0x7fffffff", "x"});
    const auto position = size_t(start - bytes.begin());
    start = bytes.erase(start, std::find_if_not(start, bytes.end(), isDigit));
    bytes.insert(start, number.begin(), number.end());
    return "the number \"" + number + '"' + at(position);
}

/// Elements in elements in elements.
std::string nestDeeply(Bytes &bytes, Dice &dice)
{
    const auto start = std::find(bytes.begin() + long(dice.below(bytes.size())), bytes.end(), '<');
    const auto position = size_t(start - bytes.begin());
    const size_t depth = dice.choose({100, 10'000, 1'000'000});
    std::string text;
    for (const char *tag : {"<a>", "</a>"}) {
        for (size_t i = 0; i < depth; ++i)
            text += tag;
    }
    bytes.insert(start, text.begin(), text.end());
    return std::to_string(depth) + " elements deep" + at(position);
}

using Change = std::string (*)(Bytes &bytes, Dice &dice);

// A change listed more than once is likelier: setExtreme has 3 chances in 10. Reordering a table
// changes the damage that a number stands for.
constexpr Change binaryChanges[] = {cut,        flipBit,    flipBit,   scatterNoise, setExtreme,
                                    setExtreme, setExtreme, pointBack, repeatPiece,  dropPiece};
constexpr Change textChanges[] = {cut,          flipBit,      scatterNoise, repeatPiece, dropPiece,
                                  changeNumber, changeNumber, changeNumber, nestDeeply};

} // namespace

Damaged damage(const Bytes &sound, int number)
{
    static const std::vector<XmlAttack> attacks = xmlAttacks();
    const bool isText = std::find(sound.begin(), sound.end(), 0) == sound.end();
    // Numbers count from 1, so with five attacks 1 to 5 take them in turn and 6 is the first to
    // roll the dice.
    if (isText && sound.front() == '<' && size_t(number) <= attacks.size()) {
        const XmlAttack &attack = attacks[size_t(number) - 1];
        const QByteArray text =
            attack.appliedTo(QByteArray::fromStdString({sound.begin(), sound.end()}));
        return {attack.what, {text.begin(), text.end()}};
    }

    Dice dice(number);
    Damaged damaged{"", sound};
    const Change change = isText ? dice.choose(textChanges) : dice.choose(binaryChanges);
    damaged.what = change(damaged.bytes, dice);
    return damaged;
}
