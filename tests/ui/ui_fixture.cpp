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
    replaceInFile("/ui/layouts/example.layout", root,
                  root + "<Property Name='" + property + "' Value='" + value + "'/>");
}

} // namespace test
