#pragma once

#include "base/Random.h"

#include <cstdint>

/// The identifier of a map object; 0 means none. The type is the toolkit's quint64, so that it
/// passes through its settings and signals as it is.
using GvGUID = unsigned long long;

/// Makes identifiers from the time in milliseconds and a random number.
class GvGUIDGenerator
{
public:
    static GvGUIDGenerator &instance();

    /// \a salt keeps the identifiers of different kinds of object apart. Two made in the same
    /// millisecond may be equal: a registry compares with those it has.
    GvGUID create(int salt);

private:
    GvGUIDGenerator();

    Random m_random;
};
