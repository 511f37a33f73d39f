#pragma once

#include "base/singleton.h"
#include "game/activities/count_down.h"

#include <array>
#include <string>

struct ContinueLoginData {};

/// One flag for each level gift. Gift 1 stands at index 0.
struct LevelGiftFlags {
    static constexpr int kGiftCount = 5;

    bool operator[](int index) const { return index >= 0 && index < kGiftCount && flags[index]; }

    std::array<bool, kGiftCount> flags{};
};

struct LeveUpData {
    /// One of them can be taken now.
    bool isEnable = false;
    LevelGiftFlags isHaveUnGetWelfare;
    LevelGiftFlags isLevelOK;
};

struct CompensateData {
    bool isEnable = false;
};

/// The free gifts that wait for the role, and the time until the next online gift. Their screens belong to the
/// scripts, which are told of each change and read it back.
class WelfareManager : public CSingleton<WelfareManager> {
public:
    WelfareManager();

    // The online gift.
    void setBeginTime(double seconds);
    void setCountDownEnable(bool on);
    void run(double seconds);
    static void setEntranceTime(const std::wstring& text, bool ready);
    void setOnLineWelfareFinish(bool finished) { m_isOnlineFinished = finished; }
    bool getOnLineWelfareFinish() const { return m_isOnlineFinished; }
    void setGiftId(int id) { m_giftId = id; }
    int getGiftId() const { return m_giftId; }

    /// Whether that gift's bit, 0 to 31, is clear.
    static bool isGetNowLevelWelfare(int takenBits, int gift);
    void setLeveUpData(int takenBits);
    void onLeveUpRefreshData();
    LeveUpData getLeveUpData() const { return m_levelGifts; }

    void setCompensateData(bool available);
    CompensateData getCompensateData() const { return m_compensation; }
    /// The second value is only taken with an available reward.
    void setVipRewardData(bool available, int value1, int value2, bool flag);
    bool getVipRewardData(int& value1, int& value2) const;
    void setContinueLoginData() {}
    ContinueLoginData getContinueLoginData() const { return {}; }
    void cleanData();

    void setCount(int count);
    /// Counts the level gifts and the compensation, each as one.
    void setCountNumber();
    int getCount() const { return m_count; }
    /// Whether a button glows. An index outside 0 to 3 stands for the nearest.
    bool getEffectEnabel(int index) const { return m_glows[nearestGlow(index)]; }
    void setEffectEnabel(int index, bool glows) { m_glows[nearestGlow(index)] = glows; }

    static void requireGift(int kind, int id);
    /// Has the scripts read everything anew.
    static void refresh();

    bool isCountDownEnable = false;

private:
    enum Glow { kAnyGiftGlow, kScriptsGlow, kLevelGiftGlow, kCompensationGlow };
    static constexpr int kNoSecond = -1;

    static int nearestGlow(int index) { return std::clamp<int>(index, kAnyGiftGlow, kCompensationGlow); }
    void checkLevels();

    CountDown m_wait;
    int m_shownSecond = kNoSecond;
    int m_count = 0;
    LeveUpData m_levelGifts;
    CompensateData m_compensation;
    struct {
        bool available = false, flag = false;
        int value1 = 0, value2 = 0;
    } m_vipReward;
    std::array<bool, kCompensationGlow + 1> m_glows{};
    std::array<int, LevelGiftFlags::kGiftCount> m_giftLevels{};
    bool m_isOnlineFinished = true;
    int m_giftId = 0;
};

inline base::Maybe<WelfareManager> GetWelfareManager()
{
    return WelfareManager::GetInstance();
}
