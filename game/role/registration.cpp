/*
 * Puts the role's managers into the application's slots and fills them when a role enters the
 * world. `registerRole` sets the callbacks of each slot, then registers the handlers of the
 * messages. `takeBelongings` copies the contents of the role's record into the managers, and needs
 * the role data and item managers to exist by then, as it dereferences both unchecked.
 */
#include "game/role/registration.h"

#include "app/frame/managers.h"
#include "base/survive.h"
#include "game/role/cards/use_reminder_card.h"
#include "game/role/data/role_data.h"
#include "game/role/flights/item_flights.h"
#include "game/role/items/item_manager.h"
#include "game/role/skills/skill_manager.h"

namespace {

void takeItems(const kestal::gsp::RoleDetail& role)
{
    CRoleItemManager& items = *GetRoleItemManager();
    for (const auto& [bag, contents] : role.bags)
        items.AddBagItem(bag, contents);
    items.SetSMoney(role.smoney);
    items.InitProtectBelogingsState(role.itemflag);
}

} // namespace

void game::registerRole()
{
    using app::Manager;
    app::managers().add<CMainRoleDataManager>(Manager::roleData);
    // A reference to the slot itself, so the callbacks set below land in the table.
    app::ManagerSlot& skills = app::managers().add<CRoleSkillManager>(Manager::roleSkills);
    skills.tick = [](int now, int delta) { GetRoleSkillManager()->Run(now, delta); };
    skills.draw = [](int) { GetRoleSkillManager()->DrawEffect(); };
    app::managers().add<CRoleItemManager>(Manager::roleItems).tick = [](int now, int delta) {
        GetRoleItemManager()->OnTick(now, delta);
    };

    app::managers().add<CAddNewItemsEffect>(Manager::newItemsEffect).guiTick = [](int, int delta) {
        CAddNewItemsEffect::GetInstance()->Run(delta);
    };
    // This slot has no manager of its own: it is taken by index and exists for as long as the item
    // manager does.
    app::ManagerSlot& gathered = app::managers()[Manager::flyInEffects];
    gathered.exists = [] { return GetRoleItemManager().get() != nullptr; };
    gathered.guiTick = [](int, int delta) { FossickItemEffRun(delta); };
    app::ManagerSlot& reminders = app::managers()[Manager::useItemReminders];
    // True at all times, as clearing the dialogs is a static call that needs no instance.
    reminders.exists = [] { return true; };
    reminders.worldLeft = CRemindUseItemDlg::ClearAllDialog;
    registerBag();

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
    base::survive([&] { takeItems(role); });
    // The pets in the record go to the carried column; `SGetPetcolumnInfo` names the column it
    // fills.
    data.AddMyPetList(role.pets, kCarriedPets);
    data.SetPetCapacity(kCarriedPets, role.petcapacity);
    data.UpdateTitleMap(role.titles);
}
