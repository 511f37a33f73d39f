// What a script gets wrong where native code calls it ends neither the client nor the event, and is told once, with its
// place in the script.

#include "app/script/calls.h"
#include "app/script/protocol_handlers.h"
#include "game/npc/quests/task_manager.h"
#include "game/role/notify.h"
#include "game/ui/reminders/workshop.h"
#include "protocol/common.h"
#include "tests/game/fixture/in_world.h"

#include <lua.hpp>
#include <regex>

namespace {

using test::evaluate;

constexpr const char* kMistakes[] = {
    "error('text')",
    "error('without a place', 0)",
    "error()",
    "error({code = 1})",
    "assert(nil, nil)",
    "error(io.stdout)",
    "error(setmetatable({}, {__tostring = function() end}))",
    "error(setmetatable({}, {__tostring = error}))",
    "missing.field = 1",
    "coroutine.wrap(error)({})",
    "sheet:createChild('NoSuchType')",
    "windows:createWindow('NoSuchType')",
};

// Makes `window` and `playFor` public because the triggers in kPlaces are plain functions and
// captureless lambdas, which reach the client only through the reference they are given.
class Mistakes : public test::InWorld {
public:
    using GuiClient::window;
    using InWorld::playFor;

    // Finds the button by both ends of its name, since what lies between is not known here, and
    // takes only one that shows. The loop is left with the first tap, so the iterator is not used
    // after the tap may have changed the windows. Finding none is recorded as a failure without
    // ending the test.
    void tapInBox(const char* name)
    {
        for (auto all = CEGUI::WindowManager::getSingleton().getIterator(); !all.isAtEnd(); ++all)
            if (const std::string found = gui::toUtf8(all.getCurrentValue()->getName());
                found.starts_with("box") && found.ends_with(name) && shows(found))
                return tapOn(found);
        ADD_FAILURE() << "there is no " << name;
    }

protected:
    void SetUp() override
    {
        allowError("");
        enterWorld();
        // `fail` looks up the global `mistake` when it is called, so each round can exchange the
        // mistake while the handlers still name the same function. `wasCalled` is set before the
        // error is raised, which tells a handler that failed from one that was never reached. The
        // replaced showError only counts its calls.
        RunScriptString(R"(
            system, windows, sheet = CEGUI.System:getSingleton(), CEGUI.WindowManager:getSingleton(),
                CEGUI.System:getSingleton():getGUISheet()
            animations, boxes, quests = CEGUI.AnimationManager:getSingleton(), GetMessageManager(), GetTaskManager()
            handlers = ZVOR.CProtocolLuaFunManager:GetInstance()
            function newWindow()
                window = windows:createWindow("DefaultWindow", "probe")
                sheet:addChild(window)
                return window
            end
            function fail(...) wasCalled = true return mistake(...) end
            function later() wasLater = true end
            WorkshopLabel = { RegistFunctionForCpp = function() end }
            function LuaErrorDialog.showError() shown = shown + 1 end)");
    }
};

/// A way in which native code comes to call a script. `fail` makes the mistake; `later` is a handler of the same event,
/// which mustn't suffer by it.
struct Place {
    // Lua that registers `fail`, and `later` where the event takes several handlers. It is
    // appended right behind the loadstring call, so it mustn't begin with a parenthesis, which Lua
    // would read as another call. The tests also search this text for "later" and for the names of
    // the functions it calls.
    const char* setUp;
    // Runs after setUp and does what makes native code call the handler. Whatever it writes to the
    // log is what gets checked.
    void (*comeAbout)(Mistakes& test);
};

void fireEvent(Mistakes&)
{
    gui::WindowEventArgs args(gui::findWindow("probe"));
    args.window->fireEvent("Own", args);
}

// The button's name is a template argument so that each instance is a plain function that fits
// Place::comeAbout.
template <const char* Button>
void tap(Mistakes& test)
{
    test.tapInBox(Button);
}

// Fires the recognizer's own event directly, with no touches played, so the outcome doesn't hang
// on how a gesture is recognized.
template <gui::Gesture::GestureRecognizerType Type>
void gesture(Mistakes& test)
{
    auto& recognizer = gui::of(test.window("probe")).gestures().recognizer(Type);
    gui::GestureEventArgs args(&recognizer);
    recognizer.fireEvent(recognizer.EventGestureRecognized, args);
}

void passTime(Mistakes& test)
{
    test.playFor(100);
}

// Named arrays, because a string literal cannot be a template argument and `tap` needs one.
constexpr char kOk[] = "OK", kCancel[] = "Cancel";
constexpr int kQuest = 200002;

// Each row is combined with each mistake. A row that binds something lasting needs its undoing in
// kTearDown, or the next round starts with it still in place.
const Place kPlaces[] = {
    {"", [](Mistakes&) { CallScriptFunction("fail"); }},
    {"", [](Mistakes&) { RunScriptString("fail()"); }},
    {"", [](Mistakes&) { RunScriptString("system:executeScriptString('fail()')"); }},
    {"", [](Mistakes&) { RunScriptString("system:executeScriptGlobal('fail')"); }},

    {"newWindow():subscribeEvent('Own', fail) window:subscribeEvent('Own', later)", fireEvent},
    {"newWindow():subscribeEvent('Own', 'fail') window:subscribeEvent('Own', 'later')", fireEvent},
    {"newWindow():subscribeEvent('Own', fail, {}, print) window:subscribeEvent('Own', later)", fireEvent},
    {"newWindow():subscribeEvent('Own', fail, {}, error) window:subscribeEvent('Own', later)", fireEvent},
    {"newWindow():addChild(windows:loadLayoutFromString([[<GUILayout version='4'><Window type='DefaultWindow'>"
     "<Event name='Shown' function='fail'/><Event name='Shown' function='later'/></Window></GUILayout>]]))",
     [](Mistakes& test) {
         // Hidden first, because the layout's handlers wait for Shown and the window has to go
         // from hidden to visible to fire it.
         test.window("probe").getChildAtIdx(0)->hide();
         test.window("probe").getChildAtIdx(0)->show();
     }},
    {"newWindow():subscriberEventLongPress(fail) window:subscriberEventLongPress(later)",
     gesture<gui::Gesture::GestureRecognizerType::LongPress>},
    {"newWindow():subscriberEventDrag(fail) window:subscriberEventDrag(later)",
     gesture<gui::Gesture::GestureRecognizerType::Pan>},
    {"newWindow():subscribeEvent('AnimationStarted', fail) window:subscribeEvent('AnimationStarted', later) "
     "instance = animations:instantiateAnimation(animations:createAnimation('probe')) instance:setTargetWindow(window)",
     [](Mistakes&) { RunScriptString("instance:start()"); }},

    {"boxes:AddMessageBox('Duel', 'Will you?', fail, nil, nil, nil)", tap<kOk>},
    {"boxes:AddMessageBox('Duel', 'Will you?', nil, nil, 'fail', {})", tap<kCancel>},
    {"boxes:AddMessageBox('Duel', 'Will you?', nil, nil, fail, nil, eMessageNormal, 1)", passTime},
    {"boxes:AddConfirmBox(eConfirmExitGame, 'Really?', 'fail', nil, nil, nil)", tap<kOk>},

    {"GetGameApplication():RegisterTickerHandler(fail)", passTime},
    {"handlers:RegisterProtocolScriptHandler(0xC0007, fail)",
     [](Mistakes&) { ZVOR::CProtocolLuaFunManager::GetInstance()->ProtocolScriptProcess(kestal::gsp::SGameTime()); }},
    {"handlers:RegisterLuaProtocolHandler(fail)",
     [](Mistakes&) {
         ZVOR::CProtocolLuaFunManager::GetInstance()->LuaProtocolProcess({77, {}});
     }},
    {"events = {quests.EventUpdateLastQuest:InsertScriptFunctor(fail), "
     "quests.EventUpdateLastQuest:InsertScriptFunctor(later)}",
     [](Mistakes&) { GetTaskManager()->EventUpdateLastQuest(kQuest); }},
    {"notified = GetRoleItemManager():InsertLuaItemNumChangeNotify(fail)",
     [](Mistakes&) {
         kestal::notifySet<CItemNumChangeNotify>().FireNotify(&CItemNumChangeNotify::OnItemNumChangeNotify, {});
     }},
    {"listener = LuaTaskTraceStateChangeNotify(fail)",
     [](Mistakes&) { GetTaskManager()->FireTaskTraceStateChange(kQuest); }},
    {"quests:RegisterLuaTaskDlgFunction(fail, 'CTaskDialog.RemoveAcceptableQuest')",
     [](Mistakes&) {
         GetTaskManager()->AddAcceptableQuest({kQuest});
         GetTaskManager()->RemoveAcceptQuest(kQuest);
     }},
    {"CWorkshopManager:NewInstance():AddLuaFunction('probe', fail)",
     [](Mistakes&) { (*CWorkshopManager::GetInstance()->GetLuaFunctionHandler("probe"))(); }},
    {"CReadTimeProgressBarDlg:GetSingletonDialogAndShowIt():StartWithLuaCallback('Cooking', 0, fail)", passTime},
    {"newWindow():getGeometryBuffer():setRenderEffect(LuaQZRenderEffect(7, fail))", passTime},
    {"GetGameUIManager():AddUIEffect(newWindow(), 'animation/ui/chat_flash', false):AddNotify(LuaEffectNotify(fail))",
     [](Mistakes& test) { test.playFor(2000); }},
};

// Runs after each round for all rows alike, hence the guards: a global that the row didn't set is
// nil and is passed over. The assignment with a single nil clears all five names, so that no later
// round destroys the same window or listener twice. The window goes so that the name "probe" is
// free again.
constexpr char kTearDown[] = R"(
    if window then windows:destroyWindow(window) end
    if instance then animations:destroyAnimation("probe") end
    if listener then listener:delete() end
    if notified then GetRoleItemManager():RemoveLuaItemNumChangeNotify(notified) end
    for _, event in ipairs(events or {}) do quests.EventUpdateLastQuest:RemoveScriptFunctor(event) end
    window, instance, listener, notified, events = nil
    GetGameApplication():RegisterTickerHandler(0)
    boxes:CloseCurrentShowMessageBox()
    boxes:CloseConfirmBox(eConfirmExitGame))";

TEST_F(Mistakes, EndNothingAndAreToldOnceWithTheirPlace)
{
    lua_State* state = GetScriptEngine()->getLuaState();
    int number = 0;
    for (const Place& place : kPlaces) {
        for (const char* mistake : kMistakes) {
            // A new file name for each round ties a report to its own mistake: with twelve
            // mistakes, the second place begins at mistake13.lua. The ending keeps mistake1.lua
            // from being found within mistake11.lua.
            const std::string file = "mistake" + std::to_string(++number) + ".lua";
            SCOPED_TRACE(std::string(place.setUp) + "\n" + mistake);
            // The '@' tells Lua that the chunk's name is a file name, so places read like
            // "mistake1.lua:1:". The long brackets let the mistakes contain quotes.
            RunScriptString("wasCalled, wasLater, shown, mistake = false, false, 0, loadstring([[" +
                            std::string(mistake) + "]], '@" + file + "') " + place.setUp);
            // Taken after the setup and read before the teardown, so only what the trigger itself
            // logs is judged.
            const size_t before = log().size();
            const int top = lua_gettop(state);
            place.comeAbout(*this);
            const std::string told = log().substr(before);
            EXPECT_EQ(lua_gettop(state), top);
            // Cleans up ahead of the checks, because the ASSERT below leaves the test at once and
            // would otherwise leave the handlers in place.
            RunScriptString(kTearDown);

            EXPECT_EQ(evaluate("wasCalled"), "true");
            // The expectation comes from the row itself: where setUp never names `later`, as in
            // the rows with an empty one, it must stay false.
            EXPECT_EQ(evaluate("wasLater"),
                      std::string(place.setUp).find("later") == std::string::npos ? "false" : "true");
            const std::string_view report = "[LUA ERROR]";
            const size_t first = told.find(report);
            // Has to end the test here: with npos, first + 1 would wrap round to 0 and the search
            // for a second report would mean nothing.
            ASSERT_NE(first, told.npos);
            EXPECT_EQ(told.find(report, first + 1), told.npos) << told;
            EXPECT_THAT(told, testing::HasSubstr(file + ":1"));
            EXPECT_THAT(guiLog(), testing::Not(testing::HasSubstr(file)));
        }
    }
}

TEST_F(Mistakes, AtTheEndOfADialogLeaveItOpen)
{
    // The original onCreate runs to its end before the error is raised, so the dialog is complete
    // by then and can be expected to show.
    RunScriptString(R"(
        shown = 0
        local create = FriendsDialog.onCreate
        function FriendsDialog:onCreate() create(self) error("a late slip") end)");
    const size_t before = log().size();
    tapOn("Hud/friends/button");
    EXPECT_TRUE(shows("FriendsDialog"));
    // The message comes first and the traceback after it, on later lines, with onCreate among its
    // entries.
    EXPECT_THAT(log().substr(before), testing::ContainsRegex("a late slip.*\n.*traceback(.*\n)+.*onCreate"));
    EXPECT_EQ(evaluate("shown"), "1");
}

/// Whatever else takes a script's function must get a place above, and may only call it through the one door.
TEST(MistakePlaces, AreAllThereAre)
{
    std::string places;
    for (const Place& place : kPlaces)
        places += place.setUp;
    // Captures the name in front of a parameter list that holds one of the two types: "Foo(int a,
    // LUA_FUNCTION b)" yields "Foo", and "Foo(" must then occur in some setUp. Excluding
    // parentheses keeps the match within a single list.
    const std::regex taker(R"((\w+)\([^()]*\bLUA_(FUNCTION|HANDLER)\b)");
    int takers = 0;
    for (const char* folder : {"app", "base", "engine", "game", "gui", "host", "script", "ui"}) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(test::sourceFolder() / folder)) {
            if (!entry.is_regular_file() || entry.path().filename() == "calls.cpp")
                continue;
            const std::string text = test::readFile(entry.path());
            // Looked for in files of every kind, ahead of the filter for .pkg below, so a direct
            // call is found in sources and headers as well.
            for (const char* ownDoor : {"lua_pcall(state", "lua_pcall(m_", "LuaFunctor"})
                EXPECT_EQ(text.find(ownDoor), text.npos) << entry.path();
            if (entry.path().extension() != ".pkg")
                continue;
            for (std::sregex_iterator found(text.begin(), text.end(), taker), end; found != end; ++found, ++takers)
                EXPECT_THAT(places, testing::HasSubstr((*found)[1].str() + "(")) << entry.path();
        }
    }
    // Keeps the test from passing on nothing, should the folders or the pattern cease to match.
    EXPECT_GT(takers, 10);
}

} // namespace
