/*
 * Plays a cut-scene from its script, one step at a time. EnterMovieScene opens the letterbox and
 * the stage, LoadMovie turns the script's lines into a queue of steps, and Updata runs the front
 * step until it is finished and then starts the next. An empty queue ends the cut-scene.
 * ExitMovieScene clears everything up and reports the end to the server, also when the script or
 * the layout can't be loaded.
 */
#include "game/scene/movie/movie_manager.h"

#include "app/frame/managers.h"
#include "app/log/logger.h"
#include "app/session/send.h"
#include "base/utf8.h"
#include "game/handling.h"
#include "game/npc/talk/speech_dialogs.h"
#include "game/scene/game_scene.h"
#include "game/scene/movie/commands.h"
#include "game/scene/movie/script_line.h"
#include "game/scene/registration.h"
#include "gui/system/system.h"
#include "pfs/file.h"
#include "protocol/common.h"
#include "ui/tips/tips.h"

#include <algorithm>

namespace {

constexpr int kNoScriptText = 1200;
constexpr int kUnbreakableMovies[] = {18888, 18994, 18996};

void reportEnd(int id)
{
    sendWith(&kestal::gsp::CEndPlayCG::movieid, id);
}

} // namespace

// A cut-scene that still runs is ended and reported first. Without a scene the new one is reported
// as ended at once, so the server gets its answer in this case too.
void CSceneMovieManager::EnterMovieScene(int id)
{
    ExitMovieScene();
    if (!GetScene())
        return reportEnd(id);
    stopMainCharacter();
    // Set before anything can fail, because ExitMovieScene reports this id.
    m_id = id;
    m_letterbox.emplace([this] { RequestBreakMovie(); });
    openStage();
    m_letterbox->isShown() ? BeginPlayMovie(id) : ExitMovieScene();
}

void CSceneMovieManager::BeginPlayMovie(int id)
{
    LoadMovie(id) ? StartCurFirstSctionInList() : ExitMovieScene();
}

bool CSceneMovieManager::LoadMovie(int id)
{
    DeleAllSection();
    const std::wstring path = L"/cfg/movie/" + std::to_wstring(id) + L".txt";
    const auto script = PFS::readFile(path);
    if (!script || script->GetSize() == 0) {
        app::logError("the cut-scene " + base::toUtf8(path) + " is missing or empty");
        ShowMessage(StringText(kNoScriptText) + path);
        return false;
    }
    const std::string_view text(reinterpret_cast<const char*>(script->GetData()), script->GetSize());
    // Reading the script can already act on the stage, as SetCam does, so the stage has to be open
    // by now. Lines without a step give null, which AddSection drops.
    for (const movie::ScriptLine& line : movie::linesOf(text))
        AddSection(movie::ParserSection(line, *this));
    return true;
}

void CSceneMovieManager::AddSection(std::unique_ptr<CMovieSecion> step)
{
    if (step)
        m_steps.push_back(std::move(step));
}

// Also called after each finished step, so running out of steps is the normal end of a cut-scene.
void CSceneMovieManager::StartCurFirstSctionInList()
{
    m_steps.empty() ? ExitMovieScene() : m_steps.front()->Start();
}

void CSceneMovieManager::Updata(int delta)
{
    if (!isOnSceneMovie())
        return;
    if (!GetScene() || m_steps.empty())
        return ExitMovieScene();
    m_steps.front()->Update(delta);
    // The next step starts in this same tick but gets its first Update in the next one.
    if (m_steps.front()->IsFinished()) {
        m_steps.pop_front();
        StartCurFirstSctionInList();
    }
}

// Does nothing when no cut-scene runs, so callers needn't check.
void CSceneMovieManager::ExitMovieScene()
{
    if (!isOnSceneMovie())
        return;
    DeleAllSection();
    m_isEnding = false;
    CMovieNpcSpeakDlg::OnExit();
    CExitMovieConfirmDlg::OnExit();
    closeStage();
    m_letterbox.reset();
    // The exchange sets m_id to 0 before the report goes out and still passes on the old id.
    reportEnd(std::exchange(m_id, 0));
    OnStartSectionStart();
}

void CSceneMovieManager::OnWindowsMessage(const app::Touch& touch)
{
    using enum app::Touch::Kind;
    if (touch.kind != press && touch.kind != release && touch.kind != move)
        return;
    gui::System& gui = gui::system();
    // The position goes in before the button, so that a press or release lands where the finger
    // is.
    gui.injectMousePosition(touch.at.x, touch.at.y);
    if (touch.kind == press)
        gui.injectMouseButtonDown(CEGUI::LeftButton);
    // The call in the condition delivers the release to the GUI, so it must stay ahead of the
    // other tests; behind them a modal window would never get it. The steps are looked at last,
    // because that release can click the break button, which replaces them.
    if (touch.kind == release && gui.injectMouseButtonUp(CEGUI::LeftButton) && !gui.getModalTarget() &&
        !m_steps.empty())
        m_steps.front()->OnMouseButtonDown();
}

// Once m_isEnding is set, further requests are ignored; ExitMovieScene resets it.
void CSceneMovieManager::RequestBreakMovie()
{
    if (!m_isEnding)
        OnBreakMoive();
}

// Doesn't stop at once: the remaining steps are swapped for a return step and an end step, which
// then run like those of a script.
bool CSceneMovieManager::OnBreakMoive()
{
    if (!isOnSceneMovie())
        return false;
    DeleAllSection();
    AddSection(std::make_unique<CReTurnSection>());
    AddSection(std::make_unique<CEndSetion>());
    StartCurFirstSctionInList();
    OnStartSectionStart();
    return true;
}

void CSceneMovieManager::ShowBreakMovieBtn(bool show)
{
    // For the ids in the list the button stays hidden, whatever the caller asks.
    m_letterbox->showButton(show && std::ranges::count(kUnbreakableMovies, m_id) == 0);
}

void CSceneMovieManager::ExitMovieCloseWindow()
{
    ShowBreakMovieBtn(false);
    CMovieNpcSpeakDlg::OnExit();
}

void CSceneMovieManager::OnStartSectionStart()
{
    if (const auto scene = GetScene()) // leaving the world ends a cut-scene too
        scene->EndFirstEnterBlackEffect();
}

// While a cut-scene runs, ticks and touches are passed to the manager, and leaving the world ends
// it. A start message goes straight to EnterMovieScene.
void game::registerCutScenes()
{
    app::ManagerSlot& slot = app::managers().add<CSceneMovieManager>(app::Manager::sceneMovie);
    slot.active = [] { return GetSceneMovieManager()->isOnSceneMovie(); };
    slot.guiTick = [](int, int delta) { GetSceneMovieManager()->Updata(delta); };
    slot.touch = [](const app::Touch& touch) {
        GetSceneMovieManager()->OnWindowsMessage(touch);
        return true;
    };
    slot.worldLeft = [] {
        if (const auto movies = GetSceneMovieManager())
            movies->ExitMovieScene();
    };
    onMessagesInPeace([](CSceneMovieManager& movies, const kestal::gsp::SStartPlayCG& start) {
        movies.EnterMovieScene(start.movieid);
    });
}
