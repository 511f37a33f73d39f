#pragma once

#include "config/npc.h"
#include "game/scene/objects/scene_object.h"

/// A passer-by of whom the server knows nothing: its row of CSceneNPCConfig tells where it stands and what it says.
class CSceneNpc : public CSceneObject {
public:
    /// The values of the base row's `type` that mean something.
    enum Type { kKneels = 51, kNeverHighlighted = 52 };

    CSceneNpc() : CSceneObject(eSceneClientNpc) {}

    /// False for an id without a row.
    bool SetAttribute(int configId);
    const kestal::gsp::npc::CSceneNPCBase& GetBase() const { return m_base; }
    std::wstring GetName() const override { return m_base.name; }
    int GetShapeID() const override { return m_base.shapeid; }
    bool CanBeVisited() const override { return !m_base.chatidlist.empty(); }

    void Run(int now, int delta) override;
    void Draw(int now) override;
    void UpdateAction(Lorivane::QZUSA_TYPE notice) override;

    /// Says one of these message tips.
    void RandomTalk(const std::vector<int>& tips);
    void IntervalTalkRun(int delta);
    void NearbyTalkRun();
    void CharacterGatherTalkRun();
    void RandomWalk();
    void SetNpcKneelDown() { PlayAction(eActionKneelDown); }

private:
    /// Lines for the moment at which something begins to hold.
    struct Occasion {
        std::vector<int> tips;
        bool holds = false;
    };

    static constexpr int kLookAroundMs = 3000;

    void makeFigure();
    Lorivane::QZDIRECTION chooseDirection() const;
    void notice(Occasion& occasion, bool holds);
    CPOINT home() const { return {m_config.posx, m_config.posy}; }

    kestal::gsp::npc::CSceneNPCConfig m_config{};
    kestal::gsp::npc::CSceneNPCBase m_base{};
    std::vector<int> m_idleTips;
    Occasion m_playerNear;
    Occasion m_crowd;
    int m_untilIdleTalk = -1;
    int m_untilLookAround = kLookAroundMs;
};
