/*
 * Puts talismans into two cells, one for each grade, and moves two markers over the skills to be
 * guarded. A placed item stays in the bag and is only shown grey, so taking it out by a tap or the
 * end of the object lifts the grey again. The key kept for a cell says whether it is filled, and a
 * marker's id says which skill it stands on.
 */
#include "game/panels/pet/skills/talismans.h"

#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/ui/cells/float_item_dialog.h"
#include "game/ui/cells/item_view.h"

namespace {

constexpr int kTalismanItems[] = {31254, 31255};
/// The id of a marker that marks nothing.
constexpr unsigned kNoSkill = 12;

void setGrey(int itemKey, bool isGrey)
{
    if (CRoleItem* item = bagItem(itemKey))
        item->SetAshy(isGrey);
}

void setMarker(gui::Window& marker, int skillId)
{
    marker.setID(skillId > 0 ? skillId : kNoSkill);
    marker.setVisible(skillId > 0);
}

} // namespace

PetTalismans::PetTalismans(ui::WindowOwner* owner)
    : m_cells(owner, "PetSkill/guard", 1, gui::ItemCell::EventCellClick,
              [this](int grade) { HandleClickedCell(grade); }),
      m_markers(owner, "PetSkill/SkillBack/Select", 1)
{
}

PetTalismans::~PetTalismans()
{
    for (const int key : m_keys)
        setGrey(key, false);
}

void PetTalismans::setUp()
{
    for (const auto& marker : m_markers) {
        marker->disable();
        marker->setMousePassThroughEnabled(true);
    }
    // A free marker is known by its own id, not by being hidden, so the markers need that id
    // before they are first counted.
    clearMarks();
}

std::optional<PetTalismans::Grade> PetTalismans::gradeOf(int baseId)
{
    for (const Grade grade : {kLow, kHigh})
        if (baseId == kTalismanItems[grade])
            return grade;
    return {};
}

void PetTalismans::place(Grade grade, CRoleItem* item, bool isDragged)
{
    // Only an empty cell looks in the bag, so a call without an item changes nothing in a filled
    // one.
    if (!item && !has(grade))
        item = GetRoleItemManager()->GetItemByBaseID(kTalismanItems[grade]);
    if (!item || gradeOf(item->GetBaseID()) != grade)
        return;
    if (!has(grade)) {
        ItemView::show(*m_cells[grade], *item, ItemView::Tap::doesNothing); // besides taking it out
        m_cells[grade]->setID(m_keys[grade] = item->GetKey());
        item->SetAshy(true);
    } else if (isDragged) {
        // The cell is taken, so the carried item isn't placed and gets its normal look back.
        item->SetAshy(false);
    }
    if (isDragged)
        CFloatItemDlg::ResetCell();
}

/// A tap puts in what the finger carries, else the bag's first, or takes out what is there.
void PetTalismans::HandleClickedCell(int cell)
{
    const auto grade = static_cast<Grade>(cell);
    CRoleItem* carried = CFloatItemDlg::GetUserData();
    if (has(grade) && !carried)
        takeOut(grade);
    else
        place(grade, carried, carried != nullptr);
}

void PetTalismans::takeOut(Grade grade)
{
    // The key is cleared first, so that the test below sees this cell as empty. A talisman left in
    // the other cell keeps the marks.
    setGrey(std::exchange(m_keys[grade], 0), false);
    m_cells[grade]->Clear();
    m_cells[grade]->setID(0);
    if (!has(kLow) && !has(kHigh))
        clearMarks();
}

void PetTalismans::followBag()
{
    for (const Grade grade : {kLow, kHigh})
        if (!bagItem(m_keys[grade]))
            takeOut(grade);
}

void PetTalismans::mark(const gui::SkillBox& box)
{
    if (!has(kLow) && !has(kHigh))
        return;
    const bool guardsTwo = has(kLow) && has(kHigh);
    if (guardsTwo && !isFree(0) && static_cast<int>(m_markers[0]->getID()) == box.GetSkillID())
        return;
    // With two talismans the first marker is set once and later taps move the second: taps on
    // skills 5, 7 and 9 leave marks on 5 and 9. With one, the first marker moves each time, or the
    // second if it alone is in use.
    const bool takesSecond = guardsTwo ? !isFree(0) : isFree(0) && !isFree(1);
    gui::Window& marker = *m_markers[takesSecond];
    setMarker(marker, box.GetSkillID());
    ui::moveTo(marker, box.getPixelPosition());
}

void PetTalismans::clearMarks()
{
    for (const auto& marker : m_markers)
        setMarker(*marker, 0);
}

bool PetTalismans::isFree(int marker) const
{
    return m_markers[marker]->getID() == kNoSkill;
}
