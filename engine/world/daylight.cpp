/*
 * Keeps a clock that wraps after one game day and derives from it a colour balance and a mask for
 * the map. Both come from keyed tables, where keysAround finds the two neighbouring keys and the
 * progress between them. SetNightEffect has to run before the world is drawn, as it prepares the
 * effect or the render target that renderShades later uses and switches off. The engine's renderer
 * must outlive this object, whose destructor frees pictures through it.
 */
#include "engine/world/daylight.h"

#include "engine/base/bounded.h"
#include "engine/core/config_manager.h"
#include "engine/core/engine_base.h"
#include "engine/render/renderer.h"
#include "engine/world/map/format/map_file.h"
#include "engine/world/map/map_item.h"

namespace Lorivane {
namespace {

// The second remainder brings negative times into the day: -200'000 becomes 7'000'000.
int timeOfDay(int64_t time)
{
    return static_cast<int>((time % Daylight::kDayLength + Daylight::kDayLength) % Daylight::kDayLength);
}

template <class Value>
struct Between {
    const Value& earlier;
    const Value& later;
    float progress;
};

/// There must be a key. The last one of a day leads to the first one of the next.
template <class Value>
Between<Value> keysAround(const SubMap::Table<int32_t, Value>& keys, int time)
{
    // With keys at 1'000'000 and 7'000'000, time 200'000 lies before the first, so the earlier key
    // is the last one. The length is 1'200'000, of which 400'000 has passed, and progress is 1/3.
    // A single key is its own neighbour, with length and progress 0.
    const auto next = keys.upper_bound(time);
    const auto earlier = std::prev(next == keys.begin() ? keys.end() : next);
    const auto later = next == keys.end() ? keys.begin() : next;
    const int length = timeOfDay(later->first - earlier->first);
    const float passed = timeOfDay(time - earlier->first);
    return {earlier->second, later->second, length > 0 ? std::min(passed / length, 1.0f) : 0};
}

QZRENDER_EFFECT nightModeOf(const PMap& map)
{
    return static_cast<QZRENDER_EFFECT>(map.flags & PMap::NightMode);
}

} // namespace

std::optional<QZColorBalanceParam> Daylight::balanceAt(const SubMap::PTimeEffect& keys, int time)
{
    if (keys.empty())
        return std::nullopt;
    const auto [earlier, later, progress] = keysAround(keys, time);
    QZColorBalanceParam balance;
    for (size_t index = 0; index < balance.size(); ++index)
        balance[index] = std::lerp(earlier[index], later[index], progress);
    return balance;
}

void Daylight::setFraction(float fraction)
{
    m_time = timeOfDay(toInt(fraction * kDayLength));
}

void Daylight::setCycle(int realMilliseconds)
{
    // A cycle of 720'000 gives 10 game milliseconds for each real one. Zero or less keeps the old
    // speed and avoids a division by zero.
    if (realMilliseconds > 0)
        m_speed = static_cast<float>(kDayLength) / realMilliseconds;
}

void Daylight::advance(int realMilliseconds)
{
    m_time = timeOfDay(m_time + toInt(realMilliseconds * m_speed));
}

int Daylight::timeOn(const PMap* map) const
{
    constexpr int kNoon = 3'750'000, kNight = 150'000;
    const int flags = map ? map->flags : 0;
    // Noon wins when both flags are set. Only the answer is fixed; m_time itself runs on.
    return flags & PMap::AlwaysNoon ? kNoon : flags & PMap::AlwaysNight ? kNight : m_time;
}

bool Daylight::dayBreaksOn(const PMap& map)
{
    constexpr int kMorning = 755'000, kEvening = 6'745'000;

    if (map.flags & (PMap::AlwaysNoon | PMap::AlwaysNight))
        return false;
    const bool wasDay = m_isDay;
    // Both limits keep the present state: at 755'000 night is still night, and at 6'745'000 day is
    // still day.
    m_isDay = wasDay ? m_time >= kMorning && m_time <= kEvening : m_time > kMorning && m_time < kEvening;
    return m_isDay && !wasDay;
}

void Daylight::SetNightEffect(const PMap& map, std::optional<CPOINT> light)
{
    constexpr CPOINT kNoLight(-10'000, -10'000);
    constexpr size_t kLightX = 6, kLightY = 7;

    const ConfigManager& settings = *m_engine.GetConfigManager();
    if (!settings.IsRenderNightEffectByShader())
        return;
    Renderer& renderer = *m_engine.GetRenderer();
    // Without a render target the effect is set before the world is drawn; with one, renderShades
    // sets it to draw the target.
    if (!settings.IsRenderNightEffectWithRenderTarget())
        renderer.SetRenderEffect(nightModeOf(map));
    else if (!m_nightTarget)
        m_nightTarget = renderer.CreateRenderTarget(renderer.GetDisplayMode().width, renderer.GetDisplayMode().height);

    if (std::optional<QZColorBalanceParam> balance = balanceAt(map.timeEffects, timeOn(&map))) {
        (*balance)[kLightX] = light.value_or(kNoLight).x;
        (*balance)[kLightY] = light.value_or(kNoLight).y;
        renderer.SetShaderParam(nightModeOf(map), balance->data());
    }
}

void Daylight::renderShades(const PMap& map)
{
    const ConfigManager& settings = *m_engine.GetConfigManager();
    Renderer& renderer = *m_engine.GetRenderer();
    if (settings.IsRenderNightEffectByShader()) {
        if (settings.IsRenderNightEffectWithRenderTarget()) {
            renderer.SetRenderEffect(nightModeOf(map));
            renderer.DrawPicture(m_nightTarget, toScreen(m_engine, m_engine.GetViewport()));
        }
        renderer.SetRenderEffect(QZRE_NONE);
    }
    if (settings.IsEnableMaskPic() && !map.masks.empty())
        renderMask(map);
}

void Daylight::renderMask(const PMap& map)
{
    Renderer& renderer = *m_engine.GetRenderer();
    // Picture and blend come from the earlier key alone; only the strength moves towards the later
    // key's.
    const auto [mask, later, progress] = keysAround(map.masks, timeOn(&map));
    if (mask.picture != m_maskPath) {
        renderer.FreePicture(m_mask);
        m_maskPath = mask.picture;
        m_mask = renderer.LoadPicture(m_maskPath);
    }

    const FRECT view = m_engine.GetViewport(), screen = toScreen(m_engine, view);
    // The mask picture spans the whole map, so the view becomes fractions of it: 800 to 1600 on a
    // width of 3200 gives 0.25 to 0.5.
    const FRECT part(view.left / map.width, view.top / map.height, view.right / map.width, view.bottom / map.height);
    const QZCOLOR color = QZCOLOR().withAlpha(toInt(std::lerp(float(mask.strength), float(later.strength), progress)));
    renderer.DrawPicture({.handle = m_mask,
                          .pRect = &screen,
                          .pColor = &color,
                          .colorCount = 1,
                          .blend = mask.blend,
                          .pSrcrect = &part});
}

void Daylight::freePictures()
{
    // Zeroed handles keep a second call, such as the destructor's, from freeing the same pictures
    // twice. The cleared path makes renderMask load its picture again.
    m_engine.GetRenderer()->FreeRenderTarget(std::exchange(m_nightTarget, 0));
    m_engine.GetRenderer()->FreePicture(std::exchange(m_mask, 0));
    m_maskPath.clear();
}

} // namespace Lorivane
