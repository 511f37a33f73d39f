/*
 * A single-instance window with a page of pet kinds and the details of the selected one. Clicks on
 * the cells and turns of the page reach private methods that both end in SetSelectedPetInfo. They
 * share the list of kinds, the pager's position in it and the selected cell, which stays the same
 * across pages as long as it has an entry there.
 */
#pragma once

#include "game/panels/pet/kit/pet_icon.h"
#include "game/ui/cells/skill_box_control.h"
#include "gui/widgets/cells/skill_box.h"
#include "ui/framework/dialog.h"
#include "ui/kit/pager.h"

/// The catalogue of the kinds of pets, with what each can become.
class CPetIllustration : public CSingletonDialog<CPetIllustration> {
public:
    CPetIllustration() : CSingletonDialog("PetFieldGuide.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE | CENTRED) {}
    void OnCreate() override;

    /// Lists the kinds and selects that one; 0 opens the first page, a kind that isn't listed the last.
    void OpenDialog(int kindId);
    /// Closes the catalogue if there is one, else opens it on that kind. True when it has opened.
    static bool Toggle(int kindId);

private:
    // Sizes the cells, the heads and the pager alike, so an entry's remainder by it is its cell.
    static constexpr int kCellCount = 15;

    void UpdatePagePet();
    void OnMouseClickPetIcon(int cell);
    // Moves only the highlight; the caller has to update the details as well.
    void select(int cell);
    void SetSelectedPetInfo(int kindId);

    CPetIcon m_model{this, "PetFieldGuide/Left/Item"};
    Child<> m_name{this, "PetFieldGuide/Left/Page8"};
    Child<> m_growth{this, "PetFieldGuide/Left/style"};
    // This list and the next keep the order of aptitudeRangesOf, attack, defence, physical force,
    // magic and speed, because SetSelectedPetInfo fills them by index.
    Children<gui::Window, 5> m_least{this,
                                     {"PetFieldGuide/Left/waigongmin", "PetFieldGuide/Left/fangyumin",
                                      "PetFieldGuide/Left/tilimin", "PetFieldGuide/Left/neigongmin",
                                      "PetFieldGuide/Left/sudumin"}};
    Children<gui::Window, 5> m_most{this,
                                    {"PetFieldGuide/Left/waigongmax", "PetFieldGuide/Left/fangyumax",
                                     "PetFieldGuide/Left/tilimax", "PetFieldGuide/Left/neigongmax",
                                     "PetFieldGuide/Left/sudumax"}};
    Child<> m_leastTotal{this, "PetFieldGuide/Left/sudumin1"};
    Child<> m_mostTotal{this, "PetFieldGuide/Left/sudumax1"};
    Children<gui::Window, kCellCount> m_cells{this, "PetFieldGuide/Left/Item", 1, gui::Window::EventMouseClick,
                                              &CPetIllustration::OnMouseClickPetIcon};
    Children<gui::Window, kCellCount> m_heads{this, "PetFieldGuide/Left/Item#/Head", 1};
    // Filled by position from the kind's list of skills; a skill beyond the sixth has no box.
    Children<gui::SkillBox, 6> m_skills{this,
                                        {"PetFieldGuide/Left1/Skill1", "PetFieldGuide/Left1/Skill2",
                                         "PetFieldGuide/Left1/Skill3", "PetFieldGuide/Left1/Skill4",
                                         "PetFieldGuide/Left1/Skill11", "PetFieldGuide/Left1/Skill21"},
                                        gui::Window::EventMouseClick,
                                        &showSkillTips};
    ui::Pager m_pager{this,
                      kCellCount,
                      {"PetFieldGuide/Left/Up", "PetFieldGuide/Left/Down", "PetFieldGuide/Left/Page"},
                      &CPetIllustration::UpdatePagePet};

    // The pager's entries are indexes into this, so it must be filled before the pager is reset
    // with its size.
    std::vector<int> m_kinds;
    // A position on the page, from 0 to 14, not in m_kinds: on the second page, cell 2 is entry
    // 17.
    int m_selectedCell = 0;
};
