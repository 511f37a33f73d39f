#pragma once

#include "engine/base/ref.h"
#include "engine/world/isprite.h"

#include <map>

namespace Lorivane {

class XAni;

/// One animation of a component. It remembers the pack without keeping it from the collector.
class ComponentAnimation {
public:
    ComponentAnimation(EngineBase& engine, std::wstring name, std::wstring path)
        : m_engine(engine), m_name(std::move(name)), m_path(std::move(path))
    {
    }

    const std::wstring& name() const { return m_name; }
    /// The pack, marked as used. Never null; without `async` it has been read or has failed.
    XHardRef<XAni> GetAni(bool async);
    /// Starts loading what is missing. A pack that wasn't known yet counts as not loaded even when it is there, and
    /// one that has failed as loaded: waiting would not help.
    Prefetch prefetch();
    void SetAniReleaseFlag(QZANI_RELEASE_FLAG flag);

private:
    EngineBase& m_engine;
    std::wstring m_name;
    std::wstring m_path;
    XWeakRef<XAni> m_ani;
};

/// What can sit on one layer of a model: a body, a weapon, a mount. All sprites of the model share it.
class Component {
public:
    /// Its packs lie in a folder within `layerFolder` that has its name, or `linkName` if there is one. That may
    /// climb out with "..".
    Component(EngineBase& engine, int layer, const std::wstring& layerFolder, std::wstring name,
              const std::wstring& linkName);

    int GetLayer() const { return m_layer; }
    const std::wstring& GetName() const { return m_name; }
    /// Sprites never ask for their packs in the segmented package.
    bool IsInSegmPak() const { return false; }

    /// Lives as long as the component.
    ComponentAnimation& animation(const std::wstring& name);
    /// For the packs that it knows now.
    void SetAniReleaseFlag(QZANI_RELEASE_FLAG flag);

private:
    EngineBase& m_engine;
    int m_layer;
    std::wstring m_name;
    std::wstring m_folder;
    std::map<std::wstring, ComponentAnimation> m_animations;
};

} // namespace Lorivane
