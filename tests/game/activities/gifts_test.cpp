/*
 * Checks gifts for level, VIP rank and time online, and the reward cards, from the offer to the
 * request that claims them. Part of each story is told by the sample server through the herald,
 * and part by messages the test hands to the client with receive(). The online gift and the cards
 * share a rule that several tests circle around: they stay away during a battle and come back
 * after it. Requests pile up in sent(), so counts cover the whole test unless forgetRequests() is
 * called.
 */
#include "game/activities/welfare/welfare_manager.h"
#include "game/battle/battle.h"
#include "protocol/battle.h"
#include "protocol/common.h"
#include "tests/game/activities/at_herald.h"

namespace test {
namespace {

using Gifts = AtHerald;

TEST_F(Gifts, LevelGiftsWaitUntilTheyAreTaken)
{
    askHerald({"Gifts", "earned"});
    savePicture("gifts");
    WelfareManager& welfare = *GetWelfareManager();
    EXPECT_EQ(welfare.getCount(), 2);
    // Two of the five levels are reached at the start, which is also the count of gifts waiting.
    EXPECT_THAT(welfare.getLeveUpData().isLevelOK.flags, ElementsAre(true, true, false, false, false));
    EXPECT_FALSE(isEnabled("WelfareDialog/gift3/take"));

    for (const char* gift : {"1", "2", "6"})
        press("WelfareDialog/gift" + std::string(gift) + "/take");
    EXPECT_EQ(textOf("WelfareDialog/gift2/take"), "Taken");
    EXPECT_EQ(welfare.getCount(), 0);
    // Indexes below and beyond the gifts must be answered with false.
    EXPECT_FALSE(welfare.getEffectEnabel(-1) || welfare.getEffectEnabel(9));

    // The level changes on the server first; exchange() brings it to the client, where the third
    // gift opens without the dialog being opened again.
    server.forEachPlayer([](sample::Player& player) { sample::setAttributes(player, {{AttrType::LEVEL, 30}}); });
    exchange();
    EXPECT_EQ(welfare.getCount(), 1);
    EXPECT_TRUE(isEnabled("WelfareDialog/gift3/take"));
}

TEST_F(Gifts, ATakenVipRewardKeepsItsSecondValue)
{
    enterWorld();
    item::SNotifyPackage offer;
    item::Present& reward = offer.presents.emplace_back();
    std::tie(reward.presenttype, reward.value1, reward.value2) = std::tuple(4, 3, 7);
    receive(offer);
    EXPECT_EQ(evaluate("GetWelfareManager():getVipRewardData(0, 0)"), "true, 3, 7");
    item::STakePackage taken;
    // The values differ from the offer in both places, to show which one is taken over: the first
    // turns from 3 to 5, while the second stays 7 and the 9 is dropped.
    std::tie(taken.presenttype, taken.value1, taken.value2) = std::tuple(4, 5, 9);
    receive(taken);
    EXPECT_EQ(evaluate("GetWelfareManager():getVipRewardData(0, 0)"), "false, 5, 7");
    EXPECT_FALSE(WelfareManager::isGetNowLevelWelfare(0, 32));
}

TEST_F(Gifts, TheOnlineGiftCanBeTakenWhenItsTimeHasCome)
{
    askHerald({"Gifts", "wait"});
    press("OnlineGiftBtn/open");
    savePicture("online_gift");
    EXPECT_EQ(textOf("Onlineaward/Back/name1"), "Red Potion");
    // The dialog and the button must show the same remaining time, although they are separate
    // windows.
    EXPECT_EQ(textOf("Onlineaward/Time"), textOf("OnlineGiftBtn/open"));
    EXPECT_FALSE(isEnabled("Onlineaward/Get"));

    // The countdown has to go on with the dialog closed, as the button alone shows that the time
    // has come.
    evaluate("COnLineWelfareDlg:OnExit()");
    playFor(10'000);
    EXPECT_EQ(textOf("OnlineGiftBtn/open"), "Gift ready");
    press("OnlineGiftBtn/open");
    press("Onlineaward/Get");
    // at() throws when nothing was sent, so a missing request fails the test instead of reading
    // past the end.
    EXPECT_EQ(sent<item::COpenOnlineGift>().at(0).giftid, 1);
    EXPECT_FALSE(shows("Onlineaward") || shows("OnlineGiftBtn"));
}

TEST_F(Gifts, TheDialogWaitsForTheEndOfABattleAndGivesNothingInPrison)
{
    // Both maps of this test need a row here: the village to start in and 1390, where the gift is
    // refused.
    setRows("map.CMapConfig", R"(<record id="1001" resdir="village" width="2560" height="1536"/>
                                 <record id="1390" resdir="hills" width="2560" height="1536"/>)");
    enterWorld();
    evaluate("COnLineWelfareDlg:GetSingletonDialogAndShowIt():InitByID(1)");
    playFor(400);
    receive(kestal::gsp::battle::SSendBattleStart());
    playFor(600);
    EXPECT_FALSE(shows("Onlineaward"));
    receive(kestal::gsp::battle::SSendBattleEnd());
    ASSERT_TRUE(playUntil([] { return !isInBattle() && shows("Onlineaward"); }, 8000));

    server.forEachPlayer([](sample::Player& player) { sample::sendTo(player, 1390, sample::cell(58, 56)); });
    ASSERT_TRUE(playUntil([] { return currentMapId() == 1390 && !isChangingMap(); }));
    playFor(500);
    press("Onlineaward/Get");
    EXPECT_THAT(tips(), Contains("Not while you are in prison."));
    EXPECT_TRUE(sent<item::COpenOnlineGift>().empty() && shows("Onlineaward"));
}

TEST_F(Gifts, TheCountDownIsWrittenOnceASecondAndKeepsTimeOverAWeek)
{
    enterWorld();
    // The statements are wrapped in a function that is called on the spot, which lets them stand
    // where an expression is wanted. The counter and the last text stay global, so the evaluate()
    // at the end can read them.
    evaluate("(function() writes = 0; function OnlineGiftBtn.SetTime(text) writes, last = writes + 1, text end end)()");
    WelfareManager& welfare = *GetWelfareManager();
    // 604800 seconds, less 625 frames of 0.016 or 10 seconds, leave 167:59:50. In single precision
    // numbers of this size lie 0.0625 apart, so taking 0.016 away would round back to the same
    // value and the clock would stand still.
    welfare.setBeginTime(7 * 24 * 3600);
    for (int frame = 0; frame < 625; ++frame)
        welfare.run(0.016);
    EXPECT_EQ(evaluate("writes, last"), "10, 167:59:50");
}

TEST_F(Gifts, OneTapOnACardClaimsOnce)
{
    for (const char* target : {"Card/back/button1", "Card/back/photo"}) {
        askHerald({"Gifts", "card"});
        savePicture("card");
        // Cleared for each target, so that the count of one press is not mixed with the other's.
        server.forgetRequests();
        press(target);
        EXPECT_EQ(sent<item::CGetCardItem>().size(), 1) << target;
        EXPECT_FALSE(shows("Card"));
    }
    EXPECT_EQ(sent<item::CGetCardItem>().at(0).effectid, 2);
    EXPECT_EQ(sent<item::CGetCardItem>().at(0).itemid, sample::kElixir);
}

TEST_F(Gifts, CardsWaitForPeaceAndForOneAnother)
{
    enterWorld();
    namespace battle = kestal::gsp::battle;
    const auto deal = [this] {
        for (const int card : {1, 2}) {
            kestal::gsp::SPlayCardEffect dealt;
            dealt.effectid = card;
            receive(dealt);
        }
    };
    receive(battle::SSendBattleStart());
    deal();
    battle::SSendBattleEnd lastWords;
    // This end carries an entry in aiactions, and another battle starts right behind it. The cards
    // have to stay back over both and appear with the second end.
    lastWords.aiactions[1] = 1;
    receive(lastWords);
    receive(battle::SSendBattleStart());
    EXPECT_FALSE(shows("Card")) << "another battle has begun";
    receive(battle::SSendBattleEnd());
    for (const int card : {1, 2}) {
        ASSERT_TRUE(shows("Card"));
        press("Card/back/button1");
        playFor(100);
        // After a battle the cards come one by one, so the number of requests equals the number of
        // the card just taken: 1, then 2.
        EXPECT_EQ(sent<item::CGetCardItem>().size(), card);
        EXPECT_EQ(sent<item::CGetCardItem>().back().effectid, card);
    }
    EXPECT_FALSE(shows("Card"));

    deal();
    press("Card/back/button1");
    EXPECT_EQ(sent<item::CGetCardItem>().back().effectid, 2) << "in peace the later one stands for both";
    EXPECT_FALSE(shows("Card"));
}

TEST_F(Gifts, ACardThatCantBeTakenDoesNotKeepThePlayerFromTheRest)
{
    allowError("lacks the window");
    // The closing quote belongs to the search text: without it the first name would match the
    // button's as well, as it begins the same way.
    for (const char* control : {"Card/back\"", "Card/back/button1\""})
        replaceInFile("/ui/layouts/card.layout", control, std::string("misspelt") + control);
    askHerald({"Gifts", "card"});
    EXPECT_TRUE(shows("Card"));
    // A modal card without its controls would hold all input and offer no way to let it go.
    EXPECT_FALSE(gui::system().getModalTarget());
}

} // namespace
} // namespace test
