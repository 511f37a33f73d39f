/*
 * Puts a finger on places of the main screen and of the dialogs, and compares what is seen and
 * what is sent. First a swipe and two cancelled touches at each place must change nothing. Then
 * all places are tapped in two rounds, by a still and by a trembling finger, and both must lead to
 * the same looks and requests. For this, each try begins with a new opening and the same random
 * seed, and what changes by itself is learnt beforehand and left out.
 */
#include "base/random.h"
#include "every_dialog.h"
#include "game/ui/cells/float_item_dialog.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/cells/icon_box.h"
#include "gui/widgets/columns/column.h"
#include "protocol/move.h"
#include "samples/server/game/roles.h"
#include "tests/game/dialogs/looks.h"
#include "tests/game/npc_services/at_npc.h"
#include "ui/boxes/message_manager.h"

namespace {

using gui::Vector2f;

/// Somewhere on the screen a finger does something.
struct Place {
    std::string name;
    Vector2f at;
};

bool hearsOfAny(gui::Window& window, auto... events)
{
    return (window.isEventPresent(events) || ...);
}

// Some widgets count by their class alone. Any other window counts if one of these mouse events is
// present on it.
bool reactsToTaps(gui::Window& window)
{
    using gui::Window;
    return dynamic_cast<const CEGUI::ButtonBase*>(&window) || dynamic_cast<const gui::IconBox*>(&window) ||
           dynamic_cast<const gui::Column*>(&window) || dynamic_cast<const CEGUI::Listbox*>(&window) ||
           dynamic_cast<const CEGUI::MultiColumnList*>(&window) || dynamic_cast<const CEGUI::Tree*>(&window) ||
           hearsOfAny(window, Window::EventMouseClick, Window::EventMouseButtonDown, Window::EventMouseButtonUp,
                      Window::EventMouseDoubleClick, Window::EventMouseEntersArea, Window::EventMouseEntersSurface);
}

/// The same for all rows of a list.
std::string kindOf(const std::string& name)
{
    // Digits go from anywhere in the name, so "list2/row12" and "list1/row7" are both "list/row".
    std::string kind = name;
    std::erase_if(kind, [](unsigned char letter) { return std::isdigit(letter); });
    return kind;
}

/// Whatever a tap does, it does for a finger that trembles too. One that scrolls, or is taken away by the phone, does
/// nothing else.
class Hands : public test::AtNpc {
protected:
    Hands()
    {
        frameTime = 50;
        server.onTick.clear();       // or the villagers would talk and walk meanwhile
        setRows("npc.CNpcWord", ""); // and the herald would call out his news
    }

    /// Tries the dialog, or without one the main screen.
    void tryEachPlace(const char* name, const std::function<void()>& open)
    {
        SCOPED_TRACE(name);
        startAnew();
        openAnew(open);
        // An empty function stands for the main screen, here and in the calls below.
        const std::vector<Place> all = places(!open);
        // Has to come before the first comparison, and with the dialog open, since it watches what
        // is on the screen now.
        learnClocks();
        for (const Place& place : all) {
            SCOPED_TRACE(place.name);
            openAnew(open);
            doNothingAt(place.at);
        }
        if (all.empty())
            return;
        // Each round starts with a new login, so the second doesn't meet what the taps of the
        // first have changed.
        const std::vector<Step> still = tapEachPlace(open, false), trembling = tapEachPlace(open, true);
        // If one round found fewer places, only the common ones are compared here. The difference
        // itself fails below.
        for (size_t index = 0; index < std::min(still.size(), trembling.size()); ++index) {
            SCOPED_TRACE(still[index].place);
            EXPECT_EQ(still[index].place, trembling[index].place);
            EXPECT_EQ(change(still[index].looks, trembling[index].looks), "") << "for a trembling finger";
            EXPECT_EQ(still[index].requests, trembling[index].requests) << "for a trembling finger";
        }
        EXPECT_EQ(still.size(), trembling.size());
        tapped += still.size();
    }

    size_t tapped = 0;

private:
    static constexpr int kMostOfAKind = 2;

    /// What one tap has led to.
    struct Step {
        // The kind and not the full name, as numbers in names may differ between the rounds.
        std::string place;
        Looks looks;
        std::string requests;
    };

    std::vector<Step> tapEachPlace(const std::function<void()>& open, bool trembles)
    {
        startAnew();
        openAnew(open);
        std::vector<Step> steps;
        // The places are gathered once, after the first opening. Each later opening has to put the
        // same things at the same points, which is why the random seed is set anew.
        for (const Place& place : places(!open)) {
            openAnew(open);
            // Comes after the opening, so that what the opening itself sends isn't put down to the
            // tap.
            server.forgetRequests();
            tap(place.at, trembles);
            steps.push_back({kindOf(place.name), looks(), requests()});
            // A tap may also have led out of the world, and then there is no scene for the next
            // one.
            if (!GetScene() || !server.received<kestal::gsp::move::CRoleMove>().empty())
                startAnew(); // whom he walks to has a word for him
        }
        return steps;
    }

    void startAnew()
    {
        if (game().HasStarted()) {
            game().ExitGame(eExitToLoginTypeLogout);
            step(2);
            // The account gets its new role only when the server has no player left, so the next
            // login starts with that role and not with what the taps made of the old one.
            waitUntil([this] { return server.playerCount() == 0; });
            server.setAccount("player", {.roles = {sample::makeRole(kRoleId, kRoleName, 24)}});
        }
        enterWorld();
        server.setMute(false);
        wait(500);
        // Logging in builds the main screen anew, so the old pointers must go. What hangs in the
        // root window now counts as the main screen, and whatever comes later as opened by a tap
        // or by the test.
        m_standing.clear();
        for (size_t index = 0; index < root().getChildCount(); ++index)
            m_standing.insert(root().getChildAtIdx(index));
    }

    void openAnew(const std::function<void()>& open)
    {
        clear();
        // Every opening draws the same random numbers, so two of them can be compared.
        base::seedRandom(1);
        if (open)
            open();
        wait(750);
    }

    static gui::Window& root() { return *manager().GetRootWindow(); }

    // Waits in frames of 250 to save time: 2500 milliseconds take 10 frames instead of 50. The
    // usual frame time comes back afterwards, since the finger's moves depend on it.
    void wait(int milliseconds)
    {
        const int usual = std::exchange(frameTime, 250);
        playFor(milliseconds);
        frameTime = usual;
    }

    void clear()
    {
        CMessageManager::RemoveInstance();
        // Goes from the last child to the first and checks the index again each time, because
        // closing one dialog can take other windows with it.
        for (size_t index = root().getChildCount(); index-- > 0;) {
            gui::Window* window = index < root().getChildCount() ? root().getChildAtIdx(index) : nullptr;
            if (CDialog* dialog = manager().getDialog(window); dialog && !m_standing.contains(window))
                dialog->DestroyDialog();
        }
        wait(250);
    }

    // What a finger does.

    void finger(plat::TouchPhase phase, Vector2f at)
    {
        touch(phase, at.d_x, at.d_y);
        playFor(frameTime);
    }

    void tap(Vector2f at, bool trembles)
    {
        finger(plat::TouchPhase::began, at);
        // The finger strays at most 10 units from where it began, at (-6, 8), and lifts where its
        // last move ended. A still finger sends as many moves, all to the same point, so both taps
        // take equally long.
        for (const Vector2f& way : {Vector2f(7, -5), Vector2f(9, 4), Vector2f(-6, 8), Vector2f(8, 3)})
            finger(plat::TouchPhase::moved, trembles ? at + way : at);
        finger(plat::TouchPhase::ended, trembles ? at + Vector2f(8, 3) : at);
        wait(750);
    }

    void swipe(Vector2f from, float way)
    {
        finger(plat::TouchPhase::began, from);
        // Eight equal parts: a way of 120 moves the finger by 15 each time.
        for (int part = 1; part <= 8; ++part)
            finger(plat::TouchPhase::moved, from + Vector2f(0, way * part / 8));
        // The finger rests before it lifts, so it isn't in motion at the end.
        playFor(200);
        finger(plat::TouchPhase::ended, from + Vector2f(0, way));
        wait(750);
    }

    void doNothingAt(Vector2f place)
    {
        const Looks before = looks();
        // Not repeated below, so a request that any of the three touches causes shows up in the
        // next comparison.
        server.forgetRequests();
        // Swipes up from the lower part and down from the upper one: from 400 to 280, from 100 to
        // 220.
        swipe(place, place.d_y > 320 ? -120 : 120);
        expectSame(before, "a swipe");
        // One touch is shorter than a tap's wait, the other a long press. Holding may itself show
        // something, so after the long one the looks are compared with those right after the
        // cancel: nothing more may follow.
        for (const int held : {100, 2500}) {
            finger(plat::TouchPhase::began, place);
            wait(held);
            touch(plat::TouchPhase::cancelled, place.d_x, place.d_y);
            playFor(frameTime);
            EXPECT_FALSE(CFloatItemDlg::GetUserData()) << "it is carried";
            // After the cancel no window may still hold the input, except one that is marked to
            // keep it.
            gui::Window* capture = gui::system().context().getInputCaptureWindow();
            EXPECT_TRUE(!capture || gui::of(capture).keepsCapture()) << "it is held";
            const Looks then = looks();
            wait(2500);
            expectSame(held < 1000 ? before : then, "a touch that was taken away");
        }
    }

    void expectSame(const Looks& before, const char* after)
    {
        // Both texts are empty if nothing changed and nothing was sent, and otherwise the failure
        // prints them.
        EXPECT_EQ(change(before, looks()) + requests(), "") << "after " << after;
    }

    // What comes of it.

    std::string requests()
    {
        exchange();
        std::string all;
        for (const sample::Frame& frame : server.received()) {
            // Without their low 12 bits, the types from 4096 to 8191 all become 1, so this holds
            // for every message in the same block as CRoleMove. Their bytes are left out, but that
            // they were sent still counts.
            const bool isMove = frame.type >> 12 == kestal::gsp::move::CRoleMove::PROTOCOL_TYPE >> 12;
            all += "sent " + std::to_string(frame.type);
            for (const auto byte : isMove ? base::Bytes() : frame.payload) // he stops anywhere around an NPC
                all += " " + std::to_string(static_cast<int>(byte));
            all += "\n";
        }
        return all;
    }

    /// What changes without a touch.
    void learnClocks()
    {
        // Starts afresh for each dialog. It has to be set before looks() is called, which blanks
        // the content of these names.
        m_clocks = {"SelectServers/server/load"}; // it is asked for in real time
        const Looks before = looks();
        wait(2500);
        // Only a window that is there both times can be learnt. One that comes or goes by itself
        // still counts as a change.
        for (const auto& [place, look] : looks())
            if (const auto was = before.find(place); was != before.end() && was->second != look)
                m_clocks.insert(look.name);
    }

    Looks looks() const
    {
        Looks all;
        // Counts only the windows that are kept, so a speech bubble that comes up doesn't shift
        // the places of those after it.
        size_t count = 0;
        for (size_t index = 0; index < root().getChildCount(); ++index) {
            const gui::Window& window = *root().getChildAtIdx(index);
            if (const std::string name = gui::toUtf8(window.getName());
                !name.starts_with("__cewin") && !name.ends_with("__auto_tooltip__")) // speech and tips
                look(window, {count++}, all);
        }
        // The content of a clock is emptied, but its place and name stay, so it is still noticed
        // if it vanishes.
        for (auto& [place, look] : all) {
            look.name = kindOf(look.name); // some are numbered as they are made
            if (m_clocks.contains(look.name))
                look.content.clear();
        }
        return all;
    }

    static std::string change(const Looks& before, const Looks& after)
    {
        std::string all;
        for (const auto& [place, look] : before)
            if (const auto now = after.find(place); now == after.end())
                all += look.name + " is gone\n";
            else if (now->second != look)
                all += look.name + ": " + look.content + "\n  is now " + now->second.name + ": " + now->second.content +
                       "\n";
        for (const auto& [place, look] : after)
            if (!before.contains(place))
                all += look.name + " is new\n";
        return all;
    }

    // Where it may be put.

    std::vector<Place> places(bool isOnMainScreen) const
    {
        std::vector<Place> found;
        std::map<std::string, int> kinds;
        // Keeps the first two of each kind: of row1, row2 and row3 the last is dropped. The names
        // contain the path from the outermost window, so equal buttons in different panels are
        // counted apart.
        const auto add = [&](const std::string& name, Vector2f at) {
            if (++kinds[kindOf(name)] <= kMostOfAKind)
                found.push_back({name, at});
        };
        for (size_t index = 0; index < root().getChildCount(); ++index)
            if (gui::Window& window = *root().getChildAtIdx(index); m_standing.contains(&window) == isOnMainScreen)
                collect(window, "", add);
        return found;
    }

    template <class Add>
    void collect(gui::Window& window, const std::string& panel, const Add& add) const
    {
        if (!window.isVisible() || window.isDisabled())
            return;
        const std::string name = panel + "/" + gui::toUtf8(window.getName());
        if (const auto* box = dynamic_cast<gui::RichEditbox*>(&window))
            collectPieces(*box, name, add);
        const gui::Rectf area = window.getOuterRectClipper();
        // In the middle, but at most 20 below the top of the visible part: 15 down in a window 30
        // high, 20 down in one 200 high.
        const Vector2f at = area.d_min + Vector2f(area.getWidth() / 2, std::min(area.getHeight() / 2, 20.f));
        // A covered window is left out, as the tap would go to another one. Its children are
        // searched all the same.
        if (!gui::of(window).isEditArea() && reactsToTaps(window) && isOnTop(window, at))
            add(name, at);
        for (size_t index = 0; index < window.getChildCount(); ++index)
            collect(*window.getChildAtIdx(index), name, add);
    }

    // Probes the visible part of the box every 10 units for links and emotions, and adds each
    // piece once. The kind is written as a row of letters, 3 as "iii", since kindOf would strip a
    // digit and count all kinds as one.
    template <class Add>
    static void collectPieces(const gui::RichEditbox& box, const std::string& name, const Add& add)
    {
        const gui::Rectf area = box.getOuterRectClipper();
        std::set<const gui::RichEditboxComponent*> known;
        for (float y = area.top() + 5; y < area.bottom(); y += 10)
            for (float x = area.left() + 5; x < area.right(); x += 10)
                if (const auto* piece = box.GetComponentByPos({x, y});
                    piece && (piece->isLink() || piece->GetType() == gui::ComponentKind::Emotion) &&
                    known.insert(piece).second && isOnTop(box, {x, y}))
                    add(name + " piece of kind " + std::string(static_cast<size_t>(piece->GetType()), 'i'), {x, y});
    }

    static bool isOnTop(const gui::Window& window, Vector2f point)
    {
        return gui::system().getTargetWndAtPosition(point) == &window;
    }

    std::set<const gui::Window*> m_standing; ///< what belongs to the main screen
    // Names without digits, as looks() makes them, of windows whose content isn't compared.
    std::set<std::string> m_clocks;
};

/// With EVERY_HAND in the environment all dialogs are tried, which takes some minutes.
const int kStride = std::getenv("EVERY_HAND") ? 1 : 6;

TEST_F(Hands, TrembleScrollAndAreTakenAwayOnTheMainScreen)
{
    tryEachPlace("the main screen", nullptr);
    // Without places to tap, all the comparisons would pass, so this makes sure that some were
    // found.
    EXPECT_GT(tapped, 10u);
}

TEST_F(Hands, TrembleScrollAndAreTakenAwayInADialog)
{
    allowError("is not sent: a field fails its check"); // some are opened without the item that they are for
    // Goes up for each dialog, tried or not, so a stride of 6 takes those numbered 0, 6, 12 and so
    // on.
    int count = 0;
    forEveryDialog([&]<class Dialog>(const char* name) {
        if constexpr (std::derived_from<Dialog, CDialog>)
            if (count++ % kStride == 0)
                tryEachPlace(name, [] { Dialog::GetSingletonDialogAndShowIt(); });
    });
    EXPECT_GT(tapped, 10u);
}

} // namespace
