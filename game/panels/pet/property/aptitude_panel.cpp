/*
 * Fills the aptitude part of the property panel for one pet, whose key is kept and looked up anew
 * for each redraw, so a pet that has gone simply leaves the fields empty. Numbers and skills are
 * drawn separately, because skills can change on their own. At most one skill box carries the
 * looping effect for a new skill, and redrawing the skills takes it off.
 */
#include "game/panels/pet/property/aptitude_panel.h"

#include "app/session/send.h"
#include "config/pet.h"
#include "game/panels/pet/catalogue.h"
#include "game/panels/pet/guide.h"
#include "game/panels/pet/information.h"
#include "game/panels/pet/property/property_dialog.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/ui/tooltips/pet_tips.h"
#include "gui/system/system.h"
#include "protocol/pet.h"
#include "ui/effects/ui_effects.h"

namespace {

constexpr int kNewSkillEffect = 10025;

} // namespace

void CPetAptitudeDlg::OnCreate(const gui::String& layout)
{
    bindWindows(layout);
    m_aptitudes.passMouseThrough();
    if (gui::Window* guide = gui::findWindow("PetAppitudeDlg/Back2/Guide")) // not every layout has it
        subscribe(*guide, CEGUI::PushButton::EventClicked, &CPetGuideDlg::ToggleOpenHide);
}

void CPetAptitudeDlg::SetCurrentPet(int key)
{
    // The key is set first, since UpdataSkill ignores any other. Skills come last, because
    // UpdataData blanks score and grade for a pet of unknown kind, and UpdataSkill fills them in
    // again.
    m_key = key;
    UpdataData();
    UpdataSkill(key);
}

void CPetAptitudeDlg::UpdataData()
{
    const stMainPetData* pet = carriedPet(m_key);
    m_aptitudes.show(pet);
    if (const auto* kind = pet ? petKindOf(pet->baseid) : nullptr) {
        showNumber(*m_battleLevel, kind->uselevel);
        showNumber(*m_carryLevel, kind->takelevel);
        showNumber(*m_rootBone, pet->GetValue(AttrType::PET_GENGU));
        showPetLife(*m_life, *pet);
    } else {
        // Score and grade are cleared here too, as UpdataSkill leaves them alone when there is no
        // pet.
        for (const auto* field : {&m_rootBone, &m_carryLevel, &m_battleLevel, &m_life, &m_score, &m_grade})
            ui::setText(**field, {});
    }
}

void CPetAptitudeDlg::UpdataSkill(int key)
{
    if (key != m_key)
        return;
    const stMainPetData* pet = carriedPet(key);
    if (pet)
        showPetGrade(*m_score, *m_grade, *pet);
    showPetSkills(m_skills, pet);
    unmark();
}

void CPetAptitudeDlg::followSkills(int key)
{
    const stMainPetData* pet = key == m_key ? carriedPet(key) : nullptr;
    // The new skill's box must be found while the boxes still show the old skills. The redraw then
    // puts the skill in it and removes any mark, so the effect can only start afterwards.
    const auto box = pet ? boxOfNewSkill(m_skills, *pet) : std::nullopt;
    UpdataSkill(key);
    if (box)
        AddSkillBoxEffect(m_skills[*box]->GetSkillID());
}

void CPetAptitudeDlg::AddSkillBoxEffect(int skillId)
{
    if (m_key != mainRole().fightpet)
        return;
    unmark();
    // The loop ends at the first match, because the mark is then set.
    for (int index = 0; index < m_skills.size() && !m_markedBox; ++index) {
        if (m_skills[index]->GetSkillID() == skillId) {
            m_markedBox = index;
            ui::playEffect(*m_skills[index], kNewSkillEffect, {.loops = true});
        }
    }
}

void CPetAptitudeDlg::unmark()
{
    // The mark is emptied in the same step, so a second call does nothing.
    if (const auto box = std::exchange(m_markedBox, {}))
        ui::removeEffects(*m_skills[*box]);
}

void CPetAptitudeDlg::HandleShowSkillTips(int index)
{
    CPetSkillTipsDlg::ShowFor(*m_skills[index]);
    // Without a mark the optional is empty and equals no index.
    if (index == m_markedBox)
        unmark();
}

void CPetAptitudeDlg::HandlePetIdolBtnClick()
{
    if (!carriedPet(m_key))
        return;
    // An idol already held is shown at once; otherwise it is requested, and this click opens
    // nothing.
    if (const stMainPetData* idol = GetMainRoleDataManager()->GetPetIdol(m_key))
        return CPetInfoDialog::GetSingletonDialog()->SetCurrentPet(*idol);
    sendWith(&kestal::gsp::pet::CRequestPetIdol::petkey, m_key);
}

void CPetAptitudeDlg::HandleIllustrationBtnClick()
{
    const stMainPetData* pet = carriedPet(m_key);
    if (CPetIllustration::Toggle(pet ? pet->baseid : 0))
        CPetPropertyDlg::OnExit(); // ends this part too
}
