/*
 * Gives tapAllAfter a name and a step that sets up the screen: once for the start, once for a
 * fight, then for every listed dialog derived from CDialog and every service id of the NPC table.
 */
#include "config/npc.h"
#include "every_dialog.h"
#include "samples/server/game/fight/fight.h"
#include "tests/game/dialogs/every_button.h"

namespace {

using test::EveryButton;

TEST_F(EveryButton, OfTheMainScreenAndAFightDoesWhatItSays)
{
    tapAllAfter("the start", [] {});
    tapAllAfter("a fight", [this] {
        server.forEachPlayer(sample::startFight);
        playFor(3000);
    });
}

TEST_F(EveryButton, OfADialogDoesWhatItSays)
{
    allowError("is not sent: a field fails its check"); // some are opened without the item that they are for
    forEveryDialog([&]<class Dialog>(const char* name) {
        if constexpr (std::derived_from<Dialog, CDialog>)
            tapAllAfter(name, [] { Dialog::GetSingletonDialogAndShowIt(); });
    });
}

TEST_F(EveryButton, BehindAServiceDoesWhatItSays)
{
    enterWorld();
    std::vector<int> services;
    kestal::gsp::npc::GetCNpcServerConfigTableInstance().getAllID(services);
    for (const int service : services)
        tapAllAfter("service " + std::to_string(service), [=, this] {
            // The herald is visited before the id goes to the NPC dialog's handler, so each
            // service starts from a visit of its own.
            visit(sample::kHerald);
            CNpcDialog::GetSingleton()->DispatchHandler(service);
        });
}

} // namespace
