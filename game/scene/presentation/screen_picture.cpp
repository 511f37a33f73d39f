/*
 * Owns one picture handle of the renderer, either loaded from a file or captured from the world,
 * and draws it with a given alpha. The handle 0 means empty.
 */
#include "game/scene/presentation/screen_picture.h"

#include "app/frame/application.h"
#include "app/log/logger.h"
#include "base/utf8.h"
#include "engine/core/engine.h"
#include "engine/render/renderer.h"

namespace game {

using Lorivane::GetEngine;

// `other` already holds the new picture. After the swap it holds the old one and frees it on
// leaving.
ScreenPicture& ScreenPicture::operator=(ScreenPicture other) noexcept
{
    std::swap(m_handle, other.m_handle);
    std::swap(m_captured, other.m_captured);
    return *this;
}

ScreenPicture::~ScreenPicture()
{
    // Captures are render targets and need their own way of freeing, hence the flag. A moved-from
    // picture has the handle 0 and frees nothing.
    if (Lorivane::Renderer* renderer = m_handle ? GetEngine()->GetRenderer() : nullptr)
        m_captured ? renderer->FreeRenderTarget(m_handle) : renderer->FreePicture(m_handle);
}

ScreenPicture ScreenPicture::load(const std::wstring& path)
{
    const int handle = GetEngine()->GetRenderer()->LoadPicture(path);
    if (!handle)
        app::logError("the picture " + base::toUtf8(path) + " cannot be loaded");
    return {handle, false};
}

ScreenPicture ScreenPicture::ofWorld()
{
    return {IsInBackground() ? 0 : GetEngine()->CaptureWorld(), true};
}

void ScreenPicture::coverScreen(float alpha) const
{
    draw({0, 0, GetEngine()->GetScreenWidth(), GetEngine()->GetScreenHeight()}, alpha);
}

void ScreenPicture::drawAt(Lorivane::CPOINT topLeft, float alpha) const
{
    if (const Lorivane::PictureInfo* info = GetEngine()->GetRenderer()->GetPictureInfo(m_handle))
        draw(Lorivane::CRECT(0, 0, info->m_nPicWidth, info->m_nPicHeight) + topLeft, alpha);
}

void ScreenPicture::draw(const Lorivane::CRECT& rect, float alpha) const
{
    // The alpha goes into the top byte over white: 0.5 becomes 127, so the colour is 0x7FFFFFFF.
    // Clamping keeps it within that byte.
    if (m_handle)
        GetEngine()->GetRenderer()->DrawPicture(
            m_handle, rect, static_cast<uint32_t>(std::clamp(alpha, 0.f, 1.f) * 255) << 24 | 0xFFFFFF);
}

} // namespace game
