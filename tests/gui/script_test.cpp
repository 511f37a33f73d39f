/*
 * Runs Lua scripts against the GUI's bindings and compares what they return, log or draw. The
 * fixture owns the Lua state: it starts the GUI on it, loads a button and leaves windows, system
 * and button as globals, which later scripts of the same test share. run() brings back a script's
 * result or error as text, so expecting an empty text also catches an error message. Between
 * scripts, tests press, tap or step from C++, which sets off the handlers subscribed in Lua.
 */
#include "gui/window/internals.h"
#include "script/binding_support.h"
#include "tests/gui/gui_fixture.h"

namespace test {
namespace {

using namespace gui;
using testing::HasSubstr;

class Scripts : public GuiTest {
protected:
    Scripts()
    {
        // The member lua exists already, because its initializer runs before this body. The
        // bindings must be in place before a script names CEGUI.
        luaL_openlibs(lua);
        startGui(lua);
        game.storage.write("/ui/layouts/ask.layout", R"(<GUILayout><Window Type="Plain/Button" Name="ask/yes">
            <Property Name="UnifiedAreaRect" Value="{{0,100},{0,100},{0,300},{0,200}}"/></Window></GUILayout>)");
        // The prefix 1 goes before the name in the layout, so the button is 1ask/yes. It covers
        // 100 to 300 across and 100 to 200 down, where the tests press it.
        run(R"(windows, system = CEGUI.WindowManager:getSingleton(), CEGUI.System:getSingleton()
               system:getGUISheet():addChildWindow(windows:loadWindowLayout("ask.layout", "1"))
               button = CEGUI.toPushButton(windows:getWindow("1ask/yes")))");
    }

    ~Scripts() override
    {
        // The GUI works with this state, so it is stopped before the state is closed.
        stopGui();
        lua_close(lua);
    }

    /// The script's result or its error, as text.
    std::string run(const char* script)
    {
        lua_settop(lua, 0);
        static_cast<void>(luaL_dostring(lua, script));
        // Numbers count as strings in Lua's C interface, but booleans and nil don't and give an
        // empty text; hence the tostring in some scripts.
        return lua_isstring(lua, -1) ? lua_tostring(lua, -1) : "";
    }

    lua_State* lua = luaL_newstate();
};

TEST_F(Scripts, ReachWindowsAndOurAdditionsOnLuaJit)
{
    EXPECT_EQ(run("return type(jit)"), "table");
    EXPECT_EQ(run("return tostring(windows:isWindowPresent('ask/yes')) .. tostring(windows:getWindow('ask/yes'))"),
              "falsenil");
    EXPECT_EQ(run("button:SetTextColor(0xFFFF0000, '是') return button:getText()"), "[colour='FFFF0000']是");
    // The centre lies at (100 + 300) / 2 = 200 and moves by 5.
    EXPECT_EQ(run("button:offsetPixelPosition(CEGUI.Vector2f(5, 0)) return button:GetScreenPosOfCenter().x"), "205");
    add("Editbox", {0, 0, 100, 30}).setText("name");
    EXPECT_EQ(run("return tostring(system:getGUISheet():GetNextEditBox(0):isReadOnly())"), "false");
    run("button:setModalState(true)");
    EXPECT_EQ(ui().getModalTarget(), findWindow("1ask/yes"));
    EXPECT_EQ(ui().context().getModalWindow(), nullptr);

    EXPECT_THAT(run("button.CenterInParent(windows)"), HasSubstr("CEGUI::Window expected"));
    EXPECT_THAT(run("button:FlyToScreenPoint(nil, 1)"), HasSubstr("expected"));
}

TEST_F(Scripts, PassMinusOneAsTheLastId)
{
    // As an id, -1 wraps to 2 to the power of 32 minus 1; as a caret index, further down, it ends
    // at the length of the text, 4 for "name".
    EXPECT_EQ(run("button:setID(-1) return button:getID()"), "4294967295");
    add("Editbox", {0, 0, 100, 30}).setText("name");
    EXPECT_EQ(
        run("local box = system:getGUISheet():GetNextEditBox(0) box:setCaretIndex(-1) return box:getCaretIndex()"),
        "4");
}

TEST_F(Scripts, HearOfGestures)
{
    // Bag.held is subscribed by name before the function exists, so the name must be looked up
    // later. The drag handler gets the table Bag as self, ahead of the arguments.
    run(R"(heard, Bag = "", {name = "bag"}
           button:subscriberEventLongPress("Bag.held")
           button:subscriberEventDrag(function(self, args) heard = heard .. self.name .. CEGUI.gesturePhase(args) end, Bag)
           function Bag.held(args) heard = heard .. "held" .. CEGUI.gesturePhase(args) end)");
    press(150, 150);
    ui().injectTimePulse(2.1f);
    // The 2.1 seconds have begun the long press, phase 1. This move continues it, phase 2, and
    // begins the drag, phase 1; the release ends both with phase 3.
    moveBy(40, 0);
    release();
    EXPECT_EQ(run("return heard"), "held1held2bag1held3bag3");
    EXPECT_THAT(run("button:subscriberEventDrag(5)"), HasSubstr("bad function passed to subscribe function"));
}

TEST_F(Scripts, AGesturesHandlerMayHaveAnErrorHandler)
{
    // Level 0 keeps error() from putting a position before the message, so the error handler gets
    // just "bag", and what it returns is logged.
    run(R"(button:subscriberEventLongPress(function(self) error(self.name, 0) end, {name = "bag"},
                                           function(message) return "in the " .. message end))");
    press(150, 150);
    ui().injectTimePulse(2.1f);
    release();
    EXPECT_THAT(takeLog(), HasSubstr("in the bag"));
    EXPECT_THAT(run("button:subscriberEventDrag(print, {}, 5)"), HasSubstr("bad error handler function passed"));
}

TEST_F(Scripts, AFailingHandlerIsToldOnceAndTheEventGoesOn)
{
    const auto wanted = testing::AllOf(HasSubstr("out of gold"), HasSubstr("[window '1ask/yes']"));
    run("button:subscribeEvent('Clicked', function() error('out of gold') end) heard = 0 "
        "button:subscribeEvent('Clicked', function() heard = heard + 1 end)");
    tap(150, 150);
    EXPECT_THAT(takeLog(), wanted);
    std::string shown;
    ui().hooks.scriptError = [&](const String& message) { shown += toUtf8(message); };
    tap(150, 150);
    EXPECT_THAT(shown, wanted); // and not the log, which would fail this test
    EXPECT_EQ(run("return heard"), "2");
    EXPECT_EQ(areaOf(kWhite), Rectf(100, 100, 300, 200));
}

TEST_F(Scripts, HandlersThatCallThemselvesTwiceEndSoonAndAreToldOfOnce)
{
    int told = 0;
    ui().hooks.scriptError = [&](const String& message) {
        ++told;
        const std::string text = toUtf8(message);
        EXPECT_THAT(text, HasSubstr("does a handler cause its own event?"));
        // Equal positions mean that there is at most one traceback, however deep the calls went.
        EXPECT_EQ(text.find("traceback"), text.rfind("traceback"));
    };
    // The handler sets two texts, so the calls double with each level: a limit of 20 levels alone
    // would still allow about a million. The growing count keeps the texts changing.
    run("count = 0 button:subscribeEvent('TextChanged', function() count = count + 1 "
        "button:setText(count) button:setText(count + 0.5) end)");
    for (int round = 1; round <= 2; ++round) {
        run("button:setText('x')");
        EXPECT_EQ(told, round);
    }
}

// Fields must outlast the script's own reference to the window: window() looks it up afresh after
// the collection. The 7 set on the button and the 8 given to the sheet make 78.
TEST_F(Scripts, FindTheirFieldsOnAWindowAsLongAsItLives)
{
    // collect() runs two cycles because objects with finalizers are freed in the one after they
    // are finalized. The table noted holds its values weakly, so an entry disappears once the
    // row's table is collected, though that table refers back to its window. Up to 499 of the 1000
    // may be left.
    EXPECT_EQ(run(R"(
        function collect() collectgarbage() collectgarbage() end
        function window() return windows:getWindow("1ask/yes") end
        window().index = 7
        tolua.setpeer(system:getGUISheet(), {index = 8})
        collect()
        local found = window().index .. system:getGUISheet().index

        -- Those of windows that come and go do so, too, also when they refer to their window.
        local noted = setmetatable({}, {__mode = "v"})
        for i = 1, 1000 do
            local row = windows:createWindow("DefaultWindow")
            row.note = {row}
            noted[i] = row.note
            windows:destroyWindow(row)
            if i % 100 == 0 then collect() end
        end
        local left = 0
        for _ in pairs(noted) do left = left + 1 end
        return found .. (left < 500 and "" or " and too many others"))"),
              "78");
}

TEST_F(Scripts, AHandlerThatHadToWaitIsOnlyCalledIfItIsStillSubscribed)
{
    // The event comes several times while a window is put into these.
    ui().loadScheme("TaharezLook.scheme");
    // hear() notes the name before it acts, so heard tells which handlers ran and how often, also
    // where the act disconnects them.
    run(R"(function start()
               heard, window = "", windows:createWindow("DefaultWindow")
               tabs = windows:createWindow("TaharezLook/TabControl")
               system:getGUISheet():addChild(tabs)
           end
           function hear(name, act)
               return window:subscribeEvent("ScreenAreaChange", function() heard = heard .. name act() end)
           end)");
    // On its first call, a disconnects itself and b and subscribes c. The events still to come
    // from the same move must reach none of them: a and b are gone, and c came too late.
    EXPECT_EQ(run(R"(start()
                     local first, second
                     first = hear("a", function()
                         first:disconnect() second:disconnect()
                         hear("c", function() end)
                     end)
                     second = hear("b", function() end)
                     tabs:addChild(window)
                     return heard)"),
              "a");
    // The first call puts the window into the tabs and so raises further events from inside the
    // handler. The second call disconnects, and what is left must not arrive, so a is heard twice.
    EXPECT_EQ(run(R"(start()
                     local own
                     own = hear("a", function()
                         if heard == "a" then tabs:addChild(window) else own:disconnect() end
                     end)
                     window:fireEvent("ScreenAreaChange", CEGUI.WindowEventArgs(window))
                     return heard)"),
              "aa");
}

TEST_F(Scripts, MayTakeAwayAWindowThatIsBeingPutIntoItsParent)
{
    // hasCome lets the act run once, since acting on the window can raise the same event again. A
    // window given a parent in before is put there ahead of the subscription, so that place() is
    // what sets the handler off.
    run(R"(parent = windows:createWindow("HorizontalLayoutContainer", "parent")
           other = windows:createWindow("DefaultWindow", "other")
           system:getGUISheet():addChild(parent) system:getGUISheet():addChild(other)
           function try(event, act, before, place)
               local window, hasCome = windows:createWindow("DefaultWindow"), false
               if before then before:addChild(window) end
               window:subscribeEvent(event, function()
                   if not hasCome then hasCome = true act(window) end
               end)
               place(window)
               assert(hasCome)
           end
           function add(window) parent:addChild(window) end
           function raise(window) window:setAlwaysOnTop(true) end)");
    for (const std::string action :
         {"windows:destroyWindow(window)", "parent:removeChild(window)", "other:addChild(window)",
          "window:moveToFront()", "window:setAlwaysOnTop(false)"}) {
        SCOPED_TRACE(action);
        const std::string act = "local function act(window) " + action + " end ";
        // Three ways lead into the event: a new window is added, one already in parent is set
        // always on top, and one moves over from other. A failed assert would come back as text.
        EXPECT_EQ(run((act + R"(for _, event in ipairs{"ParentSized", "ScreenAreaChange"} do
                                    try(event, act, nil, add)
                                    try(event, act, parent, raise)
                                end
                                try("ScreenAreaChange", act, other, add))")
                          .c_str()),
                  "");
        for (const char* name : {"parent", "other"}) {
            Window& window = *findWindow(name);
            // What is drawn must be the same windows as the children, in whatever order, so
            // neither a leftover nor a lost one goes unnoticed.
            EXPECT_THAT(internals::drawList(window), testing::UnorderedElementsAreArray(of(window).children()));
        }
        game.step();
    }
    run("windows:destroyWindow(parent)");
    game.step();
    EXPECT_EQ(run("for i = 1, other:getChildCount() do other:getChildAtIdx(i - 1):setWidth(CEGUI.UDim(0, 50)) end"),
              "");
}

TEST_F(Scripts, LearnWhyACallFailed)
{
    EXPECT_THAT(run("for i = 1, 2 do button:addChildWindow(windows:createWindow('DefaultWindow', 'twin')) end"),
                HasSubstr("twin"));
    takeLog();
}

TEST_F(Scripts, MayHaveALineEchoed)
{
    testing::internal::CaptureStdout();
    run("CEGUI.Logger:getSingleton():logEvent('low on wood', 0x10001)");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Qerro2d: low on wood\n");
    EXPECT_EQ(takeLog(), "low on wood\n");
}

TEST_F(Scripts, SeeWhatStandsInAButtonsPlace)
{
    ui().loadScheme("TaharezLook.scheme");
    // Bare takes over the combobox look but puts a DefaultWindow in the place of its button. The
    // look it inherits comes with the scheme, which is therefore loaded first.
    CEGUI::WidgetLookManager::getSingleton().parseLookNFeelSpecificationFromString(R"(<Falagard version="7">
        <WidgetLook name="Bare" inherits="TaharezLook/Combobox"><Child type="DefaultWindow" nameSuffix="__auto_button__">
            <Area><Dim type="Width"><AbsoluteDim value="9"/></Dim><Dim type="Height"><AbsoluteDim value="9"/></Dim></Area>
        </Child></WidgetLook></Falagard>)");
    CEGUI::WindowFactoryManager::getSingleton().addFalagardWindowMapping("Bare/Combobox", "CEGUI/Combobox", "Bare",
                                                                         "Falagard/Default");
    const std::pair<const char*, const char*> cases[] = {{"TaharezLook/Combobox", "CEGUI::PushButton"},
                                                         {"Bare/Combobox", "CEGUI::Window"}};
    for (const auto& [type, expected] : cases) {
        auto& box = static_cast<CEGUI::Combobox&>(add(type, {0, 300, 200, 500}));
        box.setName("box");
        box.showDropList();
        box.hideDropList();
        EXPECT_EQ(run("return tolua.type(CEGUI.toCombobox(windows:getWindow('box')):getPushButton())"), expected);
        destroy(box);
    }
}

TEST_F(Scripts, ReadAllFlagsInOneSpelling)
{
    EXPECT_EQ(run("button:setText('true') return button:getProperty('Visible') .. button:getProperty('Disabled') .. "
                  "button:getProperty('EnableSound') .. button:getProperty('Text')"),
              "TrueFalseTruetrue");
}

TEST_F(Scripts, MakeAFontAnewInAnotherSize)
{
    panel({400, 300, 900, 700}, "00000000").setName("sign");
    const auto heightAt = [&](int size) {
        // Destroying "Own" before it was ever made must not stop the script. In the Lua string,
        // the first two brackets open it and the third begins the colour tag; the red text is what
        // gets measured.
        run(("local fonts, sign = CEGUI.FontManager:getSingleton(), windows:getWindow('sign') fonts:destroy('Own') "
             "sign:setFont(fonts:createFreeTypeFont('Own', " +
             std::to_string(size) + ", false, 'simhei.ttf')) sign:setText([[[colour='FFFF0000']国]])")
                .c_str());
        return areaOf(kRed).getHeight();
    };
    const float height = heightAt(12);
    // Integer arithmetic gives 1584 / 72 = 22, with 3 pixels to spare either way.
    EXPECT_NEAR(height, 12 * 132 / 72, 3);
    EXPECT_NEAR(heightAt(24), 2 * height, 2);
    // Anything kept from size 24 under the same font name would show here.
    EXPECT_EQ(heightAt(12), height);
}

// Five parts, seven events and three modes make 105 runs. Mode 0 plays once and doesn't loop,
// while modes 1 and 2 loop or bounce and don't end, so Looped and Ended miss 3 runs per part: 105
// - 15 = 90. The two zeros say that no animation or instance is left.
TEST_F(Scripts, AnimationsMayEndInTheirOwnEvents)
{
    // Lua takes a plain function here, so the lambda captures nothing and asks gui::system(). Two
    // frames of 0.06 seconds outlast the animation's 0.1.
    lua_register(lua, "playFrame", [](lua_State*) {
        gui::system().injectTimePulse(0.06f);
        gui::system().renderGUI();
        return 0;
    });
    // The handler clears stage before it ends the part, so events raised by the ending find
    // nothing to do. A later call on the part has to fail with "is gone". Where the animation was
    // ended, a new one of the same name is made and started in the midst of the event.
    EXPECT_EQ(run(R"(
        local animations, sheet = CEGUI.AnimationManager:getSingleton(), system:getGUISheet()
        local function newStage(mode)
            local stage = { window = windows:createWindow("DefaultWindow"), animation = animations:createAnimation("fading") }
            sheet:addChild(stage.window)
            stage.animation:setDuration(0.1)
            stage.animation:setReplayMode(mode)
            stage.animation:defineAutoSubscription("TextChanged", "Start")
            for _ = 1, 2 do
                stage.affector = stage.animation:createAffector("Alpha", "float")
                stage.frame = stage.affector:createKeyFrame(0, "0")
                stage.affector:createKeyFrame(0.1, "1")
            end
            stage.instance = animations:instantiateAnimation("fading")
            stage.instance:setTargetWindow(stage.window)
            return stage
        end

        local ends = {
            window = function(stage) windows:destroyWindow(stage.window) end,
            animation = function() animations:destroyAnimation("fading") end,
            instance = function(stage) animations:destroyAnimationInstance(stage.instance) end,
            affector = function(stage) stage.animation:destroyAffector(stage.affector) end,
            frame = function(stage) stage.affector:destroyKeyFrame(stage.frame) end,
        }
        local count = 0
        for part, finish in pairs(ends) do
            for _, event in ipairs { "Started", "Stopped", "Paused", "Unpaused", "Looped", "Ended", "AlphaChanged" } do
                for mode = 0, 2 do
                    local stage = newStage(mode)
                    local name = (event == "AlphaChanged" and "" or "Animation") .. event
                    stage.window:subscribeEvent(name, function()
                        if not stage then return end
                        local ending = stage
                        stage = nil
                        finish(ending)
                        local answers, message = pcall(ending[part].getName or ending[part].getPosition or
                            ending[part].getTargetProperty, ending[part])
                        if answers or not message:find("is gone") then error(part .. " lives on after " .. name) end
                        if part == "window" and ending.instance:isRunning() then error("it runs on without it") end
                        if part == "animation" then newStage(mode).instance:start() end
                        count = count + 1
                    end)
                    local window, instance = stage.window, stage.instance
                    pcall(window.setText, window, "Start")
                    for _, method in ipairs { "pause", "unpause", "stop", "start" } do
                        pcall(instance[method], instance)
                        playFrame()
                    end
                    for _ = 1, 4 do playFrame() end
                    pcall(animations.destroyAnimation, animations, "fading")
                    pcall(windows.destroyWindow, windows, window)
                end
            end
        end
        return count .. " " .. animations:getNumAnimations() .. " " .. animations:getNumAnimationInstances())"),
              "90 0 0");
    // A handler's error goes to the log and not to the script, so failures raised in there are
    // noticed here.
    EXPECT_EQ(takeLog(), "");
}

} // namespace
} // namespace test
