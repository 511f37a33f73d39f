/*
 * Finds the packs behind a component's animations and notes when they were last used. A component
 * fixes its folder when it is built and creates an animation when its name is first asked for. The
 * animation holds its pack by a weak reference, and GetAni renews that through the animation
 * manager once it has lapsed.
 */
#include "engine/world/sprite/component.h"

#include "engine/anim/ani_manager.h"
#include "engine/core/engine_base.h"

namespace Lorivane {
namespace {

// Cuts "/.." together with the segment before it: "/a/body/../b" becomes "/a/b". One at the very
// start stays.
std::wstring withoutClimbs(std::wstring path)
{
    constexpr std::wstring_view kClimb = L"/..";
    for (size_t climb; (climb = path.find(kClimb)) != path.npos && climb > 0;) {
        const size_t segment = path.rfind(L'/', climb - 1);
        path.erase(segment, climb + kClimb.size() - segment);
        if (!path.starts_with(L'/'))
            return L'/' + path;
    }
    return path;
}

} // namespace

XHardRef<XAni> ComponentAnimation::GetAni(bool async)
{
    XHardRef<XAni> ani = m_ani.lock();
    // A pack in PackLoading is asked for again, so that a call without `async` doesn't settle for
    // one that was only queued.
    if (!ani || ani->state == XAni::PackLoading) {
        m_ani = m_engine.GetAniManager()->GetAni(m_path, async);
        ani = m_ani.lock();
    }
    ani->lastUsed = m_engine.GetTick();
    return ani;
}

Prefetch ComponentAnimation::prefetch()
{
    // Taken before GetAni, which sets the reference and would make the pack look known.
    const bool known = !m_ani.expired();
    const XAni::State state = GetAni(true)->state;
    if (known && state == XAni::FirstPictureReady)
        return Prefetch::PartlyLoaded;
    if (known && (state == XAni::Ready || state == XAni::Failed))
        return Prefetch::Loaded;
    m_engine.GetAniManager()->AsyncLoadAni(m_path, nullptr);
    return Prefetch::NotLoaded;
}

void ComponentAnimation::SetAniReleaseFlag(QZANI_RELEASE_FLAG flag)
{
    if (const XHardRef<XAni> ani = m_ani.lock())
        ani->releasePictures = flag == QZARF_SOON;
}

// The folder is built from m_name, as `name` has been moved from by then.
Component::Component(EngineBase& engine, int layer, const std::wstring& layerFolder, std::wstring name,
                     const std::wstring& linkName)
    : m_engine(engine), m_layer(layer), m_name(std::move(name)),
      m_folder(linkName.empty() ? layerFolder + m_name : withoutClimbs(layerFolder + linkName))
{
}

ComponentAnimation& Component::animation(const std::wstring& name)
{
    if (const auto known = m_animations.find(name); known != m_animations.end())
        return known->second;
    return m_animations.try_emplace(name, m_engine, name, m_folder + L'/' + name + L".xap").first->second;
}

void Component::SetAniReleaseFlag(QZANI_RELEASE_FLAG flag)
{
    for (auto& [name, animation] : m_animations)
        animation.SetAniReleaseFlag(flag);
}

} // namespace Lorivane
