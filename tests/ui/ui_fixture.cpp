#include "tests/ui/ui_fixture.h"

#include "platform/input/keyboard.h"
#include "ui/login/platform_dialogs.h"

namespace test {

Player::Player()
{
    frameTime = 50;
    ExampleDialog::kind = {};
    ExampleDialog::onChoice = nullptr;
    ExampleDialog::choices.clear();
}

void Player::play()
{
    start();
    gui::system().renderer().loadsInBackground = false;
    step();
}

void Player::playOnEmptyScreen()
{
    storage.remove("/image/login");
    play();
    CAndroidLoginDialog::OnExit();
}

gui::Window& Player::window(const std::string& name)
{
    gui::Window* found = gui::findWindow(name);
    if (!found)
        throw std::runtime_error("there is no window " + name);
    return *found;
}

bool Player::shows(const std::string& name)
{
    const gui::Window* found = gui::findWindow(name);
    return found && found->isEffectiveVisible() && found->getEffectiveAlpha() > 0;
}

bool Player::waitFor(const std::string& name)
{
    return waitUntil([&] {
        step();
        return shows(name);
    });
}

void Player::tapAt(gui::Vector2f point)
{
    tap(point.d_x, point.d_y);
    advance(500);
}

void Player::typeInto(const std::string& name, const std::string& text)
{
    tapOn(name);
    plat::keyboard().set_line(text);
    plat::keyboard().enter();
    step();
}

void Player::replaceInFile(const std::string& packagePath, const std::string& old, const std::string& replacement) const
{
    std::string content = storage.read(packagePath);
    storage.write(packagePath, content.replace(content.find(old), old.size(), replacement));
}

void Player::giveExample(const std::string& property, const std::string& value) const
{
    const std::string root = "Name=\"Example\">";
    replaceInFile("/ui/layouts/example.layout", root,
                  root + "<Property Name='" + property + "' Value='" + value + "'/>");
}

} // namespace test
