/*
 * A single-instance window about one pet, which works on its own copy, so later changes to the
 * original don't show until SetCurrentPet is called again. Whether the fields for a sale are
 * visible is set apart from the pet. Those fields are filled for each pet either way, so once the
 * window exists the two calls can come in either order.
 */
#pragma once

#include "game/panels/pet/kit/pet_fields.h"
#include "game/panels/pet/kit/pet_icon.h"
#include "game/ui/cells/skill_box_control.h"
#include "ui/framework/dialog.h"

/// Everything about one pet, anybody's, only to be read.
class CPetInfoDialog : public CSingletonDialog<CPetInfoDialog> {
public:
    CPetInfoDialog() : CSingletonDialog("PetInfoDialog.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE) {}
    void OnCreate() override;

    /// Keeps a copy.
    void SetCurrentPet(const stMainPetData& pet);
    /// One of the role's own; an unknown key changes nothing.
    void SetCurrentPet(int key, int column);
    /// A pet that is for sale also shows its experience and free points.
    void SetIsXunbaoPet(bool isForSale);

private:
    // Needs m_pet to be set. It doesn't fill the skill boxes; SetCurrentPet does that.
    void UpdataData();
    // Fills the fields that need a known kind. UpdataData empties the same ones for an unknown
    // kind, so a field added here belongs in its list too.
    void showKind(const stMainPetData& pet, const kestal::gsp::pet::CPetAttr& kind);
    void HandleIllustrationBtnClick();

    Children<gui::Window, 15> m_stars{this, "PetInfoDialog/Back/PetBack/Star", 1};
    Child<> m_name{this, "PetInfoDialog/name"};
    Child<> m_owner{this, "PetInfoDialog/OwnName"};
    Child<> m_rank{this, "PetInfoDialog/Ranking"};
    CPetIcon m_model{this, "PetInfoDialog/icon", Lorivane::QZDIR_BOTTOM};
    Child<> m_kind{this, "PetInfoDialog/icon/type"};
    Child<> m_lock{this, "PetInfoDialog/icon/Lock"};
    Child<> m_level{this, "PetInfoDialog/level"};
    Child<> m_battleLevel{this, "PetInfoDialog/battlelevel"};
    Child<> m_carryLevel{this, "PetInfoDialog/takelevel"};
    Child<> m_life{this, "PetInfoDialog/life"};
    Child<> m_growth{this, "PetInfoDialog/xuemaidir"};
    Child<> m_score{this, "PetInfoDialog/Grade"};
    Child<> m_grade{this, "PetInfoDialog/Grade1"};
    Child<CEGUI::ProgressBar> m_hp{this, "PetInfoDialog/hp"};
    Child<CEGUI::ProgressBar> m_mp{this, "PetInfoDialog/mp"};
    Child<CEGUI::ProgressBar> m_experience{this, "PetInfoDialog/Back/Exp"};
    Child<> m_freePoints{this, "PetInfoDialog/qian"};
    /// In the order of kShownAttributes.
    Children<gui::Window, 11> m_attributes{this,
                                           {"PetInfoDialog/damage", "PetInfoDialog/defence", "PetInfoDialog/speed",
                                            "PetInfoDialog/agile", "PetInfoDialog/neifang", "PetInfoDialog/gengu",
                                            "PetInfoDialog/vit", "PetInfoDialog/wit", "PetInfoDialog/str",
                                            "PetInfoDialog/sta", "PetInfoDialog/agility"}};
    // "#" is replaced by the name of each aptitude, as in "PetInfoDialog/attackApi".
    PetAptitudeRows m_aptitudes{this, "PetInfoDialog/#Api"};
    PetSkillBoxes m_skills{this, "PetInfoDialog/skillbox", 1, gui::Window::EventMouseClick, &showSkillTips};
    Button m_catalogue{this, "PetInfoDialog/Back/Middle/Field", &CPetInfoDialog::HandleIllustrationBtnClick};
    Child<> m_evolution{this, "PetInfoDialog/Back/Middle/PetLution"};

    // Empty until the first SetCurrentPet; a search for an unknown key leaves the pet as it was.
    std::optional<stMainPetData> m_pet;
    int m_kindId = 0; ///< of the last pet whose kind was known
};
