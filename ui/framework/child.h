#pragma once

#include "ui/framework/window_owner.h"

#include <array>
#include <deque>
#include <string>

namespace ui {

/// The part of a `Child` that doesn't depend on the window's class.
class ChildBase {
public:
    ChildBase(const ChildBase&) = delete;
    ChildBase& operator=(const ChildBase&) = delete;

    void bind(WindowOwner& owner, const gui::String& layout, const gui::String& prefix);
    bool hasHandler() const { return m_reaction != nullptr; }
    bool wasFound() const { return m_window.get(); }

protected:
    struct Kind {
        const gui::String& className;
        bool (*fits)(const gui::Window&);
    };

    ChildBase(WindowOwner& owner, Kind kind, std::string name, std::string event, WindowOwner::Reaction reaction);
    ~ChildBase();

    gui::Window& window() const;

private:
    Kind m_kind;
    std::string m_name;
    std::string m_event;
    WindowOwner::Reaction m_reaction;
    WindowRef m_window;
    mutable WindowRef m_standIn;
};

/// A window of the owner's layout, as a member; with an event and its handler if it has one:
///
///     Child<gui::Editbox> m_name{this, "Rename/name", gui::Editbox::EventTextAccepted, &CRenameDlg::Confirm};
///
/// It is never null while the GUI runs. An invisible window stands in for one that is missing or of another class,
/// which is logged, and for one that has been destroyed.
template <std::derived_from<gui::Window> T = gui::Window>
class Child : public ChildBase {
public:
    Child(WindowOwner* owner, std::string name) : ChildBase(*owner, kind(), std::move(name), {}, {}) {}

    template <class Handler>
    Child(WindowOwner* owner, std::string name, const gui::String& event, Handler handler, int index = 0)
        : ChildBase(*owner, kind(), std::move(name), event.c_str(), owner->reaction(handler, index))
    {
    }

    T& operator*() const { return static_cast<T&>(window()); }
    T* operator->() const { return &**this; }

private:
    static Kind kind()
    {
        if constexpr (std::same_as<T, gui::Window>)
            return {CEGUI::DefaultWindow::WidgetTypeName, [](const gui::Window&) { return true; }};
        else
            return {T::WidgetTypeName, [](const gui::Window& window) { return !!dynamic_cast<const T*>(&window); }};
    }
};

/// A push button and what its click does.
class Button : public Child<CEGUI::PushButton> {
public:
    using Child::Child;

    template <class Handler>
    Button(WindowOwner* owner, std::string name, Handler onClick)
        : Child(owner, std::move(name), CEGUI::PushButton::EventClicked, onClick)
    {
    }
};

/// `pattern` with the number in place of its "#", or else behind it.
std::string numberedName(std::string_view pattern, int number);

/// Windows that differ only in their place, with an event and its handler if they have one. The handler gets the
/// window's index, which counts from 0 whatever the first number is.
///
///     Children<gui::PushButton, 7> m_days{this, "Gifts/day#/take", 1, gui::PushButton::EventClicked, &CGifts::Take};
template <class T, int Count>
class Children {
public:
    Children(WindowOwner* owner, std::string_view pattern, int firstNumber, const auto&... eventAndHandler)
    {
        for (int index = 0; index < Count; ++index)
            add(owner, numberedName(pattern, firstNumber + index), eventAndHandler...);
    }

    Children(WindowOwner* owner, const std::array<const char*, Count>& names, const auto&... eventAndHandler)
    {
        for (const char* name : names)
            add(owner, name, eventAndHandler...);
    }

    static constexpr int size() { return Count; }
    const Child<T>& operator[](int index) const { return m_children.at(index); }
    auto begin() const { return m_children.begin(); }
    auto end() const { return m_children.end(); }

private:
    void add(WindowOwner* owner, std::string name) { m_children.emplace_back(owner, std::move(name)); }

    void add(WindowOwner* owner, std::string name, const gui::String& event, const auto& handler)
    {
        m_children.emplace_back(owner, std::move(name), event, handler, static_cast<int>(m_children.size()));
    }

    std::deque<Child<T>> m_children;
};

} // namespace ui
