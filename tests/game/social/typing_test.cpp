/*
 * Plays a random but repeatable series of moves on four text boxes and compares what they show
 * with a model kept beside them. Each Line models one box; moves that alter text change the game
 * and the model together, and m_typed points to the line that the keyboard is typing in. After a
 * move the test lets a step pass, drops m_typed if its box has gone, and then calls check(), so
 * the comparison comes after the interface has caught up.
 */
#include "app/script/calls.h"
#include "game/social/chat/chat_links.h"
#include "game/social/friends/friends_manager.h"
#include "platform/input/keyboard.h"
#include "tests/game/social/in_company.h"
#include "tests/ui/example_dialog.h"

#include <cstdlib>
#include <numeric>
#include <random>

namespace {

using namespace testing;
using plat::keyboard;

constexpr char kKeyboardLine[] = "chatinsimpleshow/main";

/// The text that a box must hold. Each character, face and link is one part, and one step of the caret.
struct Line {
    std::string box;
    void (*open)();
    std::vector<std::string> parts;

    std::string text() const { return std::accumulate(parts.begin(), parts.end(), std::string()); }
    /// A full one has a tip shown, which may hide another box.
    bool isLong() const { return text().size() > 100; }
    // Swaps the parts in [from, to) for the typed ones: with a, b, c, replace(1, 2, {x}) leaves a,
    // x, c. Equal ends insert, and an empty list erases. The range is tested first, since erasing
    // past the end would be undefined.
    void replace(size_t from, size_t to, const std::vector<std::string>& typed)
    {
        if (from > to || to > parts.size())
            throw std::out_of_range(box + " holds more than was typed: " + std::to_string(to));
        parts.erase(parts.begin() + from, parts.begin() + to);
        parts.insert(parts.begin() + from, typed.begin(), typed.end());
    }
};

class Typing : public test::InCompany {
protected:
    size_t below(size_t limit) { return m_random() % limit; }

    // Climbs until the parent is the root window, which gives the outermost window around the box.
    // The box must exist and hang below the root.
    static gui::Window& dialogOf(const Line& line)
    {
        gui::Window* dialog = &window(line.box);
        while (dialog->getParent() != manager().GetRootWindow())
            dialog = dialog->getParent();
        return *dialog;
    }

    void tapBox(Line& line)
    {
        if (!shows(line.box))
            line.open();
        // Another dialog may lie over the box and would take the tap.
        dialogOf(line).moveToFront();
        tapOn(line.box);
        if (&line == &m_code) // or the keyboard would show it
            line.parts.clear();
        m_typed = &line;
    }

    /// To see more of what is being typed. Nothing gets marked, or the next face would replace it.
    void pullLine()
    {
        const gui::Vector2f middle = centreOf(kKeyboardLine);
        const float from = middle.d_x - below(250), to = middle.d_x + 40 + below(200);
        touch(plat::TouchPhase::began, from, middle.d_y);
        touch(plat::TouchPhase::moved, (from + to) / 2, middle.d_y);
        touch(plat::TouchPhase::moved, to, middle.d_y);
        touch(plat::TouchPhase::ended, to, middle.d_y);
        step();
        EXPECT_EQ(box(kKeyboardLine).getSelectionLength(), 0u);
    }

    // Two calls in three add a character, once or doubled; the others, and those on a long line,
    // take one part back. Needs m_typed to be set.
    void type()
    {
        static const std::string characters[] = {"a", "7", "文", " ", "<", "&"};
        const std::vector<std::string> typed(1 + below(2), characters[below(std::size(characters))]);
        const size_t end = m_typed->parts.size();
        if (below(3) > 0 && !m_typed->isLong()) {
            m_typed->replace(end, end, typed);
            keyboard().type(std::accumulate(typed.begin(), typed.end(), std::string()));
        } else {
            // On an empty line the range is [0, 0), so the model stays empty while the keyboard
            // still gets its backspace.
            m_typed->replace(end - (end > 0), end, {});
            keyboard().backspace();
        }
    }

    /// Where the caret is, whether somebody is typing or not.
    void insertFaceOrLink()
    {
        gui::RichEditbox* target = ChatLinks::GetEmotionTargetBox();
        // The keyboard's line stands for whichever box is typed in, so it maps to m_typed. The
        // chat and the letter are matched by their own names.
        Line* line = target && shows(kKeyboardLine) && target == &window(kKeyboardLine) ? m_typed : nullptr;
        for (Line* closed : {&m_chat, &m_letter})
            if (target && target->getName() == closed->box)
                line = closed;
        if (!line || line == &m_name || line->isLong())
            return;
        // One part is one step of the caret, so this offset is also the index in parts.
        const size_t from = target->document().offsetOf(target->getCaratPos());
        if (below(2) == 0 ? !!target->InserEmotionInCarat(2)
                          : !!target->InsertTipsLinkInCarat("[axe]", "", {.type = 1, .key = 1}, gui::Colour(1, 0, 0)))
            line->replace(from, from, {target->document().pureText(from, from + 1).c_str()});
    }

    void beginBattle()
    {
        manager().CloseDialogBeforeBattle();
        CallScriptFunction("ShowHide.EnterBattle");
        CallScriptFunction("ShowHide.EndBattle");
    }

    void check(size_t move)
    {
        // The braces copy the lines, so their addresses differ from m_typed and names are compared
        // instead. A hidden place is passed over.
        for (const Line& line : {m_chat, m_letter, m_name, m_code}) {
            const bool isTyped = m_typed && m_typed->box == line.box;
            const std::string place = isTyped && shows(kKeyboardLine) ? kKeyboardLine : line.box;
            if (shows(place)) {
                ASSERT_EQ(textOf(place), line.text()) << line.box << " after " << move;
            }
        }
        ASSERT_EQ(keyboard().is_open(), m_typed != nullptr) << move;
    }

    std::mt19937 m_random{1};
    Line m_chat{kInput, [] { CChatOutputDialog::GetSingletonDialogAndShowIt(); }};
    Line m_letter{"FriendChat/input", [] {
                      GetFriendsManager()->SetContactRole(kRain, L"", -1, 0, false);
                      GetFriendsManager()->SetChatRoleID(kRain);
                  }};
    Line m_name{"Example/name", [] { test::ExampleDialog::GetSingletonDialogAndShowIt(); }};
    // Copies the opener of m_name, which must stay declared above, as members are initialised in
    // that order.
    Line m_code{"Example/code", m_name.open};
    Line* m_typed = nullptr; ///< while the keyboard is open
};

/// TYPING_TURNS in the environment plays more of it.
TEST_F(Typing, InterruptionsTakeNothingOfWhatIsTyped)
{
    enterWorld();
    test::ExampleDialog::GetSingletonDialog()->code->setTextMasked(true);
    Line* const lines[] = {&m_chat, &m_letter, &m_name, &m_code};
    const char* turns = std::getenv("TYPING_TURNS");
    // A failed ASSERT leaves check() but not this loop, which therefore asks for a fatal failure
    // before the next turn.
    for (int turn = turns ? std::atoi(turns) : 150; turn > 0 && !HasFatalFailure(); --turn) {
        // 0 to 3 interrupt, 4 and 5 tap a box, 6 pulls the line if it shows, and 7 to 14 type.
        // With nothing typed in, 4 to 14 tap a box.
        const size_t move = below(15);
        if (move == 0) {
            beginBattle();
        } else if (move == 1) {
            if (const Line& line = *lines[below(4)]; shows(line.box))
                dialogOf(line).hide();
        } else if (move == 2) {
            insertFaceOrLink();
        } else if (move == 3) {
            keyboard().enter();
            m_typed = nullptr;
        } else if (move < 6 || !m_typed) {
            tapBox(*lines[below(4)]); // it may be the one that is typed in: the phone's Back has hidden the keyboard
        } else if (move == 6 && shows(kKeyboardLine)) {
            pullLine();
        } else {
            type();
        }
        step();
        if (m_typed && !shows(m_typed->box)) // the keyboard goes with its box
            m_typed = nullptr;
        check(move);
    }
}

} // namespace
