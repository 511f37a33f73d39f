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
constexpr unsigned kFramesBetweenReloads = 60;

} // namespace

LoginBackground::LoginBackground()
{
    loadPictures();
    m_effect = GetEngine()->CreateEffect(VARQ_UTILS::GetEffectPath(kEffectPathId), true);
    if (m_effect)
        m_effect->SetLocation(kEffectPlace);
}

LoginBackground::~LoginBackground()
{
    freePictures();
    if (m_effect)
        GetEngine()->ReleaseEffect(m_effect);
}

void LoginBackground::loadPictures()
{
    for (int& picture : m_pictures)
        picture = GetEngine()->GetRenderer()->LoadPicture(kPicture);
}

void LoginBackground::freePictures()
{
    for (const int picture : m_pictures)
        GetEngine()->GetRenderer()->FreePicture(picture);
}

void LoginBackground::draw()
{
    // Brings the picture back within a second should its texture be lost.
    if (m_frames++ % kFramesBetweenReloads == 0) {
        freePictures();
        loadPictures();
    }
    Lorivane::Renderer& renderer = *GetEngine()->GetRenderer();
    const Lorivane::XDisplayMode screen = renderer.GetDisplayMode();
    const Lorivane::FRECT whole{0, 0, static_cast<float>(screen.width), static_cast<float>(screen.height)};
    for (const int picture : m_pictures)
        renderer.DrawPicture(picture, whole, 0xFFFFFFFF);
    if (m_effect)
        GetEngine()->DrawEffect(m_effect);
}

} // namespace app
