/*
 * Puts the main character beside a villager and works the NPC dialog the way a player would. A
 * menu comes up in one of two ways: visit() asks the sample server for it, while offer() hands the
 * client a made-up SVisitNpc. Tests then tap lines with choose(), read the result through menu(),
 * talk() and lastTip(), and look at the requests that went out. Both ways move the main character
 * and look the NPC up in the scene, so enterWorld() has to come first.
 */
#pragma once

#include "app/session/send.h"
#include "game/npc/services/npc_dialog.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/scene.h"
#include "protocol/item.h"
#include "protocol/npc.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"
#include "tests/game/fixture/in_world.h"

namespace test {

namespace item = kestal::gsp::item;
namespace npc = kestal::gsp::npc;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

class AtNpc : public InWorld {
protected:
    explicit AtNpc(int width = 960, int height = 640) : InWorld(width, height) { frameTime = 100; }

    /// The server answers.
    void visit(int baseId)
    {
        standAt(baseId);
        // Nothing here mutes the server again, so it also answers what the test sends after the
        // visit.
        server.setMute(false);
        sendWith(&npc::CVisitNpc::npckey, sample::npcKeyOf(baseId));
        playFor(300);
    }

    /// The elder's menu, with these services.
    void offer(std::vector<int> services)
    {
        standAt(sample::kElder);
        npc::SVisitNpc visit;
        visit.npckey = sample::npcKeyOf(sample::kElder);
        visit.services = std::move(services);
        receive(visit);
        playFor(300);
    }

    static void standAt(int baseId)
    {
        // The dialog closes when the player is far from its NPC, so the character is put a short
        // step away. The NPC must already be in the scene.
        GetMainCharacter()->InitPosition(sceneNpcOfBase(baseId)->GetLogicLocation() + Lorivane::CPOINT(32, 32), false);
    }

    /// Taps the line of the menu that has these words.
    void choose(const std::string& words)
    {
        auto& box = static_cast<gui::RichEditbox&>(window("NpcDialog/RichEditBox1"));
        const gui::Rectf area = box.getUnclippedOuterRect().get();
        // Probes downwards in steps of 4 and takes the first link that contains the words, so they
        // should fit a single line of the menu.
        for (gui::Vector2f point(area.left() + 60, area.top()); point.d_y < area.bottom(); point.d_y += 4) {
            if (const auto* link = box.GetLinkTextOnPos(point);
                link && gui::toUtf8(link->getText()).find(words) != std::string::npos) {
                // The first hit lies near the upper edge of the line; 6 further down the tap falls
                // well inside it.
                tapAt(point + gui::Vector2f(0, 6));
                return playFor(300);
            }
        }
        FAIL() << "no line with " << words << " in " << menu();
    }

    static std::string menu() { return textOf("NpcDialog/RichEditBox1"); }
    static std::string talk() { return textOf("NpcDialog/RichEditBox"); }
    static std::string lastTip() { return tips().empty() ? "" : tips().back(); }

    void press(const std::string& name)
    {
        tapOn(name);
        exchange();
    }

    void give(int id, int count = 1)
    {
        server.forEachPlayer([=](sample::Player& player) { sample::giveItem(player, id, count); });
        exchange();
    }
};

} // namespace test
