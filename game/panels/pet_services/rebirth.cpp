/*
 * Shows the chosen pet and the pill that it needs, and uses that pill after a short progress bar.
 * The list sets the page's key, from which each refresh looks the pet up again, since it may have
 * left in the meantime. The result of a rebirth isn't awaited: it arrives as a change of pet data,
 * which redraws the page and plays the effect.
 */
#include "game/panels/pet_services/rebirth.h"

#include "config/pet.h"
#include "game/panels/pet/kit/refusals.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "game/ui/cells/item_view.h"
#include "game/ui/timed_bar/timed_bar.h"
#include "game/ui/tooltips/pet_tips.h"
#include "gui/text/strings.h"
#include "ui/boxes/message_manager.h"
#include "ui/effects/ui_effects.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kLastLevelOfPlainPill = 94;
constexpr int kHighPillText = 2134, kPlainPillText = 2135, kRebornLevelText = 2142, kRebirthCaption = 2144;
constexpr PetKindStrings kRebornKindTexts{.baby = 2138, .other = 2139, .bound = 2140, .beforeBound = L""};
constexpr int kStandStillTip = 144355, kRestItFirstTip = 142199, kCallItBackFirstTip = 142200;
constexpr int kRebirthEffect = 10243;
constexpr float kRebirthSeconds = 2;
constexpr int kRebirthBar = 1;

// The kind's use level decides, not the pet's own level: 94 still takes the plain pill, 95 the
// high one. Without a pet or a known kind the answer is the plain pill.
bool needsHighPill(const stMainPetData* pet)
{
    const auto* kind = pet ? petKindOf(pet->baseid) : nullptr;
    return kind && kind->uselevel > kLastLevelOfPlainPill;
}

// A pet that is fighting, on show or locked can't be reborn; each case has its own tip.
bool refusesRebirth(const stMainPetData& pet)
{
    return refuses({{pet.key == mainRole().fightpet, kRestItFirstTip},
                    {pet.key == mainRole().showpet, kCallItBackFirstTip},
                    {pet.bLock, kUnlockPetFirstTip}});
}

// Runs when the bar has filled, so the pet, the pill and the refusals are all looked up again:
// during those two seconds the pet may have left, been locked or been sent to fight.
void givePill(int petKey)
{
    const stMainPetData* pet = carriedPet(petKey);
    CRoleItem* pill = pet ? bagItem(GetRoleItemManager()->GetSelectedHuanTongDan(needsHighPill(pet))) : nullptr;
    if (pill && !refusesRebirth(*pet))
        GetRoleItemManager()->UseItem(pill, kestal::gsp::item::IDType::PET, petKey);
}

} // namespace

void CPetReturnDlg::OnCreate()
{
    listen(GetMainRoleDataManager()->EventPetNumChange, [this] { m_list.follow(); });
    listen(GetMainRoleDataManager()->EventPetSkillChange, [this](int key) {
        if (key == m_key)
            UpdataData();
    });
    m_model->disable();
    m_model->setAlwaysOnTop(false);
    // Comes before the list is filled, so that a role without pets sees empty fields and a
    // disabled button.
    ClearPetData();
    m_list.fill();
    // Also needed when there are no pets, as no choice would then show the pill and its count.
    UpdataHuanTongDanNum();
}

void CPetReturnDlg::OnClose()
{
    GetMessageManager()->CloseConfirmBox(eDrawPetStar, false);
    TabPage::OnClose();
}

void CPetReturnDlg::HandleSelectedPet()
{
    if (const stMainPetData* pet = m_list.chosen()) {
        m_key = pet->key;
        UpdataData();
    }
}

void CPetReturnDlg::UpdataData()
{
    const stMainPetData* pet = carriedPet(m_key);
    if (!pet)
        return;
    showPetName(*m_name, *pet);
    showPetKind(*m_kind, *pet, kRebornKindTexts);
    if (petKindOf(pet->baseid)) {
        showPetLevel(*m_level, *pet, kRebornLevelText);
        m_aptitudes.show(pet);
        showNumber(*m_rootBone, pet->GetValue(AttrType::PET_GENGU));
        showNumber(*m_score, CMainRoleDataManager::GetPetGrade(*pet));
    }
    m_model.UpdateSelectPetIcon(pet);
    showPetSkills(m_skills, pet);
    // The pet decides which pill is shown, so the pill is refreshed with it.
    UpdataHuanTongDanNum();
}

void CPetReturnDlg::ClearPetData()
{
    for (const auto* field : {&m_name, &m_kind, &m_level, &m_rootBone, &m_score})
        ui::setText(**field, {});
    m_aptitudes.show(nullptr);
    m_model.UpdateSelectPetIcon(nullptr);
    showPetSkills(m_skills, nullptr);
    m_rebirth->disable();
}

void CPetReturnDlg::UpdataHuanTongDanNum()
{
    const stMainPetData* pet = carriedPet(m_key);
    const bool isHigh = needsHighPill(pet);
    const int pill = isHigh ? kHighRebirthPill : kRebirthPill;
    // Locked pills don't count, so a player who has only those sees 0 and can't press the button.
    const int count = GetRoleItemManager()->GetNotLockItemTotalNumByBaseID(pill);
    ui::setText(*m_pillName, gui::fromWide(StringText(isHigh ? kHighPillText : kPlainPillText)));
    ItemView::show(*m_pill, pill);
    m_pill->SetTextUnitText(std::to_string(count), gui::ItemCell::BottomRight);
    // Takes both a pill and a pet; ClearPetData disables the button, and this is the one place
    // that enables it again.
    m_rebirth->setEnabled(count > 0 && pet);
}

void CPetReturnDlg::HandleHuanTong()
{
    if (GetMainCharacter()->IsMoving())
        return ShowTip(kStandStillTip);
    const stMainPetData* pet = carriedPet(m_key);
    if (!pet || refusesRebirth(*pet))
        return;
    // The pet is settled now: looking at another while the bar fills mustn't cost that one its levels.
    CReadTimeProgressBarDlg::GetSingletonDialogAndShowIt()->StartWithEndAction(
        StringText(kRebirthCaption), kRebirthSeconds, *this, [key = m_key](int) { givePill(key); }, kRebirthBar);
}

void CPetReturnDlg::OnItemNumChangeNotify(const ItemIDParameter& item)
{
    // Either pill triggers a refresh, which then counts only the one that the shown pet needs.
    if (item.baseid == kRebirthPill || item.baseid == kHighRebirthPill)
        UpdataHuanTongDanNum();
}

void CPetReturnDlg::OnPetNameChangeNotify(const int& key)
{
    m_list.rewrite(key);
    // Another pet's new name changes its row in the list and nothing else.
    if (const stMainPetData* pet = carriedPet(key); pet && key == m_key)
        showPetName(*m_name, *pet);
}

void CPetReturnDlg::OnPetDataChangeNotify(const int& key)
{
    // The row is rewritten for any pet, but the fields and the effect follow only the one shown.
    m_list.rewrite(key);
    if (key != m_key)
        return;
    UpdataData();
    ui::playEffect(*m_effect, kRebirthEffect);
    // An open skill tip may describe a skill that the pet no longer has.
    if (CPetSkillTipsDlg* tips = CPetSkillTipsDlg::GetSingleton(); tips && tips->IsVisible())
        tips->SetVisible(false);
}

void CPetReturnDlg::OnRemovePetNotify(const int& key)
{
    if (key != m_key)
        return;
    // The key is cleared first, so that the pill refresh below finds no pet, falls back to the
    // plain pill and leaves the button disabled.
    m_key = 0;
    ClearPetData();
    UpdataHuanTongDanNum();
}
