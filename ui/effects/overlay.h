#pragma once

#include "base/life.h"
#include "gui/renderer/render_effect.h"

#include <functional>
#include <memory>
#include <vector>

namespace ui {

/// What the engine draws right after a window, at that window's depth: effects, sprites, pictures. A window has at
/// most one overlay, which ends with it. GL thread only.
class Overlay : public gui::RenderEffect {
public:
    /// One thing over the window. It places itself when it is drawn, and so follows the window.
    class Item : public base::Life {
    public:
        virtual ~Item() = default;
        /// The GUI's batch is paused. It may add and remove items, itself too.
        virtual void draw(gui::Window& window) = 0;

        /// Only while it is on an overlay.
        gui::Window& window() const { return m_overlay->m_window; }
        /// Takes it off its overlay, which deletes it.
        void remove();

        /// Whether it is cut off where the window is.
        bool clips = false;
        /// It is left out while the window is more transparent, and in any case while nothing of the window shows.
        float leastAlpha = 0;

    private:
        friend class Overlay;
        Overlay* m_overlay = nullptr;
    };

    /// Made on first use, in place of any other render effect.
    static Overlay& of(gui::Window& window);
    /// Null while the window has none.
    static Overlay* find(gui::Window& window);

    /// The items of that class over the window, lowest first. For a walk that changes nothing but them.
    template <std::derived_from<Item> T>
    static std::vector<T*> itemsOver(gui::Window& window)
    {
        std::vector<T*> found;
        if (const Overlay* overlay = find(window))
            for (const auto& item : overlay->m_items)
                if (T* wanted = dynamic_cast<T*>(item.get()))
                    found.push_back(wanted);
        return found;
    }

    template <std::derived_from<Item> T>
    static void removeAll(gui::Window& window)
    {
        for (T* item : itemsOver<T>(window))
            item->remove();
    }

    /// Makes an item on top of the others. Keep it as a `base::Weak`.
    template <std::derived_from<Item> T, class... Arguments>
    T& add(Arguments&&... arguments)
    {
        const auto item = std::make_shared<T>(std::forward<Arguments>(arguments)...);
        item->m_overlay = this;
        m_items.push_back(item);
        return *item;
    }

    void performPostRenderFunctions() override;

private:
    explicit Overlay(gui::Window& window) : m_window(window) {}

    gui::Window& m_window;
    std::vector<std::shared_ptr<Item>> m_items;
};

/// Has `draw` draw with the engine after the window, for as long as both the window and `owner` live.
Overlay::Item& drawAfter(gui::Window& window, const base::Life& owner, std::function<void()> draw);

/// Lets the engine draw in the middle of the GUI's pass, for as long as it lives.
class EngineDrawing {
public:
    /// Without a box nothing is cut off.
    explicit EngineDrawing(const gui::PixelBox* clip = nullptr);
    EngineDrawing(const EngineDrawing&) = delete;
    ~EngineDrawing();

private:
    bool m_clips;
    bool m_wasClipping = false;
    int m_boxBefore[4] = {};
};

} // namespace ui
