#pragma once

#include "game/role/bag/bag_dialog.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "protocol/item.h"
#include "samples/server/game/role/role.h"
#include "tests/game/fixture/in_world.h"

namespace test {

namespace item = kestal::gsp::item;

/// The sample role's bag holds, by position: potions, herbs, an elixir, rubies, pelts, boots, fodder and a pouch.
class WithBag : public InWorld {
protected:
    explicit WithBag(int width = 960, int height = 640) : InWorld(width, height) { frameTime = 100; }

    /// By its button; the server answers.
    void openBag()
    {
        enterWorld();
        server.setMute(false);
        tapOn("Hud/bag/button");
        exchange();
    }

    static CMainPackDlg& bag() { return *CMainPackDlg::GetSingleton(); }
    static CRoleItemManager& items() { return *GetRoleItemManager(); }
    static gui::ItemCell& cell(int position, int in = BagTypes::BAG)
    {
        return *items().GetItemCellByLoc({position, in});
    }
    static gui::Vector2f centre(gui::Window& window) { return gui::of(window).GetScreenPosOfCenter(); }

    /// "id*count", as the cell shows them; empty for an empty cell.
    static std::string shown(int position, int in = BagTypes::BAG)
    {
        gui::ItemCell& at = cell(position, in);
        const std::string count = gui::toUtf8(at.GetTextUnit(gui::ItemCell::BottomRight)->text);
        return at.GetImage() ? std::to_string(at.getID()) + (count.empty() ? "" : "*" + count) : "";
    }

    static kestal::gsp::Item stack(int id, int key, int position, int count = 1)
    {
        return kestal::gsp::Item(id, 0, key, position, count, 0, 0, 0);
    }

    void give(int id, int count = 1)
    {
        server.forEachPlayer([=](sample::Player& player) { sample::giveItem(player, id, count); });
        exchange();
    }

    /// A floating tip takes the tap that was meant for what lies under it.
    void awaitNoTips()
    {
        ASSERT_TRUE(playUntil([] { return tips().empty(); }));
    }

    void tapCell(int position, int in = BagTypes::BAG)
    {
        tapAt(centre(cell(position, in)));
        exchange();
    }

    void doubleTap(gui::Window& window)
    {
        const int usual = std::exchange(frameTime, 10);
        tap(centre(window).d_x, centre(window).d_y);
        tap(centre(window).d_x, centre(window).d_y);
        frameTime = usual;
        playFor(500);
    }

    /// A long press, and the finger stays down.
    void pickUp(gui::Window& window)
    {
        m_finger = centre(window);
        touch(plat::TouchPhase::began, m_finger.d_x, m_finger.d_y);
        advance(2200);
    }

    void carryTo(gui::Vector2f place)
    {
        constexpr int kSteps = 100;
        const gui::Vector2f stride = (place - m_finger) / kSteps;
        for (int taken = 0; taken < kSteps; step(++taken % 20 == 0)) {
            m_finger += stride;
            touch(plat::TouchPhase::moved, m_finger.d_x, m_finger.d_y);
        }
    }

    void lift()
    {
        touch(plat::TouchPhase::ended, m_finger.d_x, m_finger.d_y);
        playFor(500);
    }

    void dragItem(gui::Window& from, gui::Window& to)
    {
        pickUp(from);
        carryTo(centre(to));
        lift();
    }

    /// A shown window whose name ends so, such as that of a card or a box; null when there is none.
    static gui::Window* shownEnding(const std::string& ending)
    {
        for (auto each = CEGUI::WindowManager::getSingleton().getIterator(); !each.isAtEnd(); ++each) {
            gui::Window* found = each.getCurrentValue();
            if (gui::toUtf8(found->getName()).ends_with(ending) && found->isEffectiveVisible())
                return found;
        }
        return nullptr;
    }

    void tapEnding(const std::string& ending)
    {
        gui::Window* found = shownEnding(ending);
        ASSERT_TRUE(found) << ending;
        tapAt(centre(*found));
        exchange();
    }

private:
    gui::Vector2f m_finger{0, 0};
};

} // namespace test
