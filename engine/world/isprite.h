#pragma once

#include "engine/effect/effect_handle.h"
#include "engine/world/path/point.h"
#include "engine/world/sprite/entity.h"

#include <string>

namespace Lorivane {

class ISprite;

/// How much of an action's pictures must be there for it to start. A refusal starts loading them.
enum QZSPRITE_ACTION_LOAD_TYPE : int32_t {
    QZSALT_SYNC,         ///< None: what is missing is read while drawing.
    QZSALT_ASYNC,        ///< All.
    QZSALT_ASYNC_PARTLY, ///< The first of each layer.
};

/// How far an action's pictures are; a larger value is the worse news.
enum class Prefetch { Loaded, PartlyLoaded, NotLoaded };

enum QZANI_RELEASE_FLAG : int32_t {
    QZARF_WHEN_IDLE,
    QZARF_SOON, ///< At the collector's next pass.
};

/// How an effect sits on a sprite; they combine.
enum SpriteEffectFlag : uint32_t {
    EffectAtEffectPoint = 0x1,  ///< Instead of at the location. Lasting effects only.
    EffectAsItsFileSays = 0x2,  ///< At the effect point if that is its bind type.
    EffectOnFirstBinding = 0x8, ///< No sprite has bindings: such an effect only turns with it.
    EffectOnSecondBinding = 0x10,
    EffectFollowsFrame = 0x20, ///< An animation shows the frame of the sprite's number.
    EffectOffsetTurns = 0x40,  ///< The offset is that for facing down, and turns with the sprite.
    EffectLoadsInBackground = 0x80,
    EffectUnscaled = 0x100,
    EffectSilent = 0x200,
    EffectOnTop = 0x400,      ///< Drawn by the world, after all sprites.
    EffectUnderneath = 0x800, ///< Drawn before all sprites of the layer, as shadows are.
};

class SpriteNotify {
public:
    virtual void OnPlayFrame(ISprite* sprite, const std::wstring& action, int frame) = 0;

protected:
    ~SpriteNotify() = default;
};

/// An animated figure that walks: one component on each layer of a model, an action that runs by default and one
/// played over it, and effects. It reports through `IApp::OnUpdateSpriteAction`, which may do anything to it.
///
/// Positions are world pixels and times milliseconds. An unknown model, layer, component or action answers false and
/// changes nothing. GL thread only.
class ISprite : public EntitativeObj {
public:
    // The answers of `GetType`.
    static constexpr int kNoModel = -1;
    static constexpr int kFlatType = 0;
    static constexpr int kSkeletalType = 1; ///< Can lean and carry others.

    /// The colour that takes a component's dye off.
    static constexpr QZCOLOR kNoDye = 0xFF808000;

    using EntitativeObj::EntitativeObj;

    virtual int GetType() const = 0;
    /// Places and advances the effects.
    virtual void Update(unsigned delta) = 0;
    /// Chooses the frame for the engine's tick.
    virtual void UpdateAction(unsigned delta) = 0;

    // Looks

    /// Another model starts without components and actions. An unknown one is taken too, and shows nothing.
    virtual bool SetModel(const std::wstring& name, bool async = true) = 0;
    virtual const std::wstring& GetModelName() const = 0;
    /// An empty name clears the layer. A component on a layer for mounts makes the sprite ride.
    virtual bool SetComponent(int layer, const std::wstring& name, QZCOLOR tint = {}) = 0;
    virtual bool GetComponent(int layer, std::wstring& name) const = 0;
    /// Dyes the layer; false also for `kNoDye`.
    virtual bool SetComponentColor(int layer, QZCOLOR dye) = 0;
    virtual bool GetComponentColor(int layer, QZCOLOR& color) const = 0;
    virtual void SetComponentAniReleaseFlag(QZANI_RELEASE_FLAG flag) = 0;
    /// Lifts the rider by the mount's height; an empty name dismounts.
    virtual void SetRideName(const std::wstring& mount) = 0;
    virtual bool IsRiding() const = 0;
    virtual int GetHorseHeight() const = 0;
    /// Effects that are attached already keep theirs.
    virtual void SetScale(float scale) = 0;
    virtual float GetScale() const = 0;
    /// With 0 not even the effects are drawn.
    virtual void SetAlpha(uint8_t alpha) = 0;
    virtual uint8_t GetAlpha() const = 0;
    /// Whether the location is on the screen instead of the map.
    virtual void SetScreenCoord(bool onScreen) = 0;
    virtual bool GetScreenCoord() const = 0;
    /// How high above the location a speech bubble starts.
    virtual int GetBubbleItemOffset() const = 0;
    /// Whether the location, the action's box or the title lies in the view.
    virtual bool TestViewport(const CRECT& view) const = 0;

    // Actions. `speed` multiplies an action's time, so above 1 it is slower.

    virtual bool SetDefaultAction(const std::wstring& name, QZSPRITE_ACTION_LOAD_TYPE load = QZSALT_SYNC,
                                  float speed = 1, bool holdLastFrame = false) = 0;
    virtual const std::wstring& GetDefaultAction() const = 0;
    /// One pass; an empty name returns to the default action. Nothing shows or ends without a default action.
    virtual bool PlayAction(const std::wstring& name, QZSPRITE_ACTION_LOAD_TYPE load = QZSALT_SYNC,
                            float speed = 1) = 0;
    /// Empty while the default action runs.
    virtual const std::wstring& GetCurActionName() const = 0;
    /// Bit n - 1 for each type n that the running action has in "/sprite/acttype.lmx".
    virtual uint16_t GetCurrentActionType() const = 0;
    virtual int GetCurrentFrame() const = 0;
    virtual int GetTotalFrame() const = 0;
    virtual bool GetActionTimeByName(const std::wstring& name, float& seconds) const = 0;
    virtual void DumpAllActionNames(std::vector<std::wstring>& names) const = 0;
    virtual Prefetch PrefetchAction(const std::wstring& name) = 0;
    /// Loads the action's pictures and keeps them, also those of later components, until one release.
    virtual void HoldAction(const std::wstring& name) = 0;
    virtual void ReleaseAction(const std::wstring& name) = 0;
    /// `notify`, which is not owned, hears whenever that action enters that frame.
    virtual void RegisterFrameNotify(SpriteNotify* notify, const std::wstring& action, int frame) = 0;
    virtual void DeregisterFrameNotify(SpriteNotify* notify, const std::wstring& action, int frame) = 0;
    virtual void ClearAllNotify() = 0;

    // Effects. The sprite owns them; `flags` are `SpriteEffectFlag`s.

    virtual void PlayEffect(const std::wstring& name, int x, int y, int loops, unsigned flags,
                            unsigned char soundType = 0) = 0;
    /// Loops until it is removed. Empty when it is plain at once that it cannot be loaded.
    virtual EffectHandle SetDurativeEffect(const std::wstring& name, const CPOINT& offset, unsigned flags) = 0;
    /// The same for the list of `EffectManager::CreateListEffect`.
    virtual EffectHandle SetContinueEffect(const std::wstring& begin, const std::wstring& middle,
                                           const std::wstring& end, int totalTime, const CPOINT& offset,
                                           unsigned flags) = 0;
    /// Stops it without telling its listeners; it is gone after the next update. Null, or another's, is ignored.
    virtual void RemoveDurativeEffect(IEffect* effect) = 0;
    virtual bool ChangeEffectOffset(IEffect* effect, const CPOINT& offset) = 0;
    /// The effect point, relative to the location.
    virtual CPOINT GetEffectPos() const = 0;

    // Standing

    /// Ends a walk.
    virtual void SetLocation(const CPOINT& location) = 0;
    virtual CPOINT GetLocation() const = 0;
    virtual CPOINT GetLogicLocation() const = 0;
    virtual void SetLocationDirection(const astar::Point& inLogicPixels) = 0;
    virtual void SetDirection(QZDIRECTION direction) = 0;
    /// Faces the point.
    virtual void SetDirection(int x, int y) = 0;
    virtual QZDIRECTION GetDirection() const = 0;
    virtual FPOINT GetVectorDirection() const = 0;
    /// For models that have only the four diagonals.
    virtual void SetOnly4Dir(bool only) = 0;
    virtual bool IsOnly4Dir() const = 0;

    // Walking. Ranges, speeds and paths are in logic pixels.

    /// Walks to `range` short of the point, searching only in an `area` of that size around the sprite if one is
    /// given. Without a route nothing changes.
    virtual void MoveTo(int x, int y, int range = 0, const CPOINT* area = nullptr) = 0;
    /// Goes on along `path` if that starts where the present one ends; else jumps to its start first.
    virtual void MoveTo(const astar::Path& path) = 0;
    virtual void StopMove() = 0;
    /// A stop is reported 80 ms after this has turned false, and not at all if the walk goes on before.
    virtual bool IsMoving() const = 0;
    /// The position and the waypoints ahead; nothing while it stands.
    virtual void GetPath(astar::Path& path) const = 0;
    /// A millisecond's way.
    virtual void SetMoveSpeed(float speed) = 0;
    virtual float GetMoveSpeed() const = 0;
    virtual void SetMoveSuspended(bool suspended) = 0;
    virtual bool IsMoveSuspended() const = 0;
    /// The bits of a maze cell that block this sprite.
    virtual void SetMoveMask(uint32_t mask) = 0;
    /// An actor walks on the stage, if there is one: see `IWorld::LeaveStage`.
    virtual void SetActor(bool actor) = 0;
    virtual void KeepMoveTrail(bool keep) = 0;
    virtual bool IsKeepMoveTrail() const = 0;
    /// Appends the way walked since the last call; false when there is none.
    virtual bool TakeMoveTrail(astar::Path& trail) = 0;
    /// Whether the point is that near, with no cell of `mask` in between.
    virtual bool InAttackRange(const CPOINT& target, int range, uint32_t mask) = 0;
    /// Glides there in `duration`, and cannot walk until `fade` later.
    virtual void TeleportWithBlur(const CPOINT& target, int duration, int fade) = 0;

    // Kept for the game to read back. It makes shadows as effects.
    void EnableShadow(bool enabled) { m_shadow = enabled; }
    bool IsEnableShadow() const { return m_shadow; }

    // Turning, leaning, sockets and sounds need a model with a skeleton; flat sprites refuse them.
    virtual bool AttachSprite(const std::wstring& /*hostSocket*/, const std::wstring& /*riderSocket*/,
                              ISprite* /*rider*/, const QZVECTOR3& /*offset*/)
    {
        return false;
    }
    virtual bool DetachSprite(ISprite* /*rider*/) { return false; }
    void SetAutoRotationTimePerPI(float) {}
    void SetSpriteIncline(float) {}
    bool GetSocketPos(const std::wstring& /*socket*/, CPOINT&) const { return false; }
    void PlayEffect(const std::wstring& /*name*/, const CPOINT& /*offset*/, int /*loops*/,
                    const std::wstring& /*socket*/, bool /*async*/)
    {
    }
    EffectHandle SetDurativeEffect(const std::wstring& /*name*/, const CPOINT& /*offset*/,
                                   const std::wstring& /*socket*/, bool /*async*/)
    {
        return {};
    }

private:
    bool m_shadow = false;
};

} // namespace Lorivane
