/*
 * Prepares the example dialog for tests and finds confirm boxes by name. The dialog's settings are
 * static and would otherwise carry over from one test to the next, so the constructor resets them.
 */
#include "tests/ui/ui_fixture.h"

namespace test {

Player::Player()
{
    ExampleDialog::kind = {};
    ExampleDialog::onChoice = nullptr;
    ExampleDialog::choices.clear();
}

void Player::giveExample(const std::string& property, const std::string& value) const
{
    const std::string root = "Name=\"Example\">";
    // The value stands in single quotes, so it must not contain one itself.
    replaceInFile("/ui/layouts/example.layout", root,
                  root + "<Property Name='" + property + "' Value='" + value + "'/>");
}

std::string Player::inBox(const std::string& name)
{
    const gui::Window& root = *manager().GetRootWindow();
    std::string found;
    for (size_t index = 0; index < root.getChildCount(); ++index) {
        const std::string box = root.getChildAtIdx(index)->getName().c_str();
        if (box.ends_with("MessageBox") && shows(box))
            found = box + "/" + name;
    }
    return found;
}

} // namespace test
