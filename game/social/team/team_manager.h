#pragma once

#include "base/events.h"
#include "base/singleton.h"
#include "game/social/team/team_summons.h"

#include <memory>

namespace CEGUI {
class EventArgs;
}

/// The player's team as the server tells it, and the player's requests about it. The first member leads. Roles and
/// places that the team doesn't have are ignored. Handlers of its events may change any list.
/// "game/social/team/team.h" has the commonest questions in a form that is safe without the manager.
class CTeamManager : public CSingleton<CTeamManager>, public TeamSummons {
public:
    static constexpr int kMaxMembers = 5;
    static constexpr int kMaxApplicants = 15;
    static constexpr int kLowestLevel = 1;
    static constexpr int kHighestLevel = 155;
    static constexpr int kAbsentCannotLeadTip = 143164;

    CBroadcastEvent EventApplicantChange;
    CBroadcastEvent EventTeamListChange; ///< the members, or their order
    CBroadcastEvent EventSingleCharacterListChange;
    CBroadcastEvent EventTeamLevelChange; ///< also for a new team
    CBroadcastEvent EventAroundTeamChange;
    CBroadcastEvent EventMemberDataRefresh;
    // With the member's role id.
    CEvent<int64_t> EventMemberComponentChange;
    CEvent<int64_t> EventMemberDataChange;
    CEvent<int64_t> EventMemberStateChange;
    CEvent<int64_t> EventMemberLevelChange;
    CEvent<int64_t> EventMemberHPMPChange;
    CEvent<int64_t> EventMemberPosChange;

    bool IsTeamEnable() const { return m_teamEnabled; }
    void SetTeamEnable(bool on) { m_teamEnabled = on; }
    bool IsAutoOn() const { return m_auto; }
    void SetAutoStat(bool on) { m_auto = on; }
    bool IsTeamLeaderEnable() const { return m_acceptsLead; }
    void SetTeamLeaderEnable(bool on) { m_acceptsLead = on; }
    bool IsWillingBeLeader() const { return m_willingToLead; }
    void SetWillingBeLeader(bool on) { m_willingToLead = on; }

    // Questions: team_questions.cpp. A member's pointer is good until it leaves.
    bool IsOnTeam() const { return m_teamId != 0 && !m_members.empty(); }
    int64_t GetTeamID() const { return m_teamId; }
    eTeamState GetTeamState() const { return m_state; }
    int GetTeamSMapID() const { return m_summonMapId; }
    /// The range of levels that the team asks for.
    int GetTeamLevelMin() const { return m_minLevel; }
    int GetTeamLevelMax() const { return m_maxLevel; }
    int GetMemberNum() const { return static_cast<int>(m_members.size()); }
    bool IsIndexValid(int index) const { return index >= 0 && index < GetMemberNum(); }
    /// Counted from 1.
    stTeamMember* GetMember(int number) const;
    stTeamMember* GetTeamMemberByID(int64_t roleId) const { return GetMember(GetTeamMemberIndexByID(roleId) + 1); }
    /// -1 for a stranger.
    int GetTeamMemberIndexByID(int64_t roleId) const;
    stTeamMember* GetMemberSelf() const;
    stTeamMember* GetTeamLeader() const { return IsOnTeam() ? GetMember(1) : nullptr; }
    bool IsMyselfLeader() const { return IsOnTeam() && GetTeamLeader() == GetMemberSelf(); }
    bool IsTeamFull() const { return GetMemberNum() >= kMaxMembers; }
    bool IsHaveOffLineMember() const { return countIn(eTeamMemberFallline) > 0; }
    bool IsHaveAbsentMember() const { return countIn(eTeamMemberAbsent) > 0; }
    int GetActiveMemberNum() const { return countIn(eTeamMemberNormal); }
    /// Of the active members.
    int GetTeamMinLevel() const;
    int GetTeamMaxLevel() const;
    /// `names` gets the active members below the level, joined by commas.
    bool IsAllMyMemberAboveLevel(int level, std::wstring& names) const;
    /// The same of all members.
    void GetTeamMemberNameBylevel(std::wstring& names, int level) const { names = namesBelow(level, false, L", "); }
    /// The other one of a team of two.
    int64_t GetPartnerID() const;
    std::wstring GetPartnerName() const;
    bool IsAllMyMemberForcePkBuff() const { return true; }
    bool IsMarriageCoupleTeam() const { return false; }
    /// 0 yes; 1 the player doesn't lead; 2 too few are active; 3 the role has a contract.
    int CanSetUpContract() const;

    // What the server changes: team_manager.cpp.
    void CreateTeam(int64_t teamId, eTeamState state, int summonMapId);
    void DismissTeam();
    void SetTeamState(eTeamState state, int summonMapId);
    void SetTeamLevel(int min, int max);
    void AddTeamMember(const stTeamMember& member);
    void AddTeamMembers(const std::vector<stTeamMember>& members);
    void RemoveTeamMember(int64_t roleId);
    void ClearTeamMemberList();
    void SetTeamLeader(int64_t roleId);
    void SwapMember(int one, int other);
    void SetTeamSequence(const std::vector<int64_t>& roleIds);
    /// Its components are merged into the known ones; a 0 empties a slot.
    void UpdateMemberBasic(const stTeamMember& data);
    void UpdateMemberComponent(int64_t roleId, const std::map<int8_t, int>& components);
    void UpdateMemberHpMp(int64_t roleId, int hp, int mp);
    void UpdateMemberMaxHpMp(int64_t roleId, int maxHp, int maxMp);
    void UpdateMemberLevel(int64_t roleId, int level);
    void UpdateMemberState(int64_t roleId, int state);

    // On the map: team_on_map.cpp.
    /// The leader takes the active members with him.
    void UpdateMemberPosition(int64_t roleId, Lorivane::CPOINT point, int64_t sceneId);
    bool IsTwoMemberDifferentSex() const;

    // Those who are not on the team yet: team_candidates.cpp.
    /// Lets applications, invitations and an offer of the lead run out.
    void Run(int now, int delta);
    const std::vector<stApplyMember>& GetApplicantList() const { return m_applicants; }
    int GetApplicantNum() const { return static_cast<int>(m_applicants.size()); }
    void AddApplicant(const stApplyMember& applicant);
    void RemoveApplicant(int64_t roleId);
    void ClearTeamApplicantList();
    bool IsAlreadyInviteCharacter(int64_t roleId) const;
    void AddAlreadyInviterInfo(int64_t roleId);
    void RemoveWhenInviterJoin(int64_t roleId);
    void ClearInviterList() { m_invitations.clear(); }
    void AddAlreadySetLeaderID(int64_t roleId);
    void ClearAlreadySetLeaderID() { m_leadOffers.clear(); }
    const std::vector<stTeamInfo>& GetTeamList() const { return m_teamsAround; }
    void UpdateTeamList(const std::vector<stTeamInfo>& teams);
    void ClearTeamList() { m_teamsAround.clear(); }
    const std::vector<stSingleCharacter>& GetSingleCharacterList() const { return m_singlesAround; }
    void UpdateSingleCharacterList(const std::vector<stSingleCharacter>& characters);
    void RemoveSingleCharacter(int64_t roleId);
    void ClearSingleCharacterList() { m_singlesAround.clear(); }

    // Requests: team_requests.cpp. One that cannot succeed is refused with a tip.
    void RequestCreateTeam();
    void RequestDismissTeam();
    void RequestQuitTeam();
    void RequestJoinOneTeam(int64_t roleId);
    void RequestInviteToMyTeam(int64_t roleId);
    void RequestAcceptToMyTeam(int64_t roleId);
    void RequestRemoveTeamApply(int64_t roleId);
    void RequestSwapMember(int one, int other);
    void RequestSetLeader(int index);
    void RequestExpelMember(int index);
    void RequestCallbackMember();
    void RequestSetTeamLevel(int min, int max);
    void RequestTeamListInfo();
    void RequestSingleCharList();
    void RequestAbsentReturnTeam(bool absent);
    void RequestZhenShouSummonTeam();
    void RequestWuJueSummonTeam();
    void RequestSpecialQuestTeam(int summonMapId);

    // The server's questions and refusals: team_answers.cpp. The handlers are for message boxes.
    void AskIfAcceptJoinTeam(const std::wstring& inviter, int level);
    void AskIfAcceptBeCallback(int64_t leaderId);
    void AskIfAcceptBeLeader(int64_t roleId);
    void AskIfJoinTeamLeaderJHSummon() {}
    void AskIfBeLeaderAndCreateTeam() {}
    bool HandleAcceptJoinTeam(const CEGUI::EventArgs& args);
    bool HandleRefuseJoinTeam(const CEGUI::EventArgs& args);
    bool HandleAcceptBeCallback(const CEGUI::EventArgs& args);
    bool HandleRefuseBeCallback(const CEGUI::EventArgs& args);
    bool HandleAcceptBeLeader(const CEGUI::EventArgs& args);
    bool HandleRefuseBeLeader(const CEGUI::EventArgs& args);
    bool HandleAcceptLeaderJHSummon(const CEGUI::EventArgs& args);
    bool HandleRefuseLeaderJHSummon(const CEGUI::EventArgs& args);
    bool HandleAcceptBeLeaderAndCreateTeam(const CEGUI::EventArgs& args);
    bool HandleRefuseBeLeaderAndCreateTeam(const CEGUI::EventArgs& args);
    void ShowErrorInfo(int code);

private:
    /// Something that was offered to a role, and waits for its answer.
    struct Offer {
        int64_t id;
        int life;
    };

    int countIn(eMemberState state) const;
    std::wstring namesBelow(int level, bool onlyActive, const wchar_t* separator) const;
    const stTeamMember* partner() const;
    static void showOnlyTeamMates();
    static bool isReturning();
    static void cancelWalk();
    void returnToLeader();
    void announceOrder();
    void announceData(CEvent<int64_t>& event, int64_t roleId);

    int64_t m_teamId = 0;
    eTeamState m_state = eTeamNull;
    int m_summonMapId = 0;
    int m_minLevel = kLowestLevel;
    int m_maxLevel = kHighestLevel;
    std::vector<std::unique_ptr<stTeamMember>> m_members;

    std::vector<stApplyMember> m_applicants;
    std::vector<Offer> m_invitations;
    std::vector<Offer> m_leadOffers; ///< one at most
    std::vector<stTeamInfo> m_teamsAround;
    std::vector<stSingleCharacter> m_singlesAround;

    bool m_teamEnabled = true;
    bool m_auto = false;
    bool m_acceptsLead = true;
    bool m_willingToLead = false;
};

/// Null outside the world.
inline base::Maybe<CTeamManager> GetTeamManager()
{
    return CTeamManager::GetInstance();
}
