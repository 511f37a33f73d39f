#pragma once

// What the files of this folder share.

#include "game/role/items/item_manager.h"
#include "ui/boxes/box_types.h"

namespace ItemUse {

void send(const CRoleItem& item, int idType, int64_t id);
void sendForRole(const CRoleItem& item);

/// A box of the item manager's; `onYes` is left out when the item has gone meanwhile.
void askAbout(CRoleItem& item, eConfirmType type, const std::wstring& text, std::function<void(CRoleItem&)> onYes);
void askBeforeUse(CRoleItem& item, eConfirmType type, const std::wstring& text);

} // namespace ItemUse
