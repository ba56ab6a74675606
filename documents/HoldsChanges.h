#pragma once

/// A window with something in it that the user would lose: the desktop may end the program without
/// closing it.
class HoldsChanges
{
public:
    /// Asks what is to become of the changes that are not saved yet, and leaves the window open.
    /// False: the user goes on with them.
    virtual bool settleChanges() = 0;

protected:
    ~HoldsChanges() = default;
};
