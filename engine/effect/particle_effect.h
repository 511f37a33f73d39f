/*
 * Makes a particle system usable wherever an Effect or an IParticleEffect is expected. The manager
 * runs the system and the effect holds its handle, so queries are passed straight on, while what
 * the setters change is kept in m_parameters and sent later or at once. An effect has to be loaded
 * with AssureResource before it can be played.
 */
#pragma once

#include "engine/effect/effect.h"
#include "engine/effect/iparticle_effect.h"
#include "engine/particle/iparticle_manager.h"

namespace Lorivane {

/// One system of the particle manager as an effect. A pass lasts until the last particle it can emit has died.
class ParticleEffect : public IParticleEffect, public Effect, private ParticleLoadingNotify {
public:
    /// Null when the system cannot be made.
    static std::unique_ptr<ParticleEffect> create(EngineBase* engine, const std::wstring& path,
                                                  PSParameter parameters = {});
    // An effect with two link points, whose location is the middle between them. Null as from
    // create.
    static std::unique_ptr<ParticleEffect> createBetween(EngineBase* engine, const std::wstring& path, CPOINT from,
                                                         CPOINT to);
    ~ParticleEffect() override;

    EffectType GetType() const override { return EffectType::Particle; }
    // The two interfaces are separate bases, so their pointers may differ; these conversions
    // adjust them.
    IEffect* ConvertToIEffect() override { return this; }
    IParticleEffect* TryConvertToParticle() override { return this; }
    ParticleEffect* TryConvertToParticleEffect() override { return this; }

    Readiness AssureResource(bool async) override;
    void Release() override;
    int LoadAttribute(const XMLIO::CINode& clip) override;

    bool Play() override;
    // A negative number loops for ever with a system that cycles by itself.
    bool SetLoopNum(int loops) override;
    bool SetPlayTime(unsigned milliseconds) override;
    bool SetCycleMode(QZParticleEffectCycleMode mode) override;
    QZParticleEffectCycleMode GetCycleMode() const override;
    bool SetSysLife(float life) override;
    // In milliseconds, unlike the seconds of IParticleEffect.
    int GetPlayOnceTime() const override { return m_playOnceTime; }

    int Update(unsigned delta) override;
    bool Render(Canvas*) override { return draw(true); }
    /// Leaves the quads to the renderer's `BatchDrawParticles`.
    bool CollectRender() { return draw(false); }

    void SetLocation(CPOINT location) override;
    void SetScaleType(QZEFFECT_SCALE_TYPE type) override;
    void SetScreenCrood(bool onScreen) override;
    bool SetEmitterLinkPoint(FPOINT point, int which) override;
    bool GetEmitterLinkPoint(FPOINT& point, int which) const override;

    void ModifyObjectPoint(const FPOINT& point) override { placement().m_pointObject = point; }
    void ModifyLineLength(float length) override { placement().m_fLineLength = length; }
    void ModifyRectWH(float width, float height) override;
    void SetRctBlindAreas(std::span<const CRECT> areas) override;
    // Replaces the earlier lines; the manager gets them with the next Update that plays.
    void SetBlockLines(std::vector<LINE> lines) { placement().m_blockLines = std::move(lines); }
    void SetReflectLines(std::vector<LINE> lines) { placement().m_reflectLines = std::move(lines); }

    // Points into the effect and dies with it. Of changes made through it, Update sends those in
    // m_psModifyParam; the rest wait for a call of sendParameters.
    PSParameter* GetParticleSystemParameter() { return &m_parameters; }
    PSINFO GetParticleSystemInfo() const { return m_manager.GetParticleSystemInfo(m_system); }
    float GetSysLife() const override { return m_manager.GetSysLife(m_system); }
    float GetParticleMaxLife() const override { return m_manager.GetParticleMaxLife(m_system); }
    int GetNumActiveParticles() const override { return m_manager.GetNumActiveParticles(m_system); }
    QZEFFECT_BIND_TYPE GetEffectBindType() const override;
    // Ignored: the system itself tells its bind type.
    void SetEffectBindType(QZEFFECT_BIND_TYPE) override {}

    bool SetSpecialPsTexture(int picture, float u, float v) override;
    int GetSpecialPSTextureHandle() const override { return m_manager.GetSpecialPSTextureHandle(m_system); }
    bool SetSpecialPsScale(float x, float y) override { return m_manager.SetSpecialPsScale(m_system, x, y); }
    bool SetSilentTime(float time) override { return m_manager.SetSilentTime(m_system, time); }

private:
    ParticleEffect(EngineBase* engine, const std::wstring& path, PSParameter parameters);

    // Ends a load that AssureResource began in the background.
    void OnReady(bool ok) override;
    PSModifyParam& placement() { return m_parameters.m_psModifyParam; }
    void sendParameters() { m_manager.ModifyParticleSystem(m_system, m_parameters); }
    void sendPlacement();
    void setEmission(float life, bool cycle);
    bool hasLinkPoint(int which) const { return m_parameters.m_bModifyLineEmitter && (which == 0 || which == 1); }
    bool draw(bool immediate);
    void deleteSystem();

    // Must outlive the effect, whose destructor still uses it.
    IParticleManager& m_manager;
    // 0 when there is none; a deleted system is not made again.
    ParticleSystemHandle m_system = 0;
    PSParameter m_parameters;
    // Emission plus the longest particle life, in milliseconds. Stays 0 until setEmission has run.
    int m_playOnceTime = 0;
};

} // namespace Lorivane
