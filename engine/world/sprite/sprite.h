/*
 * Joins four parts into one figure of the world: nearly all calls go straight on to the mover
 * (place and walk), the body (looks), the actions (what is played) or the effects. The sprite
 * itself keeps what concerns the whole: model name, scale, alpha, mount height and a teleport with
 * its trail. Time comes in by three separate ways, `tick`, `Update` for the effects and
 * `UpdateAction` for the actions, so calling one doesn't stand in for the others. The parts are
 * built with a reference to the sprite, and the actions with one to the body too, which ties them
 * to this object and to the order of the members.
 */
#pragma once

#include "engine/world/camera/camera.h"
#include "engine/world/sprite/actions.h"
#include "engine/world/sprite/attached_effects.h"
#include "engine/world/sprite/body.h"
#include "engine/world/sprite/mover.h"

namespace Lorivane {

/// A body, the actions that it plays, a mover and effects, behind one interface. It must not outlive the engine's
/// managers, nor be deleted by one of its own reports.
class Sprite : public ISprite, public CameraTarget {
public:
    Sprite(EngineBase* engine, const std::wstring& modelName);
    // The parts are constructed with `*this`, so a memberwise copy would take over parts made for
    // another sprite. Declaring this also keeps the compiler from adding a move constructor, which
    // is why sprites are handed about by pointer.
    Sprite(const Sprite&) = delete;
    ~Sprite() override;

    // For the world

    /// Teleports, updates the effects and walks.
    void tick(int now, int delta);
    /// Relative to the location.
    QZBase footLine() const { return m_body.model() ? m_body.model()->base : QZBase(); }
    /// The back parts of the effects.
    void RenderBeforeMid() override;
    /// The body once more, translucent: it shines through what covers it.
    void RenderSpriteOnly() override;
    /// Debugging marks along trail and route.
    void RenderPath() const { m_mover.RenderPath(); }
    int effectCount() const { return m_effects.count(); }
    /// Adds to the counts by name.
    void countEffects(std::map<std::wstring, int>& counts) const { m_effects.count(counts); }

    // A span owns nothing: use it at once instead of keeping it across a call that may change the
    // route.
    std::span<const astar::Point> remainingPath() const override { return m_mover.waypoints(); }
    // y grows downwards, so the height is subtracted: at (100, 200) with a height of 80 the title
    // goes to (100, 120).
    CPOINT GetTitleLocation() const override { return GetLocation() - CPOINT(0, titleHeightAboveGround()); }
    bool TestPoint(CPOINT point, int tolerance, float alpha) override;

    // Goes by the stored name alone. A name can be there while `m_body.model()` is null, which is
    // why `footLine` tests for that and falls back to a default base.
    int GetType() const override { return m_modelName.empty() ? kNoModel : kFlatType; }
    void Update(unsigned delta) override { m_effects.update(delta); }
    // The elapsed time is dropped: `advance` gets none from the caller.
    void UpdateAction(unsigned) override { m_actions.advance(); }

    // Looks
    bool SetModel(const std::wstring& name, bool async = true) override;
    // Refers to the sprite's own string, so copy it if it has to outlast the sprite or a change of
    // model.
    const std::wstring& GetModelName() const override { return m_modelName; }
    bool SetComponent(int layer, const std::wstring& name, QZCOLOR tint = {}) override;
    bool GetComponent(int layer, std::wstring& name) const override { return m_body.getComponent(layer, name); }
    bool SetComponentColor(int layer, QZCOLOR dye) override { return m_body.dye(layer, dye); }
    bool GetComponentColor(int layer, QZCOLOR& color) const override { return m_body.getColor(layer, color); }
    void SetComponentAniReleaseFlag(QZANI_RELEASE_FLAG flag) override { m_body.setReleaseFlag(flag); }
    void SetRideName(const std::wstring& mount) override;
    // Riding is told by the presence of a height, not by its value: a mount of height 0 still
    // counts, though `GetHorseHeight` answers 0 both then and on foot.
    bool IsRiding() const override { return m_mountHeight.has_value(); }
    int GetHorseHeight() const override { return m_mountHeight.value_or(0); }
    void SetScale(float scale) override { m_scale = scale; }
    float GetScale() const override { return m_scale; }
    void SetAlpha(uint8_t alpha) override { m_alpha = alpha; }
    uint8_t GetAlpha() const override { return m_alpha; }
    void SetScreenCoord(bool onScreen) override { m_onScreen = onScreen; }
    bool GetScreenCoord() const override { return m_onScreen; }
    int GetBubbleItemOffset() const override;
    // `SpriteLayers::sort` asks this for its sprites; one that answers false gets no place in the
    // drawing order of that layer.
    bool TestViewport(const CRECT& view) const override;

    // Actions
    bool SetDefaultAction(const std::wstring& name, QZSPRITE_ACTION_LOAD_TYPE load = QZSALT_SYNC, float speed = 1,
                          bool holdLastFrame = false) override
    {
        return m_actions.setDefault(name, load, speed, holdLastFrame);
    }
    const std::wstring& GetDefaultAction() const override { return m_actions.defaultName(); }
    // Default arguments follow the static type of the call: through an `ISprite` the defaults
    // declared there apply, not these. Keep both alike.
    bool PlayAction(const std::wstring& name, QZSPRITE_ACTION_LOAD_TYPE load = QZSALT_SYNC, float speed = 1) override
    {
        return m_actions.play(name, load, speed);
    }
    const std::wstring& GetCurActionName() const override { return m_actions.playedName(); }
    uint16_t GetCurrentActionType() const override;
    int GetCurrentFrame() const override { return m_actions.frame(); }
    int GetTotalFrame() const override { return m_actions.frameCount(); }
    bool GetActionTimeByName(const std::wstring& name, float& seconds) const override;
    void DumpAllActionNames(std::vector<std::wstring>& names) const override;
    // The name is looked up first and the result handed on, whereas `HoldAction` and
    // `ReleaseAction` give the body the name itself.
    Prefetch PrefetchAction(const std::wstring& name) override { return m_body.prefetch(m_body.findAction(name)); }
    void HoldAction(const std::wstring& name) override { m_body.hold(name); }
    void ReleaseAction(const std::wstring& name) override { m_body.release(name); }
    void RegisterFrameNotify(SpriteNotify* notify, const std::wstring& action, int frame) override
    {
        // A notice is the triple of receiver, action and frame, so one receiver can wait for
        // several frames or actions at a time.
        m_actions.notices.addOnce({notify, action, frame});
    }
    void DeregisterFrameNotify(SpriteNotify* notify, const std::wstring& action, int frame) override
    {
        // Built from the same three values as at registration; the caller has to repeat them to
        // name the notice that is meant.
        m_actions.notices.remove(FrameNotice{notify, action, frame});
    }
    // Drops the notices of all receivers, not just those of the caller.
    void ClearAllNotify() override { m_actions.notices.clear(); }

    // Effects
    using ISprite::PlayEffect;
    using ISprite::SetDurativeEffect;
    // An override hides the other overloads of its name in the base class; the using-declarations
    // above keep those callable on a `Sprite`.
    void PlayEffect(const std::wstring& name, int x, int y, int loops, unsigned flags,
                    unsigned char soundType = 0) override
    {
        m_effects.play(name, {x, y}, loops, flags, soundType);
    }
    EffectHandle SetDurativeEffect(const std::wstring& name, const CPOINT& offset, unsigned flags) override
    {
        return m_effects.addLasting(name, offset, flags);
    }
    EffectHandle SetContinueEffect(const std::wstring& begin, const std::wstring& middle, const std::wstring& end,
                                   int totalTime, const CPOINT& offset, unsigned flags) override
    {
        return m_effects.addList(begin, middle, end, totalTime, offset, flags);
    }
    void RemoveDurativeEffect(IEffect* effect) override { m_effects.remove(effect); }
    bool ChangeEffectOffset(IEffect* effect, const CPOINT& offset) override { return m_effects.move(effect, offset); }
    CPOINT GetEffectPos() const override;

    // Standing
    void SetLocation(const CPOINT& location) override { m_mover.setLocation(location); }
    CPOINT GetLocation() const override { return m_mover.location(); }
    CPOINT GetLogicLocation() const override { return m_mover.logicLocation(); }
    void SetLocationDirection(const astar::Point& point) override { m_mover.setLocationDirection(point); }
    void SetDirection(QZDIRECTION direction) override { m_mover.setDirection(direction); }
    void SetDirection(int x, int y) override { m_mover.face({x, y}); }
    QZDIRECTION GetDirection() const override { return m_mover.getDirection(); }
    FPOINT GetVectorDirection() const override { return m_mover.heading(); }
    // What the interface calls four directions is, for the mover, a limit to the diagonals. The
    // flag is merely stored, so nothing turns at the moment of the call.
    void SetOnly4Dir(bool only) override { m_mover.onlyDiagonals = only; }
    bool IsOnly4Dir() const override { return m_mover.onlyDiagonals; }

    // Walking
    void MoveTo(int x, int y, int range = 0, const CPOINT* area = nullptr) override
    {
        m_mover.MoveTo({x, y}, range, area);
    }
    void MoveTo(const astar::Path& path) override { m_mover.MoveTo(path); }
    void StopMove() override { m_mover.StopMove(); }
    bool IsMoving() const override { return m_mover.IsMoving(); }
    void GetPath(astar::Path& path) const override { m_mover.GetPath(path); }
    // Speed, suspension, mask and actor flag are plain writes to fields of the mover. None of them
    // restarts or replans a walk by itself.
    void SetMoveSpeed(float speed) override { m_mover.speed = speed; }
    float GetMoveSpeed() const override { return m_mover.speed; }
    void SetMoveSuspended(bool suspended) override { m_mover.suspended = suspended; }
    bool IsMoveSuspended() const override { return m_mover.suspended; }
    void SetMoveMask(uint32_t mask) override { m_mover.moveMask = mask; }
    void SetActor(bool actor) override { m_mover.isActor = actor; }
    void KeepMoveTrail(bool keep) override { m_mover.KeepMoveTrail(keep); }
    bool IsKeepMoveTrail() const override { return m_mover.IsKeepMoveTrail(); }
    bool TakeMoveTrail(astar::Path& trail) override { return m_mover.TakeMoveTrail(trail); }
    bool InAttackRange(const CPOINT& target, int range, uint32_t mask) override
    {
        return m_mover.InAttackRange(target, range, mask);
    }
    void TeleportWithBlur(const CPOINT& target, int duration, int fade) override;

private:
    // Both ends are kept, not just the target, so that a place between them can be worked out
    // while the teleport lasts.
    struct Teleport {
        CPOINT origin;
        CPOINT target;
        int start;
        int duration;
        int fade;
    };

    /// Where a teleporting sprite has been drawn.
    struct TrailMark {
        CPOINT location;
        int time;
    };

    // Private, as drawing comes in through the base class: callers such as `SpriteLayers::render`
    // use `Render`.
    void RenderEntity(Canvas* canvas) override;
    void checkLocation();
    void advanceTeleport(int now);
    /// Fading copies of the body along the way.
    void drawTeleportTrail();
    // Measured upwards as a positive number; `GetTitleLocation` subtracts it.
    int titleHeightAboveGround() const;

    std::wstring m_modelName;
    float m_scale = 1;
    uint8_t m_alpha = 255;
    bool m_onScreen = false;
    bool m_offTheMap = false;         ///< And the game has been told.
    // No value means on foot, which a plain 0 could not tell from a mount without height.
    std::optional<int> m_mountHeight; ///< While riding.
    // Empty unless a teleport is under way.
    std::optional<Teleport> m_teleport;
    std::vector<TrailMark> m_trail;

    // The parts come after the plain fields, so those have their values by the time that a part is
    // built with `*this`. While the mover is being built, the other three parts don't exist yet:
    // its constructor must not reach them through the sprite.
    SpriteMover m_mover{*this};
    SpriteBody m_body{*this};
    // Has to stay below the body, which its constructor is given. Members are destroyed in reverse
    // order, so the body is still there while the actions are torn down.
    SpriteActions m_actions{*this, m_body};
    AttachedEffects m_effects{*this};
};

} // namespace Lorivane
