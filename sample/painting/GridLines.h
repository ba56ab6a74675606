#pragma once

#include "sample/landscape/Field.h"
#include "sample/landscape/Landscape.h"

#include <functional>

/// Turns ways from node to node of a grid into smooth lines that still meet where the ways met.
class GridLines
{
public:
    explicit GridLines(const Field &grid);

    /// An end that an earlier line has passed is put on that line. \a bend may move the points of
    /// the smoothed line before others meet it.
    Polyline draw(const std::vector<int> &way, int smoothing,
                  const std::function<void(Polyline &)> &bend = {});
    bool isTaken(int node) const { return m_isTaken[std::size_t(node)]; }

private:
    P2D place(int node) const;

    const Field &m_grid;
    std::vector<P2D> m_places; ///< of the nodes that are taken
    std::vector<char> m_isTaken;
};
