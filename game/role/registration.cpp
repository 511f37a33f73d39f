#include "game/role/registration.h"

#include "app/frame/managers.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/skills/skill_manager.h"

void game::registerRole()
{
    using app::Manager;
    app::managers().add<CMainRoleDataManager>(Manager::roleData);
    app::managers().add<CRoleSkillManager>(Manager::roleSkills);
    app::managers().add<CRoleItemManager>(Manager::roleItems).tick = [](int now, int delta) {
        GetRoleItemManager()->OnTick(now, delta);
    };

    handleRoleMessages();
    handlePetMessages();
    handleSkillMessages();
    handleItemMessages();
    handleTradeReports();
}

void game::takeBelongings(const kestal::gsp::RoleDetail& role)
{
    CMainRoleDataManager& data = *GetMainRoleDataManager();
    data.SetMainCharacterLearnFormation(role.formations);

    CRoleItemManager& items = *GetRoleItemManager();
    for (const auto& [bag, contents] : role.bags)
        items.AddBagItem(bag, contents);
    items.SetSMoney(role.smoney);
    items.InitProtectBelogingsState(role.itemflag);

    data.AddMyPetList(role.pets, kCarriedPets);
    data.SetPetCapacity(kCarriedPets, role.petcapacity);
    data.entryValues = role.field61;
    data.UpdateTitleMap(role.titles);
}
