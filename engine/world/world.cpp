// The world's frame, its camera, and what stands in it. Maps are in world_maps.cpp, drawing in world_drawing.cpp.

#include "engine/world/world.h"

#include "engine/core/config_manager.h"
#include "engine/core/engine_base.h"
#include "engine/effect/effect_manager.h"
#include "engine/world/map_prefetch.h"
#include "engine/world/sprite/sprite.h"

#include <numeric>
#include <ranges>

namespace Lorivane {

// The renderer is dereferenced here, so the engine must have it before it makes the world.
World::World(EngineBase& engine, int viewWidth, int viewHeight) : m_engine(engine), m_warGrounds(*engine.GetRenderer())
{
    SetViewSize(viewWidth, viewHeight);
}

World::~World()
{
    FreeAllPicReses();
}

bool World::Init()
{
    SetGameTime(0);
    return m_tileSets.Load(*m_engine.GetFileIOManager());
}

void World::FreeAllPicReses()
{
    CancelPrefetch();
    UnloadMap();
    useWaterMask(false);
    m_daylight.freePictures();
    FreeAllWarBackground();
}

// The frame

void World::deleteMarked()
{
    // Both lists hold plain pointers to things that the sweeps below may destroy, so they are
    // emptied first. `SelectObjs` finds nothing from here until something is drawn for selection
    // again.
    m_drawn.elements.clear();
    m_topEffects.clear();
    m_effects.sweep();
    // This can leave the layers unsorted; `SortMid` puts them in order later in the frame.
    m_sprites.applyChanges();
    m_immovables.sweep();
}

void World::OnTick(int now, int delta)
{
    advancePrefetch();
    deleteMarked();
    // The sprites tick before the camera updates, and the camera before the map's resources are
    // looked after, so that loading goes by the view of this tick.
    m_sprites.forEach([&](Sprite& sprite) { sprite.tick(now, delta); });
    m_camera.Update(now, delta, isInBattle());
    AssureMapResource(true);
}

void World::UpdateSpriteAction(unsigned delta)
{
    m_sprites.forEach([&](Sprite& sprite) { sprite.UpdateAction(delta); });
}

void World::UpdateBeforeRender(int delta)
{
    constexpr int kLongestStep = 200;

    if (m_loading)
        return;
    // After a stall, daylight, map and effects go on by a small step instead of jumping: a delta
    // of 1500 counts as 200.
    delta = std::min(delta, kLongestStep);
    m_daylight.advance(delta);
    if (showsMap())
        animateMap(delta);
    // Only the effect layers of the current mode advance; those of the other one stand still until
    // the mode changes.
    if (!isInBattle())
        m_effects.update(QZEL_GROUND, QZEL_TOP, delta);
    else
        m_effects.update(QZEL_BATTLE_LOW, QZEL_BATTLE_HEIGHT, delta);
}

void World::SortMid()
{
    // In battle `drawScene` draws no sprite layer but the battle one, so the others are left
    // unsorted until the battle is over.
    for (const QZSPRITE_LAYER layer : {QZSL_GROUND, QZSL_UPPER, QZSL_UNDRAWN, QZSL_BATTLE})
        if (layer == QZSL_BATTLE || !isInBattle())
            m_sprites.sort(layer, m_engine.GetConfigManager()->IsSortMapObjects());
}

void World::OnTimer(int)
{
    if (m_engine.GetConfigManager()->IsDynamicMapLoading())
        AssureMapResource(true);
}

void World::OnRendererRestore()
{
    // The renderer has kept the pictures under their handles.
    m_daylight.freePictures();
    AssureMapResource(false);
    // Makes the next `cull` place the water again. The draw lists are kept as long as the view
    // lies in the same regions.
    m_camera.setChanged(true);
}

int World::GetGameTime() const
{
    return m_daylight.timeOn(m_map ? &m_map->file() : nullptr);
}

// The camera

void World::SetViewport(CPOINT centre, bool load)
{
    const CPOINT mapSize = m_map ? m_map->size() : CPOINT();
    const CPOINT corner = m_camera.GetLTPosFromCenterPos(centre, mapSize.x, mapSize.y);
    m_camera.SetPosition(corner.x, corner.y);
    if (load)
        AssureMapResource(false);
}

void World::SetViewportLT(int left, int top)
{
    if (m_map) {
        // The upper limit is applied first and 0 last, so that a map smaller than the view starts
        // at 0: with a width of 600 and a view of 800, the limit is -200 and the result 0.
        // `std::clamp` must not be given such crossed limits.
        left = std::max(std::min(left, m_map->size().x - GetViewport().Width()), 0);
        top = std::max(std::min(top, m_map->size().y - GetViewport().Height()), 0);
    }
    m_camera.SetPosition(left, top);
    AssureMapResource(false);
}

void World::AttachCameraTo(ISprite* sprite)
{
    // Null detaches the camera, while a sprite that is not in the world leaves it as it was.
    if (Sprite* own = m_sprites.find(sprite); own || !sprite)
        m_camera.Attach(own);
}

// Sprites and objects

ISprite* World::NewSprite(QZSPRITE_LAYER layer, const std::wstring& modelName)
{
    return SpriteLayers::exists(layer) ? &m_sprites.add(layer, std::make_unique<Sprite>(&m_engine, modelName))
                                       : nullptr;
}

bool World::AttachSprite(ISprite* parent, ISprite* child, const std::wstring& parentSocket,
                         const std::wstring& childSocket, const QZVECTOR3& offset, bool)
{
    // Both sprites must be found in the world before the parent is called; otherwise the answer is
    // false.
    return m_sprites.find(parent) && m_sprites.find(child) &&
           parent->AttachSprite(parentSocket, childSocket, child, offset);
}

bool World::DetachSprite(QZSPRITE_LAYER, ISprite* parent, ISprite* child)
{
    return m_sprites.find(parent) && m_sprites.find(child) && parent->DetachSprite(child);
}

IImmovableObj* World::NewImmovableObj(const std::wstring& name, int kind, QZCOLOR color, float timeScale)
{
    // Kind 0 is the only one that is made; others give null.
    return kind == 0 ? &m_immovables.add(std::make_unique<ImmovableObj>(&m_engine, name, color, timeScale)) : nullptr;
}

bool World::SelectObjs(CPOINT point, std::vector<ISelectableObj*>& objects)
{
    constexpr int kTolerance = 2;
    constexpr float kLeastAlpha = 0.8f;

    objects.clear();
    std::set<const EntitativeObj*> tested;
    // An entity may have several elements in the list. The cheap rectangle test comes first, and
    // the set sees to it that the costlier `TestPoint` runs once for each entity, so none is
    // listed twice.
    for (const auto& [entity, rect] : m_drawn.elements)
        if (rect.PtInRect(point) && tested.insert(entity).second && entity->TestPoint(point, kTolerance, kLeastAlpha))
            objects.push_back(entity);
    return !objects.empty();
}

int World::GetAllSpriteCount() const
{
    int count = 0;
    m_sprites.forEach([&](const Sprite&) { ++count; });
    return count;
}

void World::GetAllSpriteDetail(Counts& counts) const
{
    m_sprites.forEach([&](const Sprite& sprite) { ++counts[sprite.GetModelName()]; });
}

// Effects

EffectHandle World::place(std::unique_ptr<Effect> effect, QZEFFECT_LAYER layer, CPOINT location, bool async)
{
    const EffectHandle placed = m_effects.add(std::move(effect), layer, async);
    // The handle may be empty, and then there is nothing to set up. Otherwise the effect gets its
    // direction and place only after it has joined its layer.
    if (placed) {
        placed->SetDirection(QZDIR_TOP);
        placed->SetLocation(location);
    }
    return placed;
}

EffectHandle World::SetEffect(const std::wstring& name, QZEFFECT_LAYER layer, int x, int y, bool async)
{
    return place(m_engine.GetEffectManager()->CreateEffect(name, true), layer, {x, y}, async);
}

EffectHandle World::SetLinkedEffect(const std::wstring& name, QZEFFECT_LAYER layer, CPOINT from, CPOINT to, float life,
                                    bool async)
{
    // It does not go through `place`, since both ends are given when the effect is made and a
    // single location would not fit.
    return m_effects.add(m_engine.GetEffectManager()->CreateLinkedEffect(name, from, to, life), layer, async);
}

EffectHandle World::SetContinueEffect(const std::wstring& begin, const std::wstring& middle, const std::wstring& end,
                                      int totalTime, QZEFFECT_LAYER layer, int x, int y, bool async)
{
    return place(m_engine.GetEffectManager()->CreateListEffect(begin, middle, end, totalTime, true, async, false),
                 layer, {x, y}, async);
}

void World::PlayEffect(const std::wstring& name, QZEFFECT_LAYER layer, int x, int y, int times, bool async,
                       uint8_t soundType)
{
    std::unique_ptr<Effect> effect = m_engine.GetEffectManager()->CreateEffect(name, false);
    // The effect is used before it is handed to `place`, so a failed creation has to end here.
    if (!effect)
        return;
    effect->SetLoopNum(times);
    effect->SetSoundType(soundType);
    place(std::move(effect), layer, {x, y}, async);
}

int World::GetAllEffectCount() const
{
    Counts counts;
    GetAllEffectDetail(counts);
    // Summing the details keeps the total in step with them: counts of 2 and 3 under two names
    // give 5.
    const auto numbers = std::views::values(counts);
    return std::accumulate(numbers.begin(), numbers.end(), 0);
}

void World::GetAllEffectDetail(Counts& counts) const
{
    m_effects.forEach([&](const Effect& effect) { ++counts[effect.GetName()]; });
    m_sprites.forEach([&](const Sprite& sprite) { sprite.countEffects(counts); });
    if (!m_map)
        return;
    for (const auto& item : m_map->items)
        if (item->kind == MapItem::Kind::Effect)
            ++counts[static_cast<const MapEffect&>(*item).effect().GetName()];
}

} // namespace Lorivane
