#pragma once

#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "tests/fixture/engine_fixture.h"

#include <gmock/gmock.h>

#include <list>

namespace test {

// As EngineFixture::pixel gives them.
inline constexpr uint32_t kBlack = 0xFF000000, kWhite = 0xFFFFFFFF, kRed = 0xFF0000FF, kGreen = 0xFF00FF00,
                          kBlue = 0xFFFF0000;

/// The GUI on the running engine, with an empty sheet and the flat skin of tests/gui/skin. A frame takes 20 ms,
/// and has its pictures at once unless the test turns background loading on. Any line in the GUI log that the test
/// doesn't take fails it.
class GuiTest : public testing::Test {
protected:
    explicit GuiTest(int width = 1024, int height = 768);
    ~GuiTest() override;

    void startGui(lua_State* lua = nullptr);
    void stopGui() { m_gui.reset(); }
    gui::System& ui() const { return *m_gui; }

    /// A window of the type "Plain/<kind>", or of a full type name, at that area of its parent or of the sheet.
    gui::Window& add(const std::string& kind, const gui::Rectf& area, gui::Window* parent = nullptr);
    gui::Window& panel(const gui::Rectf& area, const char* argb, gui::Window* parent = nullptr);
    void destroy(gui::Window& window) { CEGUI::WindowManager::getSingleton().destroyWindow(&window); }
    /// How often the event has come since.
    const int& count(CEGUI::EventSet& source, const gui::String& event);

    // A finger in logical coordinates. Only `tap` lets time pass: enough for a button to click.
    bool press(float x, float y);
    bool moveBy(float dx, float dy) { return ui().injectMouseMove(dx, dy); }
    bool release() { return ui().injectMouseButtonUp(CEGUI::LeftButton); }
    void tap(float x, float y);

    /// The box around all pixels of that colour in the next frame; empty when there are none.
    gui::Rectf areaOf(uint32_t colour);
    /// What the log has gathered since the last call.
    std::string takeLog();

    EngineFixture game;
    gui::Window* sheet = nullptr;

private:
    std::list<int> m_counts;
    std::string m_log;
    std::unique_ptr<gui::System> m_gui;
};

template <class Action>
void on(CEGUI::EventSet& source, const gui::String& event, Action action)
{
    source.subscribeEvent(event, [action](const gui::EventArgs&) {
        action();
        return true;
    });
}

} // namespace test

namespace CEGUI {

inline void PrintTo(const String& text, std::ostream* out)
{
    *out << '"' << text.c_str() << '"';
}

inline void PrintTo(const Rectf& area, std::ostream* out)
{
    *out << PropertyHelper<Rectf>::toString(area);
}

} // namespace CEGUI
