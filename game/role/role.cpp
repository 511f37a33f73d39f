/*
 * Answers questions about the player's role by fetching the manager anew at each call, with a
 * neutral value when there is none. The id, the attributes and the fighting pet are all read
 * through `mainRole`, so its empty record covers them too.
 */
#include "game/role/role.h"

#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"

const stMainCharacterData& mainRole()
{
    // Static because a reference to it is returned: an ordinary local would be gone by the time
    // the caller reads it.
    static const stMainCharacterData nobody;
    const auto data = GetMainRoleDataManager();
    return data ? data->GetMainCharacterData() : nobody;
}

int64_t mainRoleId()
{
    return mainRole().roleid;
}

bool isMainRole(int64_t roleId)
{
    const auto data = GetMainRoleDataManager();
    return data && data->IsPlayerSelf(roleId);
}

int mainRoleLevel()
{
    return mainRoleAttribute(AttrType::LEVEL);
}

int mainRoleAttribute(int attribute)
{
    return mainRole().GetValue(attribute);
}

stMainPetData* carriedPet(int key)
{
    const auto data = GetMainRoleDataManager();
    return data ? data->FindMyPetByID(key) : nullptr;
}

stMainPetData* fightingPet()
{
    return carriedPet(mainRole().fightpet);
}

CRoleItem* bagItem(int key)
{
    const auto items = GetRoleItemManager();
    return items ? items->GetBagItem(key) : nullptr;
}

int bagItemCount(int baseId)
{
    const auto items = GetRoleItemManager();
    return items ? items->GetItemNumByBaseID(baseId) : 0;
}

int64_t packMoney()
{
    const auto items = GetRoleItemManager();
    return items ? items->GetPackMoney() : 0;
}
