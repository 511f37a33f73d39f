#pragma once

namespace Lorivane {

/// What the engine assumes of the device. It doesn't ask: these answers hold for the weakest one.
class SystemResourceManager {
public:
    int GetCPUCount() const { return 1; }
    int GetCPUFrequency() const { return 0; }
    int GetSystemTimerPeriod() const { return 0; }
    unsigned GetAvailTextureMemory() const { return 0; }
    bool IsTextureCapsNoPow2() const { return false; }
    bool IsSoundInited() const { return false; }
};

} // namespace Lorivane
