#pragma once

#include "training/devices/PretendedInterface.h"

class SLTraining;

/// Devices that replay stored trainings. Their time does not pass by itself: it is set.
class GhostInterface : public PretendedInterface
{
public:
    static constexpr int firstHandle = 2000000;

    explicit GhostInterface(BaseInterface *driver);

    int addGhost(int kind, const SLTraining *training); ///< its handle
    void removeGhost(int handle) { DeleteConnected(handle); }

    void setTime(int handle, int seconds);  ///< the next step goes there
    void seekTime(int handle, int seconds); ///< goes there at once
    int getGear(int handle);                ///< -1 before the first sample
    /// Metres at its time, as they were recorded: what the device tells is rounded down.
    double getRecordedDistance(int handle);

private:
    void step(PretendedDevice &device, double seconds) override;
};
