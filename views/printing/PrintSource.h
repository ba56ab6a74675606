#pragma once

class QPainter;

/// Something that draws itself on a page, sharper than its picture would be.
class PrintSource
{
public:
    virtual ~PrintSource() = default;

    /// The rectangle is in the painter's pixels, which are as large as those of the screen.
    virtual void printInto(QPainter *painter, int x, int y, float width, float height) = 0;
};
