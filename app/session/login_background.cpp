/*
 * Draws the login picture over the whole screen with the effect on top, tries again for a picture
 * that failed to load, and gives both back to the engine at the end.
 */
#include "app/session/login_background.h"

#include "config/texts.h"
#include "engine/core/engine.h"
#include "engine/effect/ieffect.h"
#include "engine/render/renderer.h"

namespace app {
namespace {

using Lorivane::GetEngine;

constexpr wchar_t kPicture[] = L"/image/login/zhongnanshan.jpg";
constexpr int kEffectPathId = 10297;
constexpr Lorivane::CPOINT kEffectPlace{512, 384};
// Counted only in draws without a picture: the tries fall on the 1st, the 61st and the 121st of
// them.
constexpr unsigned kFramesBetweenTries = 60;

} // namespace

LoginBackground::LoginBackground() : m_picture(GetEngine()->GetRenderer()->LoadPicture(kPicture))
{
    m_effect = GetEngine()->CreateEffect(VARQ_UTILS::GetEffectPath(kEffectPathId), true);
    if (m_effect)
        m_effect->SetLocation(kEffectPlace);
}

LoginBackground::~LoginBackground()
{
    GetEngine()->GetRenderer()->FreePicture(m_picture);
    if (m_effect)
        GetEngine()->ReleaseEffect(m_effect);
}

void LoginBackground::draw()
{
    Lorivane::Renderer& renderer = *GetEngine()->GetRenderer();
    // A picture that has loaded is kept: the renderer restores a lost texture, and decoding takes more than a frame.
    if (m_picture == 0 && m_frames++ % kFramesBetweenTries == 0)
        m_picture = renderer.LoadPicture(kPicture);
    // Asked anew at each draw, so that the picture still fills the screen after its size has
    // changed.
    const Lorivane::XDisplayMode screen = renderer.GetDisplayMode();
    const Lorivane::FRECT whole{0, 0, static_cast<float>(screen.width), static_cast<float>(screen.height)};
    renderer.DrawPicture(m_picture, whole, 0xFFFFFFFF);
    if (m_effect)
        GetEngine()->DrawEffect(m_effect);
}

} // namespace app
