/*
 * Turns touches on the scene into walks, talks, pick-ups and contacts. A press goes to
 * OnLBButtonDown, which refreshes the objects under the finger, gives a touched character the
 * first say and then decides by the cursor type. Touched ground starts a walk, touched NPCs are
 * offered to a script as a list, and a dropped item is picked up at once or becomes the errand of
 * a walk to it. A drag tries to visit the gathered kind of NPC it passes over.
 */
#include "app/frame/touch.h"
#include "app/script/calls.h"
#include "app/services/operate_state.h"
#include "app/session/send.h"
#include "app/settings/game_config.h"
#include "config/texts.h"
#include "engine/core/engine.h"
#include "engine/world/iworld.h"
#include "game/battle/battle.h"
#include "game/role/items/item_manager.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/hero/npc_list.h"
#include "game/scene/objects/npcs/dropped_item.h"
#include "game/social/chat/chat.h"
#include "game/social/friends/friends_manager.h"
#include "protocol/move.h"

using Lorivane::CPOINT;

namespace {

constexpr unsigned kSecondButton = 2;
constexpr eGameCursorType kOtherWalkingCursor{5};
constexpr int kTouchEffectOfGround[] = {10263, 10260, 10261, 10262};
constexpr float kPickingReach = 48;
constexpr int kNoRoomForItemTip = 100040;

CNpc* asNpc(CSceneObject* object)
{
    return object && object->IsSceneObjectType(eSceneNpc) ? static_cast<CNpc*>(object) : nullptr;
}

/// True when the touch was for that character.
bool touchCharacter(const CCharacter& character)
{
    // With false the press goes on to the cursor's action, so a touch on the player's own figure
    // can still walk or talk.
    if (character.isMainCharacter())
        return false;
    // Such a character takes the press, but is not made the contact.
    if (character.GetID() <= CGameScene::kLastStaffId)
        return true;
    if (isInBattle() || GetGameConfigManager()->GetConfigValue(L"contactcharacter") <= 0)
        return false;
    GetFriendsManager()->SetContactRole(character.GetID(), character.GetName(), character.GetLevel(),
                                        character.GetCamp());
    return true;
}

// The list lives on this stack frame, so the script must be done with it when the call returns;
// the NPCs in it are held weakly.
void offerTouchedNpcs(CPOINT onScreen)
{
    CTouchedNpcs list;
    for (CSceneObject* object : GetScene()->GetMouseOverObjects()) {
        if (CNpc* npc = asNpc(object))
            list.npcs.emplace_back(npc);
    }
    if (list.npcs.empty())
        GetGameOperateState()->ResetCursor();
    else
        CallScriptFunction("ShowNpcList", onScreen.x, onScreen.y, ScriptObject{&list, "CTouchedNpcs"});
}

} // namespace

bool CMainCharacter::OnWindowsMessage(unsigned, unsigned code, int x, int y)
{
    const auto kind = static_cast<app::Touch::Kind>(code);
    if (kind == app::Touch::Kind::press)
        return OnLBButtonDown(x, y);
    if (kind == app::Touch::Kind::release)
        return true;
    if (code == kSecondButton) {
        m_freeMoving = false;
        ClearReadyToPacing();
    }
    return false;
}

bool CMainCharacter::OnLBButtonDown(int x, int y)
{
    CGameScene& scene = *GetScene();
    CGameOperateState& cursor = *GetGameOperateState();
    // No finger hovers: these two tell only what the last touch was on.
    if (cursor.GetGameCursorType() == eCursorTalk || cursor.GetGameCursorType() == eCursorPickup)
        cursor.ResetCursor();
    if (!isChangingMap())
        scene.UpdateMouseOverObjects({x, y});

    CSceneObject* touched = scene.GetMouseOverObject();
    if (touched && touched->IsSceneObjectType(eSceneCharacter) && touchCharacter(static_cast<CCharacter&>(*touched)))
        return true;

    // The type is read afresh, since the reset and the update above may have changed it. The unary
    // plus makes it a plain integer.
    switch (+cursor.GetGameCursorType()) {
    case eCursorNormal:
    case kOtherWalkingCursor:
    case eCursorSpecialMode: walkToTouch({x, y}); return false;
    case eCursorTalk: offerTouchedNpcs({x, y}); return false;
    case eCursorPickup: return PickUpCursorOperate(touched);
    case eCursorChooseTarget: cursor.ResetCursor(); return true;
    default: return false;
    }
}

void CMainCharacter::walkToTouch(CPOINT onScreen)
{
    // Three pixels are two logic units, so that nothing is lost on the way there and back.
    CPOINT pixel = CGameScene::MousePointToPixel(onScreen);
    // Rounds down to a multiple of three: pixel 100 becomes 99, which is logic 66 and leads back
    // to 99. Pixel 2 would become 0 and is raised to 1.
    pixel.x = std::max(pixel.x - pixel.x % 3, 1);
    PlayMouseBtnDownEffect(pixel);
    RemoveLastSelectedNpc();
    // The walker's target is forgotten once the new walk has begun. If it fails, ActiveMoveTo has
    // already decided whether to keep that target.
    if (ActiveMoveTo(game::pixelToLogic(pixel)) && m_walker.IsActive())
        m_walker.ClearGoTo(false);
}

void CMainCharacter::PlayMouseBtnDownEffect(CPOINT pixel)
{
    const int effect = kTouchEffectOfGround[CGameScene::GetGroundType(game::pixelToLogic(pixel))];
    Lorivane::GetEngine()->GetWorld()->PlayEffect(VARQ_UTILS::GetEffectPath(effect), Lorivane::QZEL_TOP, pixel.x,
                                                  pixel.y, 1, true);
}

void CMainCharacter::OnDrag(int x, int y, int phase)
{
    if (static_cast<app::Touch::Phase>(phase) == app::Touch::Phase::ended || isChangingMap())
        return;
    GetScene()->UpdateMouseOverObjects({x, y});
    // Nothing under the finger, or something other than an NPC, arrives there as null and is
    // turned down.
    OnVisitFossickNpc(asNpc(GetScene()->GetMouseOverObject()));
}

bool CMainCharacter::TalkCursorOperate(CSceneObject* object)
{
    CNpc* npc = asNpc(object);
    if (!npc) {
        GetGameOperateState()->ResetCursor();
        return false;
    }
    // Must come before m_selectedNpc is overwritten, as the old id is needed to find the NPC that
    // still wears the effect.
    RemoveLastSelectedNpc();
    npc->AddVisitEffect();
    m_selectedNpc = npc->GetID();
    // True means that no walk to the NPC was started. When one was, ActiveMoveTo has already ended
    // the pacing through notePacingWalk.
    if (OnVisitNpc(npc))
        StopPacingMove();
    return true;
}

bool CMainCharacter::PickUpCursorOperate(CSceneObject* object)
{
    // An NPC may lie under the finger together with the item; it is then visited instead.
    if (asNpc(object))
        return TalkCursorOperate(object);
    GetGameOperateState()->ResetCursor();
    if (!object || !object->IsSceneObjectType(eSceneItem))
        return false;

    auto& item = static_cast<CDroptItem&>(*object);
    const int64_t id = item.GetID();
    if (Lorivane::distance(item.GetLogicLocation(), GetLogicLocation()) >= kPickingReach) {
        // The item is noted after the call, because ActiveMoveTo replaces the whole errand.
        // HandleVisiteNpc picks it up on arrival.
        if (ActiveMoveTo(item.GetLogicLocation()))
            m_errand.item = id;
        return false;
    }
    // The bag is checked here for this sort of item alone; for others the request is sent even
    // when the bag is full.
    if (item.IsQingGongHuiItem() && GetRoleItemManager()->IsBagFull())
        ChatTip(kNoRoomForItemTip);
    else
        pickUp(id);
    return true;
}

void CMainCharacter::pickUp(int64_t item)
{
    sendWith(&kestal::gsp::move::CPickUpItem::dropid, item);
}
