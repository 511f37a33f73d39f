/*
 * Runs a visit from the first egg to the way out. OpenDlg sets up all boxes; a click on a whole
 * egg cracks it and then asks the server, whose answer reaches SetOpenPetInfo and shows the pet.
 * Drawing a pet has no direct answer here: notePets infers it from a rise in the number of carried
 * pets. The eggs left and the wait for newly paid eggs together decide whether the dialog may
 * close.
 */
#include "game/panels/pet_services/egg_box.h"

#include "app/services/operate_state.h"
#include "app/session/send.h"
#include "config/pet.h"
#include "game/battle/battle.h"
#include "game/role/data/role_data.h"
#include "game/social/chat/chat.h"
#include "protocol/pet.h"
#include "ui/boxes/ask.h"
#include "ui/boxes/message_manager.h"
#include "ui/kit/grey_while.h"

using namespace kestal::gsp;

namespace {

constexpr int kEggsLeftTip = 143415, kChooseAnEggTip = 143416, kNoRoomForPetTip = 143417, kLeaveEggsQuestion = 143418;
constexpr int kNoEggLeftTip = 143565, kAgainQuestion = 144978;
constexpr int kMostEggsLeft = 5;

} // namespace

CZaDanDlg::CZaDanDlg() : CSingletonDialog("PetBoxDlg.layout")
{
    // Numbers run from 1 to 12, so egg 12 is m_eggs[11].
    for (int number = 1; number <= kEggCount; ++number)
        m_eggs.emplace_back(this, number, [this](ZaDanUnit& egg) { HandleMouseClickUnit(egg); });
}

void CZaDanDlg::OnCreate()
{
    m_tips.OnCreate();
    for (ZaDanUnit& egg : m_eggs)
        egg.OnCreate();
    m_draw->disable();
    ui::greyWhile(*this, *m_again, [this] { return m_newEggs.isWaiting(); });
    // The starting point from which notePets measures a rise.
    m_petCount = GetMainRoleDataManager()->GetPetNum();
    listen(GetMainRoleDataManager()->EventPetNumChange, &CZaDanDlg::notePets);
    // The marks are worked out anew at each window update, so a request that starts or ends shows
    // up without a call of its own.
    subscribe(*GetWindow(), gui::Window::EventUpdated, [this] { std::ranges::for_each(m_eggs, &ZaDanUnit::showMark); });
    hideInBattles(*this, [] { GetMessageManager()->CloseConfirmBox(eConfirmNormal, true); });
}

void CZaDanDlg::OpenDlg(int eggsLeft, const std::map<int, pet::PetEgg::EggPet>& opened, int island)
{
    // The new set has come, so the wait that greys the button for another round is over.
    m_newEggs.answered();
    m_eggsLeft = eggsLeft;
    UpdataLeftOpenTimes();
    for (ZaDanUnit& egg : m_eggs) {
        egg.Reset();
        // Eggs missing from the map stay whole, as Reset has just left them.
        if (const auto found = opened.find(egg.number()); found != opened.end())
            egg.SetUnitInfo(found->second.tips, found->second.drawn == 1);
    }
    m_skills.clear();
    m_island = island;
    // Drops the selection of the former set, and with it the pet shown in the tips.
    select(nullptr);
    m_draw->disable();
}

void CZaDanDlg::UpdataLeftOpenTimes()
{
    // There are pictures for 0 to 5 only; any other count leaves the last one standing.
    if (m_eggsLeft >= 0 && m_eggsLeft <= kMostEggsLeft)
        m_number->setProperty("Image", "set:MainControl1 image:" + std::to_string(m_eggsLeft));
}

void CZaDanDlg::select(ZaDanUnit* egg)
{
    // The old box is dimmed before the new one is lit, so clicking the same egg twice leaves it
    // lit.
    if (ZaDanUnit* previous = std::exchange(m_selected, egg))
        previous->SetSelectedState(false);
    m_tips.initPetProperty();
    if (!egg)
        return;
    egg->SetSelectedState(true);
    if (!egg->pet())
        return;
    // Refreshed skills take precedence; null tells the tips that there are none for this egg.
    const auto refreshed = std::ranges::find(m_skills, egg->number(), &pet::RefreshEggPetSkill::index);
    m_tips.ShowPetTips(*egg->pet(), refreshed == m_skills.end() ? nullptr : &refreshed->skills);
}

void CZaDanDlg::HandleMouseClickUnit(ZaDanUnit& egg)
{
    // Checked before the eggs left, so opened pets can still be looked at when no more eggs may be
    // broken.
    if (egg.pet())
        return OnClickPetUnit(egg);
    if (m_eggsLeft <= 0)
        return ShowTip(kNoEggLeftTip);
    select(&egg);
    // The request waits for the shell to burst. The callback keeps the number rather than the egg.
    egg.crack(callback([number = egg.number()] { sendWith(&pet::PetEgg::CBreakOpenPetEgg::pos, number); }));
}

void CZaDanDlg::OnClickPetUnit(ZaDanUnit& egg)
{
    select(&egg);
    m_draw->enable();
    egg.endGlow();
}

void CZaDanDlg::SetOpenPetInfo(int number, const ZaDanUnit::Tips& pet)
{
    // The number becomes an index below, so 0 and 13 are dropped here.
    if (number < 1 || number > kEggCount)
        return;
    --m_eggsLeft;
    UpdataLeftOpenTimes();
    GetGameOperateState()->ResetCursor();
    ZaDanUnit& egg = m_eggs[number - 1];
    egg.SetUnitInfo(pet, false);
    // This also ends any glow on the egg, so startGlow has to come after it.
    OnClickPetUnit(egg);
    egg.startGlow();
}

void CZaDanDlg::RefreshSkills(EggSkills skills)
{
    m_skills = std::move(skills);
    // Only the selected pet's tips change now; the others get their entry from select when they
    // are clicked.
    for (const pet::RefreshEggPetSkill& entry : m_skills)
        if (m_selected && m_selected->pet() && entry.index == m_selected->number())
            m_tips.RefreshSkill(entry.skills);
}

void CZaDanDlg::RequestSelectPet()
{
    if (!m_selected || !m_selected->pet())
        return ShowTip(kChooseAnEggTip);
    if (m_selected->isDrawn() || m_selected->isBeingDrawn())
        return;
    const CMainRoleDataManager& role = *GetMainRoleDataManager();
    // Pets asked for but not yet here take up room too: with 6 carried, 2 under way and a capacity
    // of 8, a third request is refused.
    const auto underWay = std::ranges::count_if(m_eggs, &ZaDanUnit::isBeingDrawn);
    if (role.GetPetNum() + underWay >= role.GetPetCapacity())
        return ShowTip(kNoRoomForPetTip);
    m_selected->draw();
}

void CZaDanDlg::notePets()
{
    const int count = GetMainRoleDataManager()->GetPetNum();
    const auto first = std::ranges::find_if(m_eggs, &ZaDanUnit::isBeingDrawn);
    // The exchange stands first so that the count is stored on every call, even when pets leave or
    // no egg is waiting. Going from 3 to 4 marks the lowest-numbered waiting egg as drawn; going
    // from 4 to 3 marks none.
    if (std::exchange(m_petCount, count) < count && first != m_eggs.end())
        first->noteDrawn();
}

void CZaDanDlg::HandleDeductAllSkillBtnClicked()
{
    Send(pet::CDeductAllSkill());
}

void CZaDanDlg::HandleAgainBtnClicked()
{
    const auto& island = pet::GetCPetIsLandConfigTableInstance().getRecorder(m_island);
    // The price is fixed when the question is put, and the wait for new eggs keeps the dialog from
    // closing once they are paid for.
    if (m_island != 0 && island.id != XMLCONFIG::kNoId)
        Ask(this, eConfirmNormal, TipText(kAgainQuestion, {island.money}), [this, price = island.money] {
            pet::CEnterPetIsland request;
            request.islandid = m_island;
            request.flag = 1; // for new eggs
            GetMainRoleDataManager()->spend(price, m_newEggs, request);
        });
}

void CZaDanDlg::HandleCloseBtnClick()
{
    // With eggs still to break, CloseZadan only shows its tip and stays open. The question is kept
    // for the case where no egg is left but some pets haven't been drawn.
    if (mayBreakEggs() || IsAllDrew())
        CloseZadan();
    else
        Ask(this, eConfirmNormal, TipText(kLeaveEggsQuestion), &CZaDanDlg::CloseZadan);
}

void CZaDanDlg::CloseZadan()
{
    if (mayBreakEggs()) // perhaps only since the question
        return ChatTip(kEggsLeftTip);
    Send(pet::PetEgg::CQuitPetegg());
    OnClose();
}
