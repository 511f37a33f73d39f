/*
 * Runs the GUI inside a started engine, so that a test can touch it and check its pixels, events
 * and log. The constructor fills the storage with the skin before it starts the game, and makes
 * the GUI last. From then on each step of the game goes through the tick and draw callbacks, which
 * look up the current GUI and do without one while it is stopped. Log lines gather in one string,
 * which has to be empty at the end.
 */
#include "tests/gui/gui_fixture.h"

#include "gui/resources/logger.h"
#include "platform/gl/gl_state.h"

namespace test {

using gui::Rectf;
using gui::Window;

GuiTest::GuiTest(int width, int height) : game(width, height)
{
    using enum std::filesystem::copy_options;
    std::filesystem::copy(sourceFolder() / "tests/gui/skin", game.storage.nativePath("/ui"),
                          recursive | overwrite_existing);
    game.storage.write("/ui/imagesets/plain.png", plainPng(8, 8, kWhite));
    game.frameTime = 20;
    game.start();
    // The first frame after the start would otherwise bring a pulse of its own length.
    game.step();
    game.app.tick = [this](int, int milliseconds) {
        if (m_gui)
            m_gui->injectTimePulse(milliseconds / 1000.f);
    };
    game.app.draw = [this] {
        plat::gl_state().clear(0, 0, 0, 1);
        if (!m_gui)
            return;
        m_gui->renderGUI();
        m_gui->UpdateTextureState();
    };
    base::setFailureLog([](const std::exception& failure, const std::string& text) {
        if (!dynamic_cast<const CEGUI::Exception*>(&failure)) // the library has logged it
            gui::logError(gui::fromUtf8(text));
    });
    startGui();
}

GuiTest::~GuiTest()
{
    // Stopping comes before the check, so lines logged during the shutdown count too.
    stopGui();
    if (!IsSkipped()) { // on its way to the log
        EXPECT_EQ(m_log, "");
    }
}

void GuiTest::startGui(lua_State* lua)
{
    // Without this, make_unique would build the new system while the old one still lives, and the
    // library's singletons allow just one.
    stopGui();
    m_gui = std::make_unique<gui::System>(gui::System::Options{game.adapter, lua});
    ui().logger().setListener([this](const std::string& line) { m_log += line + '\n'; });
    ui().renderer().loadsInBackground = false;
    ui().loadScheme("Plain.scheme");
    sheet = CEGUI::WindowManager::getSingleton().createWindow("DefaultWindow", "root_wnd");
    sheet->setMousePassThroughEnabled(true);
    sheet->setDistributesCapturedInputs(true);
    ui().setGUISheet(sheet);
}

Window& GuiTest::add(const std::string& kind, const Rectf& area, Window* parent)
{
    // "Button" becomes "Plain/Button", while "TaharezLook/Button" stays as it is.
    Window* window =
        CEGUI::WindowManager::getSingleton().createWindow(kind.find('/') == kind.npos ? "Plain/" + kind : kind);
    gui::of(window).SetDisplaySizeChangePosEnable(false);
    window->setArea(gui::pixels(area.getPosition()), {{0, area.getWidth()}, {0, area.getHeight()}});
    (parent ? parent : sheet)->addChild(window);
    return *window;
}

Window& GuiTest::panel(const Rectf& area, const char* argb, Window* parent)
{
    Window& window = add("Panel", area, parent);
    window.setProperty("Colour", argb);
    return window;
}

const int& GuiTest::count(CEGUI::EventSet& source, const gui::String& event)
{
    // A list never moves its elements, so the handler's reference and the caller's stay valid as
    // more counters are added.
    int& times = m_counts.emplace_back(0);
    on(source, event, [&times] { ++times; });
    return times;
}

bool GuiTest::press(float x, float y)
{
    ui().setPointerPosition({x, y});
    return ui().injectMouseButtonDown(CEGUI::LeftButton);
}

void GuiTest::tap(float x, float y)
{
    press(x, y);
    game.step();
    release();
    game.advance(400);
}

Rectf GuiTest::areaOf(uint32_t colour)
{
    game.step();
    std::ignore = game.pixel(0, 0); // ends a test that runs without pixels
    const plat::Image picture = game.picture();
    const base::ByteView bytes = picture.pixels();
    const size_t step = picture.has_alpha() ? 4 : 3;
    Rectf box(picture.width(), picture.height(), 0, 0);
    // Three bytes are compared, so alpha doesn't matter. Rows come from top to bottom, so the
    // latest y + 1 is the bottom edge. A single match at (3, 2) gives the box (3, 2, 4, 3).
    for (size_t i = 0; i < bytes.size(); i += step) {
        if (std::memcmp(bytes.data() + i, &colour, 3) != 0)
            continue;
        const float x = i / step % picture.width();
        const float y = i / step / picture.width();
        box = {std::min(box.left(), x), std::min(box.top(), y), std::max(box.right(), x + 1), y + 1};
    }
    return box.right() > 0 ? box : Rectf(0, 0, 0, 0);
}

std::string GuiTest::takeLog()
{
    return std::exchange(m_log, {});
}

} // namespace test
