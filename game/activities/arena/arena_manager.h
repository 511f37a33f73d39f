#pragma once

#include "app/session/awaited.h"
#include "base/events.h"
#include "base/singleton.h"
#include "game/activities/count_down.h"

#include <list>
#include <string>
#include <vector>

namespace kestal::gsp::battle {
class MessageBean;
class SSendAddMessage;
class SSendJingJIRank;
class SSendPKRole;
} // namespace kestal::gsp::battle

struct PKRoleInfo {
    int64_t m_iRoleId = 0;
    std::wstring m_sRoleName;
    int m_iRank = 0;
    int m_iShapeId = 0;
    int m_iSchoolId = 0;
    int m_iLevel = 0;
};

/// The outcome of a challenge. What its fields mean is the scripts' business.
struct PKMessage {
    int64_t m_iTime = 0;
    std::wstring m_sRoleName;
    int64_t m_iRoleId = 0;
    int m_iRank = 0;
    int m_iMessageType = 0;
    int m_iExp = 0;
};

struct RankRoleInfo {
    int rank = 0;
    std::wstring name;
    int level = 0; ///< 0 for an opponent who is no player
    int school = 0;
    int value = 0;
};

/// The arena, where the player climbs a ranking by challenging those above. Its screen belongs to the scripts, which
/// are told of each change and read it back.
class CPKManager : public CSingleton<CPKManager> {
public:
    static constexpr int kUnranked = 8001;

    CPKManager();

    /// Asks for the opponents, which open the screen. Not for a player on a team.
    static void RequestStart();
    /// Ignored until the last one is answered or refused, and for half a second after it.
    void RequestPk(int rank, int64_t roleId);
    static void RequestReward(int reward);
    void RequestRankList();
    /// Asks for the page before or after, as far as there is one.
    void turnRankPage(int step);
    /// The shop that takes martial merit.
    static void openStore();
    void run(double seconds) { m_pause.advance(CountDown::millisecondsOf(seconds)); }

    // What the server tells.
    void RefreshPKInfo(const kestal::gsp::battle::SSendPKRole& message);
    void AddMessage(const kestal::gsp::battle::SSendAddMessage& message);
    void InitMessageList(const std::list<kestal::gsp::battle::MessageBean>& newestFirst);
    void RefreshRankList(const kestal::gsp::battle::SSendJingJIRank& message);
    void OnWuxunChange(int total);

    int getRemainTimes() const { return m_challengesLeft; }
    int getFightTimes() const { return m_fights; }
    int getRank() const { return m_rank; }
    int getWins() const { return m_wins; }
    /// The martial merit.
    int getWuxun() const { return m_merit; }
    bool CanGetTenReward() const { return true; }
    // Of the opponent who was challenged last.
    int getPkRank() const { return m_challengedRank; }
    int64_t getPkRoleID() const { return m_challengedRole; }

    // Both count from 1, and answer null outside their list.
    int getOpponentNum() const { return static_cast<int>(m_opponents.size()); }
    const PKRoleInfo* getOpponent(int number) const;
    int getMsgListLen() const { return static_cast<int>(m_messages.size()); }
    const PKMessage* getMsg(int number) const;

    /// Until the next reward by rank, which comes three times an hour.
    std::wstring getTimeCountdown() const;
    std::wstring getRewardInfo() const;
    static int getNPCLevel(int rank);

    const std::vector<RankRoleInfo>& rankRows() const { return m_rankRows; }
    bool hasPageBefore() const { return m_rankPage > 0; }
    bool hasPageAfter() const { return m_hasMorePages; }

    CBroadcastEvent EventWuxunChange;

private:
    void takeCounters(const auto& message);

    std::vector<PKRoleInfo> m_opponents;
    std::vector<PKMessage> m_messages;
    std::vector<RankRoleInfo> m_rankRows;
    int m_challengesLeft = 0;
    int m_fights = 0;
    int m_rank = kUnranked;
    int m_wins = 0;
    int m_merit = 0;
    int m_rankPage = 0;
    bool m_hasMorePages = true;
    bool m_awaitsTurnedPage = false;
    int m_challengedRank = 0;
    int64_t m_challengedRole = 0;
    app::Awaited m_challenge{app::Awaited::endsWithAnyTip}; ///< at worst a second fight is lost
    CountDown m_pause;
};

inline base::Maybe<CPKManager> GetPKManager()
{
    return CPKManager::GetInstance();
}
