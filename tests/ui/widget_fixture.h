/*
 * Gives widget tests an empty screen, a way to place a skinned widget at exact pixels, event
 * counters and a finger to move. The finger's last position is remembered between calls, so a drag
 * goes through `touch`, then `moveFinger`, then `lift`.
 */
#pragma once

#include "tests/gui_client/gui_client.h"
#include "ui/framework/windows.h"

#include <list>

namespace test {

/// An empty screen for widgets in the sample game's skin.
class Widgets : public GuiClient {
protected:
    using GuiClient::GuiClient;
    void SetUp() override { playOnEmptyScreen(); }

    template <class Widget = gui::Window>
    Widget& add(const std::string& look, const gui::Rectf& area, const gui::String& name = {})
    {
        gui::Window& added = ui::createWindow({("TaharezLook/" + look).c_str()}, name);
        gui::system().getGUISheet()->addChild(&added);
        added.setArea(gui::pixels(area.getPosition()), {{0, area.getWidth()}, {0, area.getHeight()}});
        // The cast throws if the skin maps the name to another class than the test asked for.
        return dynamic_cast<Widget&>(added);
    }

    /// How often the event has come since.
    const int& count(CEGUI::EventSet& source, const gui::String& event)
    {
        int& counted = m_counts.emplace_back();
        // Always returns true, which marks the event as handled.
        source.subscribeEvent(event, [&counted](const gui::EventArgs&) { return ++counted > 0; });
        return counted;
    }

    // A finger that is down.
    void moveFinger(gui::Vector2f to)
    {
        m_finger = to;
        touch(plat::TouchPhase::moved, to.d_x, to.d_y);
        step();
    }
    void lift()
    {
        // Lifts where the last move ended, so a move has to come first.
        touch(plat::TouchPhase::ended, m_finger.d_x, m_finger.d_y);
        step();
    }

private:
    gui::Vector2f m_finger;
    // A list, because the handlers and the tests hold references to its elements, which must stay
    // valid as counters are added.
    std::list<int> m_counts;
};

} // namespace test
