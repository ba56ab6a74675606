#pragma once

/// The fixed row order of PNE pictures. Built once at start-up, before any thread reads a picture.
class ShuffleTable
{
public:
    /// \a size is the largest block of rows that is mixed; start-up uses 1024.
    static void build(int seed, int size = 1024);

    /// The picture row, from the top, that row \a index of a file with \a count rows belongs to: a
    /// permutation of 0 to count - 1. Before build() it is the index itself.
    static int lookup(int count, int index);
};
