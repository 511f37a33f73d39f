/*
 * Keeps the battlers and illusions of a field, from their creation through look-up to their
 * delayed deletion. Two pointers name the live field and the demonstration, and the demonstration
 * wins while it is set. Removing a figure moves it from its list to a list of dismissed ones and
 * leaves a null gap, which look-ups and loops skip. The next runBattlers frees the dismissed and
 * closes the gaps before any figure runs, so a figure may be removed in the middle of a loop. The
 * speed is kept in the field and handed to each new figure, so late arrivals keep the same pace.
 */
#include "game/battle/field/field.h"

#include "game/battle/battler/battler.h"
#include "game/battle/battler/illusion.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/field/world_effects.h"
#include "game/social/chat/chat.h"

#include <algorithm>

namespace {

constexpr int kWildPetBattle = 30;
constexpr int kWildPetBattleTip = 141614;
constexpr int kBabyPetTip = 142017;

BattleField* liveField = nullptr;
BattleField* demonstrationField = nullptr;

template <class Figure>
Figure* findFigure(const std::vector<std::unique_ptr<Figure>>& figures, auto test)
{
    // Tests the pointer first, because a removal leaves a null in the list until the next frame.
    const auto found = std::ranges::find_if(figures, [&](const auto& figure) { return figure && test(*figure); });
    return found == figures.end() ? nullptr : found->get();
}

// Changes the owner before it calls leaveField. By then the old slot is null, so look-ups no
// longer find the figure, and the object stays alive in the dismissed list even if leaveField
// throws. An empty slot is left alone, so dismissing twice does no harm.
template <class Figure>
void dismiss(std::unique_ptr<Figure>& figure, std::vector<std::unique_ptr<Figure>>& dismissed)
{
    if (figure)
        base::survive([&] { dismissed.emplace_back(std::move(figure))->leaveField(); }, typeid(Figure));
}

} // namespace

// The field takes its slot at once, so a new demonstration is the current field from here on,
// until makeCurrent(false) gives way to the live one.
BattleField::BattleField(Kind kind) : m_kind(kind)
{
    (kind == Kind::live ? liveField : demonstrationField) = this;
}

BattleField::~BattleField()
{
    // Has to run while the slot still names this field: clearMagics compares current() with this
    // and would otherwise leave the magics in place.
    clearField();
    // Another field of the same kind may have taken the slot since; its entry must then stay.
    if (BattleField*& slot = m_kind == Kind::live ? liveField : demonstrationField; slot == this)
        slot = nullptr;
}

BattleField* BattleField::current()
{
    return demonstrationField ? demonstrationField : liveField;
}

void BattleField::makeCurrent(bool wanted)
{
    // A field that is not the present demonstration cannot withdraw another one: for it,
    // makeCurrent(false) changes nothing.
    if (wanted || demonstrationField == this)
        demonstrationField = wanted ? this : nullptr;
}

void BattleField::clearField()
{
    base::inTurn({
        [this] { clearMagics(); },
        [this] { ClearBattler(); },
        [this] { ResetBattleGround(); },
        [this] { battle_ground::remove(m_environmentEffect); },
        [this] { RemoveFormationEffect(); },
    });
    m_environment = 0;
    setFormations({}, {});
    // The next call of layout() works it out again, from the screen size of that moment.
    m_layout.reset();
    m_speed = 1;
}

void BattleField::clearMagics() const
{
    // They belong to whichever field is current.
    if (const auto magics = GetBattleMagicControl(); magics && current() == this) {
        magics->DeleteAllBattleMagic();
        magics->DeleteAllBattleEffectPrint();
    }
}

void BattleField::enterState(enumBattleState state)
{
    // A battle that ends in its opening has nothing to announce.
    const bool opens = m_state == eBattleStateBegin && state != eBattleStateBegin && state != eBattleStateNull;
    // Stored before the tips are given, so whatever they call already sees the new state.
    m_state = state;
    if (opens) {
        if (m_battleType == kWildPetBattle)
            ChatTip(kWildPetBattleTip);
        bool hasBaby = false;
        // The |= calls AddBabyTips on every battler, even after one has said yes; a
        // short-circuiting || would skip the rest.
        forEachBattler([&](CBattler& battler) { hasBaby |= battler.AddBabyTips(); });
        if (hasBaby)
            ChatTip(kBabyPetTip);
    }
}

// Battlers

CBattler* BattleField::createBattler(const stBattlerData& data)
{
    // It is listed first: those who hear of its buffs look it up.
    const size_t place = m_battlers.size();
    // Held weakly because SetAttribute can reach listeners that remove the battler again, which
    // turns this pointer null.
    const base::Weak<CBattler> battler = m_battlers.emplace_back(std::make_unique<CBattler>(*this)).get();
    battler->SetVisible(false);
    battler->SetBattlerDemoSpeedRate(m_speed);
    // The slot is found by its index, not by a reference, since battlers added meanwhile may move
    // the vector. If the battler has already been removed, there is nothing left to dismiss, and
    // the caller gets null either way.
    if (!battler->SetAttribute(data) && battler)
        dismiss(m_battlers[place], m_dismissedBattlers);
    return battler.get();
}

void BattleField::removeBattler(std::unique_ptr<CBattler>& battler)
{
    // Has to be asked before the dismissal, after which mainPet() is already null.
    const bool wasMainPet = battler.get() == mainPet();
    dismiss(battler, m_dismissedBattlers);
    if (wasMainPet)
        ClearMainBattlePet();
}

bool BattleField::RemoveBattler(int index)
{
    const CBattler* battler = FindBattlerByID(index);
    // Looks for the slot that owns the battler, because removeBattler needs the owning pointer
    // itself in order to empty it.
    if (battler)
        removeBattler(*std::ranges::find(m_battlers, battler, &std::unique_ptr<CBattler>::get));
    return battler;
}

void BattleField::ClearBattler()
{
    for (auto& battler : m_battlers) {
        if (battler && battler->GetSprite())
            battler->GetSprite()->SetComponentAniReleaseFlag(Lorivane::QZARF_SOON);
        // Goes past removeBattler, so the virtual ClearMainBattlePet is not called; m_mainPet is
        // weak and turns null by itself.
        dismiss(battler, m_dismissedBattlers);
    }
    for (auto& illusion : m_illusions)
        dismiss(illusion, m_dismissedIllusions);
}

void BattleField::runBattlers(int now, int delta)
{
    // Freed before anybody runs, so a figure that is removed during a frame, even from within its
    // own Run, exists until the next one. Closing the gaps also belongs here, where no loop is
    // counting places.
    m_dismissedBattlers.clear();
    m_dismissedIllusions.clear();
    std::erase(m_battlers, nullptr);
    std::erase(m_illusions, nullptr);

    const auto run = [=](auto& figures, auto remove) {
        // Counts places and reads the size anew each time, because Run may append figures and so
        // move the vector. Those appended to this list still get their turn in the same frame.
        for (size_t place = 0; place < figures.size(); ++place) {
            if (const auto figure = figures[place].get())
                base::survive([&] { figure->IsDisappear() ? remove(figures[place]) : figure->Run(now, delta); },
                              typeid(*figure));
        }
    };
    run(m_battlers, [this](auto& battler) { removeBattler(battler); });
    run(m_illusions, [this](auto& illusion) { dismiss(illusion, m_dismissedIllusions); });
}

void BattleField::drawBattlers(int now)
{
    forEachBattler([now](CBattler& battler) { battler.Draw(now); });
}

CBattler* BattleField::FindBattlerByID(int index) const
{
    return findFigure(m_battlers, [index](const CBattler& battler) { return battler.GetBattleID() == index; });
}

CBattler* BattleField::FindBattlerBySprite(const Lorivane::ISprite* sprite) const
{
    // A null sprite is answered here, so that FitSprite is not asked about it.
    return sprite ? findFigure(m_battlers, [sprite](const CBattler& battler) { return battler.FitSprite(sprite); })
                  : nullptr;
}

CBattler* BattleField::FindBattlerCharacterByRoleID(int64_t roleId) const
{
    return findFigure(m_battlers, [roleId](const CBattler& battler) {
        // The type is checked as well, so that a battler of another kind with the same number in
        // BattlerDataID is not taken for the player's role.
        return battler.GetBattlerType() == eBattlerCharacter && battler.GetBattlerData().BattlerDataID == roleId;
    });
}

int BattleField::GetMainBattleCharID() const
{
    return m_mainCharacter ? m_mainCharacter->GetBattleID() : 0;
}

int BattleField::GetMainBattlePetID() const
{
    return m_mainPet ? m_mainPet->GetBattleID() : 0;
}

bool BattleField::isMainBattler(int index) const
{
    // The two getters give 0 for somebody who is absent, so without the first test index 0 would
    // pass as the main pet whenever there is none.
    return index != 0 && (index == GetMainBattleCharID() || index == GetMainBattlePetID());
}

// Illusions

CBattleIllusion* BattleField::AddBattleIllusion(const stBattlerData& data, float scale)
{
    CBattleIllusion* illusion = m_illusions.emplace_back(std::make_unique<CBattleIllusion>()).get();
    illusion->SetBattlerDemoSpeedRate(m_speed);
    illusion->SetAttribute(data, scale);
    if (data.eBattlerType == eBattlerCharacter || data.eBattlerType == eBattlerCreeps) {
        illusion->SetIllusionColors(data.hairColor, data.clothesColor);
        illusion->SetIllusionWeaponColor(data.weaponColor);
    }
    return illusion;
}

CBattleIllusion* BattleField::AddBattleIllusion(int index, float scale)
{
    stBattlerData data;
    data.iBattleID = index;
    // As a creep, the illusion also passes the colour test of the other overload and gets the
    // default colours of the record.
    data.eBattlerType = eBattlerCreeps;
    return AddBattleIllusion(data, scale);
}

CBattleIllusion* BattleField::FindBattleIllusionBySprite(const Lorivane::ISprite* sprite) const
{
    return sprite ? findFigure(m_illusions, [sprite](const CBattleIllusion& one) { return one.FitSprite(sprite); })
                  : nullptr;
}

// All at once

void BattleField::SetBattleDemoSpeedUp(float rate)
{
    // The corrected rate is kept, not the given one, and later battlers and illusions start with
    // it.
    m_speed = usableSpeedRate(rate);
    forEachBattler([this](CBattler& battler) { battler.SetBattlerDemoSpeedRate(m_speed); });
    for (const auto& illusion : m_illusions)
        if (illusion)
            illusion->SetBattlerDemoSpeedRate(m_speed);
}

void BattleField::ResetBattlerDefaultAction()
{
    forEachBattler([](CBattler& battler) {
        // Leaves only this visit, not the loop: watchers and the dead keep the action they have,
        // and the next battler follows.
        if (battler.isWatcher() || battler.IsGeneralDie())
            return;
        battler.SetBattleAttackFinish(false);
        battler.PlayAction(eActionBattleStand, 1, false);
        battler.SetDefaultAction(eActionBattleStand);
    });
}

void BattleField::ResetBattlerHpBar()
{
    forEachBattler([](CBattler& battler) { battler.UpdateHpBarLocation(); });
}

void BattleField::RemoveBattlerHpEffect(Lorivane::IEffect* effect)
{
    forEachBattler([effect](CBattler& battler) { battler.RemoveHpEffect(effect); });
}

void BattleField::DeleteBattlerHpEffect(Lorivane::IEffect* effect)
{
    forEachBattler([effect](CBattler& battler) { battler.DeleteHpEffect(effect); });
}

void BattleField::RefreshAllSpriteNameTexture()
{
    forEachBattler([](CBattler& battler) { battler.UpdatNameTexture(true); });
}

void BattleField::ReleaseAllSpriteNameTexture()
{
    forEachBattler([](CBattler& battler) { battler.ReleaseNameTexture(); });
}

void BattleField::ReloadAllSpriteNameTexture()
{
    forEachBattler([](CBattler& battler) { battler.ReloadNameTexture(); });
}

// Battlers are asked first, then illusions; a notice for a sprite that belongs to neither is
// dropped.
void BattleField::OnUpdateSpriteAction(Lorivane::ISprite* sprite, Lorivane::QZUSA_TYPE notice)
{
    if (CBattler* battler = FindBattlerBySprite(sprite))
        battler->UpdateAction(notice);
    else if (CBattleIllusion* illusion = FindBattleIllusionBySprite(sprite))
        illusion->UpdateAction(notice);
}

void BattleField::OnBeforeRender(int now)
{
    forEachBattler([now](CBattler& battler) { battler.OnBeforeRender(now); });
}
