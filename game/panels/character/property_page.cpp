/*
 * Shows the role's level, experience, health, mana and attributes, and asks the server for the
 * next level. One table of attributes drives both the label bindings made in the constructor and
 * the refreshes that walk them by index. UpdateData() redraws the values as a whole, while the
 * experience, health and battle events each refresh their own part. The level-up click changes
 * nothing on this side: it checks what it can and sends a request, and new values arrive as data
 * events.
 */
#include "game/panels/character/property_page.h"

#include "app/script/calls.h"
#include "app/session/send.h"
#include "config/effect.h"
#include "config/role.h"
#include "engine/base/milliseconds.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "game/social/chat/chat.h"
#include "game/ui/icons/icon_manager.h"
#include "protocol/common.h"
#include "ui/boxes/message_manager.h"
#include "ui/effects/ui_effects.h"
#include "ui/kit/bars.h"

using namespace kestal::gsp;

namespace {

constexpr int kTopLevel = 155;
// In milliseconds, counted from the last request that was sent.
constexpr int kLevelRequestPause = 2000;
constexpr int kAtTopLevelTip = 140716, kTooLittleExpTip = 140405, kTooSoonTip = 142848;
constexpr int kFirstCampText = 2793, kSecondCampText = 2794, kNoCampText = 2795;
constexpr int kAwakenedBit = 1, kAwakenedEffect = 10499;

// The kind decides how a value is written: a percentage has its limit scaled by 100 and gains a
// sign, and a value changed by battle is also shown against what it was before.
struct ShownAttribute {
    enum Kind { kNumber, kPercent, kChangedByBattle };

    const char* window;
    // Serves both as the role's attribute and as the row of the effect table that holds its limit.
    int id;
    Kind kind = kNumber;
};

// The order is shared with m_attributes, which is filled from this table and later read by
// position, so rows may be added or moved here without touching the loops.
constexpr ShownAttribute kShownAttributes[] = {
    {"damage", AttrType::ATTACK, ShownAttribute::kChangedByBattle},
    {"Defence", AttrType::DEFEND, ShownAttribute::kChangedByBattle},
    {"Agile", AttrType::MAGIC_ATTACK, ShownAttribute::kChangedByBattle},
    {"InDefence", AttrType::MAGIC_DEF, ShownAttribute::kChangedByBattle},
    {"Speed", AttrType::SPEED, ShownAttribute::kChangedByBattle},
    {"liaobaoleveltext", AttrType::HEAL_CRIT_LEVEL},
    {"liaobaodegreetext", AttrType::HEAL_CRIT_PCT, ShownAttribute::kPercent},
    {"Back/baokang/baokangtext", AttrType::ANTI_CRIT_LEVEL},
    {"baokangdegreetext", AttrType::ANTI_CRUELDEGREE, ShownAttribute::kPercent},
    {"jiangqiangfengyintext", AttrType::SEAL_LEVEL},
    {"fengyinkangxingtext", AttrType::ANTI_SEAL_LEVEL},
    {"waibaoleveltext", AttrType::PHY_CRITC_LEVEL},
    {"waibaodegreetext", AttrType::PHY_CRIT_PCT, ShownAttribute::kPercent},
    {"neibaoleveltext", AttrType::MAGIC_CRITC_LEVEL},
    {"neibaodegreetext", AttrType::MAGIC_CRIT_PCT, ShownAttribute::kPercent},
};

std::string cappedText(const ShownAttribute& attribute)
{
    constexpr double kRoundingNoise = 0.0001; // 0.35 * 100 lies just under 35
    const double limit = effect::GetCEffectConfigTableInstance().getRecorder(attribute.id).ablLimit;
    const bool isPercent = attribute.kind == ShownAttribute::kPercent;
    // Truncation would lose a whole point where the product falls just short: 0.29 * 100 comes out
    // slightly under 29, and the small addition makes it 29. A value of 40 is then shown as "29%".
    const int cap = truncated(isPercent ? limit * 100 + kRoundingNoise : limit);
    return std::to_string(std::min(mainRoleAttribute(attribute.id), cap)) + (isPercent ? "%" : "");
}

/// What stands behind a value that has changed or would do so.
std::string changeText(int64_t change)
{
    // A loss brings its own minus sign from the number, so only a gain needs one added: 12 ends in
    // a green "+12", -5 in a red "-5", and 0 adds nothing.
    return change == 0 ? "" : (change > 0 ? "[colour='ff00ff00'] +" : "[colour='ffff0000'] ") + std::to_string(change);
}

// The colour tag stands after the slash, so it tints the limit and not the value; the gain follows
// in its own colour. A value of 80, a limit of 100 and a gain of 20 read "80/100 +20".
void showReserve(CEGUI::ProgressBar& bar, int value, int limit, const std::string& colour, int64_t gain)
{
    bar.setProgress(ui::ratio(value, limit));
    ui::setText(bar, std::to_string(value) + "/" + colour + std::to_string(limit) + changeText(gain));
}

const role::CResMoneyConfig& rowOfLevel()
{
    return role::GetCResMoneyConfigTableInstance().getRecorder(mainRoleLevel());
}

} // namespace

CCharacterPropertyDlg::CCharacterPropertyDlg()
    : TabPage("CharacterProperty.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE | CENTRED)
{
    for (const ShownAttribute& attribute : kShownAttributes)
        m_attributes.emplace_back(this, std::string("CharacterPropertyDlg/") + attribute.window);
}

void CCharacterPropertyDlg::OnCreate()
{
    CMainRoleDataManager& data = *GetMainRoleDataManager();
    listen(data.EventMainCharacterDataChange, &CCharacterPropertyDlg::UpdateData);
    listen(data.EventMainCharacterExpChange, &CCharacterPropertyDlg::UpdateExp);
    listen(data.EventMainCharacterHpMpChange, &CCharacterPropertyDlg::UpdateHpMp);
    listen(data.EventMainBattlerAttributeChange, &CCharacterPropertyDlg::UpdateBattleAttribute);
    subscribe(*GetWindow(), gui::Window::EventUpdated, &CCharacterPropertyDlg::followPoints);
    // The name goes by the shape the role was created with, while the portrait in InitData() goes
    // by its present shape.
    const int shape = data.GetMainCharacterCreateShape();
    ui::setPlainText(*m_shapeName, role::GetCreateRoleConfigTableInstance().getRecorder(shape).name);
    m_shapeName->hide();
    for (const auto* bar : {&m_hp, &m_mp, &m_exp})
        (*bar)->SetFrameEnable(true);
    InitData();
    m_faction->setText({});
    m_family->setText({});
    findPointControls();
    UpdateData();
    CallScriptFunction("NotifyManager.SendOpenFactionProtocol");
}

void CCharacterPropertyDlg::DestroyDialog()
{
    // Holds the page until the method ends, as closing the box may run code that lets go of it.
    const auto held = hold();
    if (const auto boxes = CMessageManager::GetInstance())
        boxes->CloseConfirmBox(eConfirmLevelUp, true);
    TabPage::DestroyDialog();
}

// Fills in what no event handler here refreshes, so it is called once, from OnCreate().
void CCharacterPropertyDlg::InitData()
{
    const stMainCharacterData& role = mainRole();
    m_head->setProperty("Image", GetIconManager()->GetHeadPathByShape(role.shape));
    ui::setPlainText(*m_name, role.strName);
    ui::setPlainText(*m_school, role.schoolName);

    const int camp = GetMainCharacter()->GetCamp();
    ui::setPlainText(*m_camp, StringText(camp == 1 ? kFirstCampText : camp == 2 ? kSecondCampText : kNoCampText));
    // Only the lowest bit counts: a state of 3 is awakened, a state of 2 is not.
    const bool isAwakened = GetMainCharacter()->GetAwakeState() & kAwakenedBit;
    m_awakeMark->setVisible(isAwakened);
    if (isAwakened)
        ui::playEffect(*m_head, kAwakenedEffect, {.loops = true});
}

void CCharacterPropertyDlg::UpdateData()
{
    // A level without a row in the table leaves the whole page as it was.
    if (rowOfLevel().id == XMLCONFIG::kNoId)
        return;
    showLevel(rowOfLevel().nextexp);
    ui::setText(*m_roleId, std::to_string(mainRoleId()));
    showPoints();
    UpdateHpMp();
    for (size_t index = 0; const ShownAttribute& attribute : kShownAttributes)
        ui::setText(*m_attributes[index++], cappedText(attribute) + changeText(gainOf(attribute.id)));
}

void CCharacterPropertyDlg::showLevel(int64_t nextExp)
{
    ui::setText(*m_level, std::to_string(mainRoleLevel()));
    // A next level that costs 0 means there is none to fill towards: the bar stays empty and the
    // experience stands alone, without a limit.
    if (nextExp != 0)
        return ui::setBar(*m_exp, mainRole().exp, nextExp);
    m_exp->setProgress(0);
    ui::setText(*m_exp, std::to_string(mainRole().exp));
}

void CCharacterPropertyDlg::UpdateExp()
{
    showLevel(rowOfLevel().nextexp);
    // Experience may fall as well as rise, and the button must not go on inviting a click that
    // would be refused.
    if (mainRole().exp < mainRole().nexp)
        ui::removeEffects(*m_levelUp);
}

void CCharacterPropertyDlg::UpdateHpMp()
{
    constexpr char kWounded[] = "[colrect='tl:ffffff00 tr:ffffff00 bl:ffffff00 br:ffffff00']";
    // Wounds lower the reachable health, so the bar is measured against that and not the full
    // maximum: 600 of a limit of 800, with a maximum of 1000, fills 0.75 and writes the 800 in
    // yellow.
    const int limit = mainRoleAttribute(AttrType::UP_LIMITED_HP);
    showReserve(*m_hp, mainRoleAttribute(AttrType::HP), limit,
                limit == mainRoleAttribute(AttrType::MAX_HP) ? "" : kWounded, gainOf(AttrType::MAX_HP));
    showReserve(*m_mp, mainRoleAttribute(AttrType::MP), mainRoleAttribute(AttrType::MAX_MP), "",
                gainOf(AttrType::MAX_MP));
}

void CCharacterPropertyDlg::UpdateBattleAttribute()
{
    // The stored values come first and the difference follows: 200 before and 230 now read "200
    // +30".
    const Attributes& before = GetMainRoleDataManager()->GetMainBattlerTempAttribute();
    for (size_t index = 0; const auto& [name, id, kind] : kShownAttributes) {
        // The index moves on before the test, so a skipped row does not shift the labels of those
        // after it.
        const Child<>& window = m_attributes[index++];
        if (kind == ShownAttribute::kChangedByBattle && before.contains(id))
            ui::setText(*window,
                        std::to_string(before.at(id)) + changeText(int64_t{mainRoleAttribute(id)} - before.at(id)));
    }
}

void CCharacterPropertyDlg::HandleLevelUpBtnClick()
{
    ui::removeEffects(*m_levelUp);
    const int now = Lorivane::GetMilliSeconds();
    if (mainRoleLevel() == kTopLevel)
        return ChatTip(kAtTopLevelTip);
    if (mainRole().exp < mainRole().nexp)
        return ChatTip(kTooLittleExpTip);
    // Nothing has been asked for until the first request, so that one is not held back. At exactly
    // 2000 the click is still refused.
    if (m_askedForLevelAt && Lorivane::elapsedBetween(*m_askedForLevelAt, now) <= kLevelRequestPause)
        return ShowTip(kTooSoonTip);
    // Set only when a request goes out, so refused clicks do not lengthen the pause.
    m_askedForLevelAt = now;
    Send(CPreLevelUp());
}
