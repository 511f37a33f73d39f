// The effects that a battler wears, and which commands may aim at it.

#include "app/services/operate_state.h"
#include "config/buff.h"
#include "config/item.h"
#include "config/pet.h"
#include "config/texts.h"
#include "game/battle/battler/battler.h"
#include "game/battle/field/field.h"
#include "game/role/items/role_item.h"
#include "game/role/skills/skill_manager.h"

#include <algorithm>

using Lorivane::EffectHandle;

namespace {

constexpr int kFormationBuff = 500012;
constexpr int kChoosingMark = 10161, kOffLineMark = 10160, kStillPlayingMark = 10024;

constexpr bool hidesItsBearer(int buff)
{
    return buff == 500059 || buff == 500060;
}

} // namespace

// Buffs

void CBattler::AddBattleBuff(int id, int value)
{
    constexpr uint8_t kHalfHidden = 128;

    // Sets only the aim; `runAlpha` brings the battler there step by step.
    if (hidesItsBearer(id))
        m_targetAlpha = kHalfHidden;
    auto buff = std::ranges::find(m_buffs, id, &stBattleBuff::buffid);
    // The effect is attached with the first entry only. Adding a buff again just renews its value
    // and texts, so effects don't pile up.
    if (buff == m_buffs.end()) {
        const auto& row = kestal::gsp::buff::GetCBuffConfigTableInstance().getRecorder(id);
        buff = m_buffs.insert(buff, {id, value, {}, attachEffect(row.effect, Lorivane::EffectLoadsInBackground)});
    }
    buff->value = value;
    // Texts are kept for the formation buff alone and are looked up anew each time, as they depend
    // on both formations.
    buff->texts.clear();
    if (id != kFormationBuff)
        return;
    const int friends = m_field.GetFriendFormation(), enemies = m_field.GetEnemyFormation();
    // The bearer's own formation goes first, so the two change places for a battler that isn't
    // friendly. Without a matching text the buff keeps none.
    if (const auto text =
            rules::formationBuffText(isFriendly() ? friends : enemies, isFriendly() ? enemies : friends, GetBattleID()))
        buff->texts = {text->name, text->effect};
}

void CBattler::RemoveBattleBuff(int id)
{
    if (const auto buff = std::ranges::find(m_buffs, id, &stBattleBuff::buffid); buff != m_buffs.end()) {
        // Must come before the erase, because the handle lives in the entry.
        detachEffect(buff->effect);
        m_buffs.erase(buff);
    }
    // With both hiding buffs on, taking one off leaves the battler half hidden; it becomes opaque
    // again when neither is left.
    if (std::ranges::none_of(m_buffs, hidesItsBearer, &stBattleBuff::buffid))
        m_targetAlpha = 255;
}

void CBattler::ProcessBuffChange(const stBattleBuffResult& change)
{
    // A value of -1 takes the buff off; any other adds it or renews its value. The field is told
    // afterwards, when the list is already up to date.
    if (change.buffdata == -1)
        RemoveBattleBuff(change.buffid);
    else
        AddBattleBuff(change.buffid, change.buffdata);
    m_field.EventBattlerBuffChange(GetBattleID());
}

bool CBattler::IsSetBattleBuff(int id) const
{
    return std::ranges::count(m_buffs, id, &stBattleBuff::buffid) > 0;
}

bool CBattler::GetBattleBuffInfoByID(int id, stBattleBuff& buff) const
{
    const auto found = std::ranges::find(m_buffs, id, &stBattleBuff::buffid);
    // `buff` is left as it was if there is no such entry, so look at the result first.
    if (found != m_buffs.end())
        buff = *found;
    return found != m_buffs.end();
}

// Marks

EffectHandle CBattler::putOverHead(int effect)
{
    constexpr int kHeightOfMarks = 107;
    // Evens out the height of the model: a head at 107 needs no shift, one at 150 gets -43, which
    // is further up the screen.
    return attachEffect(effect, kOverHead, {0, kHeightOfMarks - headHeight()});
}

void CBattler::SetOperateState(enumOperateState state)
{
    // A battler that is off line doesn't go over to waiting; another state has to come first.
    if (isWatcher() || (state == eOperateStateWait && m_data.eOperateState == eOperateStateFallLine))
        return;
    // Stored before the return for monsters, which have a state but wear no mark.
    m_data.eOperateState = state;
    if (GetBattlerType() == eBattlerCreeps)
        return;
    // The old mark goes whatever the new state is, so there is one at most.
    detachEffect(m_operateMark);
    if (state == eOperateStateWait)
        ReadyBattleDemo();
    else if (state == eOperateStatePrepare || state == eOperateStateFallLine)
        m_operateMark = putOverHead(state == eOperateStatePrepare ? kChoosingMark : kOffLineMark);
    // A pet follows its owner only into no state and off line; its other states are set on their
    // own.
    if (CBattler* follower = pet(); follower && (state == eOperateStateNull || state == eOperateStateFallLine))
        follower->SetOperateState(state);
}

void CBattler::ClientSetOperateState(enumOperateState state)
{
    // Stricter than `SetOperateState`, which keeps an off-line battler only from waiting: here it
    // keeps its state whatever is asked.
    if (m_data.eOperateState != eOperateStateFallLine)
        SetOperateState(state);
}

void CBattler::SetDemoShowEnd(bool ended)
{
    // Once set, this also keeps `AddDemoShowNotEndEffect` from putting the mark back.
    m_demoShowEnded = ended;
    if (ended)
        detachEffect(m_stillPlayingMark);
}

void CBattler::AddDemoShowNotEndEffect(bool shown)
{
    // Removed in any case, so false just takes the mark off and a repeated true doesn't add a
    // second one.
    detachEffect(m_stillPlayingMark);
    if (shown && !m_demoShowEnded && GetBattlerType() == eBattlerCharacter && !isWatcher())
        m_stillPlayingMark = putOverHead(kStillPlayingMark);
}

void CBattler::SetFootprint(int footprint)
{
    m_data.footprint = footprint;
    // The old effect goes before the update, which reads the new footprint from `m_data`.
    detachEffect(m_footprint);
    UpdateFootprintEffect();
}

void CBattler::UpdateFootprintEffect()
{
    showFootprint(m_footprint, m_data.footprint);
}

void CBattler::AddCatchEffect()
{
    constexpr int kCatchEffect = 10187;
    playBattleEffect(kCatchEffect);
}

bool CBattler::AddBabyTips()
{
    constexpr int kBabyPet = 3, kBabyEffect = 10208;

    const bool isBaby = GetBattlerType() == eBattlerCreeps && m_data.subtype == kBabyPet;
    if (isBaby)
        playBattleEffect(kBabyEffect);
    return isBaby;
}

void CBattler::AddGossip(int line)
{
    constexpr int kOwnersPlaceholder = 769;
    constexpr uint32_t kGreen = 0xFF00FF00;

    if (GetBattlerType() != eBattlerPet)
        return;
    const auto& row = kestal::gsp::pet::GetPetGossipTableInstance().getRecorder(static_cast<int>(m_data.BattlerDataID));
    std::wstring text = XMLCONFIG::itemOr(row.battlechat, line);
    const CBattler* owner = m_field.FindBattlerByID(battle_index::ownerOf(GetBattleID()));
    const std::wstring& placeholder = VARQ_UTILS::GETSTRING(kOwnersPlaceholder);
    const std::wstring name = owner ? owner->GetName() : L"";
    // Goes on behind the inserted name, so a name that contains the placeholder isn't replaced
    // again. An empty placeholder would be found at every position and the loop would never end.
    // Without an owner the placeholder is cut out.
    for (size_t at = 0; !placeholder.empty() && (at = text.find(placeholder, at)) != text.npos; at += name.size())
        text.replace(at, placeholder.size(), name);
    if (!text.empty())
        AddClientTalk(text, kGreen);
}

// The digits of the last damage

void CBattler::AddlistHPContinueNum(const std::wstring& name, int x, int y)
{
    if (const EffectHandle digit = attachEffect(name, Lorivane::EffectUnscaled | Lorivane::EffectOnTop, {x, y})) {
        // Asks to be told when the digit has played out; `OnEnd` then takes it off the list.
        digit->AddNotify(this);
        m_hpDigits.push_back(digit);
    }
}

void CBattler::OnEnd(Lorivane::IEffect* effect)
{
    RemoveHpEffect(effect);
}

void CBattler::RemoveHpEffect(Lorivane::IEffect* effect)
{
    if (std::ranges::count(m_hpDigits, effect, &EffectHandle::get) > 0) {
        // The entry and the notification go first, so if the removal below reports an end,
        // `RemoveHpEffect` finds nothing left to do.
        DeleteHpEffect(effect);
        RemoveDurativeEffect(effect);
    }
}

void CBattler::DeleteHpEffect(Lorivane::IEffect* effect)
{
    if (std::erase_if(m_hpDigits, [effect](const EffectHandle& digit) { return digit.get() == effect; }) > 0 && effect)
        effect->RemoveNotify(this);
}

void CBattler::ClearHpEffect()
{
    while (!m_hpDigits.empty())
        RemoveHpEffect(m_hpDigits.back().get());
}

// Commands

void CBattler::AddBattleCommand(const std::wstring& command, const std::wstring& commander)
{
    const Command given{command, commander};
    // The same command from the same commander a second time takes it back, as does an empty one.
    // The same words from another commander replace it.
    m_command = given == m_command || command.empty() ? Command() : given;
}

void CBattler::ClearBattleCommand(const std::wstring& commander)
{
    if (m_command.commander == commander)
        m_command = {};
}

bool CBattler::CanUseTo(int useType) const
{
    enum Bit { self, ownPet, ally, alliedPet, alliedMonster, foe, foesPet, foesNpc, monster };

    // Each target is one bit, counted from `self` as bit 0: a use type of 33 is 1 + 32 and allows
    // `self` and `foe`.
    const auto allows = [useType](Bit bit) { return (useType >> bit & 1) != 0; };
    // A battler on neither side can't be aimed at, whatever the bits say.
    if (!isFriendly() && !isEnemy())
        return false;
    switch (GetBattlerType()) {
    case eBattlerCharacter: return allows(isEnemy() ? foe : isOwnCharacter() ? self : ally);
    case eBattlerPet: return allows(isEnemy() ? foesPet : isOwnPet() ? ownPet : alliedPet);
    case eBattlerCreeps: return allows(isEnemy() ? monster : alliedMonster);
    default: return false;
    }
}

bool CBattler::AffectedBySkill(int skill) const
{
    return CanUseTo(CRoleSkillManager::GetSkillUseType(skill));
}

bool CBattler::AffectedByItem(const CRoleItem* item) const
{
    if (!item)
        return false;
    // Asked for monsters only: the rule can exclude one kind of monster from an item whose use
    // type would allow it.
    const bool isImmune = GetBattlerType() == eBattlerCreeps &&
                          !rules::itemAffectsMonster(item->GetBaseID(), static_cast<int>(m_data.BattlerDataID));
    return !isImmune && CanUseTo(item->GetItemAttr().battleuse);
}

bool CBattler::AffectByProtect() const
{
    return m_field.IsFriend(GetBattleID());
}

bool CBattler::OnSetCursor()
{
    CGameOperateState& cursor = *GetGameOperateState();
    // Changes the normal cursor only, so one that already stands for some other command isn't
    // overwritten.
    if (!m_field.IsInBattleOperate() || cursor.GetGameCursorType() != eCursorBattleNormal || !isEnemy())
        return false;
    cursor.ChangeGameCursorType(eCursorBattleAttack);
    return true;
}
