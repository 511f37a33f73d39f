#pragma once

#include "game/scene/objects/characters/character_data.h"
#include "game/scene/objects/characters/character_pictures.h"
#include "game/scene/objects/characters/number_popups.h"
#include "game/scene/objects/components_object.h"

#include <array>

namespace kestal::gsp::title {
struct CTitleConfig;
}

/// A player's role in the world. Points are logic ones.
class CCharacter : public CComponentsObject {
public:
    CCharacter();

    // The role: character.cpp.
    /// Also for a role that is there already.
    virtual void SetAttribute(const stCharacterData* data);
    const stCharacterData& GetData() const { return m_data; }
    std::wstring GetName() const override { return m_data.strName; }
    /// Writes the name anew.
    void SetName(const std::wstring& name);
    int GetShapeID() const override { return m_data.shape; }
    virtual void SetShapeID(int shape);
    virtual int GetLevel() const { return m_data.level; }
    virtual int GetSex() const { return m_data.eSex; }
    virtual int GetSchool() const { return m_data.eSchool; }
    virtual int GetCamp() const { return m_data.camp; }
    void SetCamp(int camp);
    int GetAwakeState() const { return m_data.awakestate; }
    void SetAwakeState(int state);
    void SetFootprint(int footprint);
    void UpdateFootprintEffect() { showFootprint(m_footprint, m_data.footprint); }
    void SetInHighLevel(bool highLevel) override;
    bool IsInChallengeArea() const;
    void ChangeSpriteModel(int modelId) override;
    void AddPopoMsg(int effectId, int value, int colour, int priority)
    {
        m_popups.add(effectId, value, colour, priority);
    }
    const CCharacterInfoManager& popups() const { return m_popups; }
    void ShowTransparentMan() {}

    void Run(int now, int delta) override;
    void UpdateAction(Lorivane::QZUSA_TYPE notice) override;
    /// During a jump it only keeps the point, for after the landing.
    bool MoveTo(CPOINT target) override;
    /// Not during a jump, nor while the one it follows walks on.
    void StopMove() override;

    bool CanBeAttack() const override { return !isMainCharacter(); }
    bool CanJoinInTeam() const { return true; }

    // Its title and name: captions.cpp.
    virtual void SetTitle(int titleId, const std::wstring& text);
    /// The title's own name where the role has no text for it.
    virtual std::wstring GetTitle() const { return GetTitleForClassCharacter(); }
    std::wstring GetTitleForClassCharacter() const;
    int GetTitleID() const { return m_data.TitleID; }
    const kestal::gsp::title::CTitleConfig& GetTitleConfig() const;
    void UpdataTitleTexture() { m_title.label.set(GetTitle()); }
    void ReleaseTitleTexture() { m_title.label.release(); }
    void ReloadTitleTexture() { UpdataTitleTexture(); }
    void UpdatNameTexture(bool release) override;
    void ReleaseNameTexture() override;
    void ReloadNameTexture() override;
    void UpdateTitleEffect();
    void UpdateAwakeEffect();
    void Draw(int now) override;

    // Its team: following.cpp.
    bool IsOnTeam() const { return m_data.teamID != 0; }
    int64_t GetTeamID() const { return m_data.teamID; }
    int GetTeamIndex() const { return IsOnTeam() ? m_data.teamindex : 0; }
    int GetTeamState() const { return IsOnTeam() ? m_data.teamstate : 0; }
    bool IsTeamLeader() const { return GetTeamIndex() == stCharacterData::kLeaderIndex; }
    CCharacter* GetTeamLeader() const { return teamMember(stCharacterData::kLeaderIndex); }
    virtual void SetTeamInfo(int64_t teamId, int index, int state);
    /// Finds the member in front of it, if it walks with its team.
    virtual void SetTeamFollow();
    /// Null as well once that character is gone.
    CCharacter* GetTeamFollowTarget() const { return m_followed.get(); }
    /// With `force` it takes a new way while it is walking.
    void RunTeamFollow(bool force);

    // What shows over its head, and its other states: states.cpp.
    void UpdateCharacterState(int bits);
    /// Both take one bit, and leave `characterstate` alone.
    void AddCharacterState(eCharacterState state);
    void RemoveCharacterState(eCharacterState state);
    bool IsSetCharacterState(int bits) const { return (m_data.characterstate & bits) != 0; }
    bool IsInFamilySpecialState() const { return IsSetCharacterState(eCharacterStateFamily); }
    /// The rows of marks over its head, 0 to 2.
    int GetHeadEffectNum() const { return hasLowerMark() + hasUpperMark(); }
    void UpdateTeamLeaderEffect();
    void SetTeamLeaderEffectVisible(bool visible);
    void BeginThunderState();
    void EndThunderState() { ChangeSpriteModel(ownModel()); }
    void LeaveHJXY() { hideByState(false); }
    virtual void OnStartStall();
    virtual void OnCloseStall(bool quiet);
    /// Glows while it is near the bonfire.
    void UpdateLongZhouGouHuoEffect(CPOINT bonfire);
    void RemoveLongZhouGouHuoEffect() { detachEffect(m_bonfire); }

    // The wedding: ceremony.cpp.
    /// A step that doesn't exist ends it.
    void DealBaiTangState(int step);
    void FinishBaiTang();
    bool IsInBaiTangState() const { return m_ceremonyStep != 0; }

    // Leaps over gaps: jumps.cpp.
    /// Walks to `from` first. With `passOn` it waits for a jump that is under way, and a leader's team jumps too.
    void SetJumpInfo(CPOINT from, CPOINT to, bool passOn);
    void JumpTo(CPOINT to);
    /// Lands.
    void StopJump();
    void ClearJump();
    void ClearJumpWaiting() { m_nextJump.reset(); }
    /// Takes back a jump that the server has refused, a leader's with those of the team.
    void SetJumpDrawBack(CPOINT point, bool highLevel);
    /// Stands there, whatever it was doing.
    virtual void InitPosition(CPOINT point, bool highLevel);
    bool IsJump() const { return m_inAir; }
    bool IsJumping() const override { return m_inAir && (m_action == eActionJump || m_action == eActionJumpSecond); }
    /// Where it will stand when it is not in the air.
    CPOINT landingPoint() const { return m_inAir && m_jump ? m_jump->to : GetLogicLocation(); }
    bool IsGoingToJump() const { return !m_inAir && m_jump; }

protected:
    // For the main character, who reports its ways.
    virtual void onFollowingSetOut() {}
    virtual void onFollowingStopped() {}
    virtual void onDrawnBackTo(CPOINT) {}
    /// After a jump, with the speed and the mask of one on foot.
    virtual void walkAgain();

    stCharacterData m_data;

private:
    enum Mark { kFamily, kLeader, kBattle, kWatch, kFirst, kSecond, kThird, kOrnament, kMarkCount };
    struct StateMark;

    struct Jump {
        CPOINT from;
        CPOINT to;
    };

    /// What the title's row says, fetched once.
    struct Title {
        Label label;
        std::optional<LabelColours> colours; ///< of a title that is written
        CharacterPicture picture;
        EffectHandle effect;
    };

    static constexpr int kThunderModel = 6138;
    static constexpr int kMarkHeight = 25;

    int ownModel() const { return m_data.actuallyshape != 0 ? m_data.actuallyshape : m_data.shape; }
    int shownModel() const { return IsSetCharacterState(eCharacterStateThunder) ? kThunderModel : ownModel(); }

    void chooseBadge();
    int titleLift(int onHorseback) const;
    void drawName(CPOINT topCentre);

    CCharacter* teamMember(int index) const;
    std::vector<CCharacter*> followers() const;
    bool findFollowed();

    static const StateMark* markOf(eCharacterState state);
    bool hasLowerMark() const { return m_marks[kFamily] || m_marks[kLeader] || m_marks[kBattle] || m_marks[kWatch]; }
    bool hasUpperMark() const { return m_marks[kFirst] || m_marks[kSecond] || m_marks[kThird]; }
    void showMark(const StateMark& mark);
    void showLeaderMark();
    void stackMarks();
    /// With its pet.
    void hideByState(bool hidden);

    void runCeremony(int delta);

    void approachJump();
    void takeOffOrWalkOn();
    void runJump(int delta);
    void endJump();
    void standAt(std::optional<CPOINT> point, bool highLevel);

    Title m_title;
    CharacterPicture m_badge; ///< left of the name
    bool m_isGameMaster = false;
    EngineEffect m_awake;
    CCharacterInfoManager m_popups;

    std::array<EffectHandle, kMarkCount> m_marks;
    EffectHandle m_footprint;
    EffectHandle m_bonfire;
    base::Weak<CCharacter> m_followed;

    int m_ceremonyStep = 0;
    int m_ceremonyCountdown = 0;

    std::optional<Jump> m_jump;
    std::optional<Jump> m_nextJump;
    bool m_inAir = false;
    int m_timeInAir = 0;
    EffectHandle m_jumpEffect;
};
