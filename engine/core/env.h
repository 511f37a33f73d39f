#pragma once

#include "engine/base/geometry.h"
#include "engine/core/config_manager.h"
#include "engine/render/render_types.h"

#include <vector>

namespace Lorivane {

class Engine;

/// The settings as the game sees them: the engine's own, and a few that live in its managers. Those of a
/// manager that isn't there cannot be set.
class Env : public ConfigManager {
public:
    explicit Env(Engine& engine) : m_engine(engine) {}

    XDisplayMode GetDisplayMode() const;
    QZMULTISAMPLE_TYPE GetCurrentMultiSampleType() const;
    void GetAvailableMultiSampleType(std::vector<QZMULTISAMPLE_TYPE>& types) const;
    bool IsMultiSampleTypeEnable() const { return true; }
    bool IsSoundInited() const;
    std::wstring GetCurrentDirectory() const { return {}; }

    // A touch screen has no cursor.
    bool SetCursorPosition(const CPOINT&) { return false; }
    void GetCursorPosition(CPOINT&) const {}

    /// False when there is no world.
    bool EnableRenderDuringLoading(bool enabled);
    bool IsRenderDuringLoading() const;
    /// Without wading, water is never deep.
    bool IsEnableWade() const { return m_wade; }
    void SetEnableWade(bool on) { m_wade = on; }

    int GetAniPicGCTime() const;
    void SetAniPicGCTime(int milliseconds);
    int GetAniXapGCTime() const;
    void SetAniXapGCTime(int milliseconds);
    unsigned char GetActionSoundType(const std::wstring& action) const;
    void SetActionSoundType(const std::wstring& action, unsigned char type);

    // Kept for the game to read back; the engine paces tasks and reads by rules of its own.
    int GetTaskExecuteTime(QZWINDOW_STATE state) const { return m_taskExecuteTimes.at(state); }
    void SetTaskExecuteTime(QZWINDOW_STATE state, int milliseconds) { m_taskExecuteTimes.at(state) = milliseconds; }
    int GetIOUpdateExecuteTime() const { return m_ioUpdateTime; }
    void SetIOUpdateExecuteTime(int milliseconds) { m_ioUpdateTime = milliseconds; }

    // The game's names for some of the engine's settings.
    bool IsEnableSurfaceCache() const { return IsUseSurfaceCache(); }
    void SetEnableSurfaceCache(bool on) { SetUseSurfaceCache(on); }
    bool IsEnableSortMapObjects() const { return IsSortMapObjects(); }
    void SetEnableSortMapObjects(bool on) { SetSortMapObjects(on); }
    void ShowSpritePath(bool on) { SetShowSpritePath(on); }
    void ShowSpriteTrail(bool on) { SetShowSpriteTrail(on); }
    bool IsShowMapGrid() const { return IsShowMazeGrid(); }
    void ShowMapGrid(bool on) { SetShowMazeGrid(on); }
    uint32_t GetMapMazeMask() const { return GetMazeMask(); }
    void SetMapMazeMask(uint32_t mask) { SetMazeMask(mask); }

private:
    Engine& m_engine;
    bool m_wade = true;
    std::array<int, QZWS_COUNT> m_taskExecuteTimes = {30, 30, 30};
    int m_ioUpdateTime = 30;
};

using IEnv = Env;

} // namespace Lorivane
