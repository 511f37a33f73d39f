#pragma once

#include "tests/game/activities/at_herald.h"

namespace test {

struct Screen {
    int width, height;
};

/// A player with nothing but a finger and the soft keyboard.
class Traveller : public AtHerald, public testing::WithParamInterface<Screen> {
protected:
    static constexpr char kQuestEntry[] = "TaskTracingDialog/entry1", kMenu[] = "NpcDialog/RichEditBox1";

    Traveller() : AtHerald(GetParam().width, GetParam().height)
    {
        frameTime = 250;
        host.answer("getServerAddress", "127.0.0.1:" + server.port());
    }

    /// Leaves pictures/road_<width>_<number>_<name>.png in the build folder.
    void station(const std::string& name)
    {
        finishReads();
        const std::string twoDigits = std::to_string(100 + ++m_stations).substr(1);
        savePicture("road_" + std::to_string(GetParam().width) + "_" + twoDigits + "_" + name);
        skipWorld();
    }

    /// The road ends with an exception at the first place that is not reached.
    void await(const std::string& what, const std::function<bool()>& done)
    {
        if (playUntil(done, 200'000))
            return;
        station("lost");
        throw std::runtime_error("waited in vain for " + what);
    }
    void await(const std::string& name)
    {
        await(name, [&] { return shows(name); });
    }

    /// A floating tip would take the tap.
    void awaitNoTips()
    {
        await("the tips to fade", [] { return tips().empty(); });
    }

    void use(const std::string& name)
    {
        await(name);
        awaitNoTips();
        press(name);
    }

    /// By the frame's cross.
    void close(const std::string& name)
    {
        awaitNoTips();
        tapAt(gui::of(*dynamic_cast<CEGUI::FrameWindow&>(window(name)).getCloseButton()).GetScreenPosOfCenter());
        await(name + " to close", [&] { return !shows(name); });
    }

    void talkTo(int npc)
    {
        awaitNoTips();
        const Lorivane::CPOINT feet = sceneNpcOfBase(npc)->GetLogicLocation();
        const Lorivane::CRECT view = engine().GetViewport();
        tapAt(gui::Vector2f(feet.x * 3 / 2 - view.left, feet.y - 20 - view.top));
        await(kMenu);
        playFor(500);
    }

    /// Taps the list at the screen's edge, and at the NPC it leads to chooses the menu's first line.
    void followList()
    {
        use(kQuestEntry);
        await(kMenu);
        playFor(500);
        tapAt(richBox(kMenu).GetLineScreenPos(0) + gui::Vector2f(80, 18));
        playFor(300);
    }

    void hearOut()
    {
        const gui::Vector2f goOn = centreOf("npcsceneaniback/TopPanel");
        for (int line = 0; line < 9 && shows("npcsceneaniback"); ++line)
            tapAt(goOn);
        playFor(300);
        const gui::Window* under = manager().GetRootWindow()->getTargetChildAtPosition(goOn);
        EXPECT_FALSE(under && under->getName().find("Hud/") == 0) << under->getName() << " would take a tap too many";
    }

    static gui::RichEditbox& richBox(const std::string& name) { return dynamic_cast<gui::RichEditbox&>(window(name)); }

private:
    int m_stations = 0;
};

} // namespace test
