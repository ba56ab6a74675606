#pragma once

/// Shows a position in the display system; told by the CoordManager when that changes.
class IWinCoordWidget
{
public:
    virtual void updateDisplay() = 0;

protected:
    ~IWinCoordWidget() = default;
};
