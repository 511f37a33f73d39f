/*
 * Brings a role with pets into the world and gives tests the taps that work the pet panel. enter()
 * logs in and copies the first pet from the server's record into fox; openOnCub() goes on from
 * there, adds cub, opens the panel and picks the second row. Both pets are copies, so what the
 * server changes later doesn't show in them.
 */
#pragma once

#include "game/panels/pet/property/property_dialog.h"
#include "protocol/pet.h"
#include "samples/server/game/role/role.h"
#include "tests/game/fixture/in_world.h"

namespace test {

namespace pet = kestal::gsp::pet;
using kestal::gsp::Pet;

/// A role of level 24 whose fox fights, before a server that answers.
class WithPets : public InWorld {
protected:
    WithPets() { frameTime = 100; }

    void enter()
    {
        enterWorld();
        server.setMute(false);
        server.forEachPlayer([&](sample::Player& player) { fox = sample::recordOf(player).pets.front(); });
    }

    /// With a second pet, which is selected.
    void openOnCub()
    {
        enter();
        server.forEachPlayer([&](sample::Player& player) { cub = *sample::givePet(player, sample::kFoxPet, 3); });
        exchange();
        press("Hud/pets/button");
        tapRow(1);
    }

    /// The cub comes anew, changed so, and is selected.
    void changeCub(const std::function<void(Pet&)>& change)
    {
        pet::SRemovePetFromCol removed;
        pet::SAddPetToColumn added;
        removed.columnid = added.columnid = kCarriedPets;
        removed.petkey = cub.key;
        // The change is made to the copy in the message. cub itself stays as it was, so a second
        // call starts from the same pet again.
        change(added.pet = cub);
        // Both messages name the same key, so the removal has to go first or it would take the new
        // pet away.
        receive(removed);
        receive(added);
        tapRow(1);
    }

    static CPetPropertyDlg& panel() { return *CPetPropertyDlg::GetSingleton(); }
    static CEGUI::Listbox& list() { return dynamic_cast<CEGUI::Listbox&>(window("PetPropertyDlg/petlist")); }
    static gui::SkillBox& box(const std::string& name) { return dynamic_cast<gui::SkillBox&>(window(name)); }
    static std::string lastTip() { return tips().empty() ? "" : tips().back(); }

    /// A floating tip would take the tap.
    void awaitNoTips()
    {
        playUntil([] { return tips().empty(); });
    }

    void press(const std::string& name)
    {
        awaitNoTips();
        tapOn(name);
        exchange();
    }

    void pressTwice(const std::string& name)
    {
        awaitNoTips();
        const gui::Vector2f centre = centreOf(name);
        // Short frames bring the two taps close together in game time.
        const int usual = std::exchange(frameTime, 10);
        for (int time = 0; time < 2; ++time)
            tap(centre.d_x, centre.d_y);
        frameTime = usual;
        playFor(500);
    }

    void tapRow(int row)
    {
        awaitNoTips();
        const float height = list().getListboxItemFromIndex(0)->getPixelSize().d_height;
        // Rows count from 0 and are taken to be as high as the first, so the list mustn't be
        // empty. With rows 50 high, row 1 is tapped 6 + 50 * 1.5 = 81 below the top.
        tapAt(list().getPixelPosition() + gui::Vector2f(60, 6 + height * (row + 0.5f)));
    }

    static void turnTo(int page)
    {
        dynamic_cast<CEGUI::TabControl&>(window("PetPropertyDlg/pages")).setSelectedTabAtIndex(page);
    }

    /// The OK button of the confirm box; empty while none is shown.
    static std::string confirmButton()
    {
        // The name is matched by its ending, since something may stand before it.
        for (auto each = CEGUI::WindowManager::getSingleton().getIterator(); !each.isAtEnd(); ++each)
            if (const std::string name = gui::toUtf8(each.getCurrentValue()->getName());
                name.ends_with("MessageBox/OK") && each.getCurrentValue()->isEffectiveVisible())
                return name;
        return {};
    }

    Pet fox, cub;
};

} // namespace test
