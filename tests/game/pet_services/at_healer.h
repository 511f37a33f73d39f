/*
 * Sets up a role with pets before the sample server and lets a test act as a player would: visit
 * the healer, choose lines, press buttons and answer confirm boxes. Pets are given and taken on
 * the server's side, followed by an exchange so that the client hears of it. Floating tips share
 * the screen with the buttons, so presses wait until they are gone.
 */
#pragma once

#include "app/frame/application.h"
#include "game/battle/live/battle_manager.h"
#include "protocol/pet.h"
#include "samples/server/game/pets/pet_services.h"
#include "tests/game/npc_services/at_npc.h"

namespace test {

namespace pet = kestal::gsp::pet;
using kestal::gsp::Pet;
using testing::EndsWith;
using testing::IsEmpty;
using testing::SizeIs;

/// A role whose fox fights, before a server that answers.
class AtHealer : public AtNpc {
protected:
    static constexpr int kWolf = 500002;

    void enter(int level = 60)
    {
        enterWorld(level);
        // From here on the server answers. A test that calls `enterWorld` alone has to send the
        // answers itself with `receive`.
        server.setMute(false);
    }

    void askFor(std::initializer_list<const char*> lines)
    {
        awaitNoTips();
        visit(sample::kHealer);
        for (const char* line : lines)
            choose(line);
    }

    /// Answers its key.
    int addCub(const std::function<void(Pet&)>& change = {})
    {
        int key = 0;
        server.forEachPlayer([&](sample::Player& player) {
            // Raised before the gift, so that there is a place for it: the pet that comes back is
            // used without a check.
            sample::recordOf(player).petCapacity = 10;
            key = sample::givePet(player, kWolf, 9, [&](Pet& cub) {
                      cub.name = L"Wolf";
                      cub.kind = 2;
                      // Runs after the name and the kind are set, so that a test can override
                      // both.
                      if (change)
                          change(cub);
                  })->key;
        });
        exchange();
        return key;
    }

    void takeAway(int key)
    {
        server.forEachPlayer([=](sample::Player& player) { sample::takePet(player, key); });
        exchange();
    }

    /// A floating tip would take the tap.
    void awaitNoTips()
    {
        playUntil([] { return tips().empty(); });
    }

    void press(const std::string& name) { awaitNoTips(), AtNpc::press(name); }

    /// The name of the confirm box that is shown, or nothing.
    static std::string confirmBox()
    {
        // The part of the name before "MessageBox" varies, so the windows are searched by their
        // ending. Visibility includes that of the parents; a box inside a hidden window does not
        // count.
        for (auto each = CEGUI::WindowManager::getSingleton().getIterator(); !each.isAtEnd(); ++each)
            if (const std::string name = gui::toUtf8(each.getCurrentValue()->getName());
                name.ends_with("MessageBox") && each.getCurrentValue()->isEffectiveVisible())
                return name;
        return {};
    }

    // An empty answer means that no box is shown, which tests use to check that nothing is asked.
    static std::string question() { return confirmBox().empty() ? "" : textOf(confirmBox() + "/text"); }
    void agree() { press(confirmBox() + "/OK"); }
    static std::string imageOf(const std::string& name) { return gui::toUtf8(window(name).getProperty("Image")); }
};

} // namespace test
