#pragma once

#include "engine/effect/effect_handle.h"
#include "game/scene/presentation/scene_effect.h"

#include <memory>
#include <optional>
#include <vector>

namespace game {

/// What is drawn over the map: fades, the dream, the map's name, particles. A part of `CGameScene`.
class ScenePresentation : private Lorivane::IEffectNotify {
public:
    static constexpr int kInDream = 2;

    // Pictures over the whole screen. The answer is good until the effect has ended.
    CSceneEffect* AddSceneEffect(std::unique_ptr<CSceneEffect> effect);
    void RemoveSceneEffect(const CSceneEffect* effect);
    void ClearSceneEffect();
    void SceneEffectRun(int now, int delta);
    void DrawSceneEffect() const;
    /// Until the first cut-scene begins. It also swallows the touches.
    void AddFirstEnterBlackEffect();
    void EndFirstEnterBlackEffect() { RemoveSceneEffect(m_firstEnterBlack); }

    // While enabled, the old map stays on the screen until shortly after the new one is ready.
    void EnableJumpMapFadeEffect(bool on) { m_jumpFadeEnabled = on; }
    /// For the next map change only.
    void SuppressJumpMapFade() { m_jumpFadeSuppressed = true; }
    void StartJumMap();
    void EndLoadMap();
    void EndJumpMap();
    void DrawJumpMapFade() const;
    bool isLoadMaping() const { return m_loadingMap; }
    bool isOnJumpMapState() const { return m_jumpFade.has_value(); }

    /// Lets the picture of a map's name rise and fade in the top right corner.
    void ShowEnterMapName(const std::wstring& picturePath) { m_mapName = {ScreenPicture::load(picturePath)}; }
    void DrawEnterMapNameEffect() const;
    void EndDrawEnterMapNameEffect() { m_mapName.reset(); }

    // The dream: dream.cpp.
    void SetDreamStatus(int state);
    int GetDreamStatus() const { return m_dreamState; }
    bool IsInDream() const { return m_dreamState == kInDream; }
    static bool CanEnterDream();
    void BeginDreamFade();
    void DrawDreamImage() const;
    void OnChangeDisplayMode();

    // Around a cut-scene.
    /// Takes over `picture`, a capture of the world or 0.
    void BeginEnterMovieEffect(int picture);
    /// False when no cut-scene is changing its map.
    bool DrawMovieCapturePic(float percent) const;
    void ReleaseMovieCapturePic() { m_movieCapture = {}; }

    /// At a point of the screen; 0 when the system cannot be made.
    int AddSceneParticle(const std::wstring& name, int x, int y, bool cycle = false);
    void RemoveSceneParticle(int handle);
    void test();

    /// The petals that follow the view during a wedding procession.
    void AddHuaJiaoXunYouEffect();
    void RemoveHuaJiaoXunYouEffect();

    /// Scripts call it; it has no effect.
    void PlayFinishQuestEffect() {}

protected:
    ScenePresentation() = default;
    ~ScenePresentation() override;

    void runPresentation(int now, int delta);
    void drawPresentation() const;
    void beginLoadMap();
    /// When the player has come to a map.
    void fadeIntoDream();
    void captureForMovie() { m_movieCapture = ScreenPicture::ofWorld(); }
    /// Those of a procession that goes on; they go whenever another map is shown.
    void showPetals();

private:
    struct TimedPicture {
        ScreenPicture picture;
        int elapsed = 0;
    };

    /// Of the effect that leads into the dream.
    void OnEnd(Lorivane::IEffect*) override { endDreamFade(); }
    void endDreamFade();
    void releaseDreamPicture();
    void keepFirstEnterBlack(const CSceneEffect* effect);
    CSceneEffect* addPictureEffect(const wchar_t* path, int durationMs, CSceneEffect::Curve curve);

    static constexpr wchar_t kBlackPicture[] = L"/image/movie/movieblack.tga";

    std::vector<std::unique_ptr<CSceneEffect>> m_effects;
    const CSceneEffect* m_firstEnterBlack = nullptr;

    bool m_jumpFadeEnabled = false;
    bool m_jumpFadeSuppressed = false;
    bool m_loadingMap = false;
    /// The next frame's time is that of the loading.
    bool m_justLoaded = false;
    std::optional<TimedPicture> m_jumpFade;
    std::optional<TimedPicture> m_mapName;

    int m_dreamState = 0;
    bool m_fadesIntoDream = false;
    Lorivane::EffectHandle m_dreamPicture;
    Lorivane::EffectHandle m_dreamFade;

    ScreenPicture m_movieCapture;
    std::vector<int> m_particles;
    bool m_hasProcession = false;
    Lorivane::EffectHandle m_petals;
};

} // namespace game
