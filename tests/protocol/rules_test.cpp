// What a class knows besides its layout: bounds, priority, checks, order and constants.

#include "protocol/common.h"
#include "protocol/exports.h"
#include "protocol/item.h"
#include "protocol/npc.h"
#include "protocol/skill.h"
#include "protocol/task.h"
#include "protocol/team.h"
#include "protocol/xiake.h"
#include "tests/protocol/payloads.h"

#include <gmock/gmock.h>

namespace {

using namespace kestal::gsp;

TEST(Rules, SizeBoundsAndPriorities)
{
    // The messages are temporaries, but brace initialisation of an aggregate binds them straight
    // to the reference members, so they live as long as the array. A constructor taking references
    // would leave them dangling.
    const struct {
        const aio::Protocol& message;
        size_t bound;
        int priority;
    } cases[] = {
        {CEnterWorld(), 65535, 1},
        {SGameTime(), 65535, 101},
        {item::SRefreshMoney(), 12, 101},
        {team::SAddTeamMember(), 655350, 1},
        {task::SRequestTaskActivityCountdown(), 1200, 1},
        {BeanImport(), 32, 1},
    };
    for (const auto& [message, bound, priority] : cases) {
        SCOPED_TRACE(message.getType());
        // The bound itself is still allowed: item::SRefreshMoney accepts 12 and refuses 13.
        EXPECT_TRUE(message.SizePolicy(bound));
        EXPECT_FALSE(message.SizePolicy(bound + 1));
        EXPECT_EQ(message.PriorPolicy(), priority);
    }
}

TEST(Rules, APayloadOverItsBoundIsNotSentButIsAccepted)
{
    npc::friendship::SThanksZysc thanks;
    thanks.field2.assign(59, L'a');
    EXPECT_FALSE(thanks.encode().empty());
    thanks.field2 += L'a';
    // encode() reports the refusal by an empty result, not by an exception. payloadHex calls
    // marshal directly, so it still writes the long text for the reading side.
    EXPECT_TRUE(thanks.encode().empty());
    EXPECT_TRUE(test::decodes(thanks, test::fromHex(test::payloadHex(thanks))));
}

TEST(Rules, ARecordIsCheckedOnlyByTheMessageThatCarriesIt)
{
    Item stack(1, 0, 1, 0, 1, 0, 1, 0);
    SEnterWorld message;
    message.roledetail.roleid = message.roledetail.level = 1;
    message.roledetail.bags[item::BagTypes::BAG].items = {stack};
    EXPECT_NO_THROW(message.encode());

    stack.isnew = 2;
    EXPECT_TRUE(test::decodes(stack, test::fromHex(test::payloadHex(stack))));
    // The bag got its copy of the item before isnew changed, so only this entry can make encode()
    // throw.
    message.roledetail.bags[item::BagTypes::DEPOT].items = {stack};
    EXPECT_THROW(message.encode(), GNET::Marshal::Exception);
}

TEST(Rules, TheFirstFieldThatDiffersDecidesTheOrder)
{
    using skill::awake::SAwakeStatus;
    EXPECT_TRUE(SAwakeStatus(6, 9) < SAwakeStatus(7, 1));
    EXPECT_TRUE(SAwakeStatus(7, 1) < SAwakeStatus(7, 2));
    EXPECT_FALSE(SAwakeStatus(7, 1) < SAwakeStatus(7, 1));
    EXPECT_FALSE(item::BagTypes() < item::BagTypes());

    const xiake::SwTaskParam lesser(1, 2, 3, 4, 5, 6);
    const xiake::SwTaskParam greater(1, 2, 3, 4, 5, 9);
    EXPECT_EQ(lesser.compareTo(greater), -3);
    // The nested record comes before the last two fields, so its 6 against 9 decides and the later
    // 9 against 0 doesn't count.
    EXPECT_TRUE(xiake::SReqXiakeSWTask(0, 0, 0, lesser, 9, 9) < xiake::SReqXiakeSWTask(0, 0, 0, greater, 0, 0));
}

TEST(Rules, ValuesFarApartKeepTheirOrder)
{
    using skill::awake::SAwakeStatus;
    // A 32-bit difference would wrap here: INT32_MIN - 1 becomes INT32_MAX, which has the wrong
    // sign.
    EXPECT_LT(SAwakeStatus(0, INT32_MIN).compareTo(SAwakeStatus(0, 1)), 0);
    EXPECT_GT(SAwakeStatus(0, INT32_MAX).compareTo(SAwakeStatus(0, -1)), 0);
    EXPECT_EQ(SAwakeStatus(INT64_MIN, 0).compareTo(SAwakeStatus(1, 0)), -1);
    // Cutting the difference of 2^32 down to 32 bits would give 0, so 64-bit fields yield just -1
    // or 1.
    EXPECT_EQ(SAwakeStatus(int64_t{1} << 32, 0).compareTo(SAwakeStatus(0, 0)), 1);
}

static_assert(npc::NpcServices::RECOVER_HPMP == 3 && npc::NpcServices::STORE_ITEM == 6);
// Two names share the value 131, so they can't both be cases of one switch.
static_assert(npc::NpcServices::ZHAO_JI_CHENG_YUAN == 131 && npc::NpcServices::FACTION_SUMMON_MEMBER == 131);
static_assert(attr::EffectType::DAMAGE_ABL == attr::AttrType::ATTACK + 1);

} // namespace
