/*
 * Keeps the atlas, vertex buffers, pool size and path of a particle system in step, and works out
 * the emitter's stance. Taking an atlas makes the system ready to run, and releasing it drops the
 * particles and empties the buffers. The buffers depend on the atlas, the capacity and the vertex
 * kind, so a change of atlas or capacity ends in ResetVerticesVector. Shortening the path lowers
 * capacity and rate through pathShare and then starts afresh. The functions at the end join
 * placement and description into the turn, centre, stretch and target that birth and motion use.
 */
#include "engine/particle/general_system.h"

#include "engine/particle/format/object_files.h"
#include "engine/render/ibase_renderer.h"

namespace Lorivane {
namespace {

constexpr int kMostResizedParticles = 2000;
constexpr int kHighestResizedRate = 1000;

} // namespace

// Places, fractions and credit left from the run before would misplace or hold back the first
// births of the new one.
void CGeneralParticleSystem::Reset()
{
    chooseLife();
    m_pathPlacesOfTheDead.clear();
    m_emissionRemainder = 0;
    m_rebornCredit = 0;
    CParticleSystem::Reset();
}

bool CGeneralParticleSystem::IsTextureEtc() const
{
    return m_atlas && m_renderer->IsTextureEtc(m_atlas->picture->handle);
}

void CGeneralParticleSystem::SetParticleSysResouce(XHardRef<PSTEXTUREINFOSTRUCT> atlas)
{
    // The atlas must be in place first: the margin and the buffers are measured by it.
    m_atlas = std::move(atlas);
    m_loaded = true;
    InitTexturePicSize();
    ResetVerticesVector();
}

bool CGeneralParticleSystem::ReleaseResource()
{
    m_sources.clear();
    // This must come before ResetVerticesVector, which empties both buffers only when there is no
    // atlas.
    m_atlas.reset();
    m_loaded = false;
    m_particles.DeleteAll();
    ResetVerticesVector();
    return true;
}

// Drawing writes without checking the size, so the buffers must be made anew whenever the capacity
// changes.
void CGeneralParticleSystem::ResetVerticesVector()
{
    const size_t count = m_atlas ? 4 * m_particles.capacity() : 0;
    m_screenVertices = std::vector<TCT1VERTEX>(m_parameters.m_bVertexRHWflag ? count : 0);
    m_worldVertices = std::vector<UTCT1VERTEX>(m_parameters.m_bVertexRHWflag ? 0 : count);
}

void CGeneralParticleSystem::ResizeParticleArry(int maxParticles, int rate)
{
    // The rate is taken even when the capacity stays the same and the function returns early.
    if (rate > 0)
        m_emissionRate = std::min(rate, kHighestResizedRate);
    const int capacity = std::clamp(maxParticles, 0, kMostResizedParticles);
    if (capacity == m_particles.capacity())
        return;
    m_particles.Resize(capacity);
    ResetVerticesVector();
}

// Counts from the described values, not the present ones, so ratios don't pile up: 200 particles
// at 0.5 become 100, and at 1 they are 200 again.
void CGeneralParticleSystem::onEmitterResized(float ratio)
{
    ResizeParticleArry(toInt(m_description->nSysMaxParticles * ratio), toInt(m_description->nEmissionRate * ratio));
}

void CGeneralParticleSystem::SetPathVector(std::span<const POINT> points)
{
    m_path = EmitterPath(points);
    m_pathCursor = 0;
}

bool CGeneralParticleSystem::SetKeyPointIndex(int index)
{
    if (index >= m_path.fullCount())
        return false;
    m_path.setKeyPoint(std::max(index, EmitterPath::kWhole));
    if (index < 0)
        return false;
    // pathShare reads the key point, so that must be set before.
    onEmitterResized(pathShare());
    Reset();
    return true;
}

// Key point 25 of 100 gives 0.25. The described number of points goes before the path's own.
float CGeneralParticleSystem::pathShare() const
{
    if (m_path.keyPoint() == EmitterPath::kWhole)
        return 1;
    const int described = m_description->nNumPointFullPath;
    return static_cast<float>(m_path.keyPoint()) / (described > 0 ? described : m_path.fullCount());
}

bool CGeneralParticleSystem::SetPSLPathPointVector(const std::wstring& name)
{
    m_description->strFullPathFile = name;
    return LoadFullPathPoint();
}

// A file that can't be read or sampled leaves the present path and its number of points as they
// were.
bool CGeneralParticleSystem::LoadFullPathPoint()
{
    PSL& psl = *m_description;
    CPslPathObject file;
    if (!file.LoadFromNativePath(L"artres/effect/particle/path/" + psl.strFullPathFile))
        return false;
    const auto path = SampledPath::of(file, SampledPath::spacingFor(psl));
    if (!path)
        return false;
    psl.nNumPointFullPath = static_cast<int>(path->points.size());
    SetPathVector(path->placedBy(psl));
    return true;
}

Turn CGeneralParticleSystem::rotation() const
{
    // The placement's angle is in radians, the described one in degrees.
    return Turn::ofRounded(placement().m_fEmitterSpinAngle * kDegreesPerRadian + m_description->fEmitterSpin);
}

FPOINT CGeneralParticleSystem::spinCentre(float zoom) const
{
    const PSL& psl = *m_description;
    return FPOINT(psl.pointEmitterSpinCentX, psl.pointEmitterSpinCentY) * zoom + placement().m_pointCent;
}

FPOINT CGeneralParticleSystem::rectangleStretch() const
{
    const PSL& psl = *m_description;
    const PSModifyParam& place = placement();
    // The stretch needs both sizes. A rectangle described 100 wide and placed 150 wide gives 1.5.
    if (place.m_fRctWidth <= 0 || place.m_fRctHeight <= 0)
        return {1, 1};
    return {ratioOr(place.m_fRctWidth, psl.nRctRight - psl.nRctLeft, 1),
            ratioOr(place.m_fRctHeight, psl.nRctBottom - psl.nRctTop, 1)};
}

CPOINT CGeneralParticleSystem::target() const
{
    const PSL& psl = *m_description;
    if (psl.bTrackFx)
        return truncated(placement().m_pointObject);
    // The hole is given relative to the emitter and zooms and turns with it, whereas a tracked
    // object's place is taken as it is.
    const FPOINT hole = FPOINT(psl.pointParticleHoleX, psl.pointParticleHoleY) * zoom();
    return truncated(rotation()(hole) + placement().m_pointCent);
}

float CGeneralParticleSystem::aimAngle(FPOINT position, CPOINT target)
{
    const CPOINT way = target - truncated(position);
    // The swapped arguments measure from straight up: a target to the right gives pi / 2, one to
    // the left -pi / 2, which becomes 1.5 pi. A target at the particle's own place gives 0.
    const float fromAbove = std::atan2(static_cast<float>(way.x), static_cast<float>(-way.y));
    return fromAbove < 0 ? fromAbove + 2 * kPi : fromAbove;
}

} // namespace Lorivane
