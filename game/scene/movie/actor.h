#pragma once

#include "game/scene/objects/components_object.h"

struct stMovieSceneNpcData {
    /// The id of the player's double.
    static constexpr int64_t kPlayer = 0;

    int64_t id = 0;
    std::wstring name;
    int title = 0;
    int shape = 0;
    int flag = 0;
    int direction = Lorivane::QZDIR_BOTTOMLEFT;
};

/// An actor of a cut-scene. It does nothing by itself.
class CMovieSceneNpc : public CComponentsObject {
public:
    CMovieSceneNpc() : CComponentsObject(eSceneMovie) {}

    /// False for one that has a figure already: it keeps its looks and direction.
    bool SetAttribute(const stMovieSceneNpcData& data);
    std::wstring GetName() const override { return m_data.name; }
    int GetShapeID() const override { return m_data.shape; }

    // Over all that is in the way, to a logic point. Every jump takes the same time.
    void JumpTo(CPOINT target) { leap(eActionJump, target); }
    void JumpSecond(CPOINT target) { leap(eActionJumpSecond, target); }
    bool IsJumping() const override { return m_action == eActionJump || m_action == eActionJumpSecond; }

    void UpdateAction(Lorivane::QZUSA_TYPE notice) override;
    bool PlayAction(enumActionType action, float speed = 1) override;
    void StopMove() override;

private:
    void leap(enumActionType action, CPOINT target);
    void playWeaponEffect(bool isMagic);

    stMovieSceneNpcData m_data;
    EffectHandle m_trail;
};
