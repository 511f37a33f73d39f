#pragma once

#include "base/listeners.h"
#include "engine/base/ref.h"
#include "engine/particle/format/psl.h"
#include "engine/particle/parameters.h"
#include "engine/particle/particle.h"
#include "engine/particle/recycling_array.h"

namespace Lorivane {

class IBaseRenderer;

/// What both kinds of particle system share: a place on the screen, a time of emission, and particles that are born
/// with looks and a course drawn from the description. Times are in seconds.
class CParticleSystem {
public:
    /// `parameters` are as the caller gave them, and `viewport` is what the map shows at the moment.
    CParticleSystem(XHardRef<PSL> description, const PSParameter& parameters, const CRECT& viewport,
                    IBaseRenderer* renderer, std::wstring name);
    virtual ~CParticleSystem() = default;

    /// False when the system cannot run, or has finished.
    virtual bool Update(float seconds) = 0;
    /// Unless `updated`, first moves on by the clock. Unless `immediate`, the renderer may keep the quads for later.
    virtual bool Render(bool updated, bool immediate) = 0;
    /// Drops the particles and starts the emission afresh.
    virtual void Reset();
    virtual bool IsTextureEtc() const { return false; }

    /// Before every update: particles stay where they are on the map while the viewport moves.
    void SetViewPort(const CRECT& viewport);
    void modify(const PSModifyParam& placement, const CRECT& viewport);
    void modify(const PSParameter& parameters, const CRECT& viewport);
    void setStopped(bool stopped) { m_stopped = stopped; }

    void InsertParticleNotify(IParticleNotify* listener) { m_listeners.add(listener); }
    void RemoveParticleNotify(IParticleNotify* listener);

    /// Descriptions are never written: always false.
    bool SavePSL(const wchar_t* /*path*/) const { return false; }

    const std::wstring& name() const { return m_name; }
    const PSL& description() const { return *m_description; }
    /// With the places as they are on the screen.
    const PSParameter& parameters() const { return m_parameters; }
    float life() const { return m_life; }
    int activeCount() const { return m_particles.usedCount(); }

protected:
    /// How much particles age and how far they move in one update.
    struct Step {
        float aging;
        float moving;
    };

    /// The kind of vertices has changed.
    virtual void ResetVerticesVector() {}
    /// A line or rectangle emitter has become `ratio` times as large as described.
    virtual void onEmitterResized(float /*ratio*/) {}

    const PSModifyParam& placement() const { return m_parameters.m_psModifyParam; }
    PSModifyParam& placement() { return m_parameters.m_psModifyParam; }
    float zoom() const { return m_description->fPSLzoom * placement().m_fEmissionScale; }
    /// What positions are multiplied by to follow the world's zoom.
    float positionScale() const
    {
        return placement().m_scaleType == QZEST_NOSCALE ? 1 : placement().m_fParticlePosCoef;
    }

    /// Only such a line emitter takes another length from the caller.
    static bool isNearlyLevel(FPOINT line) { return std::abs(line.x) > 10 && std::abs(line.y) < 3; }

    /// Takes the life from the parameters, or else from the description.
    void chooseLife();
    /// Ages the system, and starts the next cycle when one is due.
    Step beginStep(float seconds);
    /// 0 the first time.
    float secondsSinceLastDrawing();
    /// Whether a dead particle is reborn in its slot.
    bool recyclesParticles() const;
    bool emissionIsOver() const { return m_age > m_life; }
    void notifyEmissionEnd();

    /// The forces' work so far, added to the velocity at birth.
    FPOINT velocityOf(const CParticle& particle, float direction) const
    {
        const FPOINT pull = Turn::ofTruncatedRadians(direction)(m_pull) + FPOINT(0, m_gravity);
        return particle.initialVelocity + pull * particle.age;
    }

    // What a particle is born with.
    void initLifeAndSize(CParticle& particle) const;
    void InitParticleAlphaColor(CParticle& particle) const;
    float randomSpeed() const { return RandomNumber(m_description->fSpeedMin, m_description->fSpeedMax); }
    float randomDirection() const;
    OverLife<float> randomSpins() const;
    /// From any angle at all with `anyAngle`.
    OverLife<float> randomAngles(bool anyAngle) const;
    /// At the particle's speed.
    static void launch(CParticle& particle, float direction);

    const XHardRef<PSL> m_description;
    IBaseRenderer* const m_renderer;
    PSParameter m_parameters;
    CRecyclingArray<CParticle> m_particles;

    bool m_stopped = false;
    float m_age = 0;
    float m_life;

    CRECT m_viewport = {0, 0, 512, 768};
    CRECT m_previousViewport = m_viewport;
    FPOINT m_viewportShift;
    // How the emitter has moved since the last update, for particles that follow it.
    FPOINT m_drift;
    float m_driftAngle = 0;

private:
    void SetEmitterProperty();
    /// From where the caller means to where that is drawn.
    FPOINT AdjustPSParameter(FPOINT point, const CRECT& viewport) const;
    FPOINT interfaceOffset() const;
    void moveEmitter(const PSModifyParam& wanted, const CRECT& viewport);
    void stretchLine(const PSModifyParam& wanted, const CRECT& viewport);
    void resizeEmitter(const PSModifyParam& wanted);

    std::wstring m_name;
    base::Listeners<IParticleNotify*> m_listeners;
    std::optional<int> m_lastDrawing;
    float m_gravity = 0;
    FPOINT m_pull; ///< Along a particle's direction, and across it.
};

} // namespace Lorivane
