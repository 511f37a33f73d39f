/*
 * Shows the data of one pet. Both overloads of SetCurrentPet lead to the one that stores a copy in
 * m_pet, fills the fields through UpdataData and then fills the skill boxes. UpdataData writes
 * what the pet itself carries, then either lets showKind fill the fields tied to a known kind or
 * empties them. The catalogue button uses the id that showKind has kept.
 */
#include "game/panels/pet/information.h"

#include "config/pet.h"
#include "game/panels/pet/catalogue.h"
#include "game/role/data/role_data.h"
#include "gui/text/strings.h"
#include "ui/kit/bars.h"
#include "ui/tips/tips.h"

namespace {

// UpdataData reads this by the index of the window, so it needs an entry for each of the eleven in
// m_attributes.
constexpr int kShownAttributes[] = {AttrType::ATTACK,    AttrType::DEFEND,    AttrType::SPEED, AttrType::MAGIC_ATTACK,
                                    AttrType::MAGIC_DEF, AttrType::PET_GENGU, AttrType::CONS,  AttrType::IQ,
                                    AttrType::STR,       AttrType::ENDU,      AttrType::AGI};
constexpr PetKindStrings kKindStrings{2105, 2106, 2107};
constexpr int kUnrankedText = 511, kLockedText = 2108, kLevelUnitText = 2109;
constexpr float kAptitudeWidth = 144;

// Shows the rate in thousandths, so 1.25 becomes 1250, followed by a green part in which the
// number is a fixed 0.
std::wstring growthText(float rate)
{
    constexpr int kOpeningText = 2498, kEvolutionText = 2499, kClosingText = 21;
    return std::to_wstring(truncated(rate * 1000)) + L"[colrect='tl:FF00FF00 tr:FF00FF00 bl:FF00FF00 br:FF00FF00']" +
           StringText(kOpeningText) + StringText(kEvolutionText) + L'0' + StringText(kClosingText);
}

} // namespace

void CPetInfoDialog::OnCreate()
{
    m_model->disable();
    m_model->setMousePassThroughEnabled(false);
    m_evolution->disable();
    // The fields for a pet on sale start hidden, so SetIsXunbaoPet has to be called after creation
    // to show them.
    SetIsXunbaoPet(false);
}

void CPetInfoDialog::SetCurrentPet(const stMainPetData& pet)
{
    GetWindow()->activate();
    // Has to come before UpdataData, which reads m_pet without testing it.
    m_pet = pet;
    UpdataData();
    showPetSkills(m_skills, &*m_pet);
}

void CPetInfoDialog::SetCurrentPet(int key, int column)
{
    if (const stMainPetData* pet = GetMainRoleDataManager()->FindMyPetByID(key, column))
        SetCurrentPet(*pet);
}

void CPetInfoDialog::SetIsXunbaoPet(bool isForSale)
{
    m_experience->setVisible(isForSale);
    m_freePoints->setVisible(isForSale);
}

void CPetInfoDialog::UpdataData()
{
    const stMainPetData& pet = *m_pet;
    showPetName(*m_name, pet);
    ui::setPlainText(*m_owner, pet.ownername);
    // Rank 0 means unranked and is shown as words.
    ui::setText(*m_rank, gui::fromWide(pet.rank != 0 ? std::to_wstring(pet.rank) : StringText(kUnrankedText)));
    for (int index = 0; index < m_attributes.size(); ++index)
        showNumber(*m_attributes[index], pet.GetValue(kShownAttributes[index]));
    showNumber(*m_freePoints, pet.GetValue(AttrType::POINT));
    ui::setBar(*m_hp, pet.GetValue(AttrType::HP), pet.GetValue(AttrType::MAX_HP));
    ui::setBar(*m_mp, pet.GetValue(AttrType::MP), pet.GetValue(AttrType::MAX_MP));
    ui::setBar(*m_experience, pet.curexp, pet.nextexp);
    for (const auto& star : m_stars) // no blood line lights any
        star->hide();
    m_aptitudes.show(&pet, kAptitudeWidth);

    // Returning here skips the clearing below, which is only for an unknown kind.
    if (const auto* kind = petKindOf(pet.baseid))
        return showKind(pet, *kind);
    // Nothing of the pet before may pass for this one's.
    for (const auto* field :
         {&m_kind, &m_lock, &m_level, &m_battleLevel, &m_carryLevel, &m_growth, &m_life, &m_score, &m_grade})
        ui::setText(**field, {});
    // The model goes too, but m_kindId stays, so the button still opens the catalogue on the last
    // known kind.
    m_model.UpdateSelectPetIcon(nullptr);
}

void CPetInfoDialog::showKind(const stMainPetData& pet, const kestal::gsp::pet::CPetAttr& kind)
{
    m_kindId = kind.id;
    showPetKind(*m_kind, pet, kKindStrings);
    showPetLock(*m_lock, pet, kLockedText);
    showPetLevel(*m_level, pet, kLevelUnitText);
    showNumber(*m_battleLevel, kind.uselevel);
    showNumber(*m_carryLevel, kind.takelevel);
    ui::setText(*m_growth, gui::fromWide(growthText(pet.growrate)));
    showPetLife(*m_life, pet);
    showPetGrade(*m_score, *m_grade, pet);
    m_model.UpdateSelectPetIcon(&pet);
}

void CPetInfoDialog::HandleIllustrationBtnClick()
{
    // Closes the catalogue if it is open. Before a known kind has been shown, m_kindId is 0 and
    // the catalogue opens on its first page.
    CPetIllustration::Toggle(m_kindId);
}
