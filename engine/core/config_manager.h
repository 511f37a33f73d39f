/*
 * Stores settings for drawing, map, pace, sound and debugging, which other code sets and reads
 * through small accessors. The values live in members whose initialisers are the defaults, except
 * the logic-to-world scale, which lives in WorldLogicCoord::N. Init has to run before that scale
 * is relied on, and it also undoes earlier changes. Setters notify nobody, so a change takes
 * effect when a reader next asks.
 */
#pragma once

#include "engine/base/color.h"
#include "engine/base/system_level.h"
#include "engine/core/window_state.h"
#include "engine/world/logic_coord.h"

#include <algorithm>
#include <array>

namespace Lorivane {

/// A mask of what the debug console shows.
using QZCONSOLE_INFO = uint32_t;
/// One of the five kinds of frame statistics.
using QZFRAMESTAT_TYPE = unsigned;
using QZSPRITE_TRANSLUCENT_TYPE = int;

/// The switches that world, sprites, effects and renderer read. GL thread only.
class ConfigManager {
public:
    // Sizes m_frameStatistics, so valid types are 0 to 4. Engine::createSettings loops up to it
    // and needs a colour for each.
    static constexpr QZFRAMESTAT_TYPE kFrameStatisticCount = 5;

    /// Puts every setting back to its default.
    void Init()
    {
        *this = {};
        // The assignment above resets the members from their initialisers, so a new member needs
        // no line here. The scale is static and outside this object, so it has to be set
        // separately.
        SetLogicToWorldScaleX(1.5f);
    }

    // Drawing
    int GetCreateTexturePoolType() const { return 1; }
    QZCOMPUTERCONFIGTYPE GetSystemLevel() const { return m_systemLevel; }
    void SetSystemLevel(QZCOMPUTERCONFIGTYPE level) { m_systemLevel = level; }
    bool IsRenderNightEffectByShader() const { return m_renderNightEffectByShader; }
    void SetRenderNightEffectByShader(bool on) { m_renderNightEffectByShader = on; }
    bool IsRenderNightEffectWithRenderTarget() const { return m_renderNightEffectWithRenderTarget; }
    void SetRenderNightEffectWithRenderTarget(bool on) { m_renderNightEffectWithRenderTarget = on; }
    bool IsRenderSpriteShadow() const { return m_renderSpriteShadow; }
    void SetRenderSpriteShadow(bool on) { m_renderSpriteShadow = on; }
    bool IsRenderSolidMask() const { return m_renderSolidMask; }
    void SetRenderSolidMask(bool on) { m_renderSolidMask = on; }
    bool IsEnableMaskPic() const { return m_enableMaskPic; }
    void SetEnableMaskPic(bool on) { m_enableMaskPic = on; }
    bool IsBlurForTeleport() const { return m_blurForTeleport; }
    void SetBlurForTeleport(bool on) { m_blurForTeleport = on; }
    float GetMaskAlpha() const { return m_maskAlpha; }
    // Stored as given, without clamping to 0..1.
    void SetMaskAlpha(float value) { m_maskAlpha = value; }
    QZSPRITE_TRANSLUCENT_TYPE GetSpriteTranslucentType() const { return m_spriteTranslucentType; }
    void SetSpriteTranslucentType(QZSPRITE_TRANSLUCENT_TYPE value) { m_spriteTranslucentType = value; }
    /// Surface caches cost more than they save on these devices, so they stay off whatever is asked.
    bool IsUseSurfaceCache() const { return false; }
    void SetUseSurfaceCache(bool) {}

    // The map
    float GetLogicToWorldScaleX() const { return WorldLogicCoord::N; }
    // Changes the one value that all users of WorldLogicCoord::N share, not a copy held by this
    // object.
    void SetLogicToWorldScaleX(float scale) { WorldLogicCoord::N = scale; }
    bool IsDynamicMapLoading() const { return m_dynamicMapLoading; }
    void SetDynamicMapLoading(bool on) { m_dynamicMapLoading = on; }
    bool IsSortMapObjects() const { return m_sortMapObjects; }
    void SetSortMapObjects(bool on) { m_sortMapObjects = on; }
    bool IsEnableLinkedObjs() const { return m_enableLinkedObjs; }
    void SetEnableLinkedObjs(bool on) { m_enableLinkedObjs = on; }
    bool IsSyncBeforeWater() const { return m_syncBeforeWater; }
    void SetSyncBeforeWater(bool on) { m_syncBeforeWater = on; }

    // Pace
    bool IsControlFPS() const { return m_controlFPS; }
    // The switch for the frame rate limit. A call with a single number also lands here:
    // SetControlFPS(30) turns the switch on and leaves the caps as they are.
    void SetControlFPS(bool on) { m_controlFPS = on; }
    // Answers the cap even while the switch is off, so a caller has to ask IsControlFPS() as well.
    // A state outside the array makes at() throw std::out_of_range.
    int GetControlFPS(QZWINDOW_STATE state) const { return m_frameRateCaps.at(state); }
    void SetControlFPS(QZWINDOW_STATE state, int fps) { m_frameRateCaps.at(state) = fps; }
    bool IsSmoothMove() const { return m_smoothMove; }
    void SetSmoothMove(bool on) { m_smoothMove = on; }
    int GetSpriteMoveSmoothLimit() const { return m_spriteMoveSmoothLimit; }
    void SetSpriteMoveSmoothLimit(int value) { m_spriteMoveSmoothLimit = value; }
    short GetMinDelta() const { return m_minDelta; }
    // The parameter is a short, so a larger int is cut down before it is stored: 70000 arrives as
    // 4464. The same goes for the two setters below.
    void SetMinDelta(short value) { m_minDelta = value; }
    short GetMaxDiffDelta() const { return m_maxDiffDelta; }
    void SetMaxDiffDelta(short value) { m_maxDiffDelta = value; }
    short GetMaxDiffFromAvg() const { return m_maxDiffFromAvg; }
    void SetMaxDiffFromAvg(short value) { m_maxDiffFromAvg = value; }

    // Sound
    int GetUnloadMapBGSoundFadeOutTime() const { return m_unloadFadeOutTime; }
    // Negative times become 0: -500 is stored as 0, while 800 stays 800.
    void SetUnloadMapBGSoundFadeOutTime(int milliseconds) { m_unloadFadeOutTime = std::max(milliseconds, 0); }
    short GetStepSoundPriority() const { return m_stepSoundPriority; }
    void SetStepSoundPriority(short value) { m_stepSoundPriority = value; }
    uint8_t GetStepSoundType() const { return m_stepSoundType; }
    // Only 0 to 255 fit: an int of 256 arrives as 0. The other sound types are limited in the same
    // way.
    void SetStepSoundType(uint8_t value) { m_stepSoundType = value; }
    uint8_t GetEnvSoundType() const { return m_envSoundType; }
    void SetEnvSoundType(uint8_t value) { m_envSoundType = value; }
    uint8_t GetBGMType() const { return m_bgmType; }
    void SetBGMType(uint8_t value) { m_bgmType = value; }

    // Debugging
    bool IsShowSpritePath() const { return m_showSpritePath; }
    void SetShowSpritePath(bool on) { m_showSpritePath = on; }
    bool IsShowSpriteTrail() const { return m_showSpriteTrail; }
    void SetShowSpriteTrail(bool on) { m_showSpriteTrail = on; }
    bool IsShowMazeGrid() const { return m_showMazeGrid; }
    void SetShowMazeGrid(bool on) { m_showMazeGrid = on; }
    uint32_t GetMazeMask() const { return m_mazeMask; }
    void SetMazeMask(uint32_t value) { m_mazeMask = value; }
    /// Whether any of the mask's bits is on.
    bool TestConsoleInfo(QZCONSOLE_INFO mask) const { return m_consoleInfo & mask; }
    void SetConsoleInfo(QZCONSOLE_INFO mask, bool on)
    {
        // Touches just the bits in the mask: from binary 0101 with mask 0110, on gives 0111 and
        // off gives 0001.
        m_consoleInfo = on ? m_consoleInfo | mask : m_consoleInfo & ~mask;
    }
    // Types from 5 up make at() throw std::out_of_range. The type is unsigned, so a negative
    // number turns into a huge one and is refused too.
    bool TestFrameStateInfo(QZFRAMESTAT_TYPE type) const { return m_frameStatistics.at(type).shown; }
    void SetFrameStateInfo(QZFRAMESTAT_TYPE type, bool on) { m_frameStatistics.at(type).shown = on; }
    QZCOLOR GetFrameStateColor(QZFRAMESTAT_TYPE type) const { return m_frameStatistics.at(type).color; }
    void SetFrameStateColor(QZFRAMESTAT_TYPE type, QZCOLOR color) { m_frameStatistics.at(type).color = color; }

private:
    // Flag and colour sit together, so that one checked index reaches both.
    struct FrameStatistic {
        bool shown = false;
        QZCOLOR color = 0;
    };

    // The highest of the three levels, so nothing is left out for the device's sake until a lower
    // one is set.
    QZCOMPUTERCONFIGTYPE m_systemLevel = QZCOMPUTERCONFIG_H;
    bool m_renderNightEffectByShader = false;
    bool m_renderNightEffectWithRenderTarget = false;
    bool m_renderSpriteShadow = true;
    bool m_renderSolidMask = true;
    bool m_enableMaskPic = false;
    bool m_blurForTeleport = true;
    float m_maskAlpha = 0.6f;
    QZSPRITE_TRANSLUCENT_TYPE m_spriteTranslucentType = 1;

    bool m_dynamicMapLoading = true;
    bool m_sortMapObjects = true;
    bool m_enableLinkedObjs = true;
    bool m_syncBeforeWater = false;

    bool m_controlFPS = true;
    // Frames per second, in the order of the QZWINDOW_STATE values: 60 for 0 and 1, 30 for 2. A
    // state added after these would start with a cap of 0 unless it gets a number here.
    std::array<int, QZWS_COUNT> m_frameRateCaps = {60, 60, 30};
    bool m_smoothMove = false;
    int m_spriteMoveSmoothLimit = 0;
    short m_minDelta = 2;
    short m_maxDiffDelta = 10;
    short m_maxDiffFromAvg = 20;

    // In milliseconds; the setter keeps it from going below 0.
    int m_unloadFadeOutTime = 0;
    short m_stepSoundPriority = 40;
    uint8_t m_stepSoundType = 1;
    uint8_t m_envSoundType = 1;
    uint8_t m_bgmType = 0;

    // Path and trail start switched on, unlike the maze grid.
    bool m_showSpritePath = true;
    bool m_showSpriteTrail = true;
    bool m_showMazeGrid = false;
    uint32_t m_mazeMask = 0;
    // Starts with no bit on; Engine::createSettings turns on every bit through Env.
    QZCONSOLE_INFO m_consoleInfo = 0;
    // Entries start hidden with colour 0, from the initialisers of FrameStatistic.
    std::array<FrameStatistic, kFrameStatisticCount> m_frameStatistics;
};

} // namespace Lorivane
