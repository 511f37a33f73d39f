/*
 * Turns a pet's data into the texts, bars, list rows and skill boxes that several panels share.
 * The functions keep nothing between calls; PetAptitudeRows holds just its windows. Whatever
 * depends on the kind goes through petKindOf and has to handle its null. A panel that wants to
 * point out a new skill must call boxOfNewSkill before showPetSkills, as it compares the pet with
 * what the boxes still show.
 */
#include "game/panels/pet/kit/pet_fields.h"

#include "app/frame/application.h"
#include "config/pet.h"
#include "config/rules/pets.h"
#include "game/role/data/main_character_data.h"
#include "game/role/role.h"
#include "game/ui/cells/skill_box_control.h"
#include "game/ui/icons/icon_manager.h"
#include "gui/text/strings.h"
#include "ui/kit/bars.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

// Put in the box of a skill whose time is over, in place of the skill's own id.
constexpr int kRunOutSkill = 200534;
// PetAptitudeRows pairs these by index with its rows and with aptitudeRangesOf, so all three must
// keep the same order.
constexpr int kAptitudes[] = {AttrType::PET_ATTACK_APT, AttrType::PET_DEFEND_APT, AttrType::PET_PHYFORCE_APT,
                              AttrType::PET_MAGIC_APT, AttrType::PET_SPEED_APT};

} // namespace

const pet::CPetAttr* petKindOf(int baseId)
{
    // A row that carries kNoId counts as no row. Otherwise the result points into the table, so
    // callers mustn't delete it.
    const pet::CPetAttr& row = pet::GetCPetAttrTableInstance().getRecorder(baseId);
    return row.id == XMLCONFIG::kNoId ? nullptr : &row;
}

gui::String petHeadImage(int baseId)
{
    const pet::CPetAttr* kind = petKindOf(baseId);
    if (!kind)
        return {};
    return GetIconManager()->GetHeadPathByShape(kind->modelid);
}

bool isPetInUse(int key)
{
    return key == mainRole().fightpet || key == mainRole().showpet;
}

void showNumber(gui::Window& window, int64_t number)
{
    ui::setText(window, gui::int64_tToString(number));
}

void showPetName(gui::Window& window, const stMainPetData& pet)
{
    // Only the name is escaped: markup typed into it shows as plain text, while the colour tag in
    // front still works.
    ui::setText(window, gui::fromWide(pet.GetPetNameTextColour()) + gui::escapeMarkup(gui::fromWide(pet.name)));
}

void showPetKind(gui::Window& window, const stMainPetData& pet, PetKindStrings strings)
{
    std::wstring text = StringText(pet.kind == kBabyPet ? strings.baby : strings.other);
    // The parentheses make a std::wstring first, since the separator and the tag are both plain
    // pointers, which can't be added.
    if (pet.bBind)
        text += strings.beforeBound + (kRedTag + StringText(strings.bound));
    ui::setText(window, gui::fromWide(text));
}

void showPetLock(gui::Window& window, const stMainPetData& pet, int lockedString)
{
    // Red when timeout is above 0, else a pale yellow. A pet that isn't locked empties the window.
    const std::wstring colour = pet.timeout > 0 ? L"[colour='FFFF0000']" : L"[colour='FFFFEAA9']";
    ui::setText(window, gui::fromWide(pet.bLock ? colour + StringText(lockedString) : L""));
}

void showPetLevel(gui::Window& window, const stMainPetData& pet, int unitString)
{
    ui::setText(window, gui::fromWide(std::to_wstring(pet.GetLevel()) + StringText(unitString)));
}

void showPetLife(gui::Window& window, const stMainPetData& pet)
{
    ui::setText(window, gui::fromWide(pet.GetPetNameTextColour() + std::to_wstring(pet.GetValue(AttrType::PET_LIFE))));
}

void showPetGrade(gui::Window& score, gui::Window& band, const stMainPetData& pet)
{
    showNumber(score, pet.score);
    ui::setText(band, gui::fromWide(rules::petGradeName(pet.score)));
}

gui::ListboxTextItem* newPetListItem(const stMainPetData& pet)
{
    auto* item = new gui::ListboxTextItem(gui::escapeMarkup(gui::fromWide(pet.name)), pet.key);
    // The escaped text carries no colour tag, so the colour of the pet's grade is set on the item
    // itself.
    item->setTextColours(gui::Colour(rules::petNameColours(pet.colour).name));
    return item;
}

void showPetSkills(const PetSkillBoxes& boxes, const stMainPetData* pet)
{
    // The index runs on from the skills to the boxes left over. With 3 skills and a limit of 8,
    // boxes 0 to 2 show skills, 3 to 7 are empty and 8 to 11 are locked. Skills beyond the last
    // box aren't shown.
    int index = 0;
    if (pet) {
        for (auto skill = pet->skills.begin(); skill != pet->skills.end() && index < boxes.size(); ++skill) {
            const auto expiry = pet->skillexpires.find(skill->skillid);
            // A skill without an entry doesn't run out, and one that expires exactly now still
            // counts as running.
            if (expiry != pet->skillexpires.end() && expiry->second < GetServerTime())
                CSkillBoxControl::SetSkillInfo(&*boxes[index++], kRunOutSkill);
            else
                CSkillBoxControl::SetSkillInfo(&*boxes[index++], skill->skillid,
                                               valueOr(pet->skillexpires, skill->skillid));
        }
    }
    // Without a pet the limit is the number of boxes, so they are all cleared and none is locked.
    const int usable = pet ? pet::GetCPetstarsTableInstance().getRecorder(pet->colour).skilllimit : boxes.size();
    for (; index < boxes.size(); ++index)
        CSkillBoxControl::ClearSkillInfo(&*boxes[index], index >= usable);
}

// Returns the position in the pet's skills, which is the box showPetSkills will use. If the boxes
// show 11 and 12 and the pet now has 11, 13 and 12, the result is 1.
std::optional<int> boxOfNewSkill(const PetSkillBoxes& boxes, const stMainPetData& pet)
{
    int index = 0;
    for (auto skill = pet.skills.begin(); skill != pet.skills.end() && index < boxes.size(); ++skill, ++index) {
        const auto shows = [&](const auto& box) { return box->GetSkillID() == skill->skillid; };
        // Skills with an expiry are passed over: one that has run out is shown as kRunOutSkill, so
        // its own id would be missing from the boxes and it would pass for new.
        if (!pet.skillexpires.contains(skill->skillid) && std::ranges::none_of(boxes, shows))
            return index;
    }
    return {};
}

std::array<AptitudeRange, 5> aptitudeRangesOf(const pet::CPetAttr& kind)
{
    return {{{kind.attackaptmin, kind.attackaptmax},
             {kind.defendaptmin, kind.defendaptmax},
             {kind.phyforceaptmin, kind.phyforceaptmax},
             {kind.magicaptmin, kind.magicaptmax},
             {kind.speedaptmin, kind.speedaptmax}}};
}

PetAptitudeRows::PetAptitudeRows(ui::WindowOwner* owner, std::string_view pattern)
{
    // The pattern must contain "#", or replace throws std::out_of_range.
    for (const char* aptitude : {"attack", "defence", "tili", "mp", "speed"})
        m_rows.emplace_back(owner, std::string(pattern).replace(pattern.find('#'), 1, aptitude));
}

void PetAptitudeRows::show(const stMainPetData* pet, float width) const
{
    // A pet of an unknown kind is treated like no pet: the numbers are emptied.
    const pet::CPetAttr* kind = pet ? petKindOf(pet->baseid) : nullptr;
    // Without a given width, all the rows take the length of the first bar.
    const float full = width > 0 ? width : m_rows.front().bar->getPixelSize().d_width;
    for (size_t index = 0; index < m_rows.size(); ++index) {
        const int64_t value = kind ? pet->GetValue(kAptitudes[index]) : 0;
        const auto [least, most] = kind ? aptitudeRangesOf(*kind)[index] : AptitudeRange{};
        // The fill shows where the value lies between the kind's least and most, not its share of
        // the most. With 1000 to 1600, a value of 1300 fills half, 72 of 144 pixels.
        m_rows[index].fill->setWidth({0, full * ui::ratio(value - least, int64_t{most} - least)});
        ui::setText(*m_rows[index].text, kind ? gui::int64_tToString(value) : gui::String());
    }
}

void PetAptitudeRows::passMouseThrough() const
{
    for (const Row& row : m_rows) {
        row.bar->setMousePassThroughEnabled(true);
        row.fill->setMousePassThroughEnabled(true);
    }
}
