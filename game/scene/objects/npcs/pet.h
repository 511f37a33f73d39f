#pragma once

#include "game/scene/objects/components_object.h"

/// What the server tells of a pet that is shown beside its master.
struct stMapPetData {
    int64_t roleid = 0;    ///< the master's
    int showpetid = 0;     ///< a row of CPetAttr
    int showpetcolour = 0; ///< its grade, which colours the name
    std::wstring showpetname;
    int footprint = 0;
    uint32_t tint = Lorivane::ISprite::kNoDye;
};

/// It follows its master, idles near them and now and then says something. Its id is the master's.
class CPet : public CComponentsObject {
public:
    CPet();

    /// False while the master is not in the scene, and for a new pet of an unknown kind.
    bool SetAttribute(const stMapPetData& data);
    const stMapPetData& GetData() const { return m_data; }
    std::wstring GetName() const override { return m_data.showpetname; }
    int GetUseLevel() const;
    int GetTaskLevel() const;
    void SetFootprint(int footprint);
    void UpdateFootprintEffect() { showFootprint(m_footprint, m_data.footprint); }

    void Run(int now, int delta) override;
    void UpdateAction(Lorivane::QZUSA_TYPE notice) override;
    /// Not while the master walks on.
    void StopMove() override;
    /// With `force` it takes a new way while it is walking.
    void RunFollow(bool force);
    void RunRandom();
    void RandomTalk();

private:
    enum class State { Following, Wandering, Idle };

    static constexpr int kRemarkPause = 6000;

    CSceneObject* master() const;
    void placeBeside(CSceneObject& master);
    void wanderAround(CSceneObject& master);

    stMapPetData m_data;
    std::vector<std::wstring> m_remarks;
    State m_state = State::Idle;
    int m_idleSince;
    int m_remarkCountdown = kRemarkPause;
    EffectHandle m_footprint;
};
