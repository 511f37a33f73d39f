/*
 * Switches the screen in and out of the dream and draws its two layers: a picture kept while the
 * dream state lasts, and an effect that leads into it. SetDreamStatus stores the state and makes
 * or releases the picture. The lead-in waits for fadeIntoDream, which reads a flag that the state
 * change has left behind. It is freed again when its end is notified.
 */
#include "config/effect_path.h"
#include "config/texts.h"
#include "engine/core/engine.h"
#include "game/battle/battle.h"
#include "game/npc/talk/dream_dialog.h"
#include "game/scene/presentation/presentation.h"
#include "game/scene/scene.h"

namespace game {
namespace {

using Lorivane::GetEngine;

constexpr int kAwake = 0;
constexpr int kBeforeDream = 1;
constexpr int kDreamFadeMs = 2500;
constexpr int kDreamEffect = 10091;
/// The screen that the effect is drawn for.
constexpr Lorivane::FPOINT kDreamSize{1024, 768};

Lorivane::CPOINT screenCentre()
{
    return {GetEngine()->GetScreenWidth() / 2, GetEngine()->GetScreenHeight() / 2};
}

} // namespace

void ScenePresentation::SetDreamStatus(int state)
{
    if (state == m_dreamState)
        return;
    // The black picture is added first, so the captured world is drawn over it and both fade
    // together.
    if (m_dreamState != kAwake) {
        addPictureEffect(kBlackPicture, kDreamFadeMs, CSceneEffect::Curve::fadeOut);
        AddSceneEffect(
            std::make_unique<CSceneEffect>(ScreenPicture::ofWorld(), kDreamFadeMs, CSceneEffect::Curve::fadeOut));
    }
    // From 0 to 1 clears the flag, and from 0 or 1 to 2 sets it. Going back to 0 leaves it alone,
    // which does no harm as fadeIntoDream also asks for IsInDream().
    if (state == kInDream)
        m_fadesIntoDream = true;
    else if (m_dreamState == kAwake && state == kBeforeDream)
        m_fadesIntoDream = false;

    // Must be stored first: IsInDream() and OnChangeDisplayMode() both read it.
    m_dreamState = state;
    IsInDream() ? OnChangeDisplayMode() : releaseDreamPicture();
    CDreamSceneDlgDlg::GetSingletonDialogAndShowIt()->RefreshBtnState(state);
}

bool ScenePresentation::CanEnterDream()
{
    return !isInBattle();
}

void ScenePresentation::OnChangeDisplayMode()
{
    if (IsInDream() && !m_dreamPicture)
        m_dreamPicture = GetEngine()->CreateEffect(VARQ_UTILS::GetEffectPath(kDreamEffect), true);
    if (m_dreamPicture) {
        m_dreamPicture->SetLocation(screenCentre());
        // A screen of 2048 x 768 gives the scales 2 and 1, so the picture is stretched to fill it.
        m_dreamPicture->SetScale(GetEngine()->GetScreenWidth() / kDreamSize.x,
                                 GetEngine()->GetScreenHeight() / kDreamSize.y);
    }
    if (m_dreamFade)
        m_dreamFade->SetLocation(screenCentre());
}

void ScenePresentation::releaseDreamPicture()
{
    if (Lorivane::IEffect* effect = std::exchange(m_dreamPicture, {}).get())
        GetEngine()->ReleaseEffect(effect);
}

void ScenePresentation::fadeIntoDream()
{
    if (m_fadesIntoDream && IsInDream())
        BeginDreamFade();
}

void ScenePresentation::BeginDreamFade()
{
    const std::wstring& path = kestal::gsp::EffectPath::GetCEffectPathTableInstance().getRecorder(currentMapId()).Patn;
    // A lead-in that still runs is kept, and a map without a path has none.
    if (m_dreamFade || path.empty() || !(m_dreamFade = GetEngine()->CreateEffect(path, true)))
        return;
    m_dreamFade->AddNotify(this);
    m_dreamFade->SetLocation(screenCentre());
}

void ScenePresentation::endDreamFade()
{
    if (Lorivane::IEffect* effect = std::exchange(m_dreamFade, {}).get()) {
        // Stop listening before the release, so that freeing the effect cannot call back into
        // OnEnd.
        effect->RemoveNotify(this);
        GetEngine()->ReleaseEffect(effect);
    }
}

void ScenePresentation::DrawDreamImage() const
{
    // The effects are only hidden in battle, not released, so they show again after it.
    if (isInBattle())
        return;
    for (Lorivane::IEffect* effect : {m_dreamPicture.get(), m_dreamFade.get()}) {
        if (effect)
            GetEngine()->DrawEffect(effect);
    }
}

} // namespace game
