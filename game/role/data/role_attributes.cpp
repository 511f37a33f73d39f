/*
 * Applies the server's changes to the role's attributes and tells the rest of the client about
 * them. RefreshAttributes stores a batch value by value and then fires the common events, with the
 * consequences of a new level last. The smaller updates either set a value or change it within its
 * limit, then fire their own event. All write to the same map in m_role, except the temporary
 * battle values, which are kept apart.
 */
#include "app/script/calls.h"
#include "config/effect.h"
#include "config/role.h"
#include "game/activities/celebrations/celebrations.h"
#include "game/activities/welfare/welfare_manager.h"
#include "game/battle/battle.h"
#include "game/battle/battler/battler.h"
#include "game/battle/live/battle_manager.h"
#include "game/npc/guide/guide.h"
#include "game/role/data/role_data.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "game/ui/reminders/warnings.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kLevelGainedTip = 140406;
constexpr int kLastLevelWithoutTip = 10;

bool travelsAsFraction(int attribute)
{
    // These attributes are stored as hundredths, as attributesOf does when the role is first
    // loaded.
    return attribute == AttrType::PHY_CRIT_PCT || attribute == AttrType::MAGIC_CRIT_PCT ||
           attribute == AttrType::HEAL_CRIT_PCT || attribute == AttrType::ANTI_CRUELDEGREE;
}

/// Over the player's character, for the attributes whose row asks for it.
void showGain(int attribute, int64_t before, int64_t now)
{
    const auto& row = kestal::gsp::effect::GetCEffectConfigTableInstance().getRecorder(attribute);
    // The difference is taken unsigned, because a signed one could overflow when the two values
    // lie far apart.
    if (now > before && row.xianshi == 1)
        GetMainCharacter()->AddPopoMsg(row.effectid, static_cast<int>(static_cast<uint64_t>(now) - before), row.color,
                                       row.order);
}

} // namespace

void CMainRoleDataManager::RefreshAttributes(const std::map<int, float>& values)
{
    // Every value is stored before EventMainCharacterDataChange, so its listeners see the whole
    // batch. The single events inside refreshAttribute come earlier, when later values may still
    // be old.
    for (const auto& [attribute, value] : values)
        refreshAttribute(attribute, value);

    // The server sends the level only when it has changed.
    const bool newLevel = values.contains(AttrType::LEVEL);
    if (newLevel) {
        const auto& row = kestal::gsp::role::GetCResMoneyConfigTableInstance().getRecorder(GetMainCharacterLevel());
        // A level without a row leaves the previous requirement in place.
        if (row.id != XMLCONFIG::kNoId)
            m_role.nexp = row.nextexp;
    }
    EventMainCharacterDataChange.Bingo();
    if (isBattleRunning())
        EventMainBattlerAttributeChange.Bingo();
    // These come after the events and use the level that is already stored.
    if (newLevel) {
        guideLevel(GetMainCharacterLevel());
        GetWelfareManager()->onLeveUpRefreshData();
        GetMainCharacter()->RefreshRoleInfoOfThisServer();
        celebrateLevel(GetMainCharacterLevel());
        CallScriptFunction("XiakeMng.OnLevelUp");
    }
}

void CMainRoleDataManager::refreshAttribute(int attribute, float value)
{
    const int whole = truncated(value);
    // The gain is shown before the new value is stored, since it needs the old one to compare
    // with. No gains are shown during a battle.
    if (!isBattleRunning())
        showGain(attribute, m_role.GetValue(attribute), whole);
    // announceLevel stores the level itself, because it must first compare it with the old one.
    if (attribute == AttrType::LEVEL)
        return announceLevel(soundLevel(whole));

    m_role.attributes[attribute] = travelsAsFraction(attribute) ? hundredthsOf(value) : whole;
    if (attribute == AttrType::QILIZHI)
        UpdateMainCharacterQili(whole);
    else if (attribute == AttrType::PET_XUEMAI)
        EventXuemaiChange.Bingo();
    else if (attribute == AttrType::ACTIVENESS)
        EventActivityChange.Bingo();
}

void CMainRoleDataManager::announceLevel(int level)
{
    // The stored level is still the old one here. Going from 10 to 11 shows the tip; going from 9
    // to 10 doesn't, nor does a jump from 12 to 14.
    if (level > kLastLevelWithoutTip && level - 1 == GetMainCharacterLevel())
        ShowTip(kLevelGainedTip);
    m_role.attributes[AttrType::LEVEL] = level;
    GetWarningManager()->OnLevelChanged();
    CallScriptFunction("NotifyManager.EventLevelChange", level);
}

void CMainRoleDataManager::RefreshHp(int hp)
{
    m_role.attributes[AttrType::HP] = hp;
    EventMainCharacterHpMpChange.Bingo();
    // Outside a battle, or without an own battler, only the stored value changes.
    if (CBattler* battler = isBattleRunning() ? GetBattleManager()->mainCharacter() : nullptr)
        battler->OnHpChangeOutSideBattle(hp);
}

void CMainRoleDataManager::UpdateMainCharacterExp(int64_t exp)
{
    // The exchange stores the new experience and hands the old one to showGain in one step.
    showGain(AttrType::EXP, std::exchange(m_role.exp, exp), exp);
    EventMainCharacterExpChange.Bingo();
}

void CMainRoleDataManager::UpdateMainCharacterQili(int value)
{
    m_role.attributes[AttrType::QILIZHI] = value;
    EventQiLiChange.Bingo();
}

void CMainRoleDataManager::UpdateHpChange(int change, int limitChange)
{
    int& limit = m_role.attributes[AttrType::UP_LIMITED_HP];
    // The limit moves first, because HP is then held to its new value. With a maximum of 1000, a
    // limit of 900 and 880 HP, changes of +50 to HP and -20 to the limit leave both at 880.
    changeWithin(limit, limitChange, m_role.GetValue(AttrType::MAX_HP));
    changeWithin(m_role.attributes[AttrType::HP], change, limit);
    EventMainCharacterHpMpChange.Bingo();
}

void CMainRoleDataManager::UpdateMpChange(int change, int maxChange)
{
    int& most = m_role.attributes[AttrType::MAX_MP];
    // The maximum must be updated before MP, so that MP can grow into a raised maximum or shrink
    // with a lowered one.
    most = boundedSum(most, maxChange);
    changeWithin(m_role.attributes[AttrType::MP], change, most);
    EventMainCharacterHpMpChange.Bingo();
}

void CMainRoleDataManager::UpdateSpChange(int change)
{
    changeWithin(m_role.attributes[AttrType::SP], change, m_role.GetValue(AttrType::MAX_SP));
    EventMainCharacterHpMpChange.Bingo();
}

void CMainRoleDataManager::MainRoleMpRecover(bool half)
{
    // Half is rounded down: a maximum of 301 gives 150.
    m_role.attributes[AttrType::MP] = m_role.GetValue(AttrType::MAX_MP) / (half ? 2 : 1);
    EventMainCharacterHpMpChange.Bingo();
}

void CMainRoleDataManager::UpdateMainBattlerAttribute(const Attributes& values)
{
    // Attributes that aren't named keep their values, and those that are named are stored without
    // any conversion.
    for (const auto& [attribute, value] : values)
        m_role.attributes[attribute] = value;
    EventMainBattlerAttributeChange.Bingo();
}

void CMainRoleDataManager::SetMainBattlerTempAttribute(Attributes values)
{
    // The whole set is replaced, so values from an earlier call don't linger.
    m_battlerAttributes = std::move(values);
    EventMainBattlerAttributeChange.Bingo();
}
