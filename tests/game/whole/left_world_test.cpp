/*
 * Opens the dialogs in the world, may then leave it by one of the exits, and fires the windows'
 * events by hand with made-up arguments. A dialog that closes ends its own turn, so fireEveryEvent
 * plays whole rounds, and the set of fired keys carried from round to round lets the next one go
 * on behind that event. The test first learns without an exit which dialogs can close, and then
 * demands the same of those still open after an exit.
 */
#include "app/frame/application.h"
#include "every_dialog.h"
#include "tests/game/whole/rough_play.h"

#include <set>

namespace {

/// All that a reaction may ask for.
struct AnyArgs : gui::MouseEventArgs, CEGUI::UpdateEventArgs {
    explicit AnyArgs(gui::Window* window) : MouseEventArgs(window), UpdateEventArgs(window, 0.1f)
    {
        moveDelta = {1, 1};
        button = CEGUI::LeftButton;
        sysKeys = 0;
        wheelChange = 1;
        clickCount = 1;
    }
};

/// A script has left the world while dialogs are open, and the player goes on touching them.
class LeftWorld : public test::RoughPlay {
protected:
    using Names = std::set<std::string>;

    struct Dialogs {
        Names open, closed;
    };

    /// Fires each event of each window of each dialog once. Answers the dialogs that one of them has closed.
    Dialogs fireEveryEvent(std::optional<enumExitType> exit = {})
    {
        Dialogs dialogs;
        Names fired;
        // The loop ends with a round that fires nothing new. If the second of three events closes
        // a dialog, round one fires two, round two the third, and round three ends it.
        size_t before;
        do {
            before = fired.size();
            beInWorld();
            openEveryDialog();
            if (exit)
                game().ExitGame(*exit);
            playFor(200);
            forEveryDialog([&]<class Dialog>(const std::string& name) {
                if constexpr (std::derived_from<Dialog, CDialog>) {
                    if (!isOpen(Dialog::GetSingleton()))
                        return;
                    dialogs.open.insert(name);
                    // Hands over the getter and not the pointer, since an event may destroy the
                    // dialog and fireEvents has to ask again after each one.
                    if (fireEvents(Dialog::GetSingleton, name, fired))
                        dialogs.closed.insert(name);
                }
            });
            playFor(200);
        } while (fired.size() > before);
        return dialogs;
    }

private:
    struct Part {
        // Can outlive its window, and then gives null. The path is made of child indexes, as in
        // "Name/0/2", so it means the same place after the dialog is made anew.
        ui::WindowRef window;
        std::string path;
    };

    static bool isOpen(const CDialog* dialog)
    {
        return dialog && dialog->IsVisible() && !gui::of(dialog->GetWindow()).isClosing();
    }

    static void collect(gui::Window& window, const std::string& path, std::vector<Part>& parts)
    {
        parts.push_back({&window, path});
        for (size_t index = 0; index < window.getChildCount(); ++index)
            collect(*window.getChildAtIdx(index), path + "/" + std::to_string(index), parts);
    }

    /// Up to one that closes the dialog, and answers whether there was one.
    bool fireEvents(const std::function<CDialog*()>& dialog, const std::string& name, Names& fired)
    {
        std::vector<Part> parts;
        collect(*dialog()->GetWindow(), name, parts);
        for (const auto& [window, path] : parts) {
            if (!window.get())
                continue;
            // The names are copied first, as a handler may change the subscriptions or destroy the
            // window under the iterator.
            std::vector<gui::String> events;
            for (auto event = window.get()->getEventIterator(); !event.isAtEnd(); ++event)
                events.push_back(event.getCurrentKey());
            for (const gui::String& event : events) {
                const std::string key = path + " " + gui::toUtf8(event);
                // The insertion comes last, so a key counts as fired only if its window still
                // lives. Otherwise a later round can still get to it.
                if (!window.get() || event == gui::Window::EventDestructionStarted || !fired.insert(key).second)
                    continue;
                note(key);
                // The second time it finds what the first has left.
                for (int time = 0; time < 2 && window.get(); ++time) {
                    AnyArgs args(window.get());
                    // Both bases of AnyArgs are window arguments, so the way to the common base
                    // has to be named.
                    window.get()->fireEvent(event, static_cast<gui::MouseEventArgs&>(args));
                    if (!isOpen(dialog()))
                        return true;
                }
            }
        }
        return false;
    }
};

TEST_F(LeftWorld, ItsDialogsAreHarmlessAndStillClose)
{
    const Names closable = fireEveryEvent().closed;
    // Without this the check below could pass for nothing: a dialog that isn't in `closable` is
    // excused from closing.
    EXPECT_GT(closable.size(), 50);
    for (int exit = eExitToLoginTypeLogout; exit < eExitToLoginMax; ++exit) {
        SCOPED_TRACE(exit);
        Dialogs left = fireEveryEvent(enumExitType(exit));
        // Fewer than ten dialogs stay open after the logout, and only after that exit.
        EXPECT_EQ(left.open.size() < 10, exit == eExitToLoginTypeLogout);
        left.open.erase("CAndroidLoginDialog"); // its only button logs in
        for (const std::string& name : left.open)
            EXPECT_TRUE(left.closed.contains(name) || !closable.contains(name)) << name;
    }
    note("the end");
    expectHeroToWalk();
}

} // namespace
