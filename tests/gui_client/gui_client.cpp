/*
 * Drives the whole client for the GUI tests and judges its logs when a test ends. A test starts it
 * with play() or playOnEmptyScreen(), finds windows by name, and acts through taps at logical
 * points that are converted to places on the display. The waiting and reading helpers look at the
 * live windows each time and keep nothing between calls. The list of allowed errors is the one
 * state held here, and it is read in TearDown.
 */
#include "tests/gui_client/gui_client.h"

#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/tips/message_tip.h"
#include "platform/input/keyboard.h"
#include "ui/login/platform_dialogs.h"

#include <cstdlib>
#include <sstream>

namespace test {

GuiClient::GuiClient(int width, int height) : ClientFixture(width, height)
{
    frameTime = 50;
    // Notes that are logged as errors so that a player's log has them.
    m_allowedErrors = {"____system info key", "OnAuthError,"};
}

// The logs are read after the test's body, so an error may be allowed at any time before its end.
// Just the lines marked "(Error)" are looked at, from both logs together.
void GuiClient::TearDown()
{
    std::istringstream logs(log() + guiLog());
    std::string unexpected;
    for (std::string line; std::getline(logs, line);)
        if (line.find("(Error)") != line.npos && !isAllowed(line))
            unexpected += line + "\n";
    EXPECT_TRUE(unexpected.empty()) << "errors that the test didn't allow:\n" << unexpected;
}

// The words may stand anywhere in the line. An empty text would be found in every line and so
// allow all errors.
bool GuiClient::isAllowed(std::string_view error) const
{
    return std::ranges::any_of(m_allowedErrors,
                               [error](const std::string& words) { return error.find(words) != error.npos; });
}

void GuiClient::savePicture(const std::string& name)
{
    step();
    if (std::getenv("GALLIUM_NOOP")) // it would be black
        return;
    const std::filesystem::path folder = buildFolder() / "pictures";
    std::filesystem::create_directories(folder);
    surface.save_png(folder / (name + ".png"));
}

void GuiClient::play()
{
    start();
    // Set before the first step, so that this frame already has what it needs when it is drawn.
    gui::system().renderer().loadsInBackground = false;
    step();
}

void GuiClient::playOnEmptyScreen()
{
    // This has to happen before the client starts and looks for the folder.
    storage.remove("/image/login");
    play();
    CAndroidLoginDialog::OnExit();
}

gui::Window& GuiClient::window(const std::string& name)
{
    gui::Window* found = gui::findWindow(name);
    if (!found)
        throw std::runtime_error("there is no window " + name);
    return *found;
}

bool GuiClient::shows(const std::string& name)
{
    const gui::Window* found = gui::findWindow(name);
    // Takes the parents into account: a window inside a hidden or fully transparent one doesn't
    // show.
    return found && found->isEffectiveVisible() && found->getEffectiveAlpha() > 0;
}

bool GuiClient::waitFor(const std::string& name)
{
    return waitUntil([&] {
        // Each look comes after a fresh frame, since windows appear as the game advances.
        step();
        return shows(name);
    });
}

std::string GuiClient::textOf(const std::string& name)
{
    // A rich box is asked for its plain words, because its text contains mark-up.
    const auto* rich = dynamic_cast<const gui::RichEditbox*>(&window(name));
    return gui::toUtf8(rich ? rich->GenerateAllPureText() : window(name).getText());
}

std::vector<gui::MessageTip*> GuiClient::tipWindows()
{
    std::vector<gui::MessageTip*> found;
    const gui::Window& root = *manager().GetRootWindow();
    // Goes by index and not by height, so raising a tip doesn't change its place in the list. Tips
    // inside other windows aren't found.
    for (size_t index = 0; index < root.getChildCount(); ++index)
        if (auto* tip = dynamic_cast<gui::MessageTip*>(root.getChildAtIdx(index)))
            found.push_back(tip);
    return found;
}

std::vector<std::string> GuiClient::tips()
{
    std::vector<std::string> texts;
    for (const gui::MessageTip* tip : tipWindows())
        texts.push_back(gui::toUtf8(tip->getRichEditbox()->GenerateAllPureText()));
    return texts;
}

bool GuiClient::waitForTip()
{
    return waitUntil([] { return !tipWindows().empty(); });
}

void GuiClient::tapAt(gui::Vector2f point, int wait)
{
    const CResolutionAdapter& screen = GetResolutionAdapter();
    // One scale serves both directions. If 960 logical units are drawn 480 pixels wide from x =
    // 10, the scale is 0.5 and the logical x 100 is tapped at 60.
    const float scale = static_cast<float>(screen.get_display_w()) / screen.get_logic_w();
    tap(screen.get_display_x() + point.d_x * scale, screen.get_display_y() + point.d_y * scale);
    advance(wait);
}

void GuiClient::typeInto(const std::string& name, const std::string& text)
{
    // The tap comes first because it makes the box the one that the keyboard writes to.
    tapOn(name);
    plat::keyboard().set_line(text);
    plat::keyboard().enter();
    step();
}

void GuiClient::replaceInFile(const std::string& packagePath, const std::string& old,
                              const std::string& replacement) const
{
    std::string content = storage.read(packagePath);
    // Replaces the first occurrence. If the old text isn't there, replace() throws
    // std::out_of_range, so a test can't go on with an unchanged file.
    storage.write(packagePath, content.replace(content.find(old), old.size(), replacement));
}

} // namespace test
