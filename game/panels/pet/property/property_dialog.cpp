/*
 * Holds the pet property panel together: it listens to the role data, keeps the selected pet's key
 * and redraws the parts. UpdateData is the full reload, which fills or clears the fields, resets
 * the points and passes the key on to the aptitude part. Smaller events redraw only a caption, the
 * bars or the lock. The point buttons and item cells exist only if the layout has their windows,
 * so they are tested before use.
 */
#include "game/panels/pet/property/property_dialog.h"

#include "game/panels/pet/catalogue.h"
#include "game/panels/pet/release_code.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "ui/kit/bars.h"
#include "ui/tips/tips.h"

namespace {

/// The strings of a button that does one thing and undoes it. A redraw and a change have their own.
struct Captions {
    // Shown while the state holds: the fighting pet's button has 2117 after a redraw, any other
    // pet's 2118.
    int undo;
    int act;
};
constexpr Captions kFightCaptions{2117, 2118}, kChangedFightCaptions{2130, 2131};
constexpr Captions kFollowCaptions{2119, 2120}, kChangedFollowCaptions{2128, 2129};

constexpr PetKindStrings kKindStrings{2122, 2123, 2124};
constexpr int kLockedText = 2121, kChangedLockText = 2111, kLevelUnitText = 2125;
// A data change reported with this key reloads the panel whichever pet is selected.
constexpr int kAnyPet = -1;
constexpr char kPoints[] = "PetPropertyDlg/Points";

void setCaption(gui::Window& button, bool isDone, Captions captions)
{
    ui::setText(button, gui::fromWide(StringText(isDone ? captions.undo : captions.act)));
}

} // namespace

CPetPropertyDlg::~CPetPropertyDlg()
{
    // The code dialog for releasing a pet must not outlast the panel that opened it.
    CFreePetWiteCodeDlg::OnExit();
}

void CPetPropertyDlg::OnCreate()
{
    CMainRoleDataManager& role = *GetMainRoleDataManager();
    listen(role.EventPetNumChange, &CPetPropertyDlg::InitPetList);
    listen(role.EventShowPetChange, &CPetPropertyDlg::UpdateShowPetData);
    listen(role.EventBattlePetStateChange, &CPetPropertyDlg::UpdateBattlePetData);
    listen(role.EventBattlePetDataChange, &CPetPropertyDlg::UpdateBattlePetData);
    // Besides the skills, the picture of the selected pet is refreshed, whichever pet the event
    // names.
    listen(role.EventPetSkillChange, [this](int key) {
        m_aptitude.followSkills(key);
        m_model.UpdateSelectPetIcon(selectedPet());
    });
    subscribe(*GetWindow(), gui::Window::EventShown, &CPetPropertyDlg::HandleWindowShow);
    // There is no event here for the end of a sending, so it is looked for at each update of the
    // window.
    subscribe(*GetWindow(), gui::Window::EventUpdated, &CPetPropertyDlg::followPoints);

    for (const auto* bar : {&m_hp, &m_mp, &m_experience})
        (*bar)->SetFrameEnable(true);
    m_aptitude.OnCreate(GetLayoutFileName());
    if (gui::findWindow(kPoints))
        m_pointControls.emplace(
            kPoints, GetLayoutFileName(),
            PointControls::Reactions{.change = [this](int type, bool add) { HandlePointsAddOrDec(type, add); },
                                     .confirm = [this] { HandleConfirmBtnClick(); },
                                     .recommend = [this] { HandleCommendAddPoints(); }});
    if (gui::findWindow(PetItemCells::kRoot))
        m_itemCells.emplace(*this);
    // Comes last, because it may select a pet and run UpdateData, which draws into the aptitude
    // part, and into the point controls if they are there.
    InitPetList();
}

void CPetPropertyDlg::SetVisible(bool visible)
{
    TabPage::SetVisible(visible);
    // Hiding the panel also closes the catalogue that was opened over it; showing the panel leaves
    // the catalogue alone.
    if (const CPetIllustration* catalogue = CPetIllustration::GetSingleton();
        !visible && catalogue && catalogue->IsVisible())
        CPetIllustration::OnExit();
}

void CPetPropertyDlg::HandleWindowShow()
{
    // A changed selection has already reloaded everything, the aptitudes included. Otherwise they
    // alone are drawn again.
    if (!UpdateSelectedPet())
        m_aptitude.SetCurrentPet(m_selected);
}

void CPetPropertyDlg::InitPetItems()
{
    if (m_itemCells)
        m_itemCells->InitPetItems();
}

const stMainPetData* CPetPropertyDlg::selectedPet() const
{
    return carriedPet(m_selected);
}

void CPetPropertyDlg::UpdateData()
{
    const stMainPetData* pet = selectedPet();
    m_model.UpdateSelectPetIcon(pet);
    for (const Button* button : {&m_follow, &m_rename, &m_fight})
        (*button)->setEnabled(pet != nullptr);
    pet ? showPet(*pet) : ClearPetData();

    const PendingPoints* spent = pointsUnderWay();
    // Points not yet sent belong to the former state and are dropped, while those under way for
    // this pet are taken up again. This must happen before the controls are shown, since they draw
    // m_points.
    m_points = spent ? PendingPetPoints(*spent) : PendingPetPoints();
    if (m_pointControls)
        m_pointControls->show(pet ? &pet->attributes : nullptr, m_points, spent);
    m_aptitude.SetCurrentPet(m_selected);
}

void CPetPropertyDlg::showPet(const stMainPetData& pet)
{
    for (const auto& star : m_stars)
        gui::of(*star).OnShowUI();
    setCaption(*m_fight, pet.key == mainRole().fightpet, kFightCaptions);
    setCaption(*m_follow, pet.key == mainRole().showpet, kFollowCaptions);
    showPetLock(*m_lock, pet, kLockedText);
    showPetKind(*m_kind, pet, kKindStrings);
    showPetLevel(*m_level, pet, kLevelUnitText);
    ui::setBar(*m_experience, pet.curexp, pet.nextexp);
    showBars(pet);
    // Writes the plain values, so any preview in these windows is gone afterwards.
    for (int index = 0; index < m_values.size(); ++index)
        showNumber(*m_values[index], pet.GetValue(kCombatValues[index]));
}

void CPetPropertyDlg::showBars(const stMainPetData& pet)
{
    ui::setBar(*m_hp, pet.GetValue(AttrType::HP), pet.GetValue(AttrType::MAX_HP));
    ui::setBar(*m_mp, pet.GetValue(AttrType::MP), pet.GetValue(AttrType::MAX_MP));
}

void CPetPropertyDlg::ClearPetData()
{
    for (const auto* field : {&m_kind, &m_lock, &m_level})
        ui::setText(**field, {});
    for (const auto& value : m_values)
        ui::setText(*value, {});
    for (const auto* bar : {&m_hp, &m_mp, &m_experience}) {
        ui::setText(**bar, {});
        (*bar)->setProgress(0);
    }
    m_loyalty->hide();
    for (const auto& star : m_stars)
        gui::of(*star).OnShiedUI(); // as the layout has it, it comes back
}

void CPetPropertyDlg::UpdateShowPetData()
{
    // Without a selected pet the caption stays as it is; UpdateData has disabled the button.
    if (selectedPet())
        setCaption(*m_follow, m_selected == mainRole().showpet, kChangedFollowCaptions);
}

void CPetPropertyDlg::UpdateBattlePetData()
{
    const stMainPetData* pet = selectedPet();
    if (!pet)
        return;
    // Both sides are pointers to pets, and the selected one is not null here, so having no
    // fighting pet counts as not fighting.
    setCaption(*m_fight, pet == fightingPet(), kChangedFightCaptions);
    // Only the fighting pet's bars change with these events. Its points and other values are left
    // alone, so a spread in progress survives.
    if (pet == fightingPet()) {
        ui::setBar(*m_experience, pet->curexp, pet->nextexp);
        showBars(*pet);
    }
}

void CPetPropertyDlg::OnPetDataChangeNotify(const int& key)
{
    // The list's row is updated for any pet, the rest of the panel only if the selected one is
    // concerned.
    UpdatePetColour(key);
    if (key == m_selected || key == kAnyPet)
        UpdateData();
}

void CPetPropertyDlg::OnPetLockStateChangeNotify(const int& key)
{
    if (const stMainPetData* pet = selectedPet(); pet && key == m_selected)
        showPetLock(*m_lock, *pet, kChangedLockText);
}
