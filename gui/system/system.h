#pragma once

#include "gui/renderer/renderer.h"
#include "gui/resources/imagesets.h"
#include "gui/system/errors.h"
#include "gui/system/hooks.h"
#include "gui/system/keyboard_input.h"
#include "gui/system/modal_state.h"
#include "gui/system/names.h"
#include "gui/system/touch_input.h"
#include "gui/window/subscribers.h"

#include <memory>
#include <set>
#include <string>

struct lua_State;

namespace gui {

class Logger;
class PFSResourceProvider;

/// The whole GUI: making this object starts the library with our renderer, resources and window types, and
/// destroying it ends them and all windows. One at a time, on the GL thread, with the packages mounted.
///
/// No exception of a handler, a look or a script leaves an injection or a frame: see gui/system/errors.h.
class System : public TouchInput, public KeyboardInput, public ModalState, public EventSource {
public:
    struct Options {
        /// Gives the display its size. It must outlive the GUI, and so must the Lua state.
        const IAdapter& adapter;
        lua_State* lua = nullptr;
        /// A native path; without one the log is kept nowhere.
        std::string logFile;
        CEGUI::LoggingLevel logLevel = CEGUI::Warnings;
    };

    /// Throws CEGUI::InvalidRequestException while another one lives.
    explicit System(const Options& options);
    ~System() override;

    /// A scheme that is already loaded stays. False, with the cause in the log, when it or a file it names is faulty.
    bool loadScheme(const String& file);
    /// The names by which the looks loaded so far ask for fonts: see standInForUndeclaredFonts.
    std::set<String> fontsOfLooks;
    /// Every window's name gets the prefix. Null, with the cause in the log, when the file is missing or faulty;
    /// a window of an unknown type is logged and replaced by a plain one.
    Window* loadWindowLayout(const String& file, const String& namePrefix = {});
    /// Grows with each layout that may be missing for lack of memory alone, and so be had later.
    int layoutsLeftOut() const { return m_layoutsLeftOut; }

    void injectTimePulse(float seconds);
    void renderGUI();
    /// Once a frame, after drawing: releases the pictures that weren't drawn and helps with the loading.
    void UpdateTextureState() { renderer().OnFrameEnd(); }
    /// After the GL context was lost: pictures, glyphs and cached windows come back as they are drawn.
    void reloadTextures();
    /// The same for pictures and glyphs that didn't fit into memory.
    void tryAgain();

    /// The size that layouts are written for.
    static constexpr float kBaseDisplayWidth = 1024;
    static constexpr float kBaseDisplayHeight = 768;
    Vector2f GetDisplayFactByBase() const;
    void notifyDisplaySizeChanged(const Sizef& size);
    /// Whether windows put on the sheet are adapted from the base display.
    bool scalesToDisplay = true;

    Hooks hooks;
    void PlayUISound(const String& file) const { hooks.playUISound(file); }
    bool CheckShied(String& text) const { return hooks.checkWords(text); }
    void HandleClickEditArea(const String& text) const { hooks.clickEditArea(text); }

    // What the game lends to rich text.
    const CEGUI::Image* textBrushImage = nullptr;
    const CEGUI::Image* cellImage = nullptr;
    int emotionCount = 0;
    /// An empty or unknown type leaves none. The one before stays alive.
    void setDefaultCompnenttip(const String& type);
    Window* getDefaultCompnenttip() const { return m_componentTip; }

    /// Seconds on a steady clock.
    static double currentTime();

    CEGUI::GUIContext& context() const { return CEGUI::System::getSingleton().getDefaultGUIContext(); }
    Qerro2DRenderer& renderer() const;
    PFSResourceProvider& resourceProvider() const;
    ImagesetManager& imagesets() const;
    Logger& logger() const;
    WindowNames& names() { return m_names; }

    // For the windows themselves.
    /// The window was hidden or disabled.
    void onWindowUnusable(Window& window);
    /// The window is being destroyed.
    void forget(Window& window);

private:
    struct Modules;

    /// Frees those that have been destroyed.
    void buryWindows();
    void redrawCachedWindows();

    WindowNames m_names;
    int m_layoutsLeftOut = 0;
    Window* m_componentTip = nullptr;
    std::unique_ptr<Modules> m_modules;
};

/// Only while the GUI runs.
System& system();
bool isRunning();

} // namespace gui
