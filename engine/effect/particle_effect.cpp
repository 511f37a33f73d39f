/*
 * Drives one particle system through its manager and turns its running time into passes, loops and
 * an end. Setters change the kept m_parameters; Update sends their placement part to the manager,
 * steps the system, then counts passes. Emission settings and the screen flag go out at once with
 * sendParameters. A system that fails to load is deleted, and its handle of 0 then makes loading
 * answer Unavailable.
 */
#include "engine/effect/particle_effect.h"

#include "engine/base/bounded.h"
#include "engine/core/engine_base.h"
#include "engine/render/renderer.h"
#include "xmlio/node.h"

#include <utility>

namespace Lorivane {
namespace {

constexpr int kParticleLayer = 1;
constexpr float kShortestEmission = 0.1f;

std::wstring systemNameOf(const std::wstring& path)
{
    constexpr std::wstring_view kFolder = L"particle/psl/";
    return path.find(kFolder) == path.npos ? path : path.substr(kFolder.size());
}

// An odd sum rounds up: 3 and 4 give 7, then 3.5 + 0.5 = 4.
CPOINT midpoint(FPOINT a, FPOINT b)
{
    const auto middle = [](float sum) { return toInt(toInt(sum) * 0.5f + 0.5f); };
    return {middle(a.x + b.x), middle(a.y + b.y)};
}

} // namespace

std::unique_ptr<ParticleEffect> ParticleEffect::create(EngineBase* engine, const std::wstring& path,
                                                       PSParameter parameters)
{
    // The constructor is private, which rules out std::make_unique. It shows failure by leaving
    // the handle at 0, which becomes null here.
    std::unique_ptr<ParticleEffect> effect(new ParticleEffect(engine, path, std::move(parameters)));
    if (!effect->m_system)
        return nullptr;
    return effect;
}

std::unique_ptr<ParticleEffect> ParticleEffect::createBetween(EngineBase* engine, const std::wstring& path, CPOINT from,
                                                              CPOINT to)
{
    // The flag has to be set at creation: SetEmitterLinkPoint refuses an effect without it. The
    // location is right only after the second call, when both ends are known.
    auto effect =
        create(engine, path, {.m_bModifyLineEmitter = true, .m_ptLineEmitterStrt = from, .m_ptLineEmitterEnd = to});
    if (effect) {
        effect->SetEmitterLinkPoint(from, 0);
        effect->SetEmitterLinkPoint(to, 1);
    }
    return effect;
}

ParticleEffect::ParticleEffect(EngineBase* engine, const std::wstring& path, PSParameter parameters)
    : Effect(engine, path), m_manager(*engine->GetRenderer()->GetParticleManager()), m_parameters(std::move(parameters))
{
    m_parameters.layer = kParticleLayer;
    m_system = m_manager.CreateParticleSystem(systemNameOf(path), m_parameters, false);
    if (m_system)
        m_relBox = GetParticleSystemInfo().m_rctMaxBox;
}

ParticleEffect::~ParticleEffect()
{
    deleteSystem();
}

// Clearing the handle makes a second call, such as the destructor's after a failed load, do
// nothing.
void ParticleEffect::deleteSystem()
{
    if (m_system)
        m_manager.DeleteParticleSystem(std::exchange(m_system, 0));
}

Readiness ParticleEffect::AssureResource(bool async)
{
    if (m_playState != QZEPS_NOT_LOADED)
        return Readiness::Ready;
    if (!m_system)
        return Readiness::Unavailable;
    // In the background the answer may be neither Ready nor Unavailable; OnReady then finishes the
    // job.
    const bool inBackground = async && GetEngineBase()->IsAsyncRead();
    const Readiness readiness = m_manager.EnsureParticleSystemResouce(m_system, inBackground, this);
    if (readiness == Readiness::Ready)
        becomeReady();
    else if (readiness == Readiness::Unavailable)
        deleteSystem();
    return readiness;
}

void ParticleEffect::OnReady(bool ok)
{
    if (ok)
        becomeReady();
    else
        deleteSystem();
    NotifyAsyncLoadResult(ok);
}

void ParticleEffect::Release()
{
    if (m_playState != QZEPS_STOPPED)
        return;
    m_manager.ReleaseParticleSystemRes(m_system);
    m_playState = QZEPS_NOT_LOADED;
}

int ParticleEffect::LoadAttribute(const XMLIO::CINode& clip)
{
    // Unlike with the other kinds of effect, no colour means black. Stored effects look as they do because of it.
    const QZCOLOR color = clip.GetUIntAttribute(L"vertex_color", 0);
    SetVertexColor(color == PSModifyParam::kAlsoNoTint ? QZCOLOR() : color);
    loadLocation(clip);
    switch (static_cast<PlayMode>(clip.GetIntAttribute(L"play_mode"))) {
    case PlayMode::Forever: SetLoopNum(-1); break;
    case PlayMode::Loops: SetLoopNum(clip.GetIntAttribute(L"loop_num")); break;
    case PlayMode::Time: SetPlayTime(clip.GetUIntAttribute(L"play_time")); break;
    }
    return 0;
}

bool ParticleEffect::Play()
{
    if (!Effect::Play())
        return false;
    m_manager.ResetParticleSystem(m_system);
    return true;
}

// The parameters go out first, because the length of a pass is worked out from what the manager
// then answers: 2 s of emission and particles of up to 1.5 s make 3500 ms.
void ParticleEffect::setEmission(float life, bool cycle)
{
    m_parameters.time = life;
    m_parameters.cycle = cycle;
    sendParameters();
    m_playOnceTime = std::max(toInt((GetSysLife() + GetParticleMaxLife()) * 1000), 0);
}

bool ParticleEffect::SetLoopNum(int loops)
{
    setEmission(PSParameter::kDescribedLife, loops < 0);
    return Effect::SetLoopNum(loops);
}

bool ParticleEffect::SetPlayTime(unsigned milliseconds)
{
    // The last particles need time to die, so emission ends early: 5000 ms with particles of up to
    // 1.5 s leaves 3.5 s. With 1000 ms the result would be -0.5, so 0.1 s is used and the pass
    // outlasts the time asked for.
    const float life = milliseconds / 1000.0f - GetParticleMaxLife();
    setEmission(life < 0 ? kShortestEmission : life, false);
    return Effect::SetPlayTime(milliseconds);
}

bool ParticleEffect::SetCycleMode(QZParticleEffectCycleMode mode)
{
    if (mode == QZPCM_NONE)
        return false;
    setEmission(PSParameter::kDescribedLife, mode != QZPCM_RESTART);
    m_playMode = PlayMode::Forever;
    // While m_playMode is Forever, m_playLength holds the cycle mode, where PlayMode::Loops has
    // its count; GetCycleMode reads it back.
    m_playLength = mode == QZPCM_RESTART ? QZPCM_RESTART : QZPCM_ENDLESS;
    return true;
}

QZParticleEffectCycleMode ParticleEffect::GetCycleMode() const
{
    return m_playMode == PlayMode::Forever ? static_cast<QZParticleEffectCycleMode>(m_playLength) : QZPCM_NONE;
}

bool ParticleEffect::SetSysLife(float life)
{
    if (GetCycleMode() != QZPCM_RESTART)
        return false;
    m_parameters.time = life;
    sendParameters();
    return true;
}

int ParticleEffect::Update(unsigned delta)
{
    if (m_playState != QZEPS_PLAYING)
        return 1;
    if (!m_system)
        return 0;
    delta = advance(delta);
    sendPlacement();
    m_manager.UpdateParticleSystem(m_system, delta / 1000.0f);

    // The excess is carried over: at 3600 ms of a 3500 ms pass, the next begins at 100. At most
    // one pass ends in a call. An endless system is not reset, which would break its flow.
    if (m_elapsed >= m_playOnceTime) {
        ++m_loopsDone;
        m_elapsed -= m_playOnceTime;
        NotifyEnd();
        if (GetCycleMode() != QZPCM_ENDLESS)
            m_manager.ResetParticleSystem(m_system);
    }
    // Without a loop count one pass is enough; with 3 loops, the end of the third pass stops the
    // effect.
    if (m_playMode == PlayMode::Forever || m_loopsDone < (m_playMode == PlayMode::Loops ? m_playLength : 1))
        return 1;
    Stop();
    return 0;
}

void ParticleEffect::sendPlacement()
{
    PSModifyParam& now = placement();
    now.m_pointCent = origin();
    now.m_fEmitterSpinAngle = GetRotationRadian();
    now.m_fEmissionScale = GetScale().x;
    now.m_fParticlePosCoef = IsScreenCrood() ? 1 : GetEngineBase()->GetWorldScale();
    now.m_dwColor = drawnColor();
    m_manager.ModifyParticleSystem(m_system, now);
}

bool ParticleEffect::draw(bool immediate)
{
    if (!isUnderWay())
        return false;
    // Under way but not yet updated: there is nothing to draw, and that is no failure.
    if (m_elapsed == kNotStarted)
        return true;
    if (!m_system)
        return false;
    m_manager.RenderParticleSystem(m_system, true, immediate);
    return true;
}

void ParticleEffect::SetLocation(CPOINT location)
{
    if (m_parameters.m_bModifyLineEmitter) {
        // Taken before the base changes the location. Both ends of the line shift alike, so it
        // keeps its length and slant.
        const FPOINT move = FPOINT(location) - GetLocation();
        placement().m_fpoint0 += move;
        placement().m_fpoint1 += move;
    }
    Effect::SetLocation(location);
}

void ParticleEffect::SetScaleType(QZEFFECT_SCALE_TYPE type)
{
    Effect::SetScaleType(type);
    if (std::exchange(placement().m_scaleType, type) != type)
        sendParameters();
}

void ParticleEffect::SetScreenCrood(bool onScreen)
{
    Effect::SetScreenCrood(onScreen);
    // The flag lies outside the placement that Update sends, so a change must go out here.
    if (std::exchange(m_parameters.m_bScreenCoord, onScreen) != onScreen)
        sendParameters();
}

bool ParticleEffect::SetEmitterLinkPoint(FPOINT point, int which)
{
    if (!hasLinkPoint(which))
        return false;
    (which == 0 ? placement().m_fpoint0 : placement().m_fpoint1) = point;
    // The base version is called because this class's own SetLocation would shift both ends again.
    Effect::SetLocation(midpoint(placement().m_fpoint0, placement().m_fpoint1));
    return true;
}

bool ParticleEffect::GetEmitterLinkPoint(FPOINT& point, int which) const
{
    if (!hasLinkPoint(which))
        return false;
    const PSModifyParam& ends = m_parameters.m_psModifyParam;
    point = which == 0 ? ends.m_fpoint0 : ends.m_fpoint1;
    return true;
}

void ParticleEffect::ModifyRectWH(float width, float height)
{
    placement().m_fRctWidth = width;
    placement().m_fRctHeight = height;
}

void ParticleEffect::SetRctBlindAreas(std::span<const CRECT> areas)
{
    // Copied, so the caller's areas need not outlive the call; an empty span removes all areas.
    placement().m_rctBlindAreas.assign(areas.begin(), areas.end());
}

QZEFFECT_BIND_TYPE ParticleEffect::GetEffectBindType() const
{
    return static_cast<QZEFFECT_BIND_TYPE>(m_manager.GetEffectBindType(m_system));
}

bool ParticleEffect::SetSpecialPsTexture(int picture, float u, float v)
{
    return m_manager.SetSpecialPsTexture(m_system, picture, u, v);
}

} // namespace Lorivane
