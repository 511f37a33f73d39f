/*
 * Sorts models by role type and finds the layer and name for a piece of equipment. The tests for
 * sex and age and the default weapon all rest on roleTypeOf, which gives 0 for a model that is no
 * player's.
 */
#include "game/scene/objects/looks.h"

#include "config/item.h"
#include "config/npc.h"
#include "config/role.h"
#include "config/rules/looks.h"

namespace looks {

using namespace kestal::gsp;

int roleTypeOf(int model)
{
    return isPlayerModel(model) ? rules::roleShapeOf(model) : 0;
}

bool isMale(int model)
{
    const int type = roleTypeOf(model);
    return type >= 1 && type <= 4;
}

// Types 6, 7, 9 and 10. Children, types 5 and 8, count neither as male nor as female.
bool isFemale(int model)
{
    return roleTypeOf(model) >= 6 && !isKid(model);
}

bool isKid(int model)
{
    const int type = roleTypeOf(model);
    return type == 5 || type == 8;
}

int defaultWeaponOf(int model)
{
    return role::GetCreateRoleConfigTableInstance().getRecorder(roleTypeOf(model)).weapon;
}

int defaultWeaponTypeOf(int model)
{
    return item::GetCItemAttrTableInstance().getRecorder(defaultWeaponOf(model)).itemtypeid;
}

std::optional<Piece> pieceOf(eSceneComponent component, int id)
{
    if (component == eSpriteHorse || component == eSpriteHorseColor)
        return Piece{component == eSpriteHorse ? kMount : kMountColour,
                     npc::GetCNpcShapeTableInstance().getRecorder(id).shape};
    // A weapon without a row gives no piece. Other components fall through to the empty result as
    // well.
    if (component == eSpriteWeapon) {
        if (const auto& row = item::GetCEquipEffectTableInstance().getRecorder(id); row.id != XMLCONFIG::kNoId)
            return Piece{kWeapon, std::to_wstring(row.weaponid)};
    }
    return {};
}

} // namespace looks
