#pragma once

#include "ui/framework/windows.h"

#include "base/events.h"

#include <concepts>
#include <functional>
#include <vector>

namespace ui {

class ChildBase;

/// Whatever has windows as members and is called back: a dialog, a sub-panel, a repeated cell.
///
/// Nothing is ever unsubscribed: a handler whose owner has ended is silent. A handler is a member function or any
/// other callable. It takes nothing, the index of a numbered window, or the event's arguments in their own class; one
/// without an answer counts as having handled the event. GL thread only.
class WindowOwner : public base::Life {
public:
    using Reaction = std::function<bool(const gui::EventArgs&)>;

    WindowOwner() = default;
    WindowOwner(const WindowOwner&) = delete;
    WindowOwner& operator=(const WindowOwner&) = delete;
    virtual ~WindowOwner() = default;

    /// Finds the windows of all `Child` members, each under `prefix` and its name, and subscribes their handlers.
    /// `layout` is for the log.
    void bindWindows(const gui::String& layout, const gui::String& prefix = {});
    /// Whether the layout lacks every window that has a handler.
    bool lacksAllControls() const;

    /// While the answer is kept, an owner that retires is not yet deleted.
    [[nodiscard]] std::shared_ptr<void> hold() const { return m_keeper; }

    /// `handler` in a form that may be handed to anybody and called at any time.
    template <class Handler>
    auto callback(Handler handler)
    {
        return base::whileAlive(*this, [keeper = std::weak_ptr(m_keeper), call = bound(handler)](auto&&... arguments) {
            const auto held = keeper.lock();
            return callWith(call, arguments...);
        });
    }

    /// For the events of the game's managers.
    template <class Handler, class... Arguments>
    void listen(base::Event<Arguments...>& event, Handler handler)
    {
        event.subscribe(*this, callback(handler));
    }

    /// For the events of the GUI.
    template <class Handler>
    void subscribe(CEGUI::EventSet& source, const gui::String& event, Handler handler)
    {
        source.subscribeEvent(event, Reaction(callback(reaction(handler))));
    }

    /// `handler` as the GUI calls it, but not yet a `callback`.
    template <class Handler>
    Reaction reaction(Handler handler, int index = 0)
    {
        return [call = bound(handler), index](const gui::EventArgs& args) { return react(call, index, args); };
    }

protected:
    /// In place of `delete this`. The handlers are silent from now on, but one that is running keeps its object.
    void retire();

private:
    friend class ChildBase;

    struct AnyEventArgs {
        template <std::derived_from<gui::EventArgs> Args>
        operator const Args&() const
        {
            return dynamic_cast<const Args&>(args);
        }

        const gui::EventArgs& args;
    };

    template <class Callable>
    static Callable bound(Callable callable)
    {
        return callable;
    }

    template <class Method, class Owner>
    auto bound(Method Owner::*method)
    {
        return std::bind_front(method, static_cast<Owner*>(this));
    }

    /// A handler may leave the arguments out.
    static auto callWith(const auto& call, auto&... arguments)
    {
        if constexpr (std::invocable<decltype(call), decltype(arguments)...>)
            return call(arguments...);
        else
            return call();
    }

    static bool react(const auto& call, int index, const gui::EventArgs& args)
    {
        if constexpr (std::invocable<decltype(call)>)
            return answerOf(call);
        else if constexpr (std::invocable<decltype(call), int>)
            return answerOf(call, index);
        else
            return answerOf(call, AnyEventArgs{args});
    }

    static bool answerOf(const auto& call, const auto&... arguments)
    {
        if constexpr (std::is_void_v<decltype(call(arguments...))>)
            return call(arguments...), true;
        else
            return call(arguments...);
    }

    /// Comes to own the object when it retires.
    using Keeper = std::unique_ptr<WindowOwner>;

    std::shared_ptr<Keeper> m_keeper = std::make_shared<Keeper>();
    std::vector<ChildBase*> m_children;
};

} // namespace ui
