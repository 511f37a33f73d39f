#pragma once

// What several pet panels show alike. A null pet empties the windows.

#include "game/role/pets/pet_data.h"
#include "gui/widgets/cells/skill_box.h"
#include "gui/widgets/lists/list_item.h"
#include "ui/framework/child.h"

namespace kestal::gsp::pet {
struct CPetAttr;
}

inline constexpr wchar_t kRedTag[] = L"[colrect='tl:FFFF0000 tr:FFFF0000 bl:FFFF0000 br:FFFF0000']";
/// The `kind`s of a pet that the panels tell apart.
inline constexpr int kWildPet = 1, kBabyPet = 2;

/// Null for an unknown kind.
const kestal::gsp::pet::CPetAttr* petKindOf(int baseId);
/// The portrait of a kind, as the property "Image" takes it; empty for an unknown one.
gui::String petHeadImage(int baseId);
/// The pet that fights and the one that walks along can't be given away.
bool isPetInUse(int key);

/// Each panel has its own strings for the same words.
struct PetKindStrings {
    int baby;
    int other;
    int bound;
    const wchar_t* beforeBound = L"\n";
};

void showNumber(gui::Window& window, int64_t number);
/// In the colour of its grade, and as it was typed.
void showPetName(gui::Window& window, const stMainPetData& pet);
void showPetKind(gui::Window& window, const stMainPetData& pet, PetKindStrings strings);
void showPetLock(gui::Window& window, const stMainPetData& pet, int lockedString);
void showPetLevel(gui::Window& window, const stMainPetData& pet, int unitString);
void showPetLife(gui::Window& window, const stMainPetData& pet);
void showPetGrade(gui::Window& score, gui::Window& band, const stMainPetData& pet);

/// A row for a list or combo box, which deletes it. Its id is the pet's key.
gui::ListboxTextItem* newPetListItem(const stMainPetData& pet);

using PetSkillBoxes = ui::Children<gui::SkillBox, 12>;
/// Its skills, those that have run out as such; then the empty boxes, locked where its grade allows no more.
void showPetSkills(const PetSkillBoxes& boxes, const stMainPetData* pet);
/// The box that will get the skill that the pet has learned since the boxes were filled. None for a pet that hasn't.
std::optional<int> boxOfNewSkill(const PetSkillBoxes& boxes, const stMainPetData& pet);

struct AptitudeRange {
    int least;
    int most;
};

/// Attack, defence, physical force, magic and speed.
std::array<AptitudeRange, 5> aptitudeRangesOf(const kestal::gsp::pet::CPetAttr& kind);

/// The five aptitudes as bars, as a member. "#" in the pattern stands for "attack", "defence", "tili", "mp" and
/// "speed"; each bar has an "/Image" that fills it and an "/Image/Text".
class PetAptitudeRows {
public:
    PetAptitudeRows(ui::WindowOwner* owner, std::string_view pattern);

    /// A full bar is `width` long; 0 is the length of the first bar's window.
    void show(const stMainPetData* pet, float width = 0) const;
    void passMouseThrough() const;

private:
    struct Row {
        Row(ui::WindowOwner* owner, const std::string& name)
            : bar(owner, name), fill(owner, name + "/Image"), text(owner, name + "/Image/Text")
        {
        }

        ui::Child<> bar, fill, text;
    };

    std::deque<Row> m_rows;
};
