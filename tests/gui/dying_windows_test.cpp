// A script's handler may destroy any window, also those whose own code is calling it. This tries every event that a
// finger, a new layout or the drawing brings about in a widget or its parts, whatever they are.

#include "gui/script/subscriptions.h"
#include "gui/system/system.h"
#include "tests/every_widget/every_widget.h"
#include "tests/gui/event_names.h"
#include "tests/gui/gui_fixture.h"

#include <functional>
#include <lua.hpp>
#include <map>
#include <set>

namespace {

using namespace gui;
using test::newWindow;

/// Any of them may be gone.
class Scene {
public:
    explicit Scene(const std::string& type)
    {
        dialog = &newWindow("TaharezLook/FrameWindow", system().getGUISheet(), {0, 0, 300, 220});
        widget = &newWindow(type, dialog, {10, 40, 210, 160});
        widget->setText("7");
        survive([&] { // some can hold nothing without a look
            test::fill(*widget);
            child = &newWindow("DefaultWindow", widget, {150, 0, 200, 20});
        });
        sibling = &newWindow(type, dialog, {220, 40, 290, 160});
    }

    ~Scene()
    {
        for (Window* window : {dialog, widget, sibling, child})
            end(window);
    }

    static void end(Window* window)
    {
        if (isWindow(window) && !isDying(*window))
            CEGUI::WindowManager::getSingleton().destroyWindow(window);
    }

    Window *dialog, *widget, *sibling, *child = nullptr;
};

struct Victim {
    const char* name;
    void (*end)(const Scene&);
};

constexpr Victim kVictims[] = {
    {"the widget", [](const Scene& scene) { Scene::end(scene.widget); }},
    {"its dialog", [](const Scene& scene) { Scene::end(scene.dialog); }},
    {"its sibling", [](const Scene& scene) { Scene::end(scene.sibling); }},
    {"its child", [](const Scene& scene) { Scene::end(scene.child); }},
    {"its contents", [](const Scene& scene) { test::empty(*scene.widget); }},
};

/// Its places are parts of the widget's size.
struct Touch {
    Vector2f from, to;
    int taps = 1;
    int secondsHeld = 0;
};

std::vector<Touch> everyTouch()
{
    std::vector<Touch> touches;
    for (const float y : {0.04f, 0.3f, 0.5f, 0.95f})
        for (const float x : {0.04f, 0.3f, 0.7f, 0.97f})
            touches.push_back({{x, y}, {x, y}});
    const Vector2f middle(0.5f, 0.5f), edge(0.97f, 0.3f);
    touches.push_back({middle, middle, 2});
    touches.push_back({middle, middle, 1, 3});
    for (const Vector2f& from : {middle, edge})
        for (const Vector2f& way : {Vector2f(0, -0.6f), {0, 0.6f}, {-0.6f, 0}, {0.6f, 0}})
            touches.push_back({from, from + way});
    return touches;
}

/// Where a window lies in the widget, by the indices of children.
using Path = std::vector<size_t>;

Window& partAt(Window& widget, const Path& path)
{
    Window* part = &widget;
    for (const size_t index : path)
        part = part->getChildAtIdx(index);
    return *part;
}

void forEachPart(Window& part, const Path& path, auto&& action)
{
    action(part, path);
    for (size_t index = 0; index < part.getChildCount(); ++index) {
        Path deeper = path;
        deeper.push_back(index);
        forEachPart(*part.getChildAtIdx(index), deeper, action);
    }
}

class DyingWindows : public test::GuiTest, public testing::WithParamInterface<size_t> {
protected:
    DyingWindows() : GuiTest(320, 240)
    {
        luaL_openlibs(m_lua);
        startGui(m_lua);
        ui().loadScheme("TaharezLook.scheme");
        test::addMenuLooks();
        m_listener = &test::EventNames::install();
    }

    ~DyingWindows() override
    {
        stopGui();
        lua_close(m_lua);
    }

    void tryEveryEvent(const std::string& type)
    {
        const bool hasLook = CEGUI::WindowFactoryManager::getSingleton().isFalagardMappedType(type);
        for (const auto& [source, touch] : eventsOf(type)) {
            for (const Victim& victim : kVictims) {
                const auto& [path, event] = source;
                SCOPED_TRACE(type + testing::PrintToString(path) + ": " + event + " ends " + victim.name);
                tryEvent(type, path, event, touch, victim);
                const std::string log = takeLog();
                EXPECT_TRUE(!hasLook || log.empty()) << log; // the others complain anyway
            }
        }
    }

private:
    ScriptHandler scriptThatCalls(const std::function<void()>& action)
    {
        lua_pushlightuserdata(m_lua, const_cast<std::function<void()>*>(&action));
        lua_pushcclosure(
            m_lua,
            [](lua_State* state) {
                (*static_cast<const std::function<void()>*>(lua_touserdata(state, lua_upvalueindex(1))))();
                lua_pushboolean(state, false);
                return 1;
            },
            1);
        const ScriptHandler handler(m_lua, -1);
        lua_pop(m_lua, 1);
        return handler;
    }

    void letPass(int frames)
    {
        for (; frames > 0; --frames) {
            game.clock.advance(100);
            ui().injectTimePulse(0.1f);
        }
    }

    void carryOut(const Touch& touch)
    {
        const auto place = [](const Vector2f& part) { return Vector2f(10, 60) + part * Vector2f(200, 120); };
        const Vector2f from = place(touch.from), to = place(touch.to);
        for (int tap = 0; tap < touch.taps; ++tap) {
            ui().injectMousePosition(from.d_x, from.d_y);
            ui().injectMouseButtonDown(CEGUI::LeftButton);
            letPass(10 * touch.secondsHeld);
            for (int step = 0; step < 4 && from != to; ++step) {
                game.clock.advance(40);
                ui().injectMouseMove((to - from).d_x / 4, (to - from).d_y / 4);
            }
            if (from != to)
                ui().injectMouseDrag(3, to.d_x, to.d_y, 0);
            ui().injectMouseButtonUp(CEGUI::LeftButton);
        }
        letPass(10);
        ui().injectMousePosition(315, 235); // where there is no window
        letPass(1);
        changeLayout();
    }

    /// Sizes and places in the order change, and all is drawn.
    void changeLayout()
    {
        for (Window* window : of(sheet).children()) {
            window->setWidth(window->getWidth() + CEGUI::UDim(0, 1));
            window->setAlwaysOnTop(!window->isAlwaysOnTop());
        }
        ui().renderGUI();
    }

    /// The events of the widget and its parts, each with the first touch that brings it about.
    std::map<std::pair<Path, std::string>, Touch> eventsOf(const std::string& type)
    {
        m_listener->names.clear();
        for (const Touch& touch : everyTouch()) {
            const Scene scene(type);
            carryOut(touch);
        }
        const std::set<std::string> names = m_listener->names;

        std::map<std::pair<Path, std::string>, Touch> events;
        for (const Touch& touch : everyTouch()) {
            bool isTouched = true;
            const Scene scene(type);
            forEachPart(*scene.widget, {}, [&](Window& part, const Path& path) {
                for (const std::string& name : names)
                    part.subscribeEvent(name, [&, source = std::pair(path, name)](const EventArgs&) {
                        if (isTouched)
                            events.emplace(source, touch);
                        return false;
                    });
            });
            carryOut(touch);
            isTouched = false;
        }
        return events;
    }

    void tryEvent(const std::string& type, const Path& path, const std::string& event, const Touch& touch,
                  const Victim& victim)
    {
        bool hasCome = false;
        const Scene* stage = nullptr;
        const std::function<void()> handler = [&] {
            if (!std::exchange(hasCome, true))
                victim.end(*stage);
        };
        const Scene scene(type);
        stage = &scene;
        partAt(*scene.widget, path).subscribeEvent(event, scriptThatCalls(handler));
        carryOut(touch);
        EXPECT_TRUE(std::exchange(hasCome, true));
        const Window* touched = ui().context().getInputCaptureWindow();
        EXPECT_TRUE(!touched || !isDying(*touched));
        ui().renderGUI();
        carryOut(touch);
        ui().renderGUI();
    }

    lua_State* m_lua = luaL_newstate();
    test::EventNames* m_listener; ///< the library's
};

constexpr size_t kParts = 4;

TEST_P(DyingWindows, AreHarmlessInEveryEventOfATouch)
{
    std::set<gui::String> classes;
    for (const std::string& type : test::everyWindowType()) {
        const auto& types = CEGUI::WindowFactoryManager::getSingleton();
        const bool hasLook = types.isFalagardMappedType(type);
        const bool isNew = classes.insert(hasLook ? types.getFalagardMappingForType(type).d_baseType : type).second;
        if (isNew && classes.size() % kParts == GetParam())
            tryEveryEvent(type);
    }
    EXPECT_GT(classes.size(), 50u);
}

INSTANTIATE_TEST_SUITE_P(Parts, DyingWindows, testing::Range(size_t{0}, kParts));

} // namespace
