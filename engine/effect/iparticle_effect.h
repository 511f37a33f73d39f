#pragma once

#include "engine/base/geometry.h"

#include <span>

namespace Lorivane {

class IEffect;

enum QZParticleEffectCycleMode : int32_t {
    QZPCM_RESTART = -2, ///< The effect starts the system afresh after every pass.
    QZPCM_ENDLESS = -1, ///< The system repeats by itself, without a break.
    QZPCM_NONE = 0,
};

/// What only particle effects can do. Times are in seconds.
class IParticleEffect {
public:
    virtual ~IParticleEffect() = default;

    // These take hold at the next update.
    /// The point that tracking particles aim at.
    virtual void ModifyObjectPoint(const FPOINT& point) = 0;
    virtual void ModifyLineLength(float length) = 0;
    virtual void ModifyRectWH(float width, float height) = 0;
    /// Around the emitter; no particle is drawn in them.
    virtual void SetRctBlindAreas(std::span<const CRECT> areas) = 0;

    /// Makes the effect loop for ever; false for QZPCM_NONE.
    virtual bool SetCycleMode(QZParticleEffectCycleMode mode) = 0;
    virtual QZParticleEffectCycleMode GetCycleMode() const = 0;
    /// How long the system emits. Can be set only in QZPCM_RESTART.
    virtual bool SetSysLife(float life) = 0;
    virtual float GetSysLife() const = 0;

    /// End 0 or 1 of an effect that was made between two points; false for any other.
    virtual bool SetEmitterLinkPoint(FPOINT point, int which) = 0;
    virtual bool GetEmitterLinkPoint(FPOINT& point, int which) const = 0;

    virtual int GetNumActiveParticles() const = 0;
    virtual float GetParticleMaxLife() const = 0;

    // For a system that breaks a picture into fragments.
    virtual bool SetSpecialPsTexture(int picture, float u, float v) = 0;
    virtual int GetSpecialPSTextureHandle() const = 0;
    virtual bool SetSpecialPsScale(float x, float y) = 0;
    virtual bool SetSilentTime(float time) = 0;

    virtual IEffect* ConvertToIEffect() = 0;
    const IEffect* ConvertToIEffect() const { return const_cast<IParticleEffect*>(this)->ConvertToIEffect(); }
};

} // namespace Lorivane
