#pragma once

#include "app/frame/touch.h"
#include "base/singleton.h"
#include "game/scene/movie/letterbox.h"
#include "game/scene/movie/stage.h"
#include "game/scene/movie/steps.h"

#include <deque>
#include <memory>
#include <optional>

/// Plays the cut-scenes of "/cfg/movie/<id>.txt", one step after the other. Meanwhile it takes every touch. However
/// one ends, the player gets the world back and the server hears of it, once. It outlives the scene. GL thread only.
class CSceneMovieManager : public CSingleton<CSceneMovieManager>, public movie::Stage {
public:
    /// Ends the one that is playing first. A battle that is on is waited for.
    void EnterMovieScene(int id);
    void ExitMovieScene();
    bool isOnSceneMovie() const { return m_letterbox.has_value(); }

    void Updata(int delta);
    void OnWindowsMessage(const app::Touch& touch);

    /// Skips to the end. False when none is playing.
    bool OnBreakMoive();
    /// The same, unless it is ending anyway.
    void RequestBreakMovie();

    // For the steps.
    void SetPercent(float half) { m_letterbox->setOpening(half); }
    void ShowBreakMovieBtn(bool show);
    void ExitMovieCloseWindow();
    void setEnding(bool ending) { m_isEnding = ending; }
    /// Lifts the black screen of the first entry.
    static void OnStartSectionStart();

private:
    void BeginPlayMovie(int id);
    bool LoadMovie(int id);
    void AddSection(std::unique_ptr<CMovieSecion> step);
    void DeleAllSection() { m_steps.clear(); }
    /// Without one, the cut-scene is over.
    void StartCurFirstSctionInList();

    int m_id = 0;
    bool m_isEnding = false;
    std::optional<movie::Letterbox> m_letterbox;
    /// The first one is running.
    std::deque<std::unique_ptr<CMovieSecion>> m_steps;
};

/// Null until the world is first entered.
inline base::Maybe<CSceneMovieManager> GetSceneMovieManager()
{
    return CSceneMovieManager::GetInstance();
}
