#pragma once

#include <vector>

/// How a studio trains: on what kind of device and course, and who rides which device.
class SLStudioModusConfig
{
public:
    int deviceType = 0;
    int courseType = 1;
    bool realisticCalculation = false;
    int powerFactor = 20;
    int minPower = 0;

    void addDeviceUser(int deviceHandle, int userId) { m_pairs.push_back({deviceHandle, userId}); }
    /// False outside the list.
    bool getDeviceUser(int index, int &deviceHandle, int &userId) const;
    int count() const { return int(m_pairs.size()); }
    bool hasSeveralDeviceUsers() const { return count() > 1; }
    void clear() { m_pairs.clear(); }

private:
    struct DeviceUser
    {
        int deviceHandle;
        int userId;
    };

    std::vector<DeviceUser> m_pairs;
};
