/*
 * Ties effects to the actions of a sprite. Load fills one table of clips for each direction, keyed
 * by action name; Update picks the clip for the current direction and action and lets it steer the
 * effect to the given frame. SebindManager shares one loaded Sebind among those who ask for the
 * same path.
 */
#include "engine/effect/sebind.h"

#include "engine/effect/composite_effect.h"
#include "engine/io/resource_document.h"

#include <utility>

namespace Lorivane {
namespace {

bool isDirection(int number)
{
    return number >= 0 && number < kDirectionCount;
}

} // namespace

int Sebind::Load(const XMLIO::CINode& root, int flags)
{
    for (const XMLIO::CINode facing : root.children()) {
        const int direction = facing.GetIntAttribute(L"value");
        if (!isDirection(direction))
            continue;
        // The first clip of an action wins: try_emplace leaves out a later one of the same name.
        for (const XMLIO::CINode action : facing.children())
            if (EffectClip clip; action.isElement() && clip.Load(action, nullptr, flags) == EffectClip::Loaded)
                m_clips[direction].try_emplace(action.GetName(), std::move(clip));
    }
    return 1;
}

EffectClip* Sebind::GetActionClip(QZDIRECTION direction, std::wstring_view action)
{
    if (!isDirection(direction))
        return nullptr;
    const auto found = m_clips[direction].find(action);
    return found == m_clips[direction].end() ? nullptr : &found->second;
}

int Sebind::Update(QZDIRECTION direction, std::wstring_view action, float frame, FPOINT origin, Effect* effect,
                   unsigned delta)
{
    EffectClip* clip = GetActionClip(direction, action);
    // Stored even without a clip: kNoFrame keeps the next bound action from being compared with an
    // old frame.
    const float before = std::exchange(effect->boundFrame, clip ? frame : Effect::kNoFrame);
    if (!clip)
        return 0;
    if (effect->GetType() == EffectType::Composite)
        static_cast<GEffect*>(effect)->SetDivideLayer(0);
    clip->restartIfReached(frame, before);
    clip->steer(*effect, frame, delta, {.origin = origin, .direction = direction});
    return 1;
}

XHardRef<Sebind> SebindManager::GetSebind(const std::wstring& path)
{
    const auto [entry, isNew] = m_bindings.try_emplace(path);
    // The entry may be null: a path whose document had no root is not tried again.
    if (!isNew)
        return entry->second;
    if (const ResourceDocument document(*m_engine, path); document.root()) {
        entry->second = std::make_shared<Sebind>();
        entry->second->Load(document.root(), 0);
    }
    return entry->second;
}

void SebindManager::ClearUnuseSebind()
{
    // A count of 1 means that nobody but the cache holds it. Null entries count 0 and stay.
    std::erase_if(m_bindings, [](const auto& entry) { return entry.second.use_count() == 1; });
}

} // namespace Lorivane
