/*
 * Fills two tabs of rows from the skill manager, follows which row is selected, and asks the
 * server for training. LoadSkills gives the boxes their ids, and a selection finds its row by that
 * id. turnTo and the taps lead to select, which sets m_selection; UpdateCurrentSkill then marks
 * the box, writes costs and tips and remembers the row in its tab. Money and experience events
 * rewrite only the figures. train sends a request and changes no level itself; the rows change
 * when LoadSkills runs again.
 */
#include "game/panels/character/acupoint_panel.h"

#include "app/script/calls.h"
#include "app/session/send.h"
#include "config/role.h"
#include "config/skill.h"
#include "game/npc/shop/quick_buy.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/role/skills/skill_manager.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "game/social/chat/chat.h"
#include "game/ui/cells/skill_box_control.h"
#include "game/ui/tooltips/skill_tips.h"
#include "game/ui/tooltips/tips_text.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "protocol/skill.h"
#include "ui/boxes/message_manager.h"

#include <ranges>

using namespace kestal::gsp;

namespace {

constexpr int kAcupointRows = 7, kAwakeRows = 4;
constexpr int kAwakeSkillsOpenBit = 4;
constexpr int kChooseOneText = 1367, kShortOfMoneyTip = 146307;
constexpr wchar_t kNoFigure[] = L"\u2014";

const role::AcupointInfo& rowOfAcupoint(int acupoint)
{
    return role::GetAcupointInfoTableInstance().getRecorder(acupoint);
}

void showCost(gui::Window& window, int64_t cost, bool canPay)
{
    gui::of(window).SetTextColor(canPay ? 0xFF00FF00 : 0xFFFF0000, std::to_string(cost));
}

/// The largest purse that the role's yuanbao buy.
void offerMoney(const CDialog& panel)
{
    constexpr int kSmallPurse = 38349, kPurse = 38350, kLargePurse = 38771;
    const int yuanbao = GetMainRoleDataManager()->GetYuanBaoNumber();
    ChatTip(kShortOfMoneyTip);
    // With 600 yuanbao the large purse is offered, with 100 to 599 the middle one, with 10 to 99
    // the small one; from 0 to 9 only the tip appears.
    if (yuanbao < 0 || yuanbao >= 600)
        CGreenChannel::Offer(kLargePurse, &panel);
    else if (yuanbao >= 10)
        CGreenChannel::Offer(yuanbao >= 100 ? kPurse : kSmallPurse, &panel);
}

void closeTrainingQuestions()
{
    if (const auto boxes = CMessageManager::GetInstance())
        boxes->CloseConfirmBox(eConfirmAcupointUp, true);
}

} // namespace

CAcupointLevelupDlg::Row::Row(CAcupointLevelupDlg* owner, const std::string& box, const std::string& name,
                              const std::string& level)
    : box(owner, box, gui::Window::EventMouseClick, &CAcupointLevelupDlg::handleBoxTap), name(owner, name),
      level(owner, level)
{
}

void CAcupointLevelupDlg::Row::showSkill(int id, int skill) const
{
    CSkillBoxControl::SetSkillInfo(&*box, skill);
    // For an acupoint this is the acupoint's id, not the number of the skill drawn in the box, so
    // that find and select work with acupoints.
    box->setID(id);
    box->show();
    ui::setText(*name, gui::fromWide(skill::GetCSkillitemTableInstance().getRecorder(skill).skillname));
}

void CAcupointLevelupDlg::Row::showLevel(int value, bool isFull) const
{
    level->setProperty("TextColours", isFull ? "tl:FF3399FF tr:FF3399FF bl:FF3399FF br:FF3399FF"
                                             : "tl:FF00F37E tr:FF00F37E bl:FF00F37E br:FF00F37E");
    ui::setText(*level, std::to_string(value));
    level->show();
}

void CAcupointLevelupDlg::Row::setEnabled(bool enabled) const
{
    box->setEnabled(enabled);
    name->setEnabled(enabled);
    level->setEnabled(enabled);
}

CAcupointLevelupDlg::Tab::Tab(CAcupointLevelupDlg* owner, const char* panel)
    : panel(owner, panel, gui::Window::EventMouseClick, &CAcupointLevelupDlg::handlePanelTap)
{
}

const CAcupointLevelupDlg::Row* CAcupointLevelupDlg::Tab::find(int id) const
{
    const auto found = std::ranges::find(rows, id, &Row::id);
    // 0 stands for no selection and is also the id of a row not yet filled, so it must not match
    // such a row.
    return id == 0 || found == rows.end() ? nullptr : &*found;
}

CAcupointLevelupDlg::CAcupointLevelupDlg() : CSingletonDialog("SkillStudyDlg.layout")
{
    // Builds window names from panel, part and number: acupoints run from skill1 to skill7, awake
    // skills from skill0 to skill3.
    const auto addRows = [this](Tab& tab, int first, int count, const std::string& panel, const char* level) {
        for (int number = first; number < first + count; ++number) {
            const auto named = [&](const char* part) { return panel + part + std::to_string(number); };
            tab.rows.emplace_back(this, named("skill"), named("name"), named(level));
        }
        // From here on chosen is never null, so turnTo can read its id before anything is
        // selected. It points into the deque, so rows must not be removed or moved afterwards.
        tab.chosen = &tab.rows.front();
    };
    addRows(m_acupoints, 1, kAcupointRows, "SkillStudyDlg/left/", "level");
    addRows(m_awakeSkills, 0, kAwakeRows, "SkillStudyDlg/left/SkillBack/juexingback/", "skill/level");
}

void CAcupointLevelupDlg::OnCreate()
{
    for (const Tab* tab : {&m_acupoints, &m_awakeSkills})
        for (const Row& row : tab->rows) {
            row.box->setAlwaysOnTop(true);
            row.level->setAlwaysOnTop(true);
            row.name->setText({});
            row.level->setText({});
        }
    m_tips->setReadOnly(true);
    listen(GetRoleItemManager()->EventPackMoneyChange, &CAcupointLevelupDlg::showCosts);
    listen(GetRoleItemManager()->EventSMoneyChange, &CAcupointLevelupDlg::showCosts);
    listen(GetMainRoleDataManager()->EventMainCharacterExpChange, &CAcupointLevelupDlg::showCosts);

    // No row has been filled yet, so this leaves m_selection at 0, and LoadSkills then selects the
    // first row.
    turnTo(m_acupoints);
    LoadSkills();
    OnAwakeStateUpdate(GetMainCharacter()->GetAwakeState());
}

void CAcupointLevelupDlg::OnClose()
{
    const auto held = hold();
    closeTrainingQuestions();
    CallScriptFunction("SkillLable.DestroyDialog");
    CDialog::OnClose();
}

void CAcupointLevelupDlg::CloseDialogForLable()
{
    const auto held = hold();
    closeTrainingQuestions();
    CDialog::OnClose();
}

void CAcupointLevelupDlg::LoadSkills()
{
    const CRoleSkillManager& skills = *GetRoleSkillManager();
    // take keeps index within the rows. The order of the list decides the row, and RefreshGrays
    // counts the same way, so the two loops must stay alike.
    for (int index = 0; const auto& [id, level] : skills.GetAcupoints() | std::views::take(kAcupointRows)) {
        const Row& row = m_acupoints.rows[index++];
        const role::AcupointInfo& acupoint = rowOfAcupoint(id);
        if (!acupoint.pointToSkillList.empty())
            row.showSkill(id, acupoint.pointToSkillList.front());
        if (acupoint.id == XMLCONFIG::kNoId)
            row.level->hide();
        else
            row.showLevel(level, skills.IsAcupointFullLevel(id));
    }
    for (int index = 0; const auto& [id, level] : skills.GetAwakeSkills() | std::views::take(kAwakeRows)) {
        const Row& row = m_awakeSkills.rows[index++];
        row.showSkill(id, id);
        row.showLevel(level, false);
    }
    RefreshGrays();
    // Only when nothing is selected, so that a refresh doesn't move the player's choice.
    if (m_selection == 0)
        select(m_tab->chosen->id());
}

void CAcupointLevelupDlg::RefreshGrays()
{
    const CRoleSkillManager& skills = *GetRoleSkillManager();
    for (int index = 0; const auto& [id, level] : skills.GetAcupoints() | std::views::take(kAcupointRows)) {
        const role::AcupointInfo& row = rowOfAcupoint(id);
        // An acupoint opens once the one it depends on is high enough: with a dependLevel of 10,
        // level 9 leaves the row grey and level 10 enables it.
        m_acupoints.rows[index++].setEnabled(skills.GetAcupointLevelByID(row.dependAcupoint) >= row.dependLevel);
    }
    for (int index = 0; const auto& [id, level] : skills.GetAwakeSkills() | std::views::take(kAwakeRows))
        m_awakeSkills.rows[index++].setEnabled(level > 0);
}

void CAcupointLevelupDlg::UpdateAcupointLevel(int id, int /*level*/)
{
    // All rows are rewritten, since one acupoint's level can open others. The level is read from
    // the manager, which must already hold the new one.
    LoadSkills();
    if (id == m_selection)
        UpdateCurrentSkill();
}

gui::SkillBox* CAcupointLevelupDlg::RefreshImageButtonWhenLearnAcupoint(int acupoint)
{
    // Rows first, as a newly learnt acupoint may have had no box with its id until now.
    UpdateAcupointLevel(acupoint, 0);
    return GetSkillBoxByAcupointID(acupoint);
}

gui::SkillBox* CAcupointLevelupDlg::GetSkillBoxByAcupointID(int acupoint) const
{
    const Row* row = m_acupoints.find(acupoint);
    return row ? &*row->box : nullptr;
}

gui::SkillBox* CAcupointLevelupDlg::GetSkillWindowBySkillID(int skill) const
{
    for (const Row& row : m_acupoints.rows)
        if (row.box->GetSkillID() == skill)
            return &*row.box;
    return nullptr;
}

void CAcupointLevelupDlg::SelectAcupoint(int row)
{
    if (row < 1 || row > kAcupointRows || m_acupoints.rows[row - 1].id() == 0)
        return;
    // Set before turnTo, which selects whatever row the tab has chosen. Row 1 is index 0.
    m_acupoints.chosen = &m_acupoints.rows[row - 1];
    turnTo(m_acupoints);
}

void CAcupointLevelupDlg::OnAwakeStateUpdate(int state)
{
    // A test of one bit: state 6 contains 4 and shows both buttons, state 3 doesn't and hides
    // them.
    m_toAcupoints->setVisible(state & kAwakeSkillsOpenBit);
    m_toAwakeSkills->setVisible(state & kAwakeSkillsOpenBit);
}

void CAcupointLevelupDlg::OnUseHuFu()
{
    OnAwakeStateUpdate(kAwakeSkillsOpenBit);
    turnTo(m_awakeSkills);
}

void CAcupointLevelupDlg::turnTo(Tab& tab)
{
    m_tab = &tab;
    m_acupoints.panel->setVisible(m_tab == &m_acupoints);
    m_awakeSkills.panel->setVisible(m_tab == &m_awakeSkills);
    select(tab.chosen->id());
}

void CAcupointLevelupDlg::select(int id)
{
    m_selection = id;
    UpdateCurrentSkill();
}

void CAcupointLevelupDlg::UpdateCurrentSkill()
{
    // Null for id 0 or an id that isn't in the current tab; then no box is marked and dashes
    // replace the figures.
    const Row* row = m_tab->find(m_selection);
    for (const Row& other : m_tab->rows)
        other.box->SetSelected(&other == row);

    if (!row) {
        m_tipsTitle->setText({});
        for (const Child<>* figure : {&m_expCost, &m_exp, &m_moneyCost, &m_money, &m_reserveMoney})
            ui::setPlainText(**figure, kNoFigure);
        m_tips->Clear();
        TipsText(*m_tips).line(kChooseOneText, L"", TipsText::kWhite);
        return m_tips->Refresh();
    }
    // Lets turnTo come back to this row after a visit to the other tab.
    m_tab->chosen = row;
    showCosts();
    RefreshAcupointSkillTips(row->box->GetSkillID());
}

// Apart from the tips, which the player may be reading.
void CAcupointLevelupDlg::showCosts()
{
    // Without a row the dashes must stay, also when a money or experience event arrives.
    if (!m_tab->find(m_selection))
        return;
    ui::setText(*m_money, std::to_string(packMoney()));
    ui::setText(*m_reserveMoney, std::to_string(GetRoleItemManager()->GetSMoney()));
    ui::setText(*m_exp, std::to_string(mainRole().exp));
    if (m_tab == &m_acupoints)
        showAcupointCosts();
    else
        showAwakeCosts();
}

void CAcupointLevelupDlg::showAcupointCosts()
{
    const int64_t money = GetRoleSkillManager()->GetAcupointLevelUpMoneyConsume(m_selection);
    const int64_t experience = GetRoleSkillManager()->GetAcupointLevelUpExperienceConsume(m_selection);
    // Both kinds of money count towards this cost, whereas an awake skill is measured against the
    // pack money alone.
    showCost(*m_moneyCost, money, GetRoleItemManager()->CanPayWithBothMoneys(money));
    showCost(*m_expCost, experience, experience <= mainRole().exp);
}

void CAcupointLevelupDlg::showAwakeCosts()
{
    // The table is read by the level to be reached: from level 3 it is row 4. No experience cost
    // is shown for these skills, hence the dash.
    const int next = GetRoleSkillManager()->GetAwakeSkillLevel(m_selection) + 1;
    const int money = skill::GetCjuexingjinengcostTableInstance().getRecorder(next).cost;
    showCost(*m_moneyCost, money, money <= packMoney());
    ui::setPlainText(*m_expCost, kNoFigure);
}

void CAcupointLevelupDlg::RefreshAcupointSkillTips(int skill)
{
    m_tips->Clear();
    if (const auto& row = skill::GetCSkillitemTableInstance().getRecorder(skill); row.id != XMLCONFIG::kNoId) {
        ui::setText(*m_tipsTitle, gui::fromWide(row.skillname));
        TipsText text(*m_tips);
        describeSkillInTraining(text, skill);
    }
    m_tips->Refresh();
    m_tips->HandleTop();
}

void CAcupointLevelupDlg::handleBoxTap(const gui::WindowEventArgs& tap)
{
    select(tap.window ? static_cast<int>(tap.window->getID()) : 0);
}

void CAcupointLevelupDlg::handlePanelTap(const gui::MouseEventArgs& tap)
{
    // Matches the click against the boxes by position. The row is selected first because train
    // works on m_selection; a disabled row is selected but not trained.
    for (const Row& row : m_tab->rows)
        if (row.id() != 0 && row.box->getUnclippedOuterRect().get().isPointInRect(tap.position)) {
            select(row.id());
            if (!row.box->isEffectiveDisabled())
                train(false);
            return;
        }
}

void CAcupointLevelupDlg::train(bool asFarAsPossible)
{
    if (m_tab == &m_awakeSkills) {
        // 2 asks for as much training as possible and 1 for a single step. Nothing is checked here
        // beyond there being a selection.
        if (m_selection != 0)
            Send(skill::awake::CUpgradeAwakeSkill(m_selection, asFarAsPossible ? 2 : 1));
        return;
    }
    // Only answer 1 sends the request; 0 leads to the offer of money instead, and other answers
    // end here without a message from this panel.
    const int answer = GetRoleSkillManager()->RequestAcupointLevelUp(m_selection);
    if (answer == 0)
        offerMoney(*this);
    if (answer != 1)
        return;
    skill::CUpdateAcupoint request;
    request.acupointid = m_selection;
    request.onekey = asFarAsPossible;
    Send(request);
}
