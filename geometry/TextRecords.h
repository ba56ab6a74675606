#pragma once

#include "base/algebra/Vector.h"

#include <iosfwd>
#include <string>

/// What the text records of polygons, curves and intervals are read and written with.

/// The next word, 79 characters at most; empty when the stream has none.
std::string readRecordWord(std::istream &in);

/// The bound for any count that a record gives; 0 for a stream that has failed.
long long charactersLeft(std::istream &in);

/// "(x,y)", as the point is read.
std::ostream &operator<<(std::ostream &out, const P2D &p);
