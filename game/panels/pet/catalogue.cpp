/*
 * Lists the kinds of pets that are marked for showing, spreads them over pages of cells and shows
 * the details of the selected one. OpenDialog builds m_kinds, selects a cell and then resets the
 * pager, whose callback UpdatePagePet fills the cells and the details. A click on a cell changes
 * only the selection and the details. Each cell window carries the id of its kind, or 0 when it is
 * empty.
 */
#include "game/panels/pet/catalogue.h"

#include "config/pet.h"
#include "game/panels/pet/kit/pet_fields.h"
#include "gui/text/strings.h"

namespace {

constexpr int kFirstListedKind = 500001, kLastListedKind = 500099;

/// By the level at which they fight, then by id.
std::vector<int> listedKinds()
{
    std::vector<int> kinds;
    for (int id = kFirstListedKind; id <= kLastListedKind; ++id)
        if (const auto* kind = petKindOf(id); kind && kind->whethershow != 0)
            kinds.push_back(id);
    // Only ids that passed the null test above are in the list, so the projection can follow the
    // pointer unchecked. Level 20 with id 500007 comes before level 30 with id 500002.
    std::ranges::sort(kinds, {}, [](int id) { return std::pair(petKindOf(id)->uselevel, id); });
    return kinds;
}

} // namespace

void CPetIllustration::OnCreate()
{
    // The heads lie over the cells and let the mouse through, since it is the cells that handle
    // the click.
    for (const auto& head : m_heads)
        head->setMousePassThroughEnabled(true);
}

bool CPetIllustration::Toggle(int kindId)
{
    const bool opens = !GetSingleton();
    if (opens)
        GetSingletonDialog()->OpenDialog(kindId);
    else
        OnExit();
    return opens;
}

void CPetIllustration::OpenDialog(int kindId)
{
    m_kinds = listedKinds();
    // An unlisted kind yields the size of the list, one past the last entry. With 20 kinds that is
    // cell 20 % 15 = 5, which is empty on the second page, so UpdatePagePet falls back to cell 0.
    const int entry = kindId > 0 ? static_cast<int>(std::ranges::find(m_kinds, kindId) - m_kinds.begin()) : 0;
    select(entry % kCellCount);
    m_pager.reset(static_cast<int>(m_kinds.size()), entry);
}

void CPetIllustration::UpdatePagePet()
{
    for (int cell = 0; cell < kCellCount; ++cell) {
        const auto entry = m_pager.entryAt(cell);
        const int kindId = entry ? m_kinds[*entry] : 0;
        m_cells[cell]->setID(kindId);
        m_heads[cell]->setProperty("Image", petHeadImage(kindId));
    }
    // A last page that isn't full may have nothing in the cell selected on the page before.
    if (!m_pager.entryAt(m_selectedCell))
        select(0);
    SetSelectedPetInfo(m_cells[m_selectedCell]->getID());
}

void CPetIllustration::OnMouseClickPetIcon(int cell)
{
    if (const auto entry = m_pager.entryAt(cell); entry && cell != m_selectedCell) {
        select(cell);
        SetSelectedPetInfo(m_kinds[*entry]);
    }
}

void CPetIllustration::select(int cell)
{
    // The old cell gets its normal frame before the new one is highlighted, so selecting the same
    // cell again leaves it highlighted.
    m_cells[std::exchange(m_selectedCell, cell)]->setProperty("Image", "set:MainControl3 image:LuckyWheelNormalBox");
    m_cells[cell]->setProperty("Image", "set:MainControl3 image:LuckyWheelMiddleBox");
}

void CPetIllustration::SetSelectedPetInfo(int kindId)
{
    // An empty cell's 0 or another unknown id leaves the previous details standing.
    const auto* kind = petKindOf(kindId);
    if (!kind)
        return;
    m_model.ShowModel(kind->modelid);
    ui::setText(*m_name, gui::fromWide(kind->name));
    ui::setText(*m_growth, gui::fromWide(kind->chengzhangleixing));

    // A wild one may turn out a tenth worse or better.
    const int spread = kind->kind == kWildPet ? 1 : 0;
    int64_t total = 0;
    for (int index = 0; const auto [least, most] : aptitudeRangesOf(*kind)) {
        showNumber(*m_least[index], int64_t{least} * (10 - spread) / 10);
        showNumber(*m_most[index++], most);
        total += least;
    }
    showNumber(*m_leastTotal, total * (10 - spread) / 10);
    showNumber(*m_mostTotal, total * (10 + spread) / 10);

    // Boxes beyond the kind's skills are cleared, or those of the kind shown before would stay.
    for (int index = 0; index < m_skills.size(); ++index) {
        if (index < std::ssize(kind->skillid))
            CSkillBoxControl::SetSkillInfo(&*m_skills[index], kind->skillid[index]);
        else
            CSkillBoxControl::ClearSkillInfo(&*m_skills[index]);
    }
}
