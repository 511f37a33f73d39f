#pragma once

#include "base/singleton.h"
#include "game/activities/count_down.h"

/// The time until the money tree can be shaken again. Its entrance and its dialog belong to the scripts, which are
/// told of each change and read it back.
class YaoQianShuManager : public CSingleton<YaoQianShuManager> {
public:
    void setCountDown(double seconds);
    /// Below 0 while there is none yet.
    double getCountDown() const { return m_isWaitKnown ? m_wait.seconds() : -1; }
    /// Whether the entrance glows.
    void setEffectEnabel(bool glows);
    bool getEffectEnabel() const { return m_glows; }
    /// Takes the entrance away, or brings it back.
    void setNoMoreTimes(bool usedUp);
    bool getNoMoreTimes() const { return m_isUsedUp; }

    void request(int first, int second);
    void run(int milliseconds);

private:
    bool m_isUsedUp = false;
    CountDown m_wait;
    bool m_isWaitKnown = false;
    bool m_glows = false;
};

inline base::Maybe<YaoQianShuManager> GetYaoQianShuManager()
{
    return YaoQianShuManager::GetInstance();
}
