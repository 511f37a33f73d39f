/*
 * Connects the demonstration's manager to the application's slot. The hooks hold no pointer but
 * look the manager up at every call, so they follow it when it is made anew.
 */
#include "game/battle/demo/registration.h"

#include "app/frame/managers.h"
#include "game/battle/demo/demo_show.h"

void game::registerBattleDemonstration()
{
    // Scripts make it, and own it.
    app::ManagerSlot& slot = app::managers()[app::Manager::battleDemo];
    // The other hooks use the manager unchecked and rely on this one being true.
    slot.exists = [] { return GetDemoShowManager().get() != nullptr; };
    slot.destroy = [] { GetDemoShowManager()->abandon(); };
    slot.tick = [](int now, int delta) { GetDemoShowManager()->Run(now, delta); };
    slot.beforeRender = [](int now) { GetDemoShowManager()->OnBeforeRender(now); };
    slot.drawUnderUi = [](int now) { GetDemoShowManager()->DrawUnderUI(now); };
    slot.draw = [](int now) { GetDemoShowManager()->Draw(now); };
    slot.spriteAction = [](Lorivane::ISprite* sprite, Lorivane::QZUSA_TYPE notice) {
        GetDemoShowManager()->OnUpdateSpriteAction(sprite, notice);
    };
}
