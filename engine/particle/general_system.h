#pragma once

#include "engine/base/vertex.h"
#include "engine/particle/emitter_path.h"
#include "engine/particle/particle_pictures.h"
#include "engine/particle/particle_system.h"

#include <deque>

namespace Lorivane {

/// Emits textured quads from a point, line, circle, rectangle or path. Nothing runs until it has its pictures.
class CGeneralParticleSystem : public CParticleSystem {
public:
    using CParticleSystem::CParticleSystem;

    bool Update(float seconds) override;
    bool Render(bool updated, bool immediate) override;
    void Reset() override;
    bool IsTextureEtc() const override;

    void SetParticleSysResouce(XHardRef<PSTEXTUREINFOSTRUCT> atlas);
    /// Keeps the pictures that the atlas was made from in their cache.
    void SetPicHandleRefResource(ParticlePictures pictures) { m_sources = std::move(pictures); }
    /// Set by taking an atlas and cleared by releasing it. While it is clear the system is neither updated nor drawn.
    void SetLoadedResFlag(bool loaded) { m_loaded = loaded; }
    bool GetLoadedResFlag() const { return m_loaded; }
    /// Drops the particles too.
    bool ReleaseResource();

    /// At most 2,000 particles and 1,000 a second; a rate that isn't positive is not taken. A new size drops the
    /// particles.
    void ResizeParticleArry(int maxParticles, int rate);

    void SetPathVector(std::span<const POINT> points);
    /// Starts afresh on the path up to that point, with fewer particles to match. A negative index takes the whole
    /// path again, and answers false like one that is out of range.
    bool SetKeyPointIndex(int index);
    /// For an editor: takes a path file from below the cache folder.
    bool SetPSLPathPointVector(const std::wstring& name);

private:
    void ResetVerticesVector() override;
    void onEmitterResized(float ratio) override;
    bool LoadFullPathPoint();
    /// How much of the path is in use.
    float pathShare() const;

    // The emitter's stance.
    Turn rotation() const;
    FPOINT spinCentre(float zoom) const;
    FPOINT rectangleStretch() const;
    /// What the particles aim at, if they do.
    CPOINT target() const;
    /// Clockwise from straight up.
    static float aimAngle(FPOINT position, CPOINT target);
    static constexpr float kAimToDirection = 1.5f * kPi;

    // Birth: general_emission.cpp.
    bool CreateNewParticles(float seconds);
    int particlesDue(float seconds);
    void giveBirth(CParticle& particle, CPOINT target);
    void giveRebirth(CParticle& particle, CPOINT target);
    void chooseStartFrame(CParticle& particle) const;
    int choosePathStart();
    void InitParticlePos(CParticle& particle);
    void centreOnViewport();
    FPOINT pointOnLine(float zoom);
    FPOINT offsetOnCircle() const;
    FPOINT offsetOnRectangle() const;
    int nextPathIndex();
    void InitParticleSpeed(CParticle& particle, CPOINT target) const;

    // Life: general_motion.cpp.
    void bury(CParticle& particle, int slot, CPOINT target);
    /// False when the particle has come to its end.
    bool move(CParticle& particle, float seconds, CPOINT target);
    void followPath(CParticle& particle) const;
    void followEmitter(CParticle& particle) const;
    void wrapAroundScreen(CParticle& particle) const;
    bool followRectangle(CParticle& particle) const;
    /// False when a block line has stopped the particle.
    bool meetLines(CParticle& particle, float& direction) const;

    // Looks: general_quads.cpp.
    bool Render_TCT(bool immediate);
    bool Render_UTCT();
    void InitTexturePicSize();
    /// The screen, and as far around it as the largest particle reaches.
    FRECT visibleArea(const CRECT& viewport) const;
    bool isHiddenAt(FPOINT pivot) const;

    XHardRef<PSTEXTUREINFOSTRUCT> m_atlas;
    ParticlePictures m_sources;
    bool m_loaded = false;
    float m_cullMargin = 50; ///< Half of the largest particle, before any zoom.

    int m_emissionRate = m_description->nEmissionRate;
    float m_emissionRemainder = 0; ///< The fraction of a particle that is owed.
    int m_rebornCredit = 0;        ///< Particles that were reborn stand in for new ones.
    int m_linePlace = -1;          ///< On the caller's line particles are laid out in turn.

    EmitterPath m_path;
    int m_pathCursor = 0;
    std::deque<int> m_pathPlacesOfTheDead;

    // Four a slot, in the one that is in use.
    std::vector<TCT1VERTEX> m_screenVertices;
    std::vector<UTCT1VERTEX> m_worldVertices;
};

} // namespace Lorivane
