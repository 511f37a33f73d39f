#pragma once

#include "config/npc.h"
#include "game/scene/objects/components_object.h"

/// From 2 on, each has a mark of its own over the NPC's head.
enum enumNpcQuestState : int {
    eNpcNoQuest,
    eNpcQuestWithoutMark,
    eNpcFirstQuestMark,
    eNpcLastQuestMark = 6,
};

/// What the server tells of an NPC. Positions are logic ones.
struct stNpcData {
    int64_t NpcID = 0;
    int NpcBaseID = 0;
    Lorivane::CPOINT ptPos;
    Lorivane::CPOINT ptTargetPos; ///< (0, 0): it stands
    int moveSpeed = 0;            ///< a second's way
    int dir = 0;                  ///< 0: not given
    std::wstring strName;         ///< empty: that of its row
    int ShapeID = 0;              ///< 0: that of its row
    int dQuestState = 0;
    bool bHighlevel = false;
};

/// A character of the server's that no player plays. Its row of CNPCConfig decides what it does.
class CNpc : public CComponentsObject {
public:
    using Config = kestal::gsp::npc::CNPCConfig;

    /// The values of `npctype` that mean more than that it can be talked to.
    enum Type {
        kGathered = 5,
        kStrolling = 6,
        kMonster = 7,
        kTitledWhenNamed = 8,
        kTalkingMonster = 12,
        kKneeling = 13,
        kKneelingPickUp = 14,
        kFadingPickUp = 18,
        kPetOpener = 25,
    };

    static constexpr int kProcessions[] = {11153, 11270};
    static constexpr int kBonfire = 11455;

    CNpc();
    ~CNpc() override;

    // Who it is: npc.cpp.
    /// False for a base id without a row.
    virtual bool SetAttribute(const stNpcData* data);
    const stNpcData& GetData() const { return m_data; }
    int GetNpcBaseID() const { return m_data.NpcBaseID; }
    int GetNpcTypeID() const { return m_config.npctype; }
    int GetShapeID() const override { return m_data.ShapeID != 0 ? m_data.ShapeID : m_config.modelID; }
    std::wstring GetName() const override { return m_data.strName.empty() ? m_config.name : m_data.strName; }
    void SetInHighLevel(bool highLevel) override;
    /// Shape 0 gives it back its own looks and name.
    void ChangeCharacterModle(int shape, const std::wstring& name, int = 0, int = 0, int = 0);
    /// It stands for a school's chief disciple; with shape -1, for nobody.
    void SetShouXiNewShapeAndName(int shape, const std::wstring& name, const ComponentMap& components);
    /// A free place near it, from which to talk to it.
    CPOINT GetRandomVisitPosition() const;

    bool CanBeVisited() const override;
    bool CanBeAttack() const override;
    bool CanPickedUp() const override;
    int CanBeTriggered() const override;
    bool OnSetCursor() override;

    // Only a gathering point has these.
    virtual bool CanFossick() const { return false; }
    virtual bool IsCooling() const { return false; }
    virtual void AddEffect() {}
    virtual void EndCoolingState(int /*baseId*/) {}

    // What shows around it: npc_marks.cpp.
    /// An NPC that is only there for quests hides without one; some only with `hides`.
    void SetQuestState(enumNpcQuestState state, bool hides = false);
    enumNpcQuestState GetQuestState() const { return static_cast<enumNpcQuestState>(m_data.dQuestState); }
    /// An effect of "geffect/sprite/npc/".
    void SetHeadTitle(const std::wstring& name);
    void InitNameAndTitleColor();
    void AddVisitEffect();
    void RemoveVisitEffect() { detachEffect(m_visitEffect); }
    void AddFactionBattleFireEffect();
    void RemoveFactionBattleFireEffect() { detachEffect(m_fireEffect); }
    void ReleaseNameTexture() override;
    void ReloadNameTexture() override;
    void Draw(int now) override;

    // What it does by itself: npc_life.cpp.
    void Run(int now, int delta) override;
    /// May remove it from the scene.
    void UpdateAction(Lorivane::QZUSA_TYPE notice) override;
    void RandomWalk();
    void RandomTalk();
    void SetNpcKneelDown();
    /// Walks, leaps or vanishes as its row says, then fades; nothing for one that doesn't leave.
    void BeginLeaveScene();
    void SetFadeOut() { m_isFading = true; }
    bool IsLeaving() const { return m_leaveCountdown >= 0; }
    /// The scene may remove it.
    bool IsFadedOut() const { return m_isFading && GetAlpha() == 0; }

protected:
    stNpcData m_data;
    Config m_config;

private:
    bool isInProcession() const { return m_data.NpcBaseID == kProcessions[0] || m_data.NpcBaseID == kProcessions[1]; }
    Lorivane::QZDIRECTION chooseDirection();
    void writeFootTitle();
    void fade(int delta);

    std::vector<std::wstring> m_remarks;
    int m_lastRemark;
    int m_leaveCountdown = -1;
    bool m_isFading = false;

    Label m_footTitle;
    LabelColours m_titleColours{0xFF00F6FF, 0xFF002B4D};
    LabelColours m_titleHoverColours{0xFFE04389, 0xFF22010A};
    EffectHandle m_questMark;
    EffectHandle m_headTitle;
    EffectHandle m_visitEffect;
    EffectHandle m_fireEffect;
};
