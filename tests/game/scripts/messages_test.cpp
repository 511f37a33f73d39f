// The sample's own ways to hear of messages.
#include "app/script/calls.h"
#include "game/role/role.h"
#include "protocol/attr.h"
#include "protocol/common.h"
#include "tests/game/fixture/in_world.h"

namespace {

class SampleMessages : public test::InWorld {};

TEST_F(SampleMessages, OneWithAClassIsHeardToo)
{
    enterWorld();
    kestal::gsp::SRefreshHp wound;
    for (const char* answer : {"true", "nil"}) {
        // The handler's return value decides whether the client gets the message too: true lets it
        // through, nil holds it back.
        RunScriptString("require 'messages'.on(0xC000E, function(fields) heard = fields:unmarshal_int32() return " +
                        std::string(answer) + " end)");
        // The first message carries 7 and reaches the client; the second carries 14 and is held
        // back, so the attribute stays 7.
        wound.hp += 7;
        receive(wound);
        EXPECT_EQ(test::evaluate("heard"), std::to_string(wound.hp));
        EXPECT_EQ(mainRoleAttribute(kestal::gsp::attr::AttrType::HP), 7) << "the second one kept it from the client";
    }
}

} // namespace
