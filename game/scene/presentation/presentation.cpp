/*
 * Runs and draws what lies over the map: particles, the dream, the map's name, the old map's
 * picture during a map change, and timed pictures. runPresentation advances the timers and drops
 * what is over, and drawPresentation paints the layers from bottom to top. A map change goes from
 * beginLoadMap through EndLoadMap to EndJumpMap, sharing the loading flags and the captured
 * picture.
 */
#include "game/scene/presentation/presentation.h"

#include "app/frame/application.h"
#include "config/texts.h"
#include "engine/core/engine.h"
#include "engine/particle/iparticle_manager.h"
#include "engine/render/renderer.h"
#include "engine/world/iworld.h"

#include <numbers>

namespace game {
namespace {

using Curve = CSceneEffect::Curve;
using Lorivane::GetEngine;

constexpr int kFirstEnterBlackMs = 300'000;
constexpr int kJumpFadeMs = 300;
constexpr int kMapNameMs = 3000;
constexpr int kPetalsEffect = 10213;

Lorivane::IParticleManager& particleManager()
{
    return *GetEngine()->GetRenderer()->GetParticleManager();
}

} // namespace

// The engine owns the effects and particle systems behind these handles, so they are given back
// one by one. ClearSceneEffect also lifts the application's blackout.
ScenePresentation::~ScenePresentation()
{
    ClearSceneEffect();
    RemoveHuaJiaoXunYouEffect();
    endDreamFade();
    releaseDreamPicture();
    for (const int handle : m_particles)
        particleManager().DeleteParticleSystem(handle);
}

void ScenePresentation::runPresentation(int now, int delta)
{
    SceneEffectRun(now, delta);
    if (m_petals)
        m_petals->SetLocation(GetEngine()->GetViewport().Center());
    // The first frame after a load is skipped, as its delta holds the loading time and would use
    // up the 300 ms at once. The conditions stand before the addition, so time isn't counted while
    // the map still loads.
    if (!std::exchange(m_justLoaded, false) && m_jumpFade && !m_loadingMap &&
        (m_jumpFade->elapsed += delta) > kJumpFadeMs)
        EndJumpMap();
    if (m_mapName && (m_mapName->elapsed += delta) > kMapNameMs)
        EndDrawEnterMapNameEffect();
}

void ScenePresentation::drawPresentation() const
{
    // Later layers cover earlier ones, so the scene effects hide everything else here.
    for (const int handle : m_particles)
        particleManager().RenderParticleSystem(handle, false, true);
    DrawDreamImage();
    DrawEnterMapNameEffect();
    DrawJumpMapFade();
    DrawSceneEffect();
}

CSceneEffect* ScenePresentation::AddSceneEffect(std::unique_ptr<CSceneEffect> effect)
{
    // The list holds pointers, so the returned address stays good when the list grows.
    return effect ? m_effects.emplace_back(std::move(effect)).get() : nullptr;
}

CSceneEffect* ScenePresentation::addPictureEffect(const wchar_t* path, int durationMs, Curve curve)
{
    ScreenPicture picture = ScreenPicture::load(path);
    return picture ? AddSceneEffect(std::make_unique<CSceneEffect>(std::move(picture), durationMs, curve)) : nullptr;
}

void ScenePresentation::RemoveSceneEffect(const CSceneEffect* effect)
{
    // Forget the pointer and lift the blackout before the effect is destroyed. A null `effect`
    // matches no entry, so ending a blackout that isn't there is harmless.
    if (effect == m_firstEnterBlack)
        keepFirstEnterBlack(nullptr);
    std::erase_if(m_effects, [effect](const auto& each) { return each.get() == effect; });
}

void ScenePresentation::ClearSceneEffect()
{
    keepFirstEnterBlack(nullptr);
    m_effects.clear();
}

void ScenePresentation::SceneEffectRun(int, int delta)
{
    // Runs backwards because an ended effect is erased within the loop, which shifts only entries
    // already visited.
    for (size_t index = m_effects.size(); index-- > 0;) {
        if (m_effects[index]->Update(delta))
            RemoveSceneEffect(m_effects[index].get());
    }
}

void ScenePresentation::DrawSceneEffect() const
{
    for (const auto& effect : m_effects)
        effect->Draw();
}

void ScenePresentation::AddFirstEnterBlackEffect()
{
    // Ends an earlier blackout first, so there is one at most. If the picture cannot be loaded,
    // the answer is null and the blackout stays off.
    EndFirstEnterBlackEffect();
    keepFirstEnterBlack(addPictureEffect(kBlackPicture, kFirstEnterBlackMs, Curve::opaque));
}

void ScenePresentation::keepFirstEnterBlack(const CSceneEffect* effect)
{
    m_firstEnterBlack = effect;
    GetGameApplication()->SetFirstEntryBlackout(effect != nullptr);
}

void ScenePresentation::beginLoadMap()
{
    // StartJumMap reads the suppression, so it is cleared only afterwards and holds for a single
    // map change.
    StartJumMap();
    m_jumpFadeSuppressed = false;
    // Set here too, because StartJumMap returns early when the fade is off or suppressed.
    m_loadingMap = m_justLoaded = true;
}

void ScenePresentation::StartJumMap()
{
    if (!m_jumpFadeEnabled || m_jumpFadeSuppressed)
        return;
    m_jumpFade = {ScreenPicture::ofWorld()};
    m_loadingMap = true;
}

void ScenePresentation::EndLoadMap()
{
    m_loadingMap = false;
    // The time the old map stays is counted from the end of the loading.
    if (m_jumpFade)
        m_jumpFade->elapsed = 0;
}

void ScenePresentation::EndJumpMap()
{
    m_loadingMap = false;
    m_jumpFade.reset();
}

void ScenePresentation::DrawJumpMapFade() const
{
    if (m_jumpFade && m_jumpFadeEnabled)
        m_jumpFade->picture.coverScreen(1);
}

void ScenePresentation::DrawEnterMapNameEffect() const
{
    // The alpha follows half a sine wave: 0 at the start, 1 after 1500 ms and 0 again at 3000 ms.
    if (m_mapName)
        m_mapName->picture.drawAt({GetEngine()->GetScreenWidth() - 300, 105},
                                  std::sin(std::numbers::pi_v<float> * m_mapName->elapsed / kMapNameMs));
}

void ScenePresentation::BeginEnterMovieEffect(int picture)
{
    // The three times fit together. The movie picture is opaque from 750 to 2250 ms. The black
    // above it rises from 750 ms, is full at 1500 ms, just when the capture below goes, and is
    // gone at 2250 ms.
    if (picture != 0)
        AddSceneEffect(std::make_unique<CSceneEffect>(ScreenPicture::adoptCapture(picture), 1500));
    addPictureEffect(L"/image/movie/movie.tga", 3000, Curve::movieBlend);
    addPictureEffect(kBlackPicture, 2250, Curve::movieBlack);
}

bool ScenePresentation::DrawMovieCapturePic(float percent) const
{
    // At 25 percent the capture is drawn with alpha 0.75, so it vanishes as the percentage grows.
    m_movieCapture.coverScreen(1 - percent / 100);
    return static_cast<bool>(m_movieCapture);
}

int ScenePresentation::AddSceneParticle(const std::wstring& name, int x, int y, bool cycle)
{
    Lorivane::PSParameter parameters;
    parameters.m_psModifyParam.m_pointCent = Lorivane::CPOINT(x, y);
    parameters.m_bScreenCoord = true;
    parameters.cycle = cycle;
    const int handle = particleManager().CreateParticleSystem(name, parameters, true);
    if (handle)
        m_particles.push_back(handle);
    return handle;
}

void ScenePresentation::RemoveSceneParticle(int handle)
{
    // Deletes only handles still in the list, so removing one twice does nothing.
    if (std::erase(m_particles, handle))
        particleManager().DeleteParticleSystem(handle);
}

void ScenePresentation::test()
{
    for (const int x : {300, 600})
        AddSceneParticle(L"skilllevelup.psl", x, 300);
}

void ScenePresentation::AddHuaJiaoXunYouEffect()
{
    // The flag outlives the petals themselves, so showPetals can make them again on another map.
    m_hasProcession = true;
    showPetals();
}

void ScenePresentation::showPetals()
{
    const Lorivane::CPOINT at = GetEngine()->GetViewport().Center();
    if (m_hasProcession && !m_petals)
        m_petals = GetEngine()->GetWorld()->SetEffect(VARQ_UTILS::GetEffectPath(kPetalsEffect), Lorivane::QZEL_TOP,
                                                      at.x, at.y, true);
}

void ScenePresentation::RemoveHuaJiaoXunYouEffect()
{
    m_hasProcession = false;
    // The handle is emptied as it is read, so a second call finds nothing to remove.
    if (Lorivane::IEffect* effect = std::exchange(m_petals, {}).get())
        GetEngine()->GetWorld()->RemoveEffect(effect);
}

} // namespace game
