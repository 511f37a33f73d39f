#pragma once

#include "engine/render/render_types.h"
#include "engine/world/map/format/map_tables.h"

#include <optional>

namespace Lorivane {

class EngineBase;
class PMap;

/// The game's time of day, and the shades that it lays over a map. Times are the game's milliseconds.
class Daylight {
public:
    static constexpr int kDayLength = 7'200'000;

    explicit Daylight(EngineBase& engine) : m_engine(engine) {}
    Daylight(const Daylight&) = delete;
    ~Daylight() { freePictures(); }

    /// Between the map's two nearest keys; nothing when it has none.
    static std::optional<QZColorBalanceParam> balanceAt(const SubMap::PTimeEffect& keys, int time);

    void setFraction(float fraction);
    float fraction() const { return static_cast<float>(m_time) / kDayLength; }
    void setCycle(int realMilliseconds);
    void advance(int realMilliseconds);
    /// A map, which may be null, can have the time stand still.
    int timeOn(const PMap* map) const;
    /// True once each morning.
    bool dayBreaksOn(const PMap& map);

    /// Before the world is drawn. `light` is on the screen.
    void SetNightEffect(const PMap& map, std::optional<CPOINT> light);
    /// After it.
    void renderShades(const PMap& map);
    void freePictures();

private:
    void renderMask(const PMap& map);

    EngineBase& m_engine;
    int m_time = 0;
    float m_speed = 10;
    bool m_isDay = false;
    PictureHandle m_nightTarget = 0;
    PictureHandle m_mask = 0;
    std::wstring m_maskPath;
};

} // namespace Lorivane
