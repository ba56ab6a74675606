/*
 * Reads words of text records, bounds their counts by what the stream still holds, and writes
 * points.
 */
#include "geometry/TextRecords.h"

#include <iomanip>
#include <istream>
#include <ostream>

std::string readRecordWord(std::istream &in)
{
    std::string word;
    in >> std::setw(79) >> word;
    return word;
}

long long charactersLeft(std::istream &in)
{
    const long long trustedInPipes = 1 << 20;
    if (!in)
        return 0;
    std::streambuf &buffer = *in.rdbuf();
    const auto position = buffer.pubseekoff(0, std::ios::cur, std::ios::in);
    // A stream that cannot seek does not tell its length, so a fixed bound serves.
    if (position < 0)
        return trustedInPipes;
    const auto end = buffer.pubseekoff(0, std::ios::end, std::ios::in);
    // Measuring moved the read position to the end.
    buffer.pubseekpos(position, std::ios::in);
    return end - position;
}

std::ostream &operator<<(std::ostream &out, const P2D &p)
{
    return out << '(' << p.x << ',' << p.y << ')';
}
