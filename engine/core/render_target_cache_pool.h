#pragma once

namespace Lorivane {

class RenderTargetCache;

/// Where the world asks for off-screen pictures to keep its ground in. There are none on these devices (see
/// `ConfigManager::IsUseSurfaceCache`), so the ground is always drawn directly.
class RenderTargetCachePool {
public:
    RenderTargetCache* Get() { return nullptr; }
    void Release(RenderTargetCache*) {}
    void ReleaseAll() {}
    void Reset(int /*count*/, int /*format*/, int /*side*/) {}
    void Destroy() {}
};

} // namespace Lorivane
