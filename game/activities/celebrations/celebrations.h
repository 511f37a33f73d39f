#pragma once

#include "base/singleton.h"
#include "engine/base/timer.h"
#include "ui/effects/screen_effect.h"

#include <array>
#include <deque>

/// Effects that play once over the whole GUI. Each kind plays one at a time, and starts anew when it is asked for
/// again. In a battle only the roses are drawn. It is made on first use, and ends with the GUI's reset.
class CPlayRoseEffecst : public CSingleton<CPlayRoseEffecst> {
public:
    /// Five play at once, for 15 seconds each; more wait their turn.
    void PlayRoseEffect(int effectId);
    /// The second effect is not shown.
    void PlayLevelUpEffect(int effectId, int secondEffectId = 0);
    void PlayPetGrowUpEffect();
    void PlayFinishTaskEffect();
    void PlayShakeHandsEffect();
    void PlayCommonEffect(int effectId);
    void PlayLearnQingGongEffect(const std::wstring& path);
    /// At a place of the world.
    void PlayMarriageEffect(const std::wstring& path, Lorivane::CPOINT place);
    void PlayMarriageFirewordEffect() {}

    void DrawEffect() const;
    /// Ends that effect, if it is one of these.
    void OnPlayLevelUpEffectEnd(const Lorivane::IEffect* effect);

    /// In the order of drawing.
    enum Kind { kLevelUp, kPetGrowth, kFinishedQuest, kHandshake, kLearnedSkill, kCommon, kMarriage, kKindCount };
    /// Null while none of that kind plays.
    const Lorivane::IEffect* playing(Kind kind) const { return m_effects[kind].get(); }
    int playingRoses() const;

private:
    struct CPlayRoseEffectTimer : Lorivane::ITimer {
        void OnTimer() override { GetInstance()->EndPlayRoseEffect(*this); }

        ui::ScreenEffect effect;
    };

    void InitEffect(CPlayRoseEffectTimer& rose, int effectId);
    void EndPlayRoseEffect(CPlayRoseEffectTimer& rose);

    std::array<CPlayRoseEffectTimer, 5> m_roses;
    std::deque<int> m_waitingRoses;
    std::array<ui::ScreenEffect, kKindCount> m_effects;
};

inline CPlayRoseEffecst* GetPlayRoseEffecstManager()
{
    return CPlayRoseEffecst::NewInstance();
}

/// The banners of a quest that is taken or finished.
class TaskOnOffEffectManager : public CSingleton<TaskOnOffEffectManager> {
public:
    void playOnEffect();
    void playOffEffect();
    void DrawEffect() const;
    bool isPlaying() const { return m_taken || m_finished; }

private:
    ui::ScreenEffect m_taken;
    ui::ScreenEffect m_finished;
};

/// The effect of a level that the role has just reached; every tenth has its own.
void celebrateLevel(int level);
/// The banner, and with `fanfare` an effect behind it.
void celebrateFinishedQuest(bool fanfare);
