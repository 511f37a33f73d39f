/*
 * Explores the screen by tapping: each button seen but not yet tapped is kept with the taps that
 * led to it, and tapAllAfter() works these off until nothing new appears. choices() walks the
 * window tree for what a finger could hit, tap() presses one of them, and learn() notes what has
 * come up since. Buttons are known by names that survive a restart, because a way may have to be
 * repeated in a new world. Subclasses can replace startAnew() and tap() to watch or change the
 * walk.
 */
#pragma once

#include "samples/server/game/roles.h"
#include "tests/game/npc_services/at_npc.h"

namespace test {

/// A curious player, who taps each button that he can reach.
class EveryButton : public AtNpc {
protected:
    EveryButton() { frameTime = 250; }

    void tapAllAfter(const std::string& opening, const std::function<void()>& open)
    {
        SCOPED_TRACE(opening);
        // Only the ways are forgotten here. What has been tapped stays in m_tapped, so a button
        // shared by several dialogs has its turn just once.
        m_ways.clear();
        const auto openAnew = [&] {
            startAnew();
            open();
            playFor(500);
        };
        openAnew();
        learn({});
        while (!m_ways.empty()) {
            // Going on from the present screen saves a restart. Only when no open button is
            // reachable does the world begin anew and the stored way get tapped again.
            std::string next = reachableNow();
            if (next.empty()) {
                next = m_ways.begin()->first;
                openAnew();
                for (const std::string& name : m_ways[next])
                    tap(name);
            }
            Way way = m_ways.extract(next).mapped();
            // Noted before learn() runs, or the button would be entered again and the loop would
            // not end. If A reveals B and B reveals C, then B is stored with the way A, and C with
            // A, B.
            m_tapped.insert(next);
            tap(next);
            way.push_back(next);
            learn(way);
        }
    }

    struct Choice {
        gui::Window* button;
        gui::Vector2f place;
        gui::Window* closed = nullptr; ///< what a tap must close
        gui::String words;
    };
    using Choices = std::map<std::string, Choice>;

    virtual void startAnew()
    {
        if (game().HasStarted()) {
            game().ExitGame(eExitToLoginTypeLogout);
            step(2);
            // The fresh role may replace the old one only after the player has left; it undoes
            // what earlier taps have spent or changed.
            waitUntil([this] { return server.playerCount() == 0; });
            server.setAccount("player", {.roles = {sample::makeRole(kRoleId, kRoleName, 24)}});
        }
        enterWorld();
        server.setMute(false);
    }

    static Choices choices()
    {
        Choices found;
        // A tap may lead out of the world. Then nothing is on offer, and the search starts anew if
        // buttons remain.
        if (GetScene())
            collect(*manager().GetRootWindow(), found);
        return found;
    }

    virtual void tap(const std::string& name)
    {
        const Choices now = choices();
        const auto found = now.find(name);
        if (found == now.end())
            return;
        const auto& [button, place, closed, words] = found->second;
        // The panel may be destroyed by the tap, so it is asked for through a reference that then
        // yields null. For buttons that need not close anything it is null from the start, and the
        // check below passes.
        const ui::WindowRef window(closed);
        const auto isOpen = [&] { return window.get() && window.get()->isEffectiveVisible() && !isAsked(); };
        tapAt(place);
        playFor(500);
        if (isOpen()) { // the first tap may have closed a list that hung down
            tapAt(place);
            playFor(500);
        }
        EXPECT_FALSE(isOpen() && name != kStaysForItsEggs) << name << " closes nothing";
        EXPECT_FALSE(shows("LuaError")) << name;
    }

    /// All that can be reached now.
    void leaveOut()
    {
        for (const auto& [name, choice] : choices())
            m_tapped.insert(name);
    }

private:
    using Way = std::vector<std::string>;

    static constexpr char kBox[] = "box"; // so the names of message boxes begin
    // Spelt as nameOf() gives it, without the digits of the window's name.
    static constexpr char kStaysForItsEggs[] = "PetBoxDlg: __auto_closebutton__";

    /// How one comes to what is new on the screen.
    void learn(const Way& way)
    {
        // emplace keeps a way that is already known, so the first one found stays.
        for (const auto& [name, choice] : choices())
            if (!m_tapped.contains(name))
                m_ways.emplace(name, way);
    }

    /// The crosses come last.
    std::string reachableNow() const
    {
        std::string cross;
        for (const auto& [name, choice] : choices())
            if (m_ways.contains(name)) {
                // A cross takes the other buttons of its panel with it, which would cost a restart
                // for each, so it is returned only if nothing else is left.
                if (!choice.closed)
                    return name;
                cross = name;
            }
        return cross;
    }

    /// Whether one really wants to.
    static bool isAsked()
    {
        const Choices now = choices();
        return std::ranges::any_of(now, [](const auto& choice) { return choice.first.starts_with(kBox); });
    }

    static void collect(gui::Window& window, Choices& choices)
    {
        // Children are skipped along with a hidden or grey parent.
        if (!window.isVisible() || window.isDisabled())
            return;
        const gui::Vector2f centre = gui::of(window).GetScreenPosOfCenter();
        // A button counts only if a tap on its centre would reach it, not when another window
        // covers it there. Of two with the same name the first one found is kept.
        if (dynamic_cast<CEGUI::ButtonBase*>(&window) && isOnTop(window, centre))
            choices.emplace(nameOf(window),
                            Choice{&window, centre, isCross(window) ? &panelOf(window) : nullptr, window.getText()});
        for (size_t index = 0; index < window.getChildCount(); ++index)
            collect(*window.getChildAtIdx(index), choices);
    }

    static bool isOnTop(const gui::Window& window, gui::Vector2f point)
    {
        const gui::Window* target = gui::system().getTargetWndAtPosition(point);
        // The hit may fall on a child lying on the button, which is still a tap on the button.
        return target && (target == &window || target->isAncestor(&window));
    }

    static bool isCross(const gui::Window& window)
    {
        const gui::String text = window.getText();
        return window.getType() == "TaharezLook/SystemButton" || text == "Close" || text == "Cancel";
    }

    static gui::Window& panelOf(gui::Window& window)
    {
        // Climbs to the window directly below the root. It must not be given the root itself,
        // which has no parent.
        return window.getParent() == manager().GetRootWindow() ? window : panelOf(*window.getParent());
    }

    /// The same whenever the window is made anew. Boxes are told apart by what they offer.
    static std::string nameOf(gui::Window& window)
    {
        // Takes an unsigned char, since isdigit is undefined for negative values, which bytes of
        // UTF-8 can have as plain char.
        const auto isDigit = [](unsigned char letter) { return std::isdigit(letter); };
        std::string panel = gui::toUtf8(panelOf(window).getName()), name = gui::toUtf8(window.getName());
        std::erase_if(panel, isDigit);
        if (panel.starts_with(kBox))
            return panel + ": " + gui::toUtf8(window.getText());
        // Automatic names lose all their digits, others only the leading ones: 2Lable/button1
        // becomes Lable/button1, so button1 and button2 stay apart.
        if (name.starts_with("__auto"))
            std::erase_if(name, isDigit);
        return panel + ": " + name.substr(name.find_first_not_of("0123456789"));
    }

    std::map<std::string, Way> m_ways; ///< to what isn't tapped yet
    std::set<std::string> m_tapped;
};

} // namespace test
