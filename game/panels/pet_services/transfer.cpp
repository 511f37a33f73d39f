/*
 * Lets the player offer carried pets for a chance at one of the next grade, shows that chance and
 * sends the offer. The ids of the icon windows are the offer itself: the handlers change them, and
 * followPets and CalculateUpgradeColorRate draw the rest from them. HandleStart checks the offer
 * and asks, HandleConfirmStart sends it through m_result, and SetNewPet clears it when the answer
 * comes. While m_result waits, changes to the role's pets still update the units and the offer but
 * leave the target and the rate alone.
 */
#include "game/panels/pet_services/transfer.h"

#include "config/pet.h"
#include "config/rules/pets.h"
#include "game/panels/pet/kit/pet_fields.h"
#include "game/panels/pet/kit/refusals.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "gui/text/strings.h"
#include "protocol/pet.h"
#include "ui/effects/ui_effects.h"
#include "ui/kit/grey_while.h"
#include "ui/tips/tips.h"

#include <charconv>

using namespace kestal::gsp;

namespace {

constexpr int kFinestGrade = 6;
constexpr int kOfferedLevelText = 3, kGradeTexts = 1193;
constexpr int kFighterOfferedTip = 142115, kFollowerOfferedTip = 142116, kTiedOfferedTip = 142117, kNoCubTip = 143024;
constexpr int kMixedGradesTip = 143028, kFinestAlreadyTip = 143079;
constexpr int kTransferFailedTip = 143029, kTransferDoneTip = 142120;
constexpr int kTransferFailedEffect = 10177, kTransferDoneEffect = 10061;
/// By the number of pets offered, from 1.
constexpr int kTransferQuestions[] = {143025, 143026, 143027, 142118};

constexpr char kFreeUnit[] = "set:MainControl2 image:PetChooseNormal";
constexpr char kOfferedUnit[] = "set:MainControl2 image:PetChooseSelect";
constexpr char kBarredUnit[] = "set:MainControl2 image:PetChooseDisable";

/// The tip that says why the pet can't be offered; 0 when it can.
int objectionTo(const stMainPetData& pet)
{
    return firstRefusal({{pet.key == mainRole().fightpet, kFighterOfferedTip},
                         {pet.key == mainRole().showpet, kFollowerOfferedTip},
                         {pet.bLock || pet.bBind, kTiedOfferedTip},
                         {pet.kind != kBabyPet, kNoCubTip}});
}

std::string percentOf(double chance)
{
    // Six significant digits with a sign, a point and an exponent take at most 13 characters, so
    // the buffer is large enough. A chance of 0.25 gives "25%", and a third gives "33.3333%".
    char digits[16];
    const double percent = static_cast<float>(chance) * 100.0;
    return std::string(digits, std::to_chars(digits, std::end(digits), percent, std::chars_format::general, 6).ptr) +
           '%';
}

} // namespace

void CDouZhuanXingYiDlg::OnCreate()
{
    for (const auto* texts : {&m_names, &m_levels})
        for (const Child<>& text : *texts)
            text->setAlwaysOnTop(true);
    ui::greyWhile(*this, *m_start, [this] { return m_result.isWaiting() || offersNothing(); });
    CMainRoleDataManager& role = *GetMainRoleDataManager();
    // These three events run Init, which works out the chance again; the notifications for lock,
    // name and data run followPets, which does so only when a pet has dropped out of the offer.
    for (CBroadcastEvent* event : {&role.EventBattlePetStateChange, &role.EventShowPetChange, &role.EventPetNumChange})
        listen(*event, &CDouZhuanXingYiDlg::Init);
}

std::wstring CDouZhuanXingYiDlg::GetColorStr(int grade)
{
    // Grade 1 has text 1194 and grade 6 has text 1199; outside that range no text is looked up.
    return grade >= 1 && grade <= kFinestGrade ? StringText(kGradeTexts + grade) : L"";
}

void CDouZhuanXingYiDlg::Init()
{
    followPets();
    // The offered pets may leave the role before the answer arrives, and a chance worked out from
    // the rest of the offer would mislead the player.
    if (!m_result.isWaiting())
        CalculateUpgradeColorRate();
}

/// Takes out of the offer whoever may no longer be in it, and draws the units.
void CDouZhuanXingYiDlg::followPets()
{
    bool hasShrunk = false;
    // offeredKeys returns a copy, so withdrawing an icon does not disturb the loop. The key was
    // read from an icon, so iconOf finds one.
    for (const int key : offeredKeys()) {
        if (const stMainPetData* pet = carriedPet(key); !pet || objectionTo(*pet)) {
            withdraw(*iconOf(key));
            hasShrunk = true;
        }
    }
    for (int index = 0; index < kUnitCount; ++index)
        showUnit(index, GetMainRoleDataManager()->GetPetByIndex(index));
    if (hasShrunk && !m_result.isWaiting())
        CalculateUpgradeColorRate();
}

void CDouZhuanXingYiDlg::showUnit(int index, const stMainPetData* pet)
{
    gui::Window& unit = *m_units[index];
    unit.setID(pet ? pet->key : 0);
    if (!pet) {
        unit.setProperty("Image", kFreeUnit);
        ui::setText(*m_names[index], {});
        return ui::setText(*m_levels[index], {});
    }
    unit.setProperty("Image", objectionTo(*pet) ? kBarredUnit : iconOf(pet->key) ? kOfferedUnit : kFreeUnit);
    showPetName(*m_names[index], *pet);
    ui::setText(*m_levels[index], gui::fromWide(pet->GetPetNameTextColour() + std::to_wstring(pet->GetLevel()) +
                                                StringText(kOfferedLevelText)));
}

std::set<int> CDouZhuanXingYiDlg::offeredKeys() const
{
    // Free icons are left out, and the keys come in ascending order, whatever icons they sit in.
    std::set<int> keys;
    for (const Child<>& icon : m_icons)
        if (icon->getID() != 0)
            keys.insert(static_cast<int>(icon->getID()));
    return keys;
}

bool CDouZhuanXingYiDlg::offersNothing() const
{
    return std::ranges::all_of(m_icons, [](const Child<>& icon) { return icon->getID() == 0; });
}

std::optional<int> CDouZhuanXingYiDlg::commonGrade() const
{
    // Grades 3, 3 and 3 collapse to one entry and give 3; grades 3 and 4 leave two entries and
    // give none.
    std::set<int> grades;
    for (const int key : offeredKeys())
        if (const stMainPetData* pet = carriedPet(key))
            grades.insert(pet->colour);
    if (grades.size() > 1)
        return {};
    return grades.empty() ? 0 : *grades.begin();
}

gui::Window* CDouZhuanXingYiDlg::iconOf(int key) const
{
    for (const Child<>& icon : m_icons)
        if (static_cast<int>(icon->getID()) == key)
            return &*icon;
    return nullptr;
}

void CDouZhuanXingYiDlg::withdraw(gui::Window& icon)
{
    icon.setProperty("Image", "");
    icon.setID(0);
    m_question.withdraw(); // it was about another offer
}

void CDouZhuanXingYiDlg::CalculateUpgradeColorRate()
{
    const int count = static_cast<int>(offeredKeys().size());
    const std::optional<int> grade = commonGrade();
    // Mixed grades have no common target, and the finest grade has nothing above it.
    if (!grade || grade == kFinestGrade) {
        ui::setText(*m_target, {});
        return ui::setText(*m_rate, "0");
    }
    ui::setText(*m_target, gui::fromWide(rules::petNameMarkup(*grade + 1) + GetColorStr(*grade + 1)));
    // A grade without a row in the table comes back with the id kNoId and shows 0.
    const bool hasRates = pet::GetCPetDouzhuanRateTableInstance().getRecorder(*grade).id != XMLCONFIG::kNoId;
    ui::setText(*m_rate, hasRates ? percentOf(rules::colourTransferRate(*grade, count)) : "0");
}

void CDouZhuanXingYiDlg::HandleBagPetClick(int index)
{
    const stMainPetData* pet = carriedPet(static_cast<int>(m_units[index]->getID()));
    if (!pet)
        return;
    // An offered pet is taken back before objections are looked at. With all four icons taken,
    // iconOf(0) is null and a fifth pet changes nothing.
    if (gui::Window* icon = iconOf(pet->key)) {
        withdraw(*icon);
    } else if (const int tip = objectionTo(*pet)) {
        return ShowTip(tip);
    } else if (gui::Window* free = iconOf(0)) {
        free->setProperty("Image", petHeadImage(pet->baseid));
        free->setID(pet->key);
    }
    showUnit(index, pet);
    CalculateUpgradeColorRate();
}

void CDouZhuanXingYiDlg::HandleSelectedPetIconClick(const gui::MouseEventArgs& click)
{
    if (click.button != CEGUI::RightButton || click.window->getID() == 0)
        return;
    withdraw(*click.window);
    // withdraw does not touch the pet's unit, which would otherwise keep the image of an offered
    // pet.
    followPets();
    CalculateUpgradeColorRate();
}

void CDouZhuanXingYiDlg::HandleStart()
{
    const std::set<int> keys = offeredKeys();
    if (keys.empty() || m_result.isWaiting())
        return;
    const std::optional<int> grade = commonGrade();
    if (!grade || grade == kFinestGrade)
        return ShowTip(grade ? kFinestAlreadyTip : kMixedGradesTip);
    for (const int key : keys)
        if (const stMainPetData* pet = carriedPet(key); pet && isPetInUse(key))
            return ShowTip(objectionTo(*pet));
    // The offer holds one to four keys here, so the index is in range: three pets take index 2,
    // which is question 143027. While a question is open, no second one is asked.
    if (!m_question.isOpen())
        m_question = Ask(this, eConfirmDZXY, TipText(kTransferQuestions[keys.size() - 1]),
                         &CDouZhuanXingYiDlg::HandleConfirmStart);
}

void CDouZhuanXingYiDlg::HandleConfirmStart()
{
    m_result.sendWith(&pet::CDouZhuanXingYi::petkeys, offeredKeys());
}

void CDouZhuanXingYiDlg::SetNewPet(int key)
{
    // The new pet must already be among the carried ones when this runs; otherwise a success would
    // be shown as a failure.
    const stMainPetData* pet = carriedPet(key);
    for (const Child<>& icon : m_icons) {
        withdraw(*icon);
        if (!pet)
            ui::playEffect(*icon, kTransferFailedEffect);
    }
    m_result.answered();
    followPets();
    m_newPet.UpdateSelectPetIcon(nullptr);
    // Cleared before the failure returns, so that a failed transfer leaves no old name, target or
    // rate on the panel either.
    for (const auto* field : {&m_newName, &m_target, &m_rate})
        ui::setText(**field, {});
    if (!pet)
        return ShowTip(kTransferFailedTip);

    ui::playEffect(*m_effect, kTransferDoneEffect);
    showPetName(*m_newName, *pet);
    m_newPet.UpdateSelectPetIcon(pet);
    ShowTip(kTransferDoneTip);
}
