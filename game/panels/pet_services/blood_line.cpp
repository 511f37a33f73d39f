/*
 * Shows the chosen pet of its list, with grade, aptitudes and star texts, and uses a blood essence
 * on that pet. Choosing a row, or a change in the number of pets, reloads the page, or blanks it
 * when none is chosen. Feeding itself redraws nothing: the page follows when the bag and the pet
 * report their change.
 */
#include "game/panels/pet_services/blood_line.h"

#include "game/npc/shop/quick_buy.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/ui/cells/item_view.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kNoNextStarText = 510, kFedLevelText = 2125, kStarsFullText = 2484;

} // namespace

void CPetXuemaiDlg::OnCreate()
{
    listen(GetMainRoleDataManager()->EventPetNumChange, [this] {
        // The list comes first, since the next call asks it which pet is chosen.
        m_list.follow();
        HandleSelectedPet();
    });
    ClearPetData();
    LoadData();
}

void CPetXuemaiDlg::LoadData()
{
    m_list.fill();
    showEssence();
}

void CPetXuemaiDlg::HandleSelectedPet()
{
    const stMainPetData* pet = m_list.chosen();
    pet ? LoadPetData(*pet) : ClearPetData();
}

void CPetXuemaiDlg::ClearPetData()
{
    m_boundMark->hide();
    for (const auto* field : {&m_level, &m_score})
        ui::setText(**field, {});
    m_model.UpdateSelectPetIcon(nullptr);
    m_aptitudes.show(nullptr);
}

void CPetXuemaiDlg::LoadPetData(const stMainPetData& pet)
{
    m_boundMark->setVisible(pet.bBind);
    showPetLevel(*m_level, pet, kFedLevelText);
    m_model.UpdateSelectPetIcon(&pet);
    showStars();
    showNumber(*m_score, CMainRoleDataManager::GetPetGrade(pet));
    m_aptitudes.show(&pet);
}

/// No blood line lights a star (see `PetStar`), so every pet has all that it can have.
void CPetXuemaiDlg::showStars()
{
    ui::setText(*m_stars, "0");
    ui::setText(*m_rate, "0%");
    ui::setText(*m_progress, gui::fromWide(StringText(kStarsFullText)));
    for (const auto* next : {&m_nextStars, &m_nextRate})
        ui::setText(**next, gui::fromWide(StringText(kNoNextStarText)));
}

void CPetXuemaiDlg::showEssence()
{
    ItemView::show(*m_essence, kBloodEssence);
    m_essence->SetTextUnitText(std::to_string(bagItemCount(kBloodEssence)), gui::ItemCell::BottomRight);
}

void CPetXuemaiDlg::HandleFeedBtnClick()
{
    // Checked before the pet, so an empty stock leads to the offer even when no pet is chosen.
    if (bagItemCount(kBloodEssence) == 0)
        return CGreenChannel::Offer(kBloodEssence, this);
    CRoleItemManager& items = *GetRoleItemManager();
    if (const stMainPetData* pet = m_list.chosen())
        items.UseItem(items.GetItemByBaseID(kBloodEssence, true), kestal::gsp::item::IDType::PET, pet->key);
}

void CPetXuemaiDlg::OnItemNumChangeNotify(const ItemIDParameter& item)
{
    if (item.baseid == kBloodEssence)
        showEssence();
}

void CPetXuemaiDlg::OnPetDataChangeNotify(const int& key)
{
    // The row is rewritten whichever pet has changed, but the page is reloaded only for the chosen
    // one.
    m_list.rewrite(key);
    if (const stMainPetData* pet = m_list.chosen(); pet && pet->key == key)
        LoadPetData(*pet);
}
