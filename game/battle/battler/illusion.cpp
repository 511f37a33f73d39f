// How an illusion looks.

#include "game/battle/battler/illusion.h"

#include "base/random.h"
#include "config/npc.h"
#include "config/pet.h"
#include "config/rules/looks.h"
#include "game/battle/battler/straight_way.h"

#include <cmath>

namespace {

constexpr int kLeapEffect = 10238, kFirstSwordEffect = 10239, kStreakEffect = 10240, kSecondSwordEffect = 10241;

} // namespace

bool CBattleIllusion::SetAttribute(const stBattlerData& data, float scale)
{
    m_shape = data.iShapeID;
    switch (data.eBattlerType) {
    case eBattlerCharacter: SetCharacter(data.BattlerDataID, data.iShapeID, data.components); break;
    case eBattlerPet: SetPet(data.BattlerDataID, data.iShapeID); break;
    case eBattlerCreeps: SetCreeps(data.BattlerDataID, data.iShapeID); break;
    case eBattlerBroken: replaceModel(data.iShapeID); break;
    default: return false;
    }
    // An illusion without a model still counts as made. It stops here because the rest sets up a
    // sprite.
    if (!GetSprite())
        return true;

    const bool isProp = data.eBattlerType == eBattlerBroken;
    SetDefaultAction(isProp ? eActionStand : eActionBattleStand);
    // Draws of 0 to 3 give the directions 1, 3, 5 and 7, so a prop doesn't always lie the same
    // way.
    if (isProp)
        SetDirection(static_cast<Lorivane::QZDIRECTION>(2 * base::randomBelow(4) + 1));
    if (std::abs(scale - 1) > 0.0001f)
        SetScale(scale);
    setMoveSpeed(1.4145f);
    SetMoveMask(eMoveMaskNull);
    GetSprite()->SetMouseTestMode(kTouchedWithinOutline);
    return true;
}

void CBattleIllusion::replaceModel(int shape)
{
    // The old model goes first in any case, so a shape of 0 leaves the illusion without one.
    DeleteSpriteModel();
    m_shape = shape;
    if (shape != 0)
        NewSpriteModel(shape, false);
}

bool CBattleIllusion::SetCharacter(int64_t, int shape, const ComponentMap& components)
{
    // A model that is already there is kept and only gets new components, unlike a pet's or a
    // monster's, which is replaced on each call.
    if (!GetSprite())
        replaceModel(shape);
    UpdateSpriteComponent(components);
    return true;
}

bool CBattleIllusion::SetCreeps(int64_t id, int shape)
{
    replaceModel(shape != 0
                     ? shape
                     : kestal::gsp::npc::GetCMonsterConfigTableInstance().getRecorder(static_cast<int>(id)).modelID);
    return true;
}

bool CBattleIllusion::SetPet(int64_t id, int shape)
{
    const auto& row = kestal::gsp::pet::GetCPetAttrTableInstance().getRecorder(static_cast<int>(id));
    // An id without a row changes nothing, even if a shape is given. With a row, a shape other
    // than 0 goes before the row's model.
    if (row.id != XMLCONFIG::kNoId)
        replaceModel(shape != 0 ? shape : row.modelid);
    return true;
}

void CBattleIllusion::leaveField()
{
    endLife();
    DeleteSpriteModel();
}

void CBattleIllusion::SetIllusionColors(int hairDye, int clothesDye)
{
    SetHairColor(rules::dyeTint(hairDye));
    SetClothesColor(rules::dyeTint(clothesDye));
}

void CBattleIllusion::SetIllusionWeaponColor(uint32_t colour)
{
    // 0 stands for no colour of its own, so it must not be turned into a tint.
    SetWeaponColor(colour != 0 ? rules::tintOf(colour) : rules::kNoDye);
}

void CBattleIllusion::wear(int effect)
{
    // The first effect stays: while the handle is set, a later call with another effect does
    // nothing.
    if (!m_effect)
        m_effect = attachEffect(effect, Lorivane::EffectLoadsInBackground);
}

void CBattleIllusion::wearSword(bool second)
{
    wear(second ? kSecondSwordEffect : kFirstSwordEffect);
}

void CBattleIllusion::keepOnlyBody()
{
    for (const int layer : {looks::kClothes, looks::kWeapon, looks::kHair})
        SetComponent(layer, {});
}

/// A player's model is a pale shape that rushes; any other is only the effect.
void CBattleIllusion::becomeSword(bool second, bool holdsPose)
{
    if (isCreature()) {
        wearSword(second);
        SetDefaultAction(eActionBattleStand);
    } else {
        ClearSpriteComponentExceptWeapon();
        SetDefaultAction(eActionBattleRush, holdsPose);
        keepOnlyBody();
    }
    // At 0 a creature's model can't be seen and the effect alone stands for it; a player's model
    // stays faintly visible. Both are hidden for now, and `start` shows an `eIllusionWJGZ` once
    // its delay has run out.
    SetAlpha(isCreature() ? 0 : 32);
    SetVisible(false);
}

// The kind is stored even where no case gives it any looks, because the moves go by it. Some kinds
// begin at an alpha of 0 and show later: an arrow gets 255 in `BeginArrowFly`, and
// `eIllusionDaShouYin` gets 208 in `rush`.
void CBattleIllusion::SetIllusionType(eBattleIllusionType type)
{
    m_kind = type;
    switch (type) {
    case eIllusionSGLW: SetDefaultAction(eActionBattleRun); return SetAlpha(0);
    case eIllusionDaShouYin:
        // It is the end of this pass that sends it off, and a held pose reports none.
        PlayAction(eActionAttack, 0.8f);
        return SetAlpha(0);
    // `fade` takes it from 144 up to 255. Those 111 levels at a quarter of the played milliseconds
    // last about 444 ms.
    case eIllusionLongXiang: SetFadeIn(255); return SetAlpha(144);
    case eIllusionKangLong: SetVisible(false); return SetAlpha(160);
    case eIllusionFeiLong: return SetAlpha(208);
    case eIllusionReturnHurt:
    case eIllusionTZCQ: return SetAlpha(192);
    case eIllusionBrokenSword:
        if (GetSprite())
            GetSprite()->EnableShadow(false);
        SetDefaultActionWithoutLogic(eActionStand, false, 1.5f);
        return SetAlpha(255);
    case eIllusionArrow: SetDefaultAction(eActionStand); return SetAlpha(0);
    case eIllusionLMSJ: PlayAction(isCreature() ? eActionAttack : eActionBattleStandEnter); return SetAlpha(224);
    case eIllusionSMC:
        wear(kStreakEffect);
        SetDefaultAction(eActionBattleRush);
        SetVisible(false);
        return SetAlpha(224);
    case eIllusionWJGZ: return becomeSword(true, false);
    case eIllusionYXJF:
        if (!isCreature())
            SetScale(0.75f);
        return becomeSword(false, true);
    case eIllusionZHD:
        SetDefaultAction(eActionBattleStand);
        isCreature() ? SetAlpha(0) : keepOnlyBody();
        return wear(kLeapEffect);
    default: return;
    }
}

bool CBattleIllusion::PlayAction(enumActionType action, float speed, enumActionType substitute)
{
    const bool plays = CComponentsObject::PlayAction(substitute != eActionNull ? substitute : action, speed / m_rate);
    // Keeps the action that was asked for, not its substitute, since `finishAction` decides by
    // this value what a finished pass means. It is set even when the model couldn't play anything.
    m_action = action;
    return plays;
}

void CBattleIllusion::SetDefaultAction(enumActionType action, bool holdLastFrame, float speed)
{
    SetDefaultAction(action, holdLastFrame, speed, eActionNull);
}

void CBattleIllusion::SetDefaultAction(enumActionType action, bool holdLastFrame, float speed,
                                       enumActionType substitute)
{
    CComponentsObject::SetDefaultAction(substitute != eActionNull ? substitute : action, holdLastFrame, speed / m_rate);
    m_action = action;
}
