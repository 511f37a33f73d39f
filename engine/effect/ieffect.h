#pragma once

#include "base/life.h"
#include "engine/base/color.h"
#include "engine/base/direction.h"
#include "engine/base/geometry.h"

namespace Lorivane {

class IEffect;
class IParticleEffect;

enum QZEFFECT_PLAY_STATE : int32_t { QZEPS_PLAYING, QZEPS_PAUSED, QZEPS_STOPPED, QZEPS_NOT_LOADED };

/// Where an effect sits on a sprite.
enum QZEFFECT_BIND_TYPE : int32_t { QZEBT_UNKNOWN = -1, QZEBT_LOCATION, QZEBT_EFFECT_POINT };

/// The world's eight layers of effects: 0 to 4 lie on the map, 5 to 7 on the battle ground.
enum QZEFFECT_LAYER : int32_t {
    QZEL_GROUND = 0, ///< Under the sprites.
    QZEL_UPPER = 2,  ///< Between those on the ground and those on bridges.
    QZEL_TOP = 4,
    QZEL_BATTLE_LOW,
    QZEL_BATTLE_MID,
    QZEL_BATTLE_HEIGHT,
};

/// The battle counts its three layers from 0.
constexpr QZEFFECT_LAYER transformWarLayer2NewLayer(int layer)
{
    const bool ofBattle = layer >= 0 && layer <= QZEL_BATTLE_HEIGHT - QZEL_BATTLE_LOW;
    return static_cast<QZEFFECT_LAYER>(ofBattle ? QZEL_BATTLE_LOW + layer : layer);
}

/// A listener may remove or delete itself while it is told. To be rid of the effect, it hands it to
/// `EffectManager::deleteLater`.
class IEffectNotify {
public:
    virtual ~IEffectNotify() = default;

    virtual void OnStop(IEffect*) {}
    /// After every pass, also of an effect that goes on looping.
    virtual void OnEnd(IEffect*) {}
    /// The effect is half gone: the pointer only tells which one it was.
    virtual void OnDelete(IEffect*) {}
    virtual void OnAsyncLoaded(IEffect*, bool /*ok*/) {}
};

/// What the game sees of an animation, a particle system, a composite or a list of effects. Whoever keeps a
/// pointer to an effect that somebody else owns keeps its `token()` too. GL thread only.
class IEffect : public base::Life {
public:
    virtual ~IEffect() = default;

    // Each answers whether it changed the play state. Only a stopped effect can be played.
    virtual bool Play() = 0;
    virtual bool Stop() = 0;
    virtual bool Pause() = 0;
    virtual bool Resume() = 0;
    virtual QZEFFECT_PLAY_STATE GetPlayState() const = 0;

    virtual void SetLocation(CPOINT location) = 0;
    virtual CPOINT GetLocation() const = 0;
    virtual void SetDirection(QZDIRECTION direction) = 0;
    /// The one of the eight directions that is nearest to `heading`.
    virtual void SetDirection(FPOINT heading) = 0;
    virtual QZDIRECTION GetDirection() const = 0;
    virtual void SetRotationRadian(float radians) = 0;
    virtual float GetRotationRadian() const = 0;
    virtual void SetScale(float x, float y) = 0;
    void SetScale(float scale) { SetScale(scale, scale); }
    void SetScale(FPOINT scale) { SetScale(scale.x, scale.y); }
    virtual FPOINT GetScale() const = 0;
    virtual void SetVertexColor(QZCOLOR color) = 0;
    virtual QZCOLOR GetVertexColor() const = 0;
    /// Around the effect's origin.
    virtual CRECT GetRelBouningBox() const = 0;

    virtual void SetEffectBindType(QZEFFECT_BIND_TYPE type) = 0;
    virtual QZEFFECT_BIND_TYPE GetEffectBindType() const = 0;

    // Kept and passed on; no effect plays a sound.
    virtual void SetSoundType(uint8_t type) = 0;
    virtual uint8_t GetSoundType() const = 0;
    virtual void SetSoundPriority(int16_t priority) = 0;
    virtual int16_t GetSoundPriority() const = 0;

    /// Null unless this is a particle effect.
    virtual IParticleEffect* TryConvertToParticle() { return nullptr; }
    const IParticleEffect* TryConvertToParticle() const { return const_cast<IEffect*>(this)->TryConvertToParticle(); }

    /// Listeners are not owned, and are told once each, in the order in which they came.
    virtual void AddNotify(IEffectNotify* listener) = 0;
    virtual void RemoveNotify(IEffectNotify* listener) = 0;
    virtual void ClearNotify() = 0;
};

} // namespace Lorivane
