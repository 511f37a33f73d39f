/*
 * Drives the message, record and table bindings from Lua as game scripts do. The fixture opens the
 * bindings, adds a few Lua helpers, and `run` turns what a script returns, or its error, into one
 * string to compare. Messages are checked through their marshalled bytes in hex, other objects
 * through their fields and methods. Tests that need tables mount files of their own and must undo
 * that, since tables and file system outlive the fixture.
 */
#include "app/bindings/catalogue_bindings.h"

#include "app/script/script_engine.h"
#include "config/framework/manager.h"
#include "pfs/env.h"
#include "protocol/common.h"
#include "script/binding_support.h"
#include "tests/support/captured_log.h"
#include "tests/support/files.h"

#include <gmock/gmock.h>

void openShellBindings(lua_State* state);

namespace {

// `hex` marshals a value into a fresh stream and reads it back byte by byte, so expected strings
// show the exact wire format.
constexpr char kHelpers[] = R"(
    gsp = kestal.gsp
    function hex(value)
        local stream, bytes = GNET.OctetsStream(), {}
        value:marshal(stream)
        while not stream:eos() do bytes[#bytes + 1] = ("%02x"):format(stream:unmarshal_uchar()) end
        return table.concat(bytes)
    end
)";

class CatalogueBindings : public testing::Test {
protected:
    CatalogueBindings()
    {
        m_engine->openBindings(openShellBindings);
        m_engine->openBindings(openCatalogueBindings);
        // Comes last because the helpers look up `kestal.gsp` at once.
        run(kHelpers);
    }

    /// What the script returns, joined by blanks, or its error.
    std::string run(const std::string& script)
    {
        // The script becomes the body of a function whose results fill a table. The opening stays
        // on the script's first line, so line numbers in messages count from the script itself.
        // `ipairs` stops at the first nil, which is why scripts return `x == nil` instead of a
        // nil.
        const std::string joined = "local r = {(function() " + script + " end)()}" +
                                   " for i, v in ipairs(r) do r[i] = tostring(v) end return table.concat(r, ' ')";
        lua_State* state = m_engine->getLuaState();
        const bool failed = luaL_dostring(state, joined.c_str());
        // Copied before the pop, after which Lua may free the text.
        const std::string result = lua_tostring(state, -1);
        lua_pop(state, 1);
        return failed ? "error: " + result : result;
    }

    std::unique_ptr<ScriptEngine> m_engine = ScriptEngine::engine();
};

TEST_F(CatalogueBindings, AScriptBuildsAMessageAndMarshalsIt)
{
    // Numbers go high byte first: 5, then PET as 1, then 2^40 in eight bytes as 0000010000000000,
    // then 1.
    EXPECT_EQ(run("return hex(gsp.item.CUseItem(5, gsp.item.IDType.PET, 2^40, 1))"),
              "0000000500000001000001000000000000000001");
    // In the result 02 is the text's length in bytes and 714e is U+4E71, low byte first. The final
    // 7 shows that `showinfos[0]` reaches the stored element and not a copy.
    EXPECT_EQ(run(R"(local chat = gsp.msg.CSendChatMsg()
                     chat.msgtype, chat.msg = 11, "乱"
                     chat.showinfos:push_back(gsp.msg.ShowInfo(gsp.msg.ShowInfo.SHOW_PET, 0, 0, 0, 0))
                     chat.showinfos[0].thisid = 7
                     return hex(chat))"),
              "0000000b02714e000100000002" + std::string(40, '0') + "00000007");
    EXPECT_EQ(run(R"(local keys = std.vector_int_()
                     keys:push_back(3)
                     return hex(gsp.xiake.CUpgradeSkill(1, 2, keys)))"),
              "00000001000000020100000003");
    // A field whose record belongs to another module.
    EXPECT_EQ(run(R"(local added = gsp.item.SAddItem()
                     added.data:push_back(gsp.Item(9, 0, 1, 0, 1, 0, 1, 0))
                     return added.data[0].id, gsp.item.SGetBagInfo(1, gsp.Bag()).baginfo.items:size())"),
              "9 0");
}

TEST_F(CatalogueBindings, AScriptUnmarshalsClonesAndCompares)
{
    // Changing the clone to 2 leaves the original at 1, so the original sorts first. The
    // collection in between must not take objects that the script still holds.
    EXPECT_EQ(run(R"(local Status, stream = gsp.skill.awake.SAwakeStatus, GNET.OctetsStream()
                     Status(7, 1):marshal(stream)
                     local read = Status()
                     read:unmarshal(stream)
                     local clone = read:Clone()
                     clone.awakestate = 2
                     collectgarbage()
                     return read.roleid, read < clone, clone < read, clone:getType(), Status.PROTOCOL_TYPE)"),
              "7 true false 800486 800486");
}

TEST_F(CatalogueBindings, AHandlerReadsAReceivedMessage)
{
    // Pushed by address, so it has to outlive the script that reads it.
    kestal::gsp::SRoleList list;
    list.roles.resize(2);
    list.roles.back().rolename = L"乱";
    list.roles.back().components = {{3, 30}, {-1, 10}};
    // Pushed as its constant base class, as a handler gets it; the script casts it to the real
    // message.
    m_engine->push(ScriptObject{&list, "const aio::Protocol"});
    lua_setglobal(m_engine->getLuaState(), "received");

    // Lists count from 0, a map answers nil for a key it lacks, and its keys come in ascending
    // order.
    EXPECT_EQ(run(R"(local roles = tolua.cast(received, "kestal::gsp::SRoleList").roles
                     local look = roles[1].components
                     return roles:size(), roles[1].rolename, look[3], look[4] == nil, unpack(look:keys()))"),
              "2 乱 30 true -1 3");
}

TEST_F(CatalogueBindings, MisuseIsAScriptError)
{
    EXPECT_EQ(run("return gsp.CEnterWorld():_validator_(), gsp.CEnterWorld(1, 0):_validator_()"), "false true");
    // Wrong arguments, exceptions from native code and bad indices all have to arrive as Lua
    // errors with a telling text. In the last case a list inside a table's row refuses to be
    // cleared, although scripts may read it.
    const std::pair<const char*, const char*> cases[] = {
        {"hex(gsp.CEnterWorld())", "error: "},
        {"gsp.CEnterWorld(1, 'x')", "argument #3 is 'string'; 'number' expected"},
        {"gsp.CEnterWorld():unmarshal(GNET.OctetsStream())", "marshal::pop_byte"},
        {"return std.vector_int_()[0]", "index out of range"},
        {"std.vector_int_()[-1] = 1", "index out of range"},
        {"std.vector_int_():push_back('many')", "number expected"},
        {"gsp.Bag().items:push_back(gsp.Petskill())", "kestal::gsp::Item expected"},
        {"gsp.Bag().items:push_back(nil)", "kestal::gsp::Item expected"},
        {"gsp.task.GetCjiepingTableInstance():getRecorder(1).time:clear()", "std::vector<double> expected"},
    };
    for (const auto& [script, error] : cases)
        EXPECT_THAT(run(script), testing::HasSubstr(error)) << script;
}

// On ARM an error jumps over the native calls, and LuaJIT catches no exception itself.
TEST_F(CatalogueBindings, NoKindOfFailureWearsTheScriptsOut)
{
    lua_State* state = m_engine->getLuaState();
    // Throws an int, which a handler for `std::exception` alone would miss.
    lua_register(state, "throwUnknown", [](lua_State*) -> int { throw 42; });
    const std::pair<std::string, const char*> cases[] = {
        {"throwUnknown()", "C++ exception"},
        {"std.vector_int_():push_back()", "number expected"},
    };
    for (const auto& [failure, error] : cases) {
        EXPECT_THAT(run(failure), testing::HasSubstr(error));
        // Whatever a failure left behind would add up over 250 rounds within one script; the
        // vector made afterwards shows that the state still works.
        EXPECT_EQ(run("for i = 1, 250 do pcall(function() " + failure + " end) end return std.vector_int_():size()"),
                  "0");
    }
}

TEST_F(CatalogueBindings, NumbersOutgrowLuaIntegerAndWrapAround)
{
    // The expiry needs more than 32 bits and is kept whole. 0xFFFF0000 is 4294901760, which in a
    // signed 32-bit field becomes 4294901760 - 2^32 = -65536.
    EXPECT_EQ(run(R"(local pet, item = gsp.Pet(), gsp.Item()
                     pet.skillexpires[1], item.id = 1700000000000, 0xFFFF0000
                     return pet.skillexpires[1], item.id)"),
              "1700000000000 -65536");
}

TEST_F(CatalogueBindings, ConstantsCannotBeChanged)
{
    // Tried through a class, an object and a message type; the values read afterwards must be
    // unchanged.
    for (const char* script : {"gsp.attr.AttrType.LEVEL = 1", "gsp.Item().BIND = 2", "gsp.SRoleList.PROTOCOL_TYPE = 3"})
        EXPECT_THAT(run(script), testing::HasSubstr("is a constant")) << script;
    EXPECT_EQ(run("return gsp.attr.AttrType.LEVEL, gsp.Item().BIND, gsp.SRoleList.PROTOCOL_TYPE"), "490 1 786434");
}

TEST_F(CatalogueBindings, AFieldThatScriptsOnlyReadStaysTrue)
{
    const test::CapturedLog log;
    // No table is loaded, so the row is the default one with id -1. Writing `id` raises no error
    // but changes nothing and is logged with the script's line, 3, while a name the row lacks can
    // be set freely.
    EXPECT_EQ(run(R"(local row = gsp.pet.GetCPetDouzhuanRateTableInstance():getRecorder(1)
                     for _ = 1, 3 do
                         row.id = 7
                     end
                     row.note = "own"
                     return row.id, row.note)"),
              "-1 own");
    EXPECT_THAT(log.text(), testing::MatchesRegex(".*\\]:3: 'id' of .*CPetDouzhuanRate can only be read\n"));
}

TEST_F(CatalogueBindings, AMapMayHaveTextsForKeys)
{
    // The number 5 finds the entry stored under the text "5". An entry named "size" does not hide
    // the method, so `map:size()` still counts three.
    EXPECT_EQ(run(R"(local map = std.map_std__wstring_std__wstring_()
                     map["anger"], map["5"], map.size = "cry", "five", "large"
                     return map["anger"], map[5], map["joy"] == nil, map:size(), unpack(map:keys()))"),
              "cry five true 3 5 anger size");
}

TEST_F(CatalogueBindings, AScriptReadsTables)
{
    const test::TemporaryFolder folder;
    // Row 4 stands before row 2, yet the ids come out ascending.
    test::writeFile(folder / "kestal.gsp.pet.cpetdouzhuanrate.xml",
                    R"(<data><row id="4" colour="紫" two="0.5"/><row id="2" colour="green"/></data>)");
    test::writeFile(folder / "kestal.gsp.task.cjieping.xml",
                    R"(<data><row id="1"><time><double>1.5</double><double>2</double></time></row></data>)");
    // Has to precede the initialisation, which is told to read from this mount point.
    ASSERT_TRUE(PFS::CEnv::Mount(L"/tables", folder.path().wstring(), PFS::FST_NATIVE, PFS::MT_NO_META));
    XMLCONFIG::Initialize(L"/tables", L"", L"/tables", false);
    XMLCONFIG::InitialAsync();

    // Asking for the missing row 3 gives a default row with id -1, not nil.
    EXPECT_EQ(run(R"(local rates, ids = gsp.pet.GetCPetDouzhuanRateTableInstance(), std.vector_int_()
                     rates:getAllID(ids)
                     return rates:getSize(), ids[0], ids[1], rates:getRecorder(4).colour, rates:getRecorder(4).two,
                            rates:getRecorderByColour("green").id, rates:getRecorder(3).id)"),
              "2 2 4 紫 0.5 2 -1");
    EXPECT_EQ(run(R"(local row = gsp.task.GetCjiepingTableInstance():getRecorder(1)
                     return row.time:size(), row.time[0], row.loc:size())"),
              "2 1.5 0");

    // Both are shared by the whole process: left in place, they would give later tests loaded
    // tables and a folder that no longer exists.
    XMLCONFIG::Uninitialize();
    PFS::CEnv::Reset();
}

} // namespace
