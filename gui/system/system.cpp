/*
 * Starts the library with its modules, drives it frame by frame and takes it down again. Events of
 * the window manager keep the name table, the input targets, the modal claims and the scripts in
 * step with the windows that come and go. Destroyed windows are freed only at set points, at a
 * time pulse and before and after drawing. The order of the steps matters most in the constructor,
 * the destructor and renderGUI.
 */
#include "gui/system/system.h"

#include "base/clock.h"
#include "base/memory.h"
#include "gui/resources/fonts.h"
#include "gui/resources/image_codec.h"
#include "gui/resources/layouts.h"
#include "gui/resources/logger.h"
#include "gui/resources/provider.h"
#include "gui/resources/xml_parser.h"
#include "gui/script/additions.h"
#include "gui/script/animations.h"
#include "gui/script/library_rules.h"
#include "gui/system/global_events.h"
#include "gui/system/window_types.h"
#include "gui/text/markup.h"
#include "gui/window/destruction.h"
#include "gui/window/handlers_wait.h"
#include "gui/window/window_extras.h"
#include "script/objects.h"

namespace gui {
namespace {

System* running = nullptr;
// While this is set, isRunning() answers false though system() still works, which serves windows
// that are destroyed on the way out.
bool isEnding = false;

struct ResourceGroup {
    const char* name;
    const char* folder;
    void (*makeDefault)(const String& group);
};

constexpr ResourceGroup kResourceGroups[] = {
    {"schemes", "/ui/schemes/", CEGUI::Scheme::setDefaultResourceGroup},
    {"imagesets", "/ui/imagesets/", CEGUI::ImageManager::setImagesetDefaultResourceGroup},
    {"fonts", "/ui/fonts/", CEGUI::Font::setDefaultResourceGroup},
    {"layouts", "/ui/layouts/", CEGUI::WindowManager::setDefaultResourceGroup},
    {"looknfeel", "/ui/looknfeel/", CEGUI::WidgetLookManager::setDefaultResourceGroup},
    {"lua_scripts", "/lua_scripts/", CEGUI::ScriptModule::setDefaultResourceGroup},
    {"animations", "/ui/animations/", CEGUI::AnimationManager::setDefaultResourceGroup},
};

// The action is copied into a subscription that nothing here ends, so what it captures must live
// as long as the window manager.
template <class Action>
void onWindowEvent(const String& event, Action action)
{
    CEGUI::WindowManager::getSingleton().subscribeEvent(event, [action](const EventArgs& args) {
        action(*static_cast<const WindowEventArgs&>(args).window);
        return false;
    });
}

} // namespace

/// What the library's system borrows, in the order in which they need each other.
struct System::Modules {
    // Members are built in the order of their declaration, so provider must stay above renderer,
    // and renderer above imagesets. They are destroyed in reverse.
    explicit Modules(const Options& options)
        : logger(options.logFile, options.logLevel), renderer(options.adapter, provider), imagesets(renderer)
    {
    }

    Logger logger;
    PFSResourceProvider provider;
    XMLIOParser parser;
    ImageCodec codec;
    Qerro2DRenderer renderer;
    ImagesetManager imagesets;
    WindowTypes windowTypes;
};

System::System(const Options& options)
{
    // Tested before any module is built, so a second System fails without disturbing the first.
    if (CEGUI::System::getSingletonPtr())
        throw CEGUI::InvalidRequestException(
            "OpenGLRenderer::bootstrapSystem: CEGUI::System object is already initialised.");
    CEGUI::Exception::setStdErrEnabled(false);
    m_modules = std::make_unique<Modules>(options);
    // Ties each group to its folder and makes it the default for its kind of file: a layout
    // "main.layout" given without a group is sought in /ui/layouts/.
    for (const ResourceGroup& group : kResourceGroups) {
        m_modules->provider.setResourceGroupDirectory(group.name, group.folder);
        group.makeDefault(group.name);
    }

    // Without its own module for scripts, which doesn't survive all their errors: see script/calls.h.
    auto& library = CEGUI::System::create(renderer(), &m_modules->provider, &m_modules->parser, &m_modules->codec);
    // Set only once the library exists; if its creation throws, isRunning() stays false.
    running = this;
    replaceGlobalEventSet();
    sparePointerSearches();
    library.setDefaultCustomRenderedStringParser(&markupParser());
    m_modules->windowTypes.registerAll();
    CEGUI::SchemeManager::getSingleton().subscribeEvent(CEGUI::SchemeManager::EventResourceCreated,
                                                        [](const EventArgs&) {
                                                            dropEndlessTypes();
                                                            return true;
                                                        });
    onWindowEvent(CEGUI::WindowManager::EventWindowCreated, [this](Window& window) { m_names.add(window); });
    onWindowEvent(CEGUI::WindowManager::EventWindowDestroyed, [this](Window& window) { forget(window); });
    if (lua_State* lua = options.lua) {
        installScriptAdditions(lua);
        // Subscribed after the System's own handler, and so runs after it for each window.
        onWindowEvent(CEGUI::WindowManager::EventWindowDestroyed,
                      [lua](Window& window) { ::script::forget(lua, &window); });
    }
}

System::~System()
{
    // Emptied first, so that nothing below calls into the game.
    hooks = {}; // their owner is on its way out too
    finishDestructions();
    isEnding = true;
    removeAllEvents();
    // The windows that end here still reach forget(). The names and the modules that it and the
    // library need are members, and so outlive this body.
    CEGUI::System::destroy();
    removeScriptAdditions();
    endAnimations();
    endLibraryLife();
    running = nullptr;
    isEnding = false;
}

System& system()
{
    return *running;
}

bool isRunning()
{
    return running && !isEnding;
}

Qerro2DRenderer& System::renderer() const
{
    return m_modules->renderer;
}

PFSResourceProvider& System::resourceProvider() const
{
    return m_modules->provider;
}

ImagesetManager& System::imagesets() const
{
    return m_modules->imagesets;
}

Logger& System::logger() const
{
    return m_modules->logger;
}

double System::currentTime()
{
    return static_cast<double>(base::nowMs()) / 1000;
}

bool System::loadScheme(const String& file)
{
    return survive([&] { CEGUI::SchemeManager::getSingleton().createFromFile(file); });
}

Window* System::loadWindowLayout(const String& file, const String& namePrefix)
{
    Window* root = nullptr;
    survive([&] { root = loadLayout(file, namePrefix); });
    if (!root)
        logError("The layout '" + file + "' could not be loaded.");
    // Counted only when memory is short, so a caller that sees the count grow knows that trying
    // again later may help, which it wouldn't for a faulty file.
    if (!root && base::isMemoryShort())
        ++m_layoutsLeftOut;
    return root;
}

void System::injectTimePulse(float seconds)
{
    buryWindows(); // also while nothing is drawn
    playAnimations(seconds);
    // Done here even if nobody types, so that the old target hears of its loss by the next pulse.
    settleKeyboardTarget();
    survive([&] { context().injectTimePulse(seconds); });
}

void System::renderGUI()
{
    // Comes before the test for the modal window below, since it may mark the context as dirty and
    // so make that window's backdrop necessary.
    if (renderer().takeIncompleteCaches())
        redrawCachedWindows();

    // The backdrop is queued as its window is drawn, which a cached window is not.
    if (Window* modal = getModalTarget(); modal && context().isDirty())
        modal->invalidateRenderingSurface();

    buryWindows();
    renderer().beginRendering();
    {
        // The block sets how long this lives: until after endRendering, but not into the burial of
        // windows below.
        const HandlersWait untilDrawn;
        survive([&] { context().draw(); });
        // Outside survive, so that it follows beginRendering even when drawing fails.
        renderer().endRendering();
    }
    // Again, for windows that were destroyed while the frame was drawn.
    buryWindows();
}

void System::buryWindows()
{
    // Comes first because it may add to the dead pool, which is then emptied.
    finishDestructions();
    // Asked first, since marking the context as dirty without need would have it drawn anew each
    // time.
    if (auto& windows = CEGUI::WindowManager::getSingleton(); !windows.isDeadPoolEmpty()) {
        context().markAsDirty(); // the list of what is drawn may still hold their geometry
        windows.cleanDeadPool();
    }
    renderer().freeEnded();
}

void System::redrawCachedWindows()
{
    // Only windows with a rendering surface hold a cached picture. If there are none, the context
    // isn't marked.
    for (auto windows = CEGUI::WindowManager::getSingleton().getIterator(); !windows.isAtEnd(); ++windows)
        if (windows.getCurrentValue()->getRenderingSurface()) {
            windows.getCurrentValue()->invalidateRenderingSurface();
            context().markAsDirty();
        }
}

void System::reloadTextures()
{
    freeAllFont();
    renderer().CleanUPTextureState();
    updateAllFont();
}

void System::tryAgain()
{
    renderer().tryFailedPicturesAgain();
    CEGUI::System::getSingleton().invalidateAllCachedRendering(); // the texts may lack glyphs
}

Vector2f System::GetDisplayFactByBase() const
{
    const Sizef display = renderer().getDisplaySize();
    // A display of 1280 by 720 gives 1.25 and 0.9375.
    return {display.d_width / kBaseDisplayWidth, display.d_height / kBaseDisplayHeight};
}

void System::notifyDisplaySizeChanged(const Sizef& size)
{
    // Read before the library passes on the new size, as the ratio needs both. From 1024 by 768 to
    // 2048 by 768, the sheet gets 2 and 1. A side of 0 skips the step, which would divide by it.
    const Sizef old = renderer().getDisplaySize();
    const CEGUI::Event::Subscriber placeWindows([&](const EventArgs&) {
        if (Window* sheet = getGUISheet(); sheet && old.d_width > 0 && old.d_height > 0)
            of(sheet).onDisplaySizeChange({size.d_width / old.d_width, size.d_height / old.d_height});
        return false;
    });
    // Ahead of the event's other subscribers, who expect the windows in their new places.
    auto& library = CEGUI::System::getSingleton();
    // Must end with this call, because the subscriber holds references to its local values.
    const CEGUI::Event::ScopedConnection first =
        library.subscribeEvent(CEGUI::System::EventDisplaySizeChanged, CEGUI::Event::Group(0), placeWindows);
    survive([&] { library.notifyDisplaySizeChanged(size); });
}

void System::setDefaultCompnenttip(const String& type)
{
    m_componentTip = nullptr;
    if (!canCreateWindow(type))
        return;
    m_componentTip = CEGUI::WindowManager::getSingleton().createWindow(type, "CEGUI::System::default__CompnentTip__");
    // Keeps the tip out of layouts that are written as XML.
    m_componentTip->setWritingXMLAllowed(false);
}

void System::onWindowUnusable(Window& window)
{
    // A window that is merely disabled keeps its modal claim.
    if (!window.isVisible())
        endModalStateOfHidden(window);
    // A modal window inside the hidden one only loses its turn here, and gets it back when it can
    // be seen again.
    checkModalTarget();
    // The touch may be on something inside it, which gets no event of its own.
    if (Window* touched = context().getInputCaptureWindow();
        touched && (!touched->isEffectiveVisible() || touched->isEffectiveDisabled()))
        touched->releaseInput();
    checkKeyboardTarget();
}

void System::forget(Window& window)
{
    of(window).layToRest();
    endAnimationsOf(window);
    m_names.remove(window);
    forgetClicksOn(window);
    forgetKeyboardTarget(window);
    // May give the turn to another window and so run handlers. By now the name table and the
    // keyboard target no longer refer to this window.
    endModalState(window);
    if (m_componentTip == &window)
        m_componentTip = nullptr;
}

} // namespace gui
