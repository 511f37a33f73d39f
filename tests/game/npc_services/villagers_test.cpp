// What the rows tell the client of the villagers, the server must hold to.

#include "config/item.h"
#include "config/npc.h"
#include "game/npc/shop/shop_kinds.h"
#include "protocol/move.h"
#include "tests/game/npc_services/at_npc.h"

namespace test {
namespace {

using namespace kestal::gsp;

// Tries the rows of the config tables one by one against the sample server. The messages name the
// row and the place to mend, since such a failure usually means that one side was changed without
// the other.
class Villagers : public AtNpc {
protected:
    static const npc::CNPCConfig& row(int id) { return npc::GetCNPCConfigTableInstance().getRecorder(id); }

    // The name with its id, for messages.
    static std::string named(const std::wstring& name, int id)
    {
        return gui::toUtf8(gui::fromWide(name)) + " (" + std::to_string(id) + ")";
    }

    static std::vector<int> idsOf(const auto& table)
    {
        std::vector<int> ids;
        table.getAllID(ids);
        return ids;
    }

    // Takes the player to a fixed cell of the map and waits until the client has followed.
    void goTo(int map)
    {
        server.setMute(false);
        server.forEachPlayer([=](sample::Player& player) { sample::sendTo(player, map, sample::cell(44, 54)); });
        exchange();
    }
};

TEST_F(Villagers, StandOnTheirMaps)
{
    const auto placed = std::make_shared<std::set<int>>(); // shared with the server's threads
    // The hook has to be in place before the world is entered, or the villagers of the first map
    // would be missed. It keeps its own share of the set and so doesn't depend on the test's local
    // variable.
    server.onSend = [placed](uint32_t type, base::ByteView payload) {
        if (type == move::SAddUserScreen::PROTOCOL_TYPE)
            for (const move::NpcBasic& npc :
                 sample::decode<move::SAddUserScreen>({type, base::Bytes(payload.begin(), payload.end())}).npcs)
                placed->insert(npc.npcbaseid);
    };
    enterWorld();
    // Grouped by map, so that the player travels to each map once.
    std::map<int, std::vector<int>> idsOfMap;
    for (const int id : idsOf(npc::GetCNPCConfigTableInstance()))
        idsOfMap[row(id).mapid].push_back(id);
    // Rows with map 0 have no place to be looked for; the test of the wares skips them too.
    idsOfMap.erase(0);
    for (const auto& [map, ids] : idsOfMap) {
        goTo(map);
        for (const int id : ids)
            EXPECT_TRUE(placed->contains(id))
                << named(row(id).name, id)
                << " has a row of npc.CNPCConfig, but the server puts nobody of that id on map " << map
                << ": add a line to kResidents in samples/server/game/scene/npcs.cpp";
    }
    // The other direction: whoever the server has placed must have a name in the table.
    for (const int id : *placed)
        EXPECT_FALSE(row(id).name.empty())
            << "the server places an NPC " << id << ", who needs a name in a row of npc.CNPCConfig";
}

TEST_F(Villagers, SellAllTheirWares)
{
    enterWorld();
    // Plenty of money, so that a ware that isn't delivered points to its row and not to the means.
    server.forEachPlayer([](const sample::Player& player) { sample::giveMoney(player, 1'000'000); });
    for (const int id : idsOf(item::GetNpcSellItemTableInstance())) {
        if (row(id).mapid == 0)
            continue;
        goTo(row(id).mapid);
        // visit() needs the NPC in the scene to stand beside it.
        if (!sceneNpcOfBase(id)) // as the test above tells
            continue;
        visit(id);
        choose("your goods");
        for (const int ware : item::GetNpcSellItemTableInstance().getRecorder(id).items) {
            const auto& wareRow = item::GetCItemAttrTableInstance().getRecorder(ware);
            const int before = bagItemCount(ware);
            // Orders directly, without the shop window, so pages and the chosen ware play no part.
            shop::sendPurchase(shop::kOrdinaryPurchase, sample::npcKeyOf(id), ware, 1);
            exchange();
            EXPECT_EQ(bagItemCount(ware), before + 1)
                << named(row(id).name, id) << " has " << named(wareRow.name, ware)
                << " in item.NpcSellItem but doesn't sell it: it needs a row of item.CItemAttr with a price";
            // The piece is taken away again, so that a long list of wares doesn't fill the bag and
            // make later purchases fail.
            server.forEachPlayer([=](const sample::Player& player) { sample::takeItem(player, ware); });
        }
    }
}

} // namespace
} // namespace test
