/*
 * Carries out what a cut-scene's steps ask of the scene, the world and the audio, and keeps what
 * is needed to undo it. `openStage` comes first and `closeStage` last; in between, operations that
 * leave a lasting change raise `m_isSet`, and `ReturnToScene` lowers it. Actors are held by id and
 * looked up in the scene for each operation, while lasting effects are held by handle until the
 * map changes or the stage is given back.
 */
#include "game/scene/movie/stage.h"

#include "app/frame/application.h"
#include "app/log/logger.h"
#include "app/settings/game_config.h"
#include "base/utf8.h"
#include "config/rules/looks.h"
#include "config/texts.h"
#include "engine/world/iworld.h"
#include "game/npc/talk/speech_dialogs.h"
#include "game/role/data/main_character_data.h"
#include "game/role/role.h"
#include "game/scene/game_scene.h"
#include "game/scene/objects/surroundings.h"
#include "platform/audio.h"

namespace movie {
namespace {

/// The string by which scripts name the player's double.
constexpr int kPlayersVarName = 1206;
constexpr uint8_t kSceneEffectSound = 2;

enum JumpType { kFirstJump = 1, kSecondJump };

// The scene and its actors are given logic points, whereas the camera and the effects take pixels
// from `pixelOf`.
Lorivane::CPOINT logicOf(Lorivane::CPOINT cell)
{
    return game::cornerOfCell(cell.x, cell.y);
}

} // namespace

void Stage::openStage()
{
    // Starting from the player's map lets `SetMap` recognise a request for that same map as no
    // change.
    m_map = GetScene()->GetMapID();
    m_isSet = true;
    GetScene()->OnEnterMovieScene();
}

void Stage::closeStage()
{
    // A script that has already returned to the scene has lowered the flag. Returning again here
    // would repeat the exit from the movie map and its music.
    if (m_isSet)
        ReturnToScene();
    DeleteAllSound();
    m_actorIds.clear();
    m_map = 0;
    if (const auto scene = GetScene())
        scene->UpdateNpcStateAfterEndMovie();
}

void Stage::SetMap(int map, CPOINT cell)
{
    const auto row = kestal::gsp::map::GetCMapConfigTableInstance().getRecorder(map);
    // Tested before any state changes, so a wrong id leaves the current map, effects and view as
    // they are.
    if (row.id == XMLCONFIG::kNoId)
        return app::logError("a cut-scene asks for map " + std::to_string(map) + ", which there isn't");
    m_isSet = true;
    const int before = std::exchange(m_map, map);
    // Effects belong to the map they were set on. Asking for the same map again keeps them and
    // only moves the view.
    if (map != before)
        RemoveAllMovieEffect();
    GetScene()->OnSceneMovieChangeMap(map, before, logicOf(cell).x, logicOf(cell).y);
    if (map != before)
        m_regionTypes.LoadOrEmpty(CGameScene::MapFile(row, L"regiontypeinfo.dat"), surroundings::mapSize(true));
}

void Stage::ReturnToScene()
{
    if (CExitMovieConfirmDlg* question = CExitMovieConfirmDlg::GetSingleton())
        question->SetVisible(false);
    RemoveAllMovieEffect();
    // The exchange hands the scene the map that was on show and leaves `m_map` at the player's
    // own. The scene compares the two to see whether it has a map to switch back.
    if (const auto scene = GetScene())
        scene->OnExitMovieScene(std::exchange(m_map, scene->GetMapID()));
    m_regionTypes = {};
    m_isSet = false;
}

void Stage::stayOnStage(CPOINT centre)
{
    const auto [x, y] = game::pixelToLogic(centre);
    // The player's new map is passed as the one being left. If it differs from the cut-scene's
    // map, that map is shown again; if they are the same, only the view is set.
    if (m_isSet)
        GetScene()->OnSceneMovieChangeMap(m_map, GetScene()->GetMapID(), x, y);
}

void Stage::lookAt(CPOINT pixel, bool loadsAtOnce)
{
    // Moving the camera counts as a change, because the view must follow the main character again
    // afterwards.
    m_isSet = true;
    // Detached first, so that the camera stays where the next line puts it.
    surroundings::world()->AttachCameraTo(nullptr);
    surroundings::world()->SetViewport(pixel, loadsAtOnce);
}

void Stage::CreateNpc(const std::wstring& actor, CPOINT cell, stMovieSceneNpcData data)
{
    // Both the id and the name must match; only then do the player's own name and shape replace
    // the script's.
    if (data.id == stMovieSceneNpcData::kPlayer && actor == VARQ_UTILS::GETSTRING(kPlayersVarName)) {
        data.name = mainRole().strName;
        data.shape = mainRole().shape;
    }
    m_isSet = true;
    // A name used twice stands for the later actor from here on.
    m_actorIds[actor] = data.id;
    GetScene()->AddMovieSceneNpc(data, logicOf(cell));
}

CMovieSceneNpc* Stage::GetMovieNpcByVarName(const std::wstring& actor) const
{
    const auto known = m_actorIds.find(actor);
    // Only ids are stored, so an actor that the scene no longer has is simply not found. An empty
    // name finds nothing, even if an actor was created with it.
    return known != m_actorIds.end() && !actor.empty() ? GetScene()->FindMovieSceneNpcByID(known->second) : nullptr;
}

void Stage::MoveNpc(const std::wstring& actor, CPOINT cell, int milliseconds)
{
    CMovieSceneNpc* npc = GetMovieNpcByVarName(actor);
    if (!npc)
        return;
    // Speed is in pixels per millisecond: 300 pixels in 1500 ms make 0.2. An actor already at its
    // goal keeps its speed, which would otherwise become 0.
    if (const float way = Lorivane::distance(npc->GetLocation(), pixelOf(cell)); milliseconds > 0 && way > 0)
        npc->setMoveSpeed(way / milliseconds);
    npc->MoveTo(logicOf(cell));
}

void Stage::NpcJump(const std::wstring& actor, int type, CPOINT cell)
{
    CMovieSceneNpc* npc = GetMovieNpcByVarName(actor);
    if (npc && type == kFirstJump)
        npc->JumpTo(logicOf(cell));
    else if (npc && type == kSecondJump)
        npc->JumpSecond(logicOf(cell));
}

void Stage::NpcPlayAction(const std::wstring& actor, int action, int direction)
{
    CMovieSceneNpc* npc = GetMovieNpcByVarName(actor);
    // The number comes in as a plain int, so it must lie strictly between the two end markers
    // before it is cast to an action.
    if (!npc || action <= eActionNull || action >= eActionMax)
        return;
    SetNpcDir(actor, direction);
    if (action == eActionDying)
        npc->SetDefaultAction(eActionDying, true);
    else
        npc->PlayAction(static_cast<enumActionType>(action));
}

void Stage::SetNpcDir(const std::wstring& actor, int direction)
{
    if (CMovieSceneNpc* npc = GetMovieNpcByVarName(actor))
        npc->SetDirection(static_cast<Lorivane::QZDIRECTION>(direction));
}

void Stage::NpcSayPop(const std::wstring& actor, const std::wstring& text)
{
    if (CMovieSceneNpc* npc = GetMovieNpcByVarName(actor))
        npc->AddClientTalk(text);
}

void Stage::DeleteNpc(const std::wstring& actor)
{
    if (const CMovieSceneNpc* npc = GetMovieNpcByVarName(actor))
        GetScene()->DelMovieSceneNpc(npc->GetID());
    // The name is dropped even when the scene no longer has the actor.
    m_actorIds.erase(actor);
}

const std::wstring& Stage::GetEffectPathByName(const std::wstring& name)
{
    const std::wstring& path = rules::effectPathNamed(name);
    if (path.empty())
        app::logError("a cut-scene asks for the effect or sound \"" + base::toUtf8(name) + "\", which there isn't");
    return path;
}

void Stage::SetSceneEffct(const std::wstring& name, CPOINT cell, int repeat)
{
    // Without a name there is nothing to look up, and skipping the lookup keeps the error out of
    // the log.
    const std::wstring path = name.empty() ? name : GetEffectPathByName(name);
    if (path.empty())
        return;
    Lorivane::IWorld& world = *surroundings::world();
    const CPOINT at = pixelOf(cell);
    // An effect with a count is handed over without keeping a handle, so it is not among those
    // that `RemoveAllMovieEffect` takes away.
    if (repeat > 0)
        return world.PlayEffect(path, Lorivane::QZEL_TOP, at.x, at.y, repeat, true, kSceneEffectSound);
    m_isSet = true;
    m_lastingEffects.push_back(world.SetEffect(path, Lorivane::QZEL_TOP, at.x, at.y, true));
}

void Stage::RemoveAllMovieEffect()
{
    for (const Lorivane::EffectHandle& effect : std::exchange(m_lastingEffects, {})) {
        if (effect)
            surroundings::world()->RemoveEffect(effect.get());
    }
}

void Stage::PlaySound(const std::wstring& name, int repeat, int id)
{
    const std::wstring& path = GetEffectPathByName(name);
    // With music switched off, neither the flag nor the remembered id changes.
    if (path.empty() || !GetGameConfigManager() || !GetGameConfigManager()->isPlayBackMusic())
        return;
    m_isSet = true;
    m_soundId = id;
    CGameApplication::PlayBackGroundMusicUtil("/" + base::toUtf8(path), repeat > 0);
}

void Stage::StopSound(int id)
{
    // After music 1 has been followed by music 2, a late request to stop 1 leaves 2 playing.
    if (id == m_soundId)
        plat::audio().stop_music(true);
}

} // namespace movie
