// Payloads as the server knows them, written down by hand.

#include "protocol/attr.h"
#include "protocol/battle.h"
#include "protocol/common.h"
#include "protocol/faction.h"
#include "protocol/friends.h"
#include "protocol/game.h"
#include "protocol/gm.h"
#include "protocol/instancezone.h"
#include "protocol/item.h"
#include "protocol/master.h"
#include "protocol/minigame.h"
#include "protocol/move.h"
#include "protocol/msg.h"
#include "protocol/npc.h"
#include "protocol/pet.h"
#include "protocol/pk.h"
#include "protocol/product.h"
#include "protocol/race.h"
#include "protocol/ranklist.h"
#include "protocol/school.h"
#include "protocol/servant.h"
#include "protocol/shengwang.h"
#include "protocol/skill.h"
#include "protocol/task.h"
#include "protocol/team.h"
#include "protocol/xiake.h"
#include "protocol/yuanbao.h"
#include "tests/protocol/payloads.h"

#include <gmock/gmock.h>

namespace {

using namespace kestal::gsp;

// Holds a payload as written down by hand and as the class writes it, both in lower-case hex
// without blanks, so comparing two strings compares the bytes.
struct Example {
    std::string expected;
    std::string written;
    // Points to type information that lasts as long as the program. The spelling is up to the
    // compiler and only tells which example failed.
    const char* name;
};

// The caller has to spell out T, since it can't be deduced from a lambda. Once T is known, a
// lambda without captures converts to the function pointer and its auto& becomes T&. Without a
// lambda, the message is written just as its constructor leaves it.
template <class T>
Example example(const std::string& hex, void (*fill)(T&) = nullptr)
{
    // Fields that the lambda leaves alone keep what the class gives them, which is not always
    // zero: the example of item::CDropItem sets two fields, yet its payload ends in FFFFFFFF, the
    // bytes of -1. So a changed default fails the test just as a changed layout does.
    T value;
    if (fill)
        fill(value);
    // Going through bytes and back brings the expected text to the form that payloadHex gives:
    // "012C FFFE" becomes "012cfffe". Otherwise blanks and capitals alone would make a difference.
    return {test::toHex(test::fromHex(hex)), test::payloadHex(value), typeid(T).name()};
}

// Counts bytes, not digits: zeros(3) is "000000". zeros(0) is the empty text, for a message that
// writes nothing.
std::string zeros(size_t count)
{
    return std::string(2 * count, '0');
}

// Numbers go out with the highest byte first, negative ones as two's complement: in move::Pos, 300
// is 012C and -2 is FFFE. Sets and maps begin with a count and follow in rising signed order,
// however they were filled: {3, 1} gives 02 00000001 00000003, and the one-byte key -1 (FF) comes
// before 2. Text begins with its length in bytes, not characters, and is UTF-16 with the low byte
// first: "abc" is 06 6100 6200 6300, and U+1F600 becomes the pair D83D DE00, written 04 3DD8 00DE.
TEST(Wire, KnownPayloads)
{
    // clang-format off
    const Example examples[] = {
        example<SShowedBeginnerTips>("02 00000001 00000003", [](auto& m) { m.guideids = {3, 1}; }),
        example<attr::SRefreshRoleData>("01 0000003C 3F800000", [](auto& m) { m.datas = {{60, 1.0f}}; }),
        example<battle::CReqPkRole>("00000000 FFFFFFFFFFFFFFFB", [](auto& m) { m.roleid = -5; }),
        example<gm::CGMCheckRoleID>("0000000000000001", [](auto& m) { m.roleid = 1; }),
        example<instancezone::SAskForCreate>("00000000 00 02 FFFFFFFFFFFFFFFF 02 0000000000000005 01",
            [](auto& m) { m.field3 = {{5, 1}, {-1, 2}}; }),
        example<item::CMoveItem>("00000001 00000002 00000000 00000003 00000000 00000000 FFFFFFFFFFFFFFFF",
            [](auto& m) { m.srcbagid = 1, m.srckey = 2, m.dstbagid = 3; }),
        example<item::CDropItem>("00000001 00000002 FFFFFFFF", [](auto& m) { m.bagid = 1, m.itemkey = 2; }),
        example<item::SRefreshMoney>("0000000A 0000000000000000", [](auto& m) { m.bagid = 10; }),
        example<item::SRefreshBagCapacity>("00000001 00000019", [](auto& m) { m.bagid = 1, m.capacity = 25; }),
        example<item::CUseItem>("00000005 00000001 0000000000000009 00000001",
            [](auto& m) { m.itemkey = 5, m.idtype = 1, m.id = 9, m.usenum = 1; }),
        example<item::SRefreshItemTimeout>("00000001 00000002 0000000000000000",
            [](auto& m) { m.field1 = 1, m.field2 = 2; }),
        example<item::CQianghuaEquip>("00000009 00000001", [](auto& m) { m.bagid = 9, m.itemkey = 1; }),
        example<item::CAddGemToEquip>("00000003 01 00000007",
            [](auto& m) { m.equipitemkey = 3, m.equipbag = 1, m.gemitemkey = 7; }),
        example<item::CRemoveGemFromEquip>("00000003 00 00000000", [](auto& m) { m.equipitemkey = 3; }),
        example<item::CRefineEquipNew>("00000003 00000000 00000000", [](auto& m) { m.equipitemkey = 3; }),
        example<item::CCombineFoodByZaxueskill>("00 0002", [](auto& m) { m.field2 = 2; }),
        example<item::CCombineItem>("01 01 00000007", [](auto& m) { m.field1 = 1, m.button = 1, m.itemkey = 7; }),
        example<item::CBuyYuanbaoItem>("00000000 01 000003E9 00000003", [](auto& m) { m.goods = {{1001, 3}}; }),
        example<item::CExchangeItem>("07 0000000C 00000002", [](auto& m) { m.flag = 7, m.itemid = 12, m.number = 2; }),
        example<item::CItemTips>("00000001 00000009", [](auto& m) { m.bagid = 1, m.itemkey = 9; }),
        example<item::SItemTips>("00000001 00000009 00", [](auto& m) { m.bagid = 1, m.itemkey = 9; }),
        example<item::CUseFlyRune>("000003E9 00000004 0000001E 00000028",
            [](auto& m) { m.mapid = 1001, m.itemkey = 4, m.pos.x = 30, m.pos.y = 40; }),
        example<item::TotalBoardRecord>("04 6100 6200 00000003", [](auto& m) { m.name = L"ab", m.value = 3; }),
        example<item::CContinueMultiExp>("01", [](auto& m) { m.flag = 1; }),
        example<item::CReqPresent>("04 02", [](auto& m) { m.presenttype = 4, m.presentid = 2; }),
        example<item::security::CEnterProtectDeport>("10 30313233343536373839616263646566 0000000000000002",
            [](auto& m) { m.digest = GNET::Octets("0123456789abcdef", 16), m.targetid = 2; }),
        example<master::SSendPrenticeOnLineState>("0000000000000001 00 0000000000000000 00",
            [](auto& m) { m.roleid = 1; }),
        example<minigame::SMiniGamePrepare>("0000000000000000 00000005 00000006 00000008",
            [](auto& m) { m.field2 = 5, m.field3 = 6, m.field4 = 8; }),
        example<minigame::CReqMoneyTree>("01 2C", [](auto& m) { m.field1 = 1, m.field2 = 0x2C; }),
        example<move::Pos>("012C FFFE", [](auto& m) { m.x = 300, m.y = -2; }),
        example<pet::CEnterPetIsland>("00000001 01", [](auto& m) { m.islandid = 1, m.flag = 1; }),
        example<pet::CModPetName>("00000002 00", [](auto& m) { m.petkey = 2; }),
        example<pet::PetEgg::CBreakOpenPetEgg>("000C", [](auto& m) { m.pos = 12; }),
        example<pet::PetEgg::SRequestPetislandHasOpen>("0000000000000001 00000000", [](auto& m) { m.npckey = 1; }),
        example<product::CSellWuJueEquip>("02 00000005 00000007", [](auto& m) { m.keys = {5, 7}; }),
        example<race::SResponseCommonWarData>("01 00 00000000 00", [](auto& m) { m.datas.resize(1); }),
        example<race::STentOnFire>("00000000 FF", [](auto& m) { m.flag = -1; }),
        example<ranklist::CGiveRose>("0000000000000000 00000000 FFFF", [](auto& m) { m.num = -1; }),
        example<school::CSendElectorWords>("06 6100 6200 6300", [](auto& m) { m.words = L"abc"; }),
        example<school::CSendElectorWords>("04 3DD8 00DE", [](auto& m) { m.words = L"\U0001F600"; }),
        example<shengwang::SReqSW>("01 00000008 00000000 00000000 00000000", [](auto& m) { m.reputations[8] = {}; }),
        example<skill::CPractiseSkill>("0000000000000000 00000000 01", [](auto& m) { m.flag = 1; }),
        example<task::CTrackQuest>("00000005 00000001", [](auto& m) { m.questid = 5, m.track = 1; }),
        example<task::bonus::levelbonusinfo>("00000007 01 0000001E",
            [](auto& m) { m.param1 = 7, m.param2 = 1, m.param3 = 30; }),
        example<team::SUpdateTeamMemberComponent>("0000000000000000 02 FF 00000008 02 00000007",
            [](auto& m) { m.components = {{2, 7}, {-1, 8}}; }),
        example<team::CRequestTeamList>("01", [](auto& m) { m.listtype = 1; }),
        example<team::summon::CJoinSummonMap>("00 01 00019259", [](auto& m) { m.summonmapids = {103001}; }),
        example<team::summon::CAnswerCreateSummonTeam>("01 00000007", [](auto& m) { m.agree = 1, m.msgboxid = 7; }),

        // As they are made.
        example<SRoleList>(zeros(14)),
        example<SRspRoleInfo>(zeros(21)),
        example<CAddPointToAttr>(zeros(20)),
        example<CPingStat>(zeros(16)),
        example<SQihoo360ExtraInfo>(zeros(3)),
        example<CReturnToLogin>(zeros(0)),
        example<faction::SFactionInfoList>(zeros(1)),
        example<friends::CRequestAddFriend>(zeros(8)),
        example<game::CTipFinish>(zeros(4)),
        example<instancezone::InstanceZoneInfo>(zeros(14)),
        example<instancezone::enchou::SEnChouInfo>(zeros(32)),
        example<item::CMakeIdentifyItem>(zeros(8)),
        example<item::SResponseDecorateInfo>(zeros(3)),
        example<item::CSimpleBuy>(zeros(10)),
        example<item::CGiveRoleItem>(zeros(17)),
        example<item::ItemBeanImport>(zeros(19)),
        example<item::CAddFlyPoint>(zeros(24)),
        example<item::FlyFlagInfo>(zeros(21)),
        example<item::SReqAntiqueList>(zeros(38)),
        example<item::SNotifyPackage>(zeros(2)),
        example<item::SOpenOnlineGift>(zeros(12)),
        example<item::BagTypes>(zeros(0)),
        example<master::CSendRequestWordToMaster>(zeros(9)),
        example<minigame::CEndMiniGame>(zeros(16)),
        example<minigame::SSetMinigameStatus>(zeros(12)),
        example<minigame::SMiniGameResult>(zeros(12)),
        example<move::CRoleMove>(zeros(16)),
        example<move::SRoleMove>(zeros(12)),
        example<move::SRoleStop>(zeros(12)),
        example<move::SSetRoleLocation>(zeros(13)),
        example<move::CRelocateRolePos>(zeros(13)),
        example<move::SNPCMoveTo>(zeros(16)),
        example<move::CCheckMove>(zeros(13)),
        example<move::SRoleEnterScene>(zeros(20)),
        example<move::SAddUserScreen>(zeros(2)),
        example<move::SUpdateRoleSceneState>(zeros(12)),
        example<move::CRoleJump>(zeros(18)),
        example<msg::ShowInfo>(zeros(28)),
        example<npc::CSellItemToNpc>(zeros(9)),
        example<npc::friendship::CThanksZysc>(zeros(8)),
        example<pet::PetEgg::PetTipsOctets>(zeros(81)),
        example<pk::SSendPKMsg>(zeros(6)),
        example<product::CIntensifyEquip>(zeros(18)),
        example<race::CCompetitiveBidding>(zeros(12)),
        example<race::SResponseHistoryFactionData>(zeros(2)),
        example<school::SSendShouxiInfo>(zeros(44)),
        example<servant::CAskServantQuestion>(zeros(2)),
        example<task::SHhczyFinishInfo>(zeros(17)),
        example<team::TeamMemberBasic>(zeros(61)),
        example<team::summon::SummonRoleInfo>(zeros(18)),
        example<xiake::SReqXiakeSWTask>(zeros(44)),
        example<yuanbao::SReqYuanbaoNum>(zeros(8)),
        example<yuanbao::SAppStoreCharge>(zeros(2)),
    };
    // clang-format on
    for (const Example& example : examples)
        EXPECT_EQ(example.written, example.expected) << example.name;
}

// The size counts the payload alone, not the bytes of the type or its own.
TEST(Wire, AFrameIsTypeSizeAndPayload)
{
    // Type 786437 is 0C0005 in hex and takes four bytes here, with C0 in the first: C00C0005. Then
    // comes the size, 0C for 12 bytes: eight for the 1 and four for the 20, which is 14 in hex.
    // The view refers to a temporary that lives until the whole expression ends, so toHex still
    // reads valid bytes.
    EXPECT_EQ(test::toHex(CEnterWorld(1, 20).encode().view()), "c00c00050c000000000000000100000014");
    EXPECT_EQ(test::toHex(team::CAcceptToTeam().encode().view()), "c00c03230c" + zeros(12));
}

// The reader has to know the length of such an array from the class, as nothing on the wire tells
// it.
TEST(Wire, AFixedArrayHasNoCount)
{
    battle::FighterInfo fighter;
    fighter.fighterattrs = {1, 2, 3, 4, 0x00030002};
    // The numbers follow the first 27 zero bytes directly, four bytes each, and 20 zero bytes come
    // after them: 27 + 20 + 20 = 67 in all. A count would put at least one more byte before
    // 00000001.
    EXPECT_EQ(test::payloadHex(fighter), zeros(27) + "0000000100000002000000030000000400030002" + zeros(20));
}

// The second entry for a key is still read, since decodes demands that the payload is used up, but
// its value is dropped. Storing entries with map[key] = value would keep the last one instead.
TEST(Wire, OfARepeatedKeyTheFirstValueStays)
{
    skill::SBattleSkillPosition message;
    // Two entries, both with key 5: the first carries 1, the second 2.
    ASSERT_TRUE(test::decodes(message, test::fromHex("02 00000005 00000001 00000005 00000002")));
    EXPECT_THAT(message.positions, testing::ElementsAre(testing::Pair(5, 1)));
}

// Text consists of two-byte units, so an odd length can't be right, while octets are bare bytes of
// any number.
TEST(Wire, TextMustHaveWholeUnitsButOctetsNeedNot)
{
    // The length 05 is true, as five bytes do follow: two whole units, 6100 and 6200, and half of
    // a third. So the text is not refused for missing bytes. Both messages get the same payload,
    // which leaves the kind of field to decide.
    const base::Bytes odd = test::fromHex("05 6100 6200 63");
    gm::CSendCommand text;
    item::security::CSetProtectPassword octets;
    EXPECT_FALSE(test::decodes(text, odd));
    EXPECT_TRUE(test::decodes(octets, odd));
}

} // namespace
