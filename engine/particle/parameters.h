#pragma once

#include "engine/base/color.h"
#include "engine/base/scale_type.h"
#include "engine/particle/particle_geometry.h"

namespace Lorivane {

/// Where and how a particle system stands. Angles are in radians.
struct PSModifyParam {
    static constexpr uint32_t kAlsoNoTint = 0xFF000001;

    FPOINT m_pointCent = {400, 400};
    float m_fEmitterSpinAngle = 0;
    FPOINT m_pointObject = {200, 200}; ///< What tracking particles aim at.
    float m_fEmissionScale = 1;

    // Sizes of a line or rectangle emitter; the description's own unless above 0.
    float m_fLineLength = -1;
    float m_fRctWidth = -1;
    float m_fRctHeight = -1;

    // Around the emitter's centre: where particles are hidden, stopped and thrown back.
    std::vector<CRECT> m_rctBlindAreas;
    std::vector<LINE> m_blockLines;
    std::vector<LINE> m_reflectLines;

    QZEFFECT_SCALE_TYPE m_scaleType = QZEST_NOSCALE;
    float m_fParticleSizeCoef = 1; ///< Of the sizes with QZEST_ONLY_SCALE_POS.
    float m_fParticlePosCoef = 1;  ///< The world's zoom.

    // Where the ends of the caller's line are now, and how far it has turned since the system was made.
    FPOINT m_fpoint0 = {100, 100};
    FPOINT m_fpoint1 = {300, 300};
    float m_fLineEmitterRotate = 0;

    QZCOLOR m_dwColor; ///< Tints particles at their birth; its alpha has no say.
};

struct PSParameter {
    static constexpr float kDescribedLife = -1;

    PSModifyParam m_psModifyParam;
    float time = kDescribedLife; ///< Seconds of emission.
    int layer = 0;
    bool m_bScreenCoord = false;  ///< Placed on the screen, not on the map.
    bool cycle = false;           ///< Starts over when the emission ends.
    bool autorender = false;      ///< Updated and drawn with its layer.
    bool m_bVertexRHWflag = true; ///< Drawn relative to the viewport; otherwise as it stands, with y pointing up.

    /// The emitter is the caller's line instead of the description's.
    bool m_bModifyLineEmitter = false;
    FPOINT m_ptLineEmitterStrt;
    FPOINT m_ptLineEmitterEnd;
};

/// A listener may delete the system.
class IParticleNotify {
public:
    virtual ~IParticleNotify() = default;

    /// The emission is over and no particle is left. Comes again whenever the system would have emitted.
    virtual void OnEmissionEnd() = 0;
    virtual void OnCycleRestart() = 0;
};

} // namespace Lorivane
