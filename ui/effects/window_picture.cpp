/*
 * Lays one engine picture over a GUI window, as an item of that window's overlay. Both ways of
 * adding meet in show(), which replaces the earlier picture, and each item remembers whether its
 * handle is its own to free.
 */
#include "ui/effects/window_picture.h"

#include "engine/core/engine.h"
#include "engine/render/renderer.h"

namespace {

using Lorivane::FRECT;
using Lorivane::GetEngine;

ImageRenderEffect* show(gui::Window& window, int picture, bool ownsPicture)
{
    // Leaves before the clearing, so a picture that failed to load doesn't cost the window the one
    // it has.
    if (!picture)
        return nullptr;
    ui::WindowPictures::ClearUIImage(window);
    return &ui::Overlay::of(window).add<ImageRenderEffect>(picture, ownsPicture);
}

} // namespace

ImageRenderEffect::ImageRenderEffect(int picture, bool ownsPicture) : m_picture(picture), m_ownsPicture(ownsPicture)
{
    clips = true;
}

ImageRenderEffect::~ImageRenderEffect()
{
    // An item may outlive the renderer, and then there is nothing left to free the handle with.
    if (m_ownsPicture && GetEngine()->GetRenderer())
        GetEngine()->GetRenderer()->FreePicture(m_picture);
}

void ImageRenderEffect::setRect(const FRECT& source, const FRECT& destination)
{
    m_source = source;
    m_destination = destination;
}

void ImageRenderEffect::draw(gui::Window& window)
{
    const gui::Rectf& area = window.getUnclippedOuterRect().get();
    // Without a destination the window's rectangle is read at each drawing, so the picture follows
    // a window that moves or grows.
    const FRECT place = m_destination.value_or(FRECT{area.left(), area.top(), area.right(), area.bottom()});
    GetEngine()->GetRenderer()->DrawPicture({.handle = m_picture, .pRect = &place, .pSrcrect = &m_source});
}

ImageRenderEffect* ui::WindowPictures::AddUIImage(gui::Window& window, int picture)
{
    return show(window, picture, false);
}

ImageRenderEffect* ui::WindowPictures::AddUIImage(gui::Window& window, const std::wstring& path)
{
    return path.empty() ? nullptr : show(window, GetEngine()->GetRenderer()->LoadPicture(path), true);
}
