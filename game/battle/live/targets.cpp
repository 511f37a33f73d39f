/*
 * Turns a press on the battlefield into a command against the battler under it, and moves the ring
 * that marks a target. The cursor that shows decides which operation is meant, and the battler
 * itself decides whether it can be its target. The ring is one effect that is laid once and then
 * only moved until it is removed.
 */
#include "app/services/operate_state.h"
#include "engine/core/engine.h"
#include "engine/world/iworld.h"
#include "game/battle/battler/battler.h"
#include "game/battle/field/world_effects.h"
#include "game/battle/live/battle_manager.h"
#include "game/scene/game_scene.h"

namespace {

constexpr wchar_t kTargetRing[] = L"geffect/sprite/targetring";
constexpr Lorivane::CPOINT kOutOfSight{0, -500};

/// What a press on a battler commands while a cursor shows.
struct Aim {
    eGameCursorType cursor;
    enumBattleOperate operation;
    bool (*accepts)(const CBattler&, const CBattleManager&);
};

constexpr Aim kAims[] = {
    {eCursorBattleAttack, eAttackOperate, [](auto& target, auto&) { return target.AffectByAttack(); }},
    {eCursorBattleSkill, eSkillOperate,
     [](auto& target, auto& battle) { return target.AffectedBySkill(battle.GetCurSelectedSkillID()); }},
    {eCursorBattleProtect, eProtectOperate, [](auto& target, auto&) { return target.AffectByProtect(); }},
    {eCursorBattleItem, eItemOperate,
     [](auto& target, auto& battle) { return target.AffectedByItem(battle.GetSelectedItem()); }},
};

} // namespace

bool CBattleManager::chooseTargetAt(CPOINT point)
{
    if (!IsInBattleOperate())
        return false;
    // Must come before the cursor is read, because it can reset the cursor, and the press must be
    // judged by the one that results.
    UpdateMouseOverBattler(point);
    const Aim* aim = std::ranges::find(kAims, GetGameOperateState()->GetGameCursorType(), &Aim::cursor);
    CBattler* target = m_hovered.get();
    if (!target || aim == std::end(kAims))
        return false;

    if (!aim->accepts(*target, *this)) {
        // An item hides the controls, and nothing else would bring them back. A skill waits for a better target.
        if (aim->operation == eItemOperate)
            GetGameOperateState()->ResetBattleCursor();
        // The press counts as used although no command was sent.
        return true;
    }
    if (aim->operation != eProtectOperate)
        target->PlayEffect(kTargetRing, false, true, false);
    SendBattleCommand(target->GetBattleID(), aim->operation);
    return true;
}

void CBattleManager::UpdateMouseOverBattler(CPOINT point)
{
    std::vector<Lorivane::ISelectableObj*> objects;
    Lorivane::GetEngine()->GetWorld()->SelectObjs(CGameScene::MousePointToPixel(point), objects);
    // Only the first object under the point counts. One that is not a sprite turns into null in
    // the cast and is looked up as such.
    m_hovered = objects.empty() ? nullptr : FindBattlerBySprite(dynamic_cast<Lorivane::ISprite*>(objects.front()));

    CGameOperateState& cursor = *GetGameOperateState();
    if (m_hovered)
        m_hovered->OnSetCursor();
    else if (!objects.empty() || cursor.GetGameCursorType() != eCursorBattleSkill)
        cursor.ResetBattleCursor();
}

void CBattleManager::InitSelectTargetEffect()
{
    // A second call keeps the ring that is there. It starts out of sight until a target is set.
    if (!m_targetRing)
        m_targetRing = battle_ground::lay(kTargetRing, Lorivane::QZEL_BATTLE_LOW, kOutOfSight, false);
}

void CBattleManager::SetSelectTargetEffect(const CBattler* battler)
{
    // The ring is hidden by moving it away, also when a battler is given while nobody is choosing.
    if (m_targetRing)
        m_targetRing->SetLocation(battler && IsInBattleOperate() ? battler->GetLocation() : kOutOfSight);
}

void CBattleManager::ClearSelectTargetEffect()
{
    battle_ground::remove(m_targetRing);
}
