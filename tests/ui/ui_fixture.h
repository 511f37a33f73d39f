#pragma once

#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "tests/client/client_fixture.h"
#include "tests/ui/example_dialog.h"
#include "ui/framework/hooks.h"
#include "ui/framework/ui_manager.h"

#include <gmock/gmock.h>

namespace test {

/// The client, and a player who sees its windows, taps them and types.
class Player : public testing::Test, public ClientFixture {
protected:
    Player();

    /// Starts the client, with every frame drawn whole.
    void play();
    /// The same, and takes the login screen's dialog away.
    void playOnEmptyScreen();

    /// Throws when there is none.
    static gui::Window& window(const std::string& name);
    static bool shows(const std::string& name);
    bool waitFor(const std::string& name);
    static std::string textOf(const std::string& name) { return gui::toUtf8(window(name).getText()); }
    static gui::Vector2f centreOf(const std::string& name) { return gui::of(window(name)).GetScreenPosOfCenter(); }

    /// Also waits until a button there has sprung back and clicked.
    void tapAt(gui::Vector2f point);
    void tapOn(const std::string& name) { tapAt(centreOf(name)); }
    /// Taps the edit box, replaces its text and presses Enter.
    void typeInto(const std::string& name, const std::string& text);

    void replaceInFile(const std::string& packagePath, const std::string& old, const std::string& replacement) const;
    /// Gives the example layout's root window a property.
    void giveExample(const std::string& property, const std::string& value) const;
    std::string guiLog() const { return readFile(storage.path() / "CEGUI_ct.log"); }

    static CGameUImanager& manager() { return *GetGameUIManager(); }
    static ExampleDialog& openExample() { return *ExampleDialog::GetSingletonDialogAndShowIt(); }
};

} // namespace test
