/*
 * Shows one carried pet with its skills, lets the player pick a book and mark skills for the
 * talismans, and asks before it sends the request to learn. The dialog keeps the pet's key, not a
 * pointer, and looks the pet up afresh at each use, so one that has left shows as none. A change
 * of pet or of its skills goes through the same refresh, which redraws the skill boxes, clears the
 * marks and sets the progress bar. Books and talismans are kept by two members, which are told
 * when the bag changes.
 */
#include "game/panels/pet/skills/skill_dialog.h"

#include "app/session/send.h"
#include "config/item.h"
#include "config/rules/pets.h"
#include "game/panels/pet/kit/refusals.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/ui/cells/skill_box_control.h"
#include "game/ui/tooltips/pet_tips.h"
#include "gui/text/strings.h"
#include "gui/widgets/editbox.h"
#include "protocol/pet.h"
#include "ui/boxes/ask.h"
#include "ui/effects/ui_effects.h"
#include "ui/kit/bars.h"
#include "ui/tips/tips.h"

namespace {

constexpr PetKindStrings kKindStrings{2153, 2154, 2155};
constexpr int kChangedLockText = 2152, kLockedText = 2156, kLevelUnitText = 2157;
constexpr int kNoTalismanTip = 144731, kMarkSkillsTip = 144732, kLowTalismanFirstTip = 144733;
constexpr int kReallyStudyTip = 140496;
constexpr int kLearnedEffect = 10176;

} // namespace

void CPetSkillDlg::OnCreate()
{
    m_chooser->setReadOnly(true);
    m_model->disable();
    m_model->setMousePassThroughEnabled(false);
    m_talismans.setUp();
    m_books.setUp(GetLayoutFileName());
    listen(GetMainRoleDataManager()->EventPetNumChange, &CPetSkillDlg::InitPetList);
    listen(GetMainRoleDataManager()->EventPetSkillChange, &CPetSkillDlg::followSkills);
    // Comes last, as it fills the chooser and the book list, which need the set-up above.
    SetNpcID(0);
}

void CPetSkillDlg::SetNpcID(int64_t)
{
    m_petKey = 0;
    InitPetList();
    m_books.InitBookList(0);
}

void CPetSkillDlg::InitPetList()
{
    m_chooser->resetList();
    const auto& pets = GetMainRoleDataManager()->GetPets();
    // Keeps the shown pet while the role still has it; else takes the first, or 0 when there are
    // no pets.
    if (!carriedPet(m_petKey))
        m_petKey = pets.empty() ? 0 : pets.front().key;
    for (const stMainPetData& pet : pets) {
        CEGUI::ListboxItem* row = newPetListItem(pet);
        m_chooser->addItem(row);
        if (pet.key == m_petKey)
            m_chooser->setItemSelectState(row, true);
    }
    UpdataData();
}

void CPetSkillDlg::HandleSelectedPet()
{
    const CEGUI::ListboxItem* row = m_chooser->getSelectedItem();
    // Without a selected row the key stays. The exchange stores the new key and compares the old
    // one with it: picking the same pet again only restores the name, which the chooser has
    // overwritten, and so leaves the marks alone.
    if (const int key = row ? static_cast<int>(row->getID()) : m_petKey; std::exchange(m_petKey, key) != key)
        UpdataData();
    else
        showChosenName();
}

// The chooser copies its row's text, which is mark-up, into a line that shows none.
void CPetSkillDlg::showChosenName()
{
    const stMainPetData* pet = carriedPet(m_petKey);
    std::wstring name;
    for (const wchar_t letter : pet ? pet->name : L"") {
        name += letter;
        if (letter == L'[')
            name += L'\u200B'; // has no width, and keeps the edit box from dropping what looks like a tag
    }
    m_chooser->setText(gui::fromWide(name));
    if (auto* line = dynamic_cast<gui::Editbox*>(m_chooser->getEditbox()); line && pet)
        line->SetNormalColourRect(rules::petNameColours(pet->colour).name);
}

void CPetSkillDlg::UpdataData()
{
    showPet();
    UpdataSkill();
}

void CPetSkillDlg::showPet()
{
    const stMainPetData* pet = carriedPet(m_petKey);
    m_model.UpdateSelectPetIcon(pet);
    showChosenName();
    if (pet) {
        showPetKind(*m_kind, *pet, kKindStrings);
        showPetLock(*m_lock, *pet, kLockedText);
        showPetLevel(*m_level, *pet, kLevelUnitText);
    } else {
        for (const auto* field : {&m_kind, &m_lock, &m_level})
            ui::setText(**field, {});
    }
}

/// The talismans' marks stay while the skills do.
void CPetSkillDlg::followPet(int petKey)
{
    GetMainRoleDataManager()->ChangePetNameInListBox(petKey, *m_chooser->getDropList());
    if (petKey != m_petKey)
        return;
    showPet();
    const auto shownSkills = [this] {
        std::vector<int> skills;
        for (const auto& box : m_skills)
            skills.push_back(box->GetSkillID());
        return skills;
    };
    // Taken before the boxes are redrawn, so that the two lists tell whether the skills differ. A
    // new name or level alone then leaves the player's marks in place.
    const std::vector<int> before = shownSkills();
    showPetSkills(m_skills, carriedPet(petKey));
    if (shownSkills() != before)
        UpdataSkill();
}

void CPetSkillDlg::OnPetLockStateChangeNotify(const int& key)
{
    if (const stMainPetData* pet = carriedPet(key); pet && key == m_petKey)
        showPetLock(*m_lock, *pet, kChangedLockText);
}

void CPetSkillDlg::UpdataSkill()
{
    CPetSkillTipsDlg::OnExit();
    showPetSkills(m_skills, carriedPet(m_petKey));
    m_talismans.clearMarks();
    RefreshSelectPetProgerss();
}

void CPetSkillDlg::followSkills(int petKey)
{
    // An event for another pet is ignored. -1 stands for no new skill: the boxes are refreshed,
    // but no effect plays.
    if (const stMainPetData* pet = petKey == m_petKey ? carriedPet(petKey) : nullptr)
        RefreshPetSkill(petKey, boxOfNewSkill(m_skills, *pet).value_or(-1));
}

void CPetSkillDlg::RefreshPetSkill(int petKey, int boxIndex)
{
    if (petKey != m_petKey)
        return;
    // Goes first, so that the effect plays over a box that already shows the new skill.
    UpdataSkill();
    if (boxIndex >= 0 && boxIndex < m_skills.size())
        ui::playEffect(*m_skills[boxIndex], kLearnedEffect);
}

void CPetSkillDlg::RefreshPetProgerss(const std::map<int, int>& progress)
{
    // Merges, so pets that the message leaves out keep their earlier progress.
    for (const auto& [key, value] : progress)
        m_progress[key] = value;
    RefreshSelectPetProgerss();
}

void CPetSkillDlg::RefreshSelectPetProgerss()
{
    const stMainPetData* pet = carriedPet(m_petKey);
    const auto& steps = kestal::gsp::item::GetCPetSkillSuccessConfigTableInstance();
    // The target depends on how many skills the pet has: one with three skills reads record 3. No
    // pet, or a target of 0, leaves the bar empty.
    if (const int needed = pet ? steps.getRecorder(static_cast<int>(pet->skills.size())).progress : 0; needed > 0)
        return ui::setBar(*m_progressBar, valueOr(m_progress, m_petKey), needed);
    m_progressBar->setProgress(0);
    ui::setText(*m_progressBar, {});
}

void CPetSkillDlg::updateStudyButton()
{
    m_study->setEnabled(m_books.chosen() != 0 && carriedPet(m_petKey));
}

void CPetSkillDlg::OnItemNumChangeNotify(const ItemIDParameter& item)
{
    if (item.bag != BagTypes::BAG)
        return;
    // The chosen book is passed back in below, so it stays chosen while the bag still has it; once
    // it is gone, the list returns to its first page.
    if (PetTalismans::gradeOf(item.baseid))
        m_talismans.followBag();
    else if (PetSkillBooks::isBook(item.baseid))
        m_books.InitBookList(m_books.chosen());
}

void CPetSkillDlg::InputRenZhengFu(int itemKey)
{
    CRoleItem* item = bagItem(itemKey);
    if (const auto grade = PetTalismans::gradeOf(item ? item->GetBaseID() : 0))
        m_talismans.place(*grade, item, false);
}

void CPetSkillDlg::HandleSelectSkill(const gui::MouseEventArgs& press)
{
    m_talismans.mark(static_cast<const gui::SkillBox&>(*press.window));
    showSkillTips(press);
}

void CPetSkillDlg::HandleStudySkill()
{
    const stMainPetData* pet = carriedPet(m_petKey);
    if (pet && pet->bLock)
        return ShowTip(kUnlockPetFirstTip);
    const CRoleItem* book = bagItem(m_books.chosen());
    if (!pet || !book)
        return;

    // Adds up two truth values, giving 0, 1 or 2. Only the last branch below leads to a request: a
    // high talisman alone is turned down, and with two placed, a single mark is too few, as 1 < 2.
    const int placed = m_talismans.has(PetTalismans::kLow) + m_talismans.has(PetTalismans::kHigh);
    if (placed == 0) {
        Ask(this, eConfirmPetSkillBook, TipText(kNoTalismanTip), [] {}, {.id = book->GetKey()});
    } else if (!m_talismans.has(PetTalismans::kLow)) {
        ShowTip(kLowTalismanFirstTip);
    } else if (m_talismans.markCount() < placed) {
        ShowTip(kMarkSkillsTip);
    } else {
        // Holds keys, not pointers, since the bag and the pets may change while the question is
        // open; both are looked up again before sending.
        const auto study = [petKey = m_petKey, bookKey = book->GetKey()] {
            if (carriedPet(petKey) && bagItem(bookKey))
                Send(kestal::gsp::pet::CPetLearnSkillByBook(petKey, bookKey));
        };
        Ask(this, eConfirmPetSkillBook, TipText(kReallyStudyTip, {pet->name, book->GetName()}), study,
            {.id = book->GetKey()});
    }
}
