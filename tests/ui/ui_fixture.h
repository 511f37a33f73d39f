#pragma once

#include "tests/gui_client/gui_client.h"
#include "tests/ui/example_dialog.h"
#include "ui/framework/hooks.h"

namespace test {

/// The client with a dialog of the usual kind at hand.
class Player : public GuiClient {
protected:
    Player();

    /// Gives the example layout's root window a property.
    void giveExample(const std::string& property, const std::string& value) const;
    static ExampleDialog& openExample() { return *ExampleDialog::GetSingletonDialogAndShowIt(); }

    /// The full name of that window of the uppermost confirm box that shows; empty when none does.
    static std::string inBox(const std::string& name);
};

} // namespace test
