#pragma once

#include "game/battle/demo/magic/magic.h"

enum enumMagicBaseType : int { eMagicBaseNull, eMagicBaseBegin, eMagicBaseProcess, eMagicBaseEnd };

/// Whom the magics that follow are for.
enum enumMagicGeneType : int {
    eMagicGeneNull,
    eMagicGeneNormal, ///< one for all targets
    eMagicGeneParal,  ///< one for each
    eMagicGeneOrdinal ///< one for all but the first
};

struct stBattleMagic {
    int iMagicID = 0;
    int eMagicBaseType = eMagicBaseNull;
    int eMagicPosType = -1; ///< enumMagicPosType
    int eMagicGeneType = eMagicGeneNull;
    int iGenerateMagicID = 0;
    int iGenerateMagicTime = 0;
    bool bGenerateResult = false;
    int iGenerateResultTime = 0;
};

/// A spell, an item or any other demo that is no attack, as a row of the magics describes it: an effect, after some
/// time the next magics, after some time a result.
class CBattleNormalMagic : public CBattleMagic {
public:
    ~CBattleNormalMagic() override { CBattleNormalMagic::Release(); }

    int GetAttackOrMagic() const override { return kNormal; }
    /// An unknown row changes nothing.
    void SetMagicInfo(int magic);
    stBattleMagic GetMagicInfo() const { return m_info; }
    void SetSpecialMagicindex(uint8_t index) { m_specialIndex = index; }
    uint8_t GetSpecialMagicindex() const { return m_specialIndex; }

    void Release() override;
    void SetRelevantBattler() override;
    void Execute() override;
    void Run(int now, int delta) override;
    bool isSpent() const override;
    bool ReadyGenerateMagic() const { return hasFollowers() && m_followersIn < 0; }
    bool ReadyGeneResult() const { return hasResult() && m_resultIn < 0; }
    /// Starts the magics that follow, once.
    void GenerateMagic();
    void GenerateResult() override;

    void ActShenMuCi();
    void ClearTaiZuChangQuanIllsuion() { m_illusion = {}; }
    void ClearTanZhiShenGongEffect() { m_missile = {}; }

private:
    using CPOINT = Lorivane::CPOINT;

    bool hasFollowers() const;
    bool hasResult() const { return m_info.bGenerateResult && !m_resultApplied; }
    void setCountdowns();
    void begin();
    void fly(int delta);

    // What it shows: spell_effects.cpp.
    void stageSkill();
    void swarmSwords();
    void raiseSwords();
    void crossShadows();
    void leapShadows();
    void showEffects();
    void showOnTarget(const std::wstring& effect);
    void showOnSide(const std::wstring& effect, const std::wstring& ground);
    CPOINT sidePoint(bool own) const;

    stBattleMagic m_info;
    uint8_t m_specialIndex = 0;
    bool m_started = false;
    bool m_hasSpawned = false;
    /// The magics that follow come when the caster's action ends.
    bool m_waitsForCaster = false;
    int m_followersIn = 10000;
    int m_resultIn = 0;

    Lorivane::EffectHandle m_missile;
    CPOINT m_missileFrom;
    CPOINT m_missileTo;
    int m_flown = 0;
    std::vector<base::Weak<CBattleIllusion>> m_swords;
    std::vector<base::Weak<CBattleIllusion>> m_shadows;
};
