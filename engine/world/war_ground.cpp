/*
 * Keeps the battle pictures under integer ids and draws the chosen one. A path that is already
 * held gives its old id back, so a single `free` releases it however often it was loaded. Ids
 * count up from 1 and are not used again; 0 stands for a failed load and for no choice.
 */
#include "engine/world/war_ground.h"

#include "engine/render/renderer.h"

namespace Lorivane {

int WarGrounds::load(const std::wstring& path)
{
    for (const auto& [id, ground] : m_grounds)
        if (ground.path == path)
            return id;
    const PictureHandle picture = m_renderer.LoadPicture(path);
    if (!picture)
        return 0;
    m_grounds[++m_lastId] = {path, picture};
    return m_lastId;
}

bool WarGrounds::choose(int id, QZWAR_BACKGROUND_TYPE type)
{
    m_chosen = m_grounds.contains(id) ? id : 0;
    m_type = type;
    return m_chosen != 0;
}

void WarGrounds::free(int id)
{
    if (const auto ground = m_grounds.extract(id))
        m_renderer.FreePicture(ground.mapped().picture);
}

void WarGrounds::freeAll()
{
    while (!m_grounds.empty())
        free(m_grounds.begin()->first);
}

FRECT WarGrounds::placeOf(FPOINT size, FPOINT screen) const
{
    if (m_type != QZWBT_FILLING)
        return FRECT(0, 0, size.x, size.y) + (screen - size) * 0.5f;

    // The picture covers the screen and `edge` on each side, and its longer dimension is cropped
    // evenly. With a picture of 1000x500, a screen of 800x600 and no edge, 600000 > 400000, so it
    // becomes 1200x600 and starts at x = -200.
    const FPOINT area = screen + FPOINT(edge, edge) * 2;
    if (size.x * area.y > size.y * area.x) {
        const float width = size.x * area.y / size.y;
        return FRECT(0, 0, width, area.y) + FPOINT((area.x - width) / 2, -edge);
    }
    const float height = size.y * area.x / size.x;
    return FRECT(0, 0, area.x, height) + FPOINT(-edge, (area.y - height) / 2);
}

void WarGrounds::render(FPOINT screenSize, FPOINT shake) const
{
    // A chosen id that has been freed since is not found, so nothing is drawn.
    const auto chosen = m_grounds.find(m_chosen);
    if (chosen == m_grounds.end())
        return;
    const PictureHandle picture = chosen->second.picture;
    if (const PictureInfo* info = m_renderer.GetPictureInfo(picture))
        m_renderer.DrawPicture(picture,
                               placeOf(CPOINT(info->m_nPicWidth, info->m_nPicHeight), screenSize) + shake * -1);
}

} // namespace Lorivane
