/*
 * Runs a started client with a few script functions of its own and checks what crosses between C++
 * and Lua: arguments and results, errors, object lifetimes, protocol messages and calls to the
 * Java host. Most tests send values in through the engine or run a piece of script, which leaves
 * its findings in Lua globals, and then read these back as text with `evaluate`. The globals
 * `shown` and `noted` are shared by the checks within a test, so a later call overwrites or
 * extends what an earlier one left.
 */
#include "app/script/calls.h"
#include "app/script/protocol_handlers.h"
#include "base/events.h"
#include "protocol/common.h"
#include "script/binding_support.h"
#include "tests/client/client_fixture.h"
#include "tests/support/captured_log.h"

#include <arpa/inet.h>
#include <gmock/gmock.h>

namespace {

using namespace testing;
using namespace std::string_literals;
using test::evaluate;

int occurrences(const std::string& text, std::string_view part)
{
    int count = 0;
    for (size_t at = text.find(part); at != text.npos; at = text.find(part, at + 1))
        ++count;
    return count;
}

struct Scripts : Test {
    Scripts()
    {
        // The recorder takes the place of the error dialog, so the length of `shown` tells how
        // many errors a player would have seen. `note` keeps its latest arguments in `noted` and
        // returns their number.
        client.extendMainScript(R"(
            shown = {}
            function LuaErrorDialog.showError(text) shown[#shown + 1] = text end
            Probe = { Inner = {} }
            function Probe.Inner.note(...) noted = { ... } return select("#", ...) end)");
        client.start();
    }

    ScriptEngine& engine() const { return *GetScriptEngine(); }
    lua_State* state() const { return engine().getLuaState(); }

    // Compiles and runs "return ..." to turn an expression into a value, so an anonymous function
    // serves as well as a name. `luaL_ref` pops that value and returns its number in the registry,
    // which is what the engine takes as a handler; the stack ends as it began.
    int handlerOf(const std::string& function) const
    {
        luaL_loadstring(state(), ("return " + function).c_str());
        lua_call(state(), 0, 1);
        return luaL_ref(state(), LUA_REGISTRYINDEX);
    }

    test::ClientFixture client;
};

TEST_F(Scripts, OneLuaJitRunsTheGameAndTheGuiBindings)
{
    EXPECT_EQ(evaluate("type(jit), type(CEGUI.Window.toSlider), GetGameApplication():getTimeoutCount()"),
              "table, function, 30");
    EXPECT_EQ(client.log(), "");
}

TEST_F(Scripts, ArgumentsAndResultsCross)
{
    // The result is what the script returned, here the count of six arguments. The last one,
    // 1099511627776, lies below 2^53, so a Lua number holds it exactly.
    EXPECT_EQ(CallScriptFunction("Probe.Inner.note", 7, 0.5, true, "é", std::wstring(L"龙😀"), int64_t{1} << 40), 6);
    EXPECT_EQ(evaluate("unpack(noted)"), "7, 0.5, true, é, 龙😀, 1099511627776");

    // The points arrive as one flat table, x and y in turn, after the number that was passed
    // along.
    const ScriptTouch touches[] = {{1, 2}, {3, 4}};
    engine().executeTouchesEvent(handlerOf("Probe.Inner.note"), 9, touches);
    EXPECT_EQ(evaluate("noted[1], unpack(noted[2])"), "9, 1, 2, 3, 4");

    // Results become an int: booleans give 1 or 0, and a fraction is cut towards zero, so -3.9
    // gives -3. A string is not converted, even if it looks like a number, and no result at all
    // counts as 0.
    const std::pair<const char*, int> results[] = {{"true", 1}, {"false", 0}, {"-3.9", -3}, {"'7'", 0}, {"", 0}};
    for (const auto& [value, expected] : results)
        EXPECT_EQ(RunScriptString(std::string("return ") + value), expected) << value;
}

TEST_F(Scripts, EveryFailureIsLoggedAndSurvived)
{
    lua_register(state(), "throwKnown", [](lua_State*) -> int { throw std::runtime_error("no such item"); });
    lua_register(state(), "throwUnknown", [](lua_State*) -> int { throw 42; });
    // A Lua error raised inside `base::survive` has to pass through it: the case below expects it
    // to be logged and shown like an error of the script itself.
    lua_register(state(), "failWithin", [](lua_State* state) {
        inet_ntoa({~0u}); // what it leaves in the thread's memory was once taken for a part of the exception
        return base::survive([=] { return luaL_error(state, "broken within"); });
    });
    // Together with `bounce` this makes C++ and Lua call each other without end, so the nesting
    // has to be stopped by the engine, with a message of its own.
    lua_register(state(), "callBack", [](lua_State*) { return CallScriptFunction("bounce"); });
    RunScriptString(R"(
        function bounce() callBack() end
        function fail() error("broken") end
        function failOddly() error({}) end
        function recurse() return 1 + recurse() end
        Strict = setmetatable({}, { __index = function(_, key) error("undeclared " .. key) end }))");

    // `shown` separates two kinds of failure. Errors raised in Lua, syntax errors and endless
    // nesting also go to the dialog, while C++ exceptions and names or references that lead to no
    // function are just logged.
    const struct {
        std::function<int()> call;
        const char* logged;
        bool shown;
    } cases[] = {
        {[] { return CallScriptFunction("fail", 1, 2); }, "broken\nstack traceback:", true},
        {[] { return RunScriptString("failWithin()"); }, "broken within", true},
        {[] { return CallScriptFunction("failOddly"); }, "error value of type table", true},
        {[] { return CallScriptFunction("recurse"); }, "stack overflow", true},
        {[] { return CallScriptFunction("bounce"); }, "does a handler cause its own event?", true},
        {[] { return CallScriptFunction("Strict.name", 1); }, "undeclared name", true},
        {[] { return RunScriptString("return +"); }, "unexpected symbol", true},
        {[] { return CallScriptFunction("throwKnown"); }, "lua_pcall(0) catch C++ exception: no such item", false},
        {[] { return CallScriptFunction("throwUnknown"); }, "lua_pcall(0) catch C++ unknown exception.", false},
        {[] { return CallScriptFunction("No.such.name", 1); }, "name No.such.name does not represent", false},
        {[] { return CallScriptHandler(98765, 1); }, "function refid '98765' does not reference", false},
    };
    // One value stays on the stack as if a call were under way. A failing call must neither remove
    // it nor leave anything above it, hence the expected height of 1 after each case.
    lua_pushliteral(state(), "an outer call's argument");
    for (const auto& [call, logged, shown] : cases) {
        SCOPED_TRACE(logged);
        // Emptied for each case, since the check below counts its entries.
        RunScriptString("shown = {}");
        EXPECT_EQ(call(), 0);
        EXPECT_THAT(client.log(), HasSubstr(logged));
        EXPECT_EQ(evaluate("#shown"), shown ? "1" : "0");
        EXPECT_EQ(lua_gettop(state()), 1);
    }
}

TEST_F(Scripts, AFailingErrorDialogIsNotAskedAgain)
{
    RunScriptString("function LuaErrorDialog.showError() error('dialog too') end error('first')");
    // One entry is for 'first' and one for the dialog's own error. Handing the second to the
    // dialog as well would fail again, and so on without end.
    EXPECT_EQ(occurrences(client.log(), "[LUA ERROR]"), 2);
}

TEST_F(Scripts, RequireReadsThePackages)
{
    // The name 'Ui.Dialog' is looked up in lower case with the dot as a folder, yet the package
    // receives the name as it was written.
    client.storage.write("/video/ui/dialog.lua", "return 'loaded ' .. ...");
    client.storage.write("/video/empty.lua", "");
    client.storage.write("/video/broken.lua", "return +");

    EXPECT_EQ(evaluate("require 'Ui.Dialog'"), "loaded Ui.Dialog");
    // An empty package counts as one that can't be read. It leaves nothing in `shown`, which
    // begins with the syntax error of the broken one.
    EXPECT_THAT(evaluate("require 'empty'"), HasSubstr("can not get file data of empty.lua"));
    EXPECT_THAT(evaluate("require 'broken'"), StartsWith("error: "));
    EXPECT_THAT(evaluate("unpack(shown)"), StartsWith("\\[string \"broken.lua\"]:1:"));
}

TEST_F(Scripts, AnEventCallsAndReleasesItsHandlers)
{
    auto event = std::make_unique<CEvent<int>>();
    CallScriptFunction("Probe.Inner.note", ScriptObject{event.get(), "CEvent<int>"});
    // `held` refers to its function weakly, so from here on the event alone keeps the handler
    // alive through the collection. Once the event is destroyed, the next collection clears the
    // entry.
    RunScriptString(R"(
        held = setmetatable({ function(value) heard = value return noted end }, { __mode = "v" })
        noted[1]:InsertScriptFunctor(held[1])
        collectgarbage())");
    (*event)(5);
    EXPECT_EQ(evaluate("heard"), "5");

    event.reset();
    EXPECT_EQ(evaluate("collectgarbage(), held[1]"), "0, nil");
}

TEST_F(Scripts, ARemovedObjectIsAnErrorAndNoCrash)
{
    GNET::Octets bytes("abc");
    const int id = engine().referenceObject({&bytes, "GNET::Octets"});
    CallScriptFunction("Probe.Inner.note", ScriptObject{&bytes, "GNET::Octets"});
    EXPECT_EQ(evaluate("noted[1]:size()"), "3");
    // The object itself still exists; what ends is the script's access to it. Handing over the
    // same address again gives the script a usable object.
    engine().removeObjectByID(id);
    EXPECT_THAT(evaluate("noted[1]:size()"), HasSubstr("is gone"));

    CallScriptFunction("Probe.Inner.note", ScriptObject{&bytes, "GNET::Octets"});
    EXPECT_EQ(evaluate("noted[1]:size()"), "3");
}

TEST_F(Scripts, MessageHandlersDecideWhatIsProcessedNatively)
{
    auto& handlers = *ZVOR::CProtocolLuaFunManager::GetInstance();
    const kestal::gsp::SGameTime message;
    // Each call registers a new handler for the same type in place of the last one. The answer 1
    // leaves the message to native code and 0 keeps it from there. A returned number 0 counts as a
    // refusal, although Lua itself takes it for true, and so does an error; without a handler the
    // answer is 1.
    const auto answerWith = [&](const std::string& body) {
        RunScriptString("ZVOR.CProtocolLuaFunManager:GetInstance():RegisterProtocolScriptHandler(0xC0007, "
                        "function(message) " +
                        body + " end)");
        return handlers.ProtocolScriptProcess(message);
    };
    EXPECT_EQ(answerWith("return message:getType() == 0xC0007"), 1);
    EXPECT_EQ(answerWith("return 0"), 0);
    EXPECT_EQ(answerWith("error('failed')"), 0);
    handlers.UnRegisterProtocolScriptHandler(message.getType());
    EXPECT_EQ(handlers.ProtocolScriptProcess(message), 1);
}

TEST_F(Scripts, AMessageKeptBeyondItsHandlerIsAnErrorAndNoCrash)
{
    const int handler = handlerOf("function(message) kept = tolua.cast(message, 'const kestal::gsp::SRoleList') end");
    // The message is destroyed at the end of this statement, while the global `kept` still refers
    // to it.
    engine().executeProtocolHandler(handler, *std::make_unique<kestal::gsp::SRoleList>());
    EXPECT_THAT(evaluate("kept.gacdon"), HasSubstr("is gone"));
}

TEST_F(Scripts, ScriptsDecodeMessagesWithoutAClass)
{
    RunScriptString(R"(ZVOR.CProtocolLuaFunManager:GetInstance():RegisterLuaProtocolHandler(function(message)
        local stream = GNET.OctetsStream(message.data)
        noted = { message.type, stream:unmarshal_short(), stream:uncompact_uint32(), stream:unmarshal_wstring() }
        noted[5] = pcall(stream.unmarshal_int32, stream)
    end))");
    // The bytes are read in order: fffe is the short -2 with its high byte first, 8080 a two-byte
    // compact number whose top bit marks its length, leaving 128, and 02 the length in bytes of
    // the text 999f, one UTF-16 unit with its low byte first. Nothing is left for the last read,
    // so it raises an error and `pcall` gives false.
    const GNET::Octets payload(test::fromHex("fffe 8080 02 999f"));
    ZVOR::CProtocolLuaFunManager::GetInstance()->LuaProtocolProcess({77, payload});
    EXPECT_EQ(evaluate("unpack(noted)"), "77, -2, 128, 龙, false");
}

TEST_F(Scripts, TheJavaBridgeCallsTheHost)
{
    client.host.answer("price", 2.5f);
    EXPECT_EQ(evaluate("JavaBridge.callStaticMethod('Shop', 'price', {'sw\\0rd', 2}, '(Ljava/lang/String;I)F')"),
              "true, 2.5");
    // The zero character within the text must not end it, on the way to the host or back: the
    // answer below is '1', zero and '2', three characters long. The suffix `s` keeps the expected
    // text whole as well.
    EXPECT_THAT(client.host.calls("price"), ElementsAre("price(sw\0rd, 2)"s));
    client.host.answer("getOSVersion", "1\0002"s);
    EXPECT_EQ(evaluate("#CDeviceInfo:GetOSVersion()"), "3");
    EXPECT_EQ(evaluate("JavaBridge.callStaticMethod('Shop', 'missing')"), "false, nil");
    // A signature with an array raises an error, unlike a method the host doesn't know, which
    // gives false and nil.
    EXPECT_THAT(evaluate("JavaBridge.callStaticMethod('Shop', 'price', {1}, '([I)V')"), HasSubstr("unsupported"));
}

} // namespace
