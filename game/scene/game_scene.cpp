/*
 * Builds and tears down the scene around the player, and drives its objects and presentation frame
 * by frame. Run advances the objects first, then the presentation and the speeches, and last the
 * countdown after which an automatic walk goes on. Draw paints the objects only outside battles
 * and in the normal world mode, but the presentation at each call. AddMainCharacter binds the
 * handlers for a battle's begin and end, which hide the surroundings and bring them back.
 * UpdateMouseOverObjects fills a sorted list of weak references that the two getters read later,
 * when some of the objects may be gone.
 */
#include "game/scene/game_scene.h"

#include "app/frame/application.h"
#include "app/script/calls.h"
#include "app/settings/game_config.h"
#include "base/utf8.h"
#include "engine/core/engine.h"
#include "engine/world/iworld.h"
#include "game/battle/battle.h"
#include "game/battle/live/battle_manager.h"
#include "game/role/data/role_data.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/movie/movie_manager.h"
#include "game/scene/objects/npcs/pet.h"
#include "game/scene/objects/surroundings.h"
#include "platform/audio.h"

namespace {

Lorivane::IWorld* engineWorld()
{
    return Lorivane::GetEngine()->GetWorld();
}

bool ComparewithSceneObjType(const base::Weak<CSceneObject>& a, const base::Weak<CSceneObject>& b)
{
    // Type decides first; within one type the negated y puts the larger y in front. For y 300 and
    // 200 the pairs hold -300 and -200, so 300 comes first. Both references are used unchecked and
    // must be alive.
    return std::pair(a->GetSceneObjectType(), -a->GetLocation().y) <
           std::pair(b->GetSceneObjectType(), -b->GetLocation().y);
}

} // namespace

CGameScene::CGameScene()
{
    followMainCharacter();
}

CGameScene::~CGameScene() noexcept
{
    // Objects and hero are listed ahead of the map, so that they go while it is still loaded.
    base::inTurn({
        [this] { ClearScene(); },
        [this] { removeMainCharacter(); },
        [] {
            if (Lorivane::IWorld* world = engineWorld()) {
                world->SetWorldMode(Lorivane::QZWM_NORMAL);
                world->UnloadMap();
            }
        },
        [] { plat::audio().stop_music(true); },
    });
}

bool CGameScene::AddMainCharacter(const stMainCharacterData& role)
{
    if (const auto battle = GetBattleManager()) {
        battle->EventBeginBattle += CBroadcastEvent::EventBind(this, &CGameScene::OnBattleBegin);
        battle->EventEndBattle += CBroadcastEvent::EventBind(this, &CGameScene::OnBattleEnd);
    }
    if (!engineWorld())
        return false;
    m_enteringWorld = true;
    // A hero with another id is dropped and made anew below; one with the same id stays and merely
    // gets fresh attributes.
    if (GetMainCharacter() && !GetMainCharacter()->FitID(role.roleid))
        removeMainCharacter();
    if (!GetMainCharacter()) {
        auto hero = std::make_unique<CMainCharacter>();
        hero->SetID(role.roleid);
        // The scene owns the hero after this move, so from here on it is reached through
        // GetMainCharacter().
        AddSceneObject(std::move(hero));
    }
    GetMainCharacter()->SetAttribute(role);
    return true;
}

void CGameScene::RefreshMyShowPet()
{
    // The hero's id is the key under which its pet is added and removed, so a main character must
    // exist by now.
    const int64_t master = GetMainCharacter()->GetID();
    const stMainPetData* pet = GetMainRoleDataManager()->GetMyShowPet();
    if (!pet)
        return RemovePetByMasterID(master);
    AddScenePet({.roleid = master,
                 .showpetid = pet->GetShownID(),
                 .showpetcolour = pet->colour,
                 .showpetname = pet->name,
                 .footprint = pet->footprint,
                 .tint = pet->petcolor});
}

void CGameScene::followMainCharacter() const
{
    if (Lorivane::IWorld* world = engineWorld()) {
        // Without a main character the camera gets a null sprite; CMainCharacter::SetAttribute
        // attaches it again once there is one.
        world->AttachCameraTo(GetMainCharacter() ? GetMainCharacter()->GetSprite() : nullptr);
        world->SetCameraUpdateType(Lorivane::QZCAMERA_SMOOTH);
    }
}

void CGameScene::Run(int now, int delta)
{
    runObjects(now, delta);
    runPresentation(now, delta);
    runSpeeches(delta);
    // The order of the conditions matters: delta is taken off only outside battles, so a fight
    // pauses the countdown. With 500 left and a delta of 200 the walk goes on in the third such
    // frame, at -100.
    if (m_untilWalkGoesOn && !isInBattle() && (*m_untilWalkGoesOn -= delta) <= 0) {
        // Cleared before the call, so that one countdown sets off one walk.
        m_untilWalkGoesOn.reset();
        GetMainCharacter()->GetMapWalker().CrossGoTo();
    }
}

void CGameScene::Draw(int now)
{
    // A demonstration hides the scene without being a battle.
    if (!isInBattle() && engineWorld()->GetWorldMode() == Lorivane::QZWM_NORMAL)
        forEachObject([now](CSceneObject& object) { object.Draw(now); });
    drawPresentation();
}

void CGameScene::OnUpdateSpriteAction(Lorivane::ISprite* sprite, Lorivane::QZUSA_TYPE notice)
{
    if (CSceneObject* object = FindSceneObjectBySprite(sprite))
        object->UpdateAction(notice);
}

void CGameScene::OnBattleBegin()
{
    base::inTurn({
        // It would go on unseen, and keep the player from the battle's panels.
        [] { GetSceneMovieManager()->ExitMovieScene(); },
        [] { surroundings::showScene(false); },
    });
}

void CGameScene::OnBattleEnd()
{
    base::inTurn({
        [] { surroundings::showScene(true); },
        [this] { PlayMapBackGroundMusic(); },
        [] { GetMainCharacter()->OnBattleEnd(); },
    });
}

void CGameScene::PlayMapBackGroundMusic() const
{
    if (isBattleRunning())
        return;
    // The old track stops even if no new one follows, as when music is switched off, a voice is
    // being recorded or the map names no track.
    plat::audio().stop_music(false);
    if (GetGameConfigManager()->isPlayBackMusic() && CallScriptFunction("VoiceCenter.IsRecording") != 1 &&
        !m_config.music.empty())
        CGameApplication::PlayBackGroundMusicUtil("/sound/music/" + base::toUtf8(m_config.music));
}

void CGameScene::UpdateMouseOverObjects(CPOINT onScreen)
{
    std::vector<Lorivane::ISelectableObj*> sprites;
    engineWorld()->SelectObjs(MousePointToPixel(onScreen), sprites);
    m_mouseOver.clear();
    for (const Lorivane::ISelectableObj* sprite : sprites) {
        if (CSceneObject* object = FindSceneObjectBySprite(sprite))
            m_mouseOver.emplace_back(object);
    }
    // Being stable, the sort leaves objects of equal type and y in the order in which the engine
    // reported them.
    std::ranges::stable_sort(m_mouseOver, ComparewithSceneObjType);
    // Only the front object may set the cursor. If it is an eSceneClientNpc, nothing behind it
    // gets a turn.
    if (CSceneObject* first = GetMouseOverObject(); first && !first->IsSceneObjectType(eSceneClientNpc))
        first->OnSetCursor();
}

std::vector<CSceneObject*> CGameScene::GetMouseOverObjects() const
{
    std::vector<CSceneObject*> objects;
    for (const auto& object : m_mouseOver) {
        if (object)
            objects.push_back(object.get());
    }
    return objects;
}

CSceneObject* CGameScene::GetMouseOverObject() const
{
    // Null when nothing was hit, and also when the front object has gone since the last update.
    return m_mouseOver.empty() ? nullptr : m_mouseOver.front().get();
}
