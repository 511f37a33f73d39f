/*
 * Loads each picture once by its path and shares it among all who ask. A CharacterPicture is only
 * a copy of the handle and frees nothing itself; the map owns the pictures until the manager slot
 * destroys them together. Copies must not be used after that.
 */
#include "game/scene/objects/characters/character_pictures.h"

#include "app/frame/managers.h"
#include "engine/core/iengine.h"
#include "engine/render/renderer.h"
#include "game/scene/objects/surroundings.h"

#include <map>

using namespace Lorivane;

namespace {

// A path that gave no picture stays here too, with handle 0, and isn't read again.
std::map<std::wstring, CharacterPicture> sharedPictures;

Renderer* pictureRenderer()
{
    return GetEnginePtr() ? GetEnginePtr()->GetRenderer() : nullptr;
}

void freeSharedPictures()
{
    for (const auto& [path, picture] : sharedPictures)
        if (picture && pictureRenderer())
            pictureRenderer()->FreePicture(picture.handle);
    sharedPictures.clear();
}

} // namespace

CharacterPicture CharacterPicture::named(const std::wstring& path)
{
    // Tested before the map is touched, or an empty entry would keep the picture from being loaded
    // later.
    if (!pictureRenderer())
        return {};
    const auto [entry, isNew] = sharedPictures.try_emplace(path);
    if (isNew)
        entry->second = {pictureRenderer()->LoadPicture(path)};
    return entry->second;
}

CPOINT CharacterPicture::size() const
{
    const PictureInfo* info = handle != 0 ? pictureRenderer()->GetPictureInfo(handle) : nullptr;
    return info ? CPOINT(info->m_nPicWidth, info->m_nPicHeight) : CPOINT();
}

void CharacterPicture::draw(CPOINT topLeft) const
{
    const CRECT view = surroundings::viewport();
    const CPOINT extent = size();
    // The place is relative to the view's corner, so only the view's size counts. A picture 40
    // wide at x = -50 ends at -10 and isn't drawn.
    const CRECT place = CRECT(0, 0, extent.x, extent.y) + topLeft;
    if (handle != 0 && IsRectCross(place, {0, 0, view.Width(), view.Height()}))
        pictureRenderer()->DrawPicture(handle, place);
}

void game::registerCharacterPictures()
{
    app::ManagerSlot& slot = app::managers()[app::Manager::characterPictures];
    slot.exists = [] { return !sharedPictures.empty(); };
    slot.destroy = freeSharedPictures;
}
