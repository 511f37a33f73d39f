/*
 * Checks the friends manager: who becomes a contact, how the friend list is ordered, what counts
 * as unread and what is kept for a partner. The first test plays through the windows with the
 * server answering; the others inject server messages with receive() and read the manager's state.
 * Two of them replace Lua functions with rawset, one to count refreshes and one to ban everybody.
 */
#include "app/settings/game_config.h"
#include "game/social/friends/friends_manager.h"
#include "protocol/friends.h"
#include "tests/game/social/in_company.h"

namespace {

using namespace testing;
using namespace kestal::gsp::friends;

struct Friends : test::InCompany {
    static CFriendsManager& friends() { return *GetFriendsManager(); }

    static FriendInfo info(int64_t id, int online, int relation, int level)
    {
        FriendInfo one;
        one.info.roleid = id;
        one.info.name = L"No. " + std::to_wstring(id);
        one.info.isonline = static_cast<int8_t>(online);
        one.info.relation = static_cast<int16_t>(relation);
        one.friendlevel = level;
        return one;
    }
    // Comes as a stranger's letter even if the id is already a contact, so the client has to tell
    // by the id who may be heard.
    void hearFrom(int64_t id)
    {
        SStrangerMessageToRole letter;
        letter.message.sender = info(id, 1, 0, 0).info;
        letter.message.msg = said(L"psst");
        receive(letter);
    }
};

TEST_F(Friends, ATravellerBecomesAFriendAndWritesBack)
{
    enterWorld();
    server.setMute(false);
    friends().SetContactRole(kRain, L"", -1, 0);
    tapOn("ContactRole/befriend");
    playFor(100);
    tapOn("Hud/friends/button");
    EXPECT_EQ(textOf("FriendsDialog/friend2/name"), "Misty Rain");
    savePicture("friends");
    tapOn("FriendsDialog/friend2");
    tapOn("ContactRole/write");
    typeInto("FriendChat/input", "Tea at dusk?");
    tapOn("FriendChat/send");
    playFor(2000);
    EXPECT_THAT(textOf("FriendChat/lines"), ContainsRegex("Autumn Reed.*Tea at dusk.*Misty Rain.*Well met"));
    EXPECT_EQ(friends().GetNotReadMsgNum(), 0);
    savePicture("friend_talk");
    typeInto("FriendChat/input", "And cake?");
    // An unsent draft belongs to its partner: switching to another one shows an empty input, and
    // switching back restores the text.
    friends().SetContactRole(kWillow, L"", -1, 0, false);
    friends().SetChatRoleID(kWillow);
    EXPECT_EQ(textOf("FriendChat/input"), "");
    friends().SetChatRoleID(kRain);
    EXPECT_EQ(textOf("FriendChat/input"), "And cake?");

    friends().RequestBreakFriendRelation(kRain);
    answerBox(true);
    playFor(100);
    EXPECT_FALSE(friends().isMyFriend(kRain));
}

TEST_F(Friends, TheListIsSortedOnceInItsOrder)
{
    enterWorld();
    SOffLineMsgMessageToRole kept;
    kept.messages.emplace_back().message.sender.roleid = 27;
    receive(kept);
    test::evaluate("rawset(FriendsDialog, 'GlobalRefreshFriendsList', function() told = (told or 0) + 1 end)");
    SFriendsInfoInit list;
    // 27 leads the friends though offline, because a letter from it waits. Relations 6 and 4 put
    // 26 and 25 next, while the 8 of 22 doesn't lift it above 24 with its level 5. Offline 21
    // comes last despite level 9.
    list.friends = {info(21, 0, 1, 9), info(23, 1, 0, 1), info(22, 1, 8, 1), info(24, 1, 0, 5),
                    info(25, 1, 4, 1), info(26, 1, 6, 1), info(27, 0, 0, 1)};
    receive(list);
    std::vector<int64_t> order;
    for (int index = 0; index < friends().GetCurFriendNum(); ++index)
        order.push_back(friends().GetFriendRoleIDByIdx(index));
    EXPECT_THAT(order, ElementsAre(-1, 27, 26, 25, 24, 22, 23, 21));
    EXPECT_EQ(test::evaluate("told"), "1");

    SFriendsOnline gone;
    gone.roleid = 24;
    receive(gone);
    EXPECT_THAT(takeTips(), ElementsAre(tip(140383, {L"No. 24"})));
}

TEST_F(Friends, StrangersAreKeptOutByWholeIds)
{
    enterWorld();
    friends().AddContact({.roleID = 30, .name = L"Friend", .friendLevel = 7});
    hearFrom(kRoleId);
    hearFrom(31);
    GetGameConfigManager()->SetConfigValue(L"friendmessage", 1);
    // Equals 30 in its low 32 bits, so an id cut to 32 bits would pass for the friend. Of the five
    // letters two count: the one from 31, sent before the setting, and the first from 30, sent
    // before the ban.
    hearFrom(30 + (int64_t{1} << 32));
    hearFrom(30);
    test::evaluate("rawset(BanListManager, 'GlobalIsInBanList', function() return 1 end)");
    hearFrom(30);
    EXPECT_THAT(friends().GetLastContactRoleList(), ElementsAre(31, 30));
    EXPECT_EQ(friends().GetNotReadMsgNum(), 2);
}

TEST_F(Friends, TheSystemIsReadFirstAndReadingChangesNoContact)
{
    enterWorld();
    hearFrom(31);
    SAddFriend added;
    added.info = info(31, 1, 0, 0).info;
    receive(added);
    SSendSystemMessageToRole notice;
    notice.msgid = 141533;
    receive(notice);

    // The system's -1 is popped first although its notice arrived last.
    for (const int64_t partner : {-1, 31}) {
        EXPECT_TRUE(friends().PopChatMsg());
        EXPECT_EQ(friends().GetWantToChatRoleID(), partner);
        EXPECT_EQ(friends().GetContactRole(partner).GetChatRecordNum(), 1);
        EXPECT_EQ(shows("FriendChat/send"), partner > 0) << "the Courier takes no letters";
    }
    EXPECT_FALSE(friends().PopChatMsg());
    EXPECT_EQ(friends().GetFriendlyDegrees(31), 1);
    EXPECT_EQ(friends().GetContactRole(-1).rolelevel, 89);
}

} // namespace
