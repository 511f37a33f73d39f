#pragma once

#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "tests/client/client_fixture.h"
#include "ui/framework/ui_manager.h"

#include <gmock/gmock.h>

namespace gui {
class MessageTip;
}

namespace test {

/// The client, and a player who sees its windows, taps them and types.
///
/// The client forgives much, so this doesn't: an error in the game's log or the GUI's (a missing window, layout or
/// picture, an exception in a handler, a script error) fails the test unless it was allowed.
class GuiClient : public testing::Test, public ClientFixture {
protected:
    explicit GuiClient(int width = 960, int height = 640);
    void TearDown() override;

    /// Errors with these words in them are expected.
    void allowError(std::string words) { m_allowedErrors.push_back(std::move(words)); }
    bool isAllowed(std::string_view error) const;

    /// Starts the client, with every frame drawn whole.
    void play();
    /// The same, and takes the login screen's dialog away.
    void playOnEmptyScreen();

    /// Throws when there is none.
    static gui::Window& window(const std::string& name);
    static bool shows(const std::string& name);
    bool waitFor(const std::string& name);
    /// Of a rich box, its words without mark-up.
    static std::string textOf(const std::string& name);
    static gui::Vector2f centreOf(const std::string& name) { return gui::of(window(name)).GetScreenPosOfCenter(); }

    /// The floating tips and the system board, oldest first; their words without mark-up.
    static std::vector<gui::MessageTip*> tipWindows();
    static std::vector<std::string> tips();
    bool waitForTip();

    /// At a logical point. Also waits until a button there has sprung back and clicked.
    void tapAt(gui::Vector2f point, int wait = 500);
    void tapOn(const std::string& name) { tapAt(centreOf(name)); }
    void tapQuickly(const std::string& name) { tapAt(centreOf(name), 0); }
    /// Taps the edit box, replaces its text and presses Enter.
    void typeInto(const std::string& name, const std::string& text);

    /// Draws a frame and saves it as pictures/<name>.png in the build folder.
    void savePicture(const std::string& name);

    void replaceInFile(const std::string& packagePath, const std::string& old, const std::string& replacement) const;
    std::string guiLog() const { return readFile(storage.path() / "CEGUI_ct.log"); }

    static CGameUImanager& manager() { return *GetGameUIManager(); }

private:
    std::vector<std::string> m_allowedErrors;
};

} // namespace test
