/*
 * Checks on three screen sizes that the last line of an NPC menu fits into its box without
 * scrolling. It first visits the configured NPCs that stand in the scene, then offers the children
 * of each service that has some as a menu of their own, so sub menus are measured without tapping
 * down to them.
 */
#include "config/npc.h"
#include "tests/game/npc_services/at_npc.h"

namespace test {
namespace {

struct Screen {
    int width, height;
};

struct EveryMenu : AtNpc, testing::WithParamInterface<Screen> {
    EveryMenu() : AtNpc(GetParam().width, GetParam().height) {}

    static void expectLastLineShown(const std::string& whose)
    {
        const auto& box = dynamic_cast<gui::RichEditbox&>(window("NpcDialog/RichEditBox1"));
        // Compares the height of the laid-out text with the visible area; a larger text would have
        // to be scrolled.
        EXPECT_LE(box.GetExtendSize().d_height, box.getTextRenderArea().getHeight()) << whose << ": " << menu();
    }
};

TEST_P(EveryMenu, ShowsItsLastLine)
{
    server.onVisitNpc.push_back([](sample::Player&, int, npc::SVisitNpc& offer) {
        // The quest adds to the menu's length, so the check covers a villager who has services and
        // a quest at once.
        offer.quests = {200001}; // each villager comes to have one
        return sample::Visit::goesOn;
    });
    enterWorld();
    std::vector<int> npcs, services;
    npc::GetCNPCConfigTableInstance().getAllID(npcs);
    // An NPC that isn't in the scene can't be visited, because visit() places the player relative
    // to it.
    std::erase_if(npcs, [](int id) { return !sceneNpcOfBase(id); });
    // Keeps the loop from passing with next to nothing to measure.
    EXPECT_GT(npcs.size(), 5);
    for (const int id : npcs)
        if (visit(id); CNpcDialog::GetSingleton())
            expectLastLineShown("NPC " + std::to_string(id));
    savePicture("npc_menu_" + std::to_string(GetParam().width));

    npc::GetCNpcServerConfigTableInstance().getAllID(services);
    for (const int id : services)
        if (const auto& below = npc::GetCNpcServerConfigTableInstance().getRecorder(id).childservice; !below.empty()) {
            offer(below);
            expectLastLineShown("service " + std::to_string(id));
        }
}

INSTANTIATE_TEST_SUITE_P(Screens, EveryMenu, testing::Values(Screen{960, 640}, Screen{1680, 720}, Screen{1640, 640}));

} // namespace
} // namespace test
