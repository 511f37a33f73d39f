/*
 * Handles spreading, previewing and sending the selected pet's points. A click changes m_points,
 * which the previews are computed from, and UpdatePointsText redraws the magic values and the
 * controls. While points sent for the pet are still under way, the handlers change and send
 * nothing; followPoints reloads the panel once that is over.
 */
#include "game/battle/battle.h"
#include "game/panels/pet/property/property_dialog.h"
#include "game/role/data/role_data.h"
#include "gui/text/strings.h"
#include "protocol/pet.h"
#include "ui/effects/ui_effects.h"
#include "ui/tips/tips.h"

namespace {

using Points = PendingPetPoints;

constexpr int kRaisedValueEffect = 10229;
constexpr wchar_t kYellowTag[] = L"[colrect='tl:ffffff00 tr:ffffff00 bl:ffffff00 br:ffffff00']";
/// What each type of point raises most.
constexpr int kRaisedAttributes[] = {AttrType::MAX_HP, AttrType::MAX_MP, AttrType::ATTACK, AttrType::DEFEND,
                                     AttrType::SPEED};

// Attack and defence come in as increases and are added to the present value: 200 with an increase
// of 30 reads 230. The others come in as complete values. For health and mana the present amount
// stands in front of the slash and only the maximum is previewed.
std::wstring previewText(const stMainPetData& pet, int attribute, int64_t preview)
{
    using std::to_wstring;
    const int now = pet.GetValue(attribute);
    switch (attribute) {
    case AttrType::ATTACK:
    case AttrType::DEFEND: return (preview != 0 ? kRedTag : L"") + to_wstring(now + preview);
    case AttrType::SPEED: return kRedTag + to_wstring(preview);
    case AttrType::MAX_HP: return to_wstring(pet.GetValue(AttrType::HP)) + L'/' + kYellowTag + to_wstring(preview);
    case AttrType::MAX_MP: return to_wstring(pet.GetValue(AttrType::MP)) + L'/' + kYellowTag + to_wstring(preview);
    default: return (preview != now ? kRedTag : L"") + to_wstring(preview);
    }
}

} // namespace

const PendingPoints* CPetPropertyDlg::pointsUnderWay() const
{
    const stMainPetData* pet = selectedPet();
    return pet ? GetMainRoleDataManager()->spentPoints[pet->key].underWay(pet->GetValue(AttrType::POINT)) : nullptr;
}

void CPetPropertyDlg::followPoints()
{
    // Runs with each update of the window, so it reloads only when the controls still show sent
    // points that are no longer under way. Reloading at other times would drop points the player
    // is spreading.
    if (m_pointControls && m_pointControls->showsSent() && !pointsUnderWay())
        UpdateData();
}

void CPetPropertyDlg::HandlePointsAddOrDec(int type, bool add, bool byFour, bool all)
{
    const stMainPetData* pet = selectedPet();
    // The type comes from a button's index and is cast to the enum, so its range is checked first.
    if (!pet || pointsUnderWay() || type < 0 || type >= Points::kTypeCount)
        return;
    const Points::Step step = all ? Points::Step::all : byFour ? Points::Step::four : Points::Step::one;
    if (add)
        m_points.add(static_cast<Points::Type>(type), step, pet->GetValue(AttrType::POINT));
    else
        m_points.remove(static_cast<Points::Type>(type), step);
    UpdatePointsText();
}

void CPetPropertyDlg::HandleCommendAddPoints()
{
    const stMainPetData* pet = selectedPet();
    if (!pet || pointsUnderWay() || !m_points.recommend(*pet))
        return;
    // The plain values are written first, so previews of an earlier spread disappear. After that
    // only the attributes with advised points get a preview.
    showPet(*pet);
    UpdatePointsText();
    for (int type = 0; type < Points::kTypeCount; ++type)
        if (m_points[static_cast<Points::Type>(type)] > 0)
            UpdateAttrMode(*pet, kRaisedAttributes[type]);
}

void CPetPropertyDlg::UpdatePointsText()
{
    // Needs a selected pet, which the callers have checked.
    const stMainPetData& pet = *selectedPet();
    UpdateAttrMode(pet, AttrType::MAGIC_ATTACK);
    UpdateAttrMode(pet, AttrType::MAGIC_DEF);
    if (m_pointControls)
        m_pointControls->show(&pet.attributes, m_points, pointsUnderWay());
}

int CPetPropertyDlg::GetNewData(int attribute) const
{
    const stMainPetData* pet = selectedPet();
    return pet ? m_points.preview(*pet, attribute) : 0;
}

void CPetPropertyDlg::UpdateAttrMode(const stMainPetData& pet, int attribute)
{
    // An attribute that is not among the combat values yields an index past the last window and is
    // taken for health or, failing that, mana. Call this only with a combat value or one of those
    // two maximums.
    const int index = static_cast<int>(std::ranges::find(kCombatValues, attribute) - kCombatValues.begin());
    gui::Window& window = index < m_values.size() ? *m_values[index] : attribute == AttrType::MAX_HP ? *m_hp : *m_mp;
    ui::setText(window, gui::fromWide(previewText(pet, attribute, GetNewData(attribute))));
}

void CPetPropertyDlg::HandleConfirmBtnClick()
{
    const stMainPetData* pet = selectedPet();
    if (!pet || pointsUnderWay())
        return;
    if (isInBattle())
        return ShowTip(kInBattleTip);
    // Played before the redraw, as it goes by the preview tags in the windows' present texts.
    PlayAddAttrEffect();
    kestal::gsp::pet::CAddPetPoint request;
    request.petkey = m_selected;
    request.str = m_points[Points::kStr];
    request.iq = m_points[Points::kIq];
    request.cons = m_points[Points::kCons];
    request.endu = m_points[Points::kEndu];
    request.agi = m_points[Points::kAgi];
    // Goes through the pet's entry in spentPoints, the same one that pointsUnderWay asks, so the
    // redraw below sees its new state.
    GetMainRoleDataManager()->spentPoints[m_selected].send(request, m_points, pet->GetValue(AttrType::POINT));
    UpdatePointsText();
}

void CPetPropertyDlg::PlayAddAttrEffect()
{
    const auto playIfRaised = [](gui::Window& window) {
        if (window.getText().find("[colrect") != gui::String::npos)
            ui::playEffect(window, kRaisedValueEffect);
    };
    playIfRaised(*m_hp);
    playIfRaised(*m_mp);
    for (const auto& value : m_values)
        playIfRaised(*value);
}
