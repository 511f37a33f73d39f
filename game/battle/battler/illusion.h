#pragma once

#include "game/battle/field/records.h"
#include "game/scene/objects/components_object.h"

#include <deque>
#include <optional>

class CBattleMagic;
class CBattler;

enum eBattleIllusionType : int {
    eIllusionNull,
    eIllusionSGLW,      ///< one of several that strike in turn
    eIllusionDaShouYin, ///< winds up, then rushes through the target
    eIllusionLongXiang, ///< strikes in place of the attacker
    eIllusionKangLong,  ///< shows at the moment of the blow
    eIllusionFeiLong,   ///< strikes one of several targets at once
    eIllusionReturnHurt,
    eIllusionBrokenSword,
    eIllusionArrow,
    eIllusionARXH, ///< sent by a script; strikes where it arrives
    eIllusionLMSJ, ///< one of six that circle a side
    eIllusionSMC,  ///< one of eight that cross a side
    eIllusionWJGZ, ///< a sword of a swarm
    eIllusionTZCQ, ///< a double that strikes once
    eIllusionYXJF, ///< a sword that waits for a script
    eIllusionZHD   ///< jumps at a target
};

/// A short-lived copy of a battler, or a prop. Its field makes it, and takes it away once it has faded.
class CBattleIllusion : public CComponentsObject {
public:
    CBattleIllusion() : CComponentsObject(eSceneBattleIllusion) {}

    /// False for a type that has no model.
    bool SetAttribute(const stBattlerData& data, float scale);
    bool SetCharacter(int64_t id, int shape, const ComponentMap& components);
    bool SetCreeps(int64_t id, int shape);
    bool SetPet(int64_t id, int shape);
    int GetShapeID() const override { return m_shape; }
    /// Gives it the looks of that type too.
    void SetIllusionType(eBattleIllusionType type);
    eBattleIllusionType GetIllusionType() const { return m_kind; }
    void SetIllusionColors(int hairDye, int clothesDye);
    /// AARRGGBB, or 0.
    void SetIllusionWeaponColor(uint32_t colour);

    void Run(int now, int delta) override;
    void UpdateAction(Lorivane::QZUSA_TYPE notice) override;
    void SetBattlerDemoSpeedRate(float rate) { m_rate = usableSpeedRate(rate); }
    bool PlayAction(enumActionType action, float speed = 1) override { return PlayAction(action, speed, eActionNull); }
    /// `substitute` is what the model shows for it.
    bool PlayAction(enumActionType action, float speed, enumActionType substitute);
    void SetDefaultAction(enumActionType action, bool holdLastFrame = false, float speed = 1) override;
    void SetDefaultAction(enumActionType action, bool holdLastFrame, float speed, enumActionType substitute);

    void SetFadeOut() { m_fadingOut = true; }
    void SetFadeIn(uint8_t alpha) { m_fadesInTo = alpha; }
    void SetDisappear() { m_gone = true; }
    bool IsDisappear() const { return m_gone; }
    /// For its field.
    void leaveField();

    void SetParentsBattler(CBattler* battler);
    CBattler* GetParentsBattler() const;
    /// Turns it there too.
    void SetTargetLocation(CPOINT point);
    CPOINT GetTargetLocation() const { return m_target; }
    void SetDisappearLocation(CPOINT point) { m_vanishingPoint = point; }
    void SetJumpDelay(int milliseconds) { m_startsIn = milliseconds; }
    void SetNormalMagicIndex(uint8_t index) { m_magicIndex = index; }
    uint8_t GetNormalMagicIndex() const { return m_magicIndex; }
    void SetWJGZTargetID(int index) { m_targetIndex = index; }
    void SetTZCQMagic(CBattleMagic* magic);
    void GeneTZCQResult();
    void BeginArrowFly();
    /// Puts it on that corner of a hexagon, from which it visits every second one.
    void AddLMSJTelePosList(CPOINT centre, int corner, bool smallHexagon);

    // Kept for scripts.
    void SetOnHitTarget(int hit) { m_onHitTarget = hit; }
    int IsOnHitTarget() const { return m_onHitTarget; }
    void SetYXJFIndex(int8_t index) { m_swordIndex = index; }
    int8_t GetYXJFIndex() const { return m_swordIndex; }

private:
    bool isCreature() const { return !looks::isPlayerModel(GetModelID()); }
    void replaceModel(int shape);
    void wear(int effect);
    void keepOnlyBody();
    void wearSword(bool second);
    void becomeSword(bool second, bool holdsPose);
    void fade(int step);
    void start();
    void arrive();
    void pierce();
    void finishAction();
    void rush();
    bool goToNextCorner();
    void turnAround();
    void showOwnResult() const;

    eBattleIllusionType m_kind = eIllusionNull;
    int m_shape = 0;
    float m_rate = 1;
    EffectHandle m_effect;
    std::optional<uint8_t> m_fadesInTo;
    bool m_fadingOut = false;
    bool m_gone = false;

    base::Weak<CBattler> m_parent;
    base::Weak<CBattleMagic> m_magic;
    CPOINT m_target;
    CPOINT m_vanishingPoint;
    std::deque<CPOINT> m_corners;
    int m_startsIn = 0;
    bool m_hasStruck = false;
    uint8_t m_magicIndex = 0;
    int m_targetIndex = 0;
    int m_onHitTarget = 0;
    int8_t m_swordIndex = 0;
};
