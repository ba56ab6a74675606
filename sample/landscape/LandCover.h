#pragma once

#include "sample/landscape/FieldPattern.h"
#include "sample/landscape/Relief.h"

/// What grows on the land, as fields to draw from: more than 0 where it does, less where not.
class LandCover
{
public:
    /// Settlements, roads and waters of the landscape are there already.
    explicit LandCover(const Landscape &landscape);

    const Field &woods() const { return m_woods; }
    const Field &meadows() const { return m_meadows; }
    const Field &builtUp() const { return m_builtUp; }
    const FieldPattern &pattern() const { return m_pattern; }

private:
    FieldPattern m_pattern;
    Field m_woods, m_meadows, m_builtUp;
};
