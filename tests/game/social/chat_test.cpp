/*
 * Drives the chat as a player does, by typing and tapping, and feeds it lines as if from others,
 * then checks the requests sent, the text shown and the tips. A written line passes through the
 * input box and the send button, while a pooled one goes straight to the chat manager and appears
 * in a later frame. Tests that need the server to answer call setMute(false) first. Several
 * replace Lua functions with rawset to see or steer what the scripts are told.
 */
#include "game/npc/talk/npc_tips_dialog.h"
#include "game/social/chat/chat.h"
#include "game/social/chat/windows/chat_strip.h"
#include "net/marshal/octets_text.h"
#include "platform/app.h"
#include "protocol/gm.h"
#include "protocol/msg.h"
#include "samples/server/game/fight/fight.h"
#include "samples/server/game/role/role.h"
#include "tests/game/social/in_company.h"
#include "ui/boxes/message_manager.h"

namespace {

using namespace std::string_literals;
using namespace testing;
using namespace kestal::gsp;

struct Chat : test::InCompany {
    void write(const std::string& line)
    {
        // A refused line stays in the box, so it is cleared before the next one is put in.
        box(kInput).Clear();
        box(kInput).AppendText(gui::fromUtf8(line));
        box(kInput).Refresh();
        press("SendBtn");
    }
    void pool(int channel, const std::wstring& words)
    {
        GetChatManager()->AddMsgToPool(channel, kOx, 0, 0, L"Ox", said(words));
    }
};

TEST_F(Chat, ALineWithAFaceAndALinkGoesRoundAndIsAnswered)
{
    openChat();
    server.setMute(false);
    typeInto(kInput, "Look \"here\" & ");
    EXPECT_THAT(sent<msg::CSendChatMsg>(), IsEmpty()) << "the keyboard's Enter only hands the line over";
    press("EmoteBtn");
    tapAt(placeOf("insetdialog/main", gui::ComponentKind::Emotion));
    savePicture("chat_faces");
    tapOn("insetdialog/GroupButton2");
    int key = 0;
    // The item's cell in the panel is named after its key, which is known to the server's record
    // of the player.
    server.forEachPlayer([&](auto& player) { key = sample::recordOf(player).bags[1].items.front().key; });
    const gui::Vector2f cell = centreOf(std::to_string(key) + "_insetcell");
    savePicture("chat_items");
    // Short frames keep the two taps close together in time. Together they put one link into the
    // line.
    frameTime = 16;
    tap(cell.d_x, cell.d_y);
    tap(cell.d_x, cell.d_y);
    advance(500);
    ASSERT_EQ(box(kInput).GetTipsLinkCount(), 1);
    EXPECT_FALSE(shows("ItemTips")) << "it would cover the line";
    tapAt({900, 300}); // closes the panel
    press("SendBtn");

    const auto lines = sent<msg::CSendChatMsg>();
    ASSERT_EQ(lines.size(), 1);
    EXPECT_EQ(lines[0].msgtype, talk::kNearby);
    // This field holds the typed words alone. The face and the link are seen in the strip below,
    // as #8 and the bracket that follows it.
    EXPECT_EQ(lines[0].checkshiedmsg, L"Look \"here\" & ");
    EXPECT_EQ(textOf(kInput), "");
    playFor(100);
    EXPECT_THAT(textOf(kStrip), HasSubstr("Autumn ReedLook \"here\" & #8["));
    playFor(1600);
    EXPECT_THAT(textOf(kLines), AllOf(HasSubstr("Look"), HasSubstr("Willow SongWell met!")));
    savePicture("chat_window");

    // Both taps on the link open the tips, but one request is expected in all: the second is
    // served from what the first one brought.
    for (int click = 0; click < 2; ++click) {
        tapAt(placeOf(kLines, gui::ComponentKind::TipsLink));
        playFor(50);
        EXPECT_TRUE(shows("ItemTips"));
        tapAt({900, 300});
    }
    EXPECT_EQ(sent<msg::CRequestMsgItemTips>().size(), 1);
    chatWindow().ChangeInputChangel(talk::kFaction);
    write("Is anybody in?");
    playFor(100);
    EXPECT_THAT(takeTips(), Contains("You belong to no guild."));
    tapOn("chatoutsimple");
    EXPECT_FALSE(shows(kLines));
    hear({1, kRoleId, kRoleName, said(L"Anybody there?") + L"<E e=\"6\"></E>"});
    savePicture("chat_bubble");
}

TEST_F(Chat, WhoReadsBackSetsOffNothing)
{
    openChat();
    server.setMute(false);
    // Enough lines to make the box scroll, each with a name link and a link to a place.
    for (int line = 0; line < 30; ++line)
        hear({1, kWillow, L"Willow Song", said(L"To the well") + L"<G t='there' m='1' x='10' y='10' npcid='0'/>"});
    // From here on the server's list holds what the drags set off, which should be nothing.
    server.forgetRequests();
    auto& bar = *box(kLines).getVertScrollbar();
    for (const gui::ComponentKind kind : {gui::ComponentKind::GoTo, gui::ComponentKind::NameLink}) {
        const gui::Vector2f link = placeOf(kLines, kind);
        const float before = bar.getScrollPosition();
        // The drag starts right on a link and pulls the text down by 200. It has to count as
        // scrolling, not as a tap on the link.
        drag({link.d_x, link.d_y}, {link.d_x, link.d_y + 200});
        playFor(500);
        EXPECT_LT(bar.getScrollPosition(), before);
        EXPECT_FALSE(GetMainCharacter()->hasPath());
        EXPECT_THAT(server.received(), IsEmpty()) << "of kind " << static_cast<int>(kind);
        // Puts the text back where it was, so that the next kind of link is looked for from the
        // same position.
        bar.setScrollPosition(before);
    }
}

TEST_F(Chat, LinesThatMayNotGoAreRefusedAndKept)
{
    enterWorld(19);
    tapOn("chatoutsimple");
    const struct {
        int channel;
        std::string line, refusal;
    } cases[] = {
        {1, "   ", text(1444)},     {1, std::string(71, 'a'), text(1449)},  {3, "hello", tip(144480)},
        {13, "hello", tip(145063)}, {11, std::string(31, 'a'), text(1445)}, {11, "hello", tip(146497, {L"Horn"})}};
    // The box is still empty here, which has another text than a line of blanks.
    press("SendBtn");
    EXPECT_THAT(takeTips(), ElementsAre(text(1446)));
    for (const auto& [channel, line, refusal] : cases) {
        chatWindow().ChangeInputChangel(channel);
        write(line);
        EXPECT_THAT(takeTips(), ElementsAre(refusal));
        EXPECT_EQ(textOf(kInput), line);
    }
    EXPECT_THAT(sent<msg::CSendChatMsg>(), IsEmpty());
}

TEST_F(Chat, ChannelsHaveTheirWaitsAndCommandsNone)
{
    openChat();
    chooseTab(3);
    write("one");
    // Comes too soon after the first line and is refused with a tip. The same channel takes
    // "three" once 2000 have passed.
    write("two");
    EXPECT_THAT(takeTips(), ElementsAre(tip(140497)));
    write("//give all");
    write("//xz30");
    write("//xz70");
    // The first of the two commands sets 30 frames a second, and the second, with 70, leaves that
    // as it is.
    EXPECT_DOUBLE_EQ(plat::app().interval(), 1.0 / 30);
    advance(2000);
    write("three");
    press("ChanelBtn");
    savePicture("chat_channels");
    press("ChanelSelPanel/Current/ChanelBtn5");
    write("four");
    write("five");
    const auto on = [](int channel) { return Field(&msg::CSendChatMsg::msgtype, channel); };
    // The two lines on channel 4 are "one" and "three"; "four" and "five" follow each other on
    // channel 5 without a wait.
    EXPECT_THAT(sent<msg::CSendChatMsg>(), ElementsAre(on(4), on(4), on(5), on(5)));
    // The two commands that begin with //xz are dealt with in the client and don't reach the
    // server.
    EXPECT_THAT(sent<gm::CSendCommand>(), ElementsAre(Field(&gm::CSendCommand::command, L"//give all")));

    // Going back skips "two", which was refused, and the //xz commands, but keeps the command that
    // was sent. At the oldest line a further press stays there, hence "one" twice.
    for (const char* earlier : {"five", "four", "three", "//give all", "one", "one"}) {
        press("lastbutton");
        EXPECT_EQ(textOf(kInput), earlier);
    }
}

TEST_F(Chat, AHornIsBlownAfterAQuestion)
{
    openChat();
    server.forEachPlayer([](auto& player) { sample::giveItem(player, 37741); });
    exchange();
    press("laba");
    write("Hear me");
    EXPECT_THAT(sent<msg::CSendChatMsg>(), IsEmpty());
    ASSERT_TRUE(GetMessageManager()->HaveConfirmBox(eConfirmSendTrumpet));
    // The line is read when the question is answered, not when it was asked, so the corrected
    // words are what goes out.
    typeInto(kInput, "Hear me all"); // a correction behind the question
    answerBox(true);
    EXPECT_THAT(sent<msg::CSendChatMsg>(),
                ElementsAre(AllOf(Field(&msg::CSendChatMsg::msgtype, 11),
                                  Field(&msg::CSendChatMsg::checkshiedmsg, L"Hear me all"))));
    EXPECT_EQ(textOf(kInput), "");
}

TEST_F(Chat, ABurstIsSpreadOverFramesAndAFullTabIsRebuiltOnce)
{
    openChat();
    chooseTab(5);
    pool(talk::kTeam, L"kept");
    for (int number = 0; number < 11; ++number)
        pool(talk::kWorld, L"w" + std::to_wstring(number) + L".");
    step();
    // One frame takes 10 lines from the pool: "kept" and w0 to w8. The team's line uses up a place
    // although this tab doesn't show it.
    EXPECT_THAT(textOf(kLines), AllOf(HasSubstr("w8."), Not(HasSubstr("w9.")), Not(HasSubstr("kept"))));
    for (int number = 11; number < 60; ++number)
        pool(talk::kWorld, L"w" + std::to_wstring(number) + L".");
    // 51 lines are waiting, w9 to w59, and six frames have room for 60.
    step(6);
    // Counts the calls of ChangChannel from here on. Ten lines that overfill the tab must lead to
    // one call, not to one for each line.
    test::evaluate("rawset(Voice.ChatOutput, 'ChangChannel', function() rebuilds = (rebuilds or 0) + 1 end)");
    for (int number = 60; number < 70; ++number)
        pool(talk::kWorld, L"w" + std::to_wstring(number) + L".");
    step(2);
    EXPECT_EQ(test::evaluate("rebuilds"), "1");
    // The tab keeps the last 50 lines: w20 to w69.
    EXPECT_THAT(textOf(kLines), AllOf(StartsWith("Oxw20."), HasSubstr("w69.")));

    // While the tab is locked a new line is held back. Unlocking shows it at once, without another
    // frame.
    tapOn("ChatOutput/ChatOutputBox/lock");
    pool(talk::kWorld, L"late");
    step();
    EXPECT_THAT(textOf(kLines), Not(HasSubstr("late")));
    tapOn("ChatOutput/ChatOutputBox/lock");
    EXPECT_THAT(textOf(kLines), HasSubstr("late"));
    chooseTab(2);
    // The team's line was stored for its own tab and has outlived more than 70 lines of another
    // channel.
    EXPECT_THAT(textOf(kLines), StartsWith("Oxkept"));
}

TEST_F(Chat, WhatPlayersWriteShowsAsText)
{
    openChat();
    // Neither the name nor the line is wrapped by said() here. A bare ampersand, a tag that isn't
    // closed, a closing tag without its opening and a very long line must all come out letter for
    // letter.
    for (const std::wstring& line : {L"a < b & \"c\""s, L"<T t=\"open"s, L"</T>"s, std::wstring(5000, L'x')}) {
        hear({1, kWillow, L"<T t=\"&", line});
        EXPECT_THAT(textOf(kLines), HasSubstr("<T t=\"&" + base::toUtf8(line)));
    }
    // The word is split over two pieces of markup, and the filter has to find it across the gap.
    // Its 9 letters become 9 stars, while the star the player wrote stays.
    hear({5, kOx, L"Ox", said(L"you scoun") + said(L"drel *")});
    EXPECT_THAT(textOf(kStrip), HasSubstr("you ********* *"));
}

TEST_F(Chat, HiddenChannelsAreDroppedAndAScriptMayAddLinesWhileItIsTold)
{
    openChat();
    // Each channel is reported as hidden. The other function adds a line of its own while the chat
    // manager is still at work on one, which must not disturb the lines being handled.
    test::evaluate("rawset(VoiceSetting, 'GetHideState', function() return 1 end), rawset(_G, 'LuaAddTrumpetMsg', "
                   "function() GetChatManager():AddMsgToPool(6, 0, 0, 0, '', 'echo') end)");
    for (int channel = -1; channel <= 17; ++channel)
        pool(channel, L"c" + std::to_wstring(channel) + L".");
    // There are 19 lines and the echo, and four frames have room for 40.
    step(4);
    for (int channel = -1; channel <= 17; ++channel)
        EXPECT_EQ(textOf(kLines).find("c" + std::to_string(channel) + ".") != std::string::npos,
                  std::set({6, 7, 8, 9, 11, 12, 16}).contains(channel))
            << channel;
    EXPECT_THAT(textOf(kLines), HasSubstr("echo"));
}

TEST_F(Chat, AVoiceLineThatComesAgainTakesItsFirstPlace)
{
    openChat();
    const auto voice = [](const std::wstring& words) {
        return L"<VB url=\"http://v/1\" seconds=\"3\" text=\"" + words + L"\" channel=\"2\" sendid=\"1\"></VB>";
    };
    hear({2, kOx, L"Ox", voice(L"")});
    hear({2, kOx, L"Ox", said(L"between")});
    hear({2, kOx, L"Ox", voice(L"spoken")});
    hear({2, kRain, L"Rain", voice(L"forged")});
    // The second voice line from Ox has the same address as his first, so it replaces that one,
    // above "between". Rain's has the address too but another sender, so it becomes a line of its
    // own.
    EXPECT_THAT(textOf(kLines), ContainsRegex("Ox[^O]*spoken[^O]*Oxbetween[^O]*Rain.*forged"));
    // Three lines share the address, and it is downloaded once.
    EXPECT_THAT(host.calls("downloadAudio"), ElementsAre(StartsWith("downloadAudio(http://v/1, ")));
    tapAt(placeOf(kLines, gui::ComponentKind::VoiceButton));
    EXPECT_THAT(host.calls("playAudioFile"), SizeIs(1));
}

TEST_F(Chat, NumberedTextsReachTheirPlaces)
{
    openChat();
    const std::wstring name = L"\"Ox\" & <co>";
    for (const auto& [id, channel] : {std::pair(169003, 7),
                                      {169004, 6},
                                      {169006, 10},
                                      {169007, 4},
                                      {169008, 1},
                                      {169013, 2},
                                      {169014, 3},
                                      {169015, 6},
                                      {169020, 13}}) {
        msg::SSendMsgNotify notice;
        notice.msgid = id;
        // The size is counted in wide characters, which equals the number of bytes because the
        // name is plain ASCII.
        notice.parameters = {StringCover::StringToOctect(base::toUtf8(name).c_str(), name.size())};
        receive(notice);
        chatWindow().ChangeOutputChangel(channel);
        EXPECT_THAT(textOf(kLines), HasSubstr(tip(id, {name}))) << id;
    }
    takeTips();
    // The numbers are pairs of a count and an item. 2 of 33041 and 1 of 37741 each give a tip; the
    // pairs with 99999 and 33042 give none.
    ChatTip(169018, {2, 33041, 1, 37741, 1, 99999, 1, 33042});
    EXPECT_THAT(takeTips(), ElementsAre(HasSubstr("receive 2"), HasSubstr("Horn")));

    ChatTip(169002, {L"Reed"}, sample::kElder);
    EXPECT_TRUE(CNpcTipsDialog::GetSingleton());

    // Turning the system's notices off silences 169017, while the tip that answers the player's
    // own doings still appears.
    GetChatManager()->SetEnableSystemNotice(false);
    ChatTip(169017, {L"noon"});
    ChatTip(140497);
    EXPECT_THAT(takeTips(), ElementsAre(tip(140497)));
}

TEST_F(Chat, LinkedEquipmentIsShownByTheScripts)
{
    openChat();
    server.setMute(false);
    hear({5, kOx, L"Ox", LR"(<P t="[Sword]" roleid="9002" type="1" key="3" baseid="40001" counter="1"></P>)"});
    tapAt(placeOf(kLines, gui::ComponentKind::TipsLink));
    playFor(100);
    EXPECT_TRUE(shows("ItemTips"));
}

TEST_F(Chat, ATaskLinkIsLeftToTheScripts)
{
    openChat();
    test::evaluate("rawset(_G, 'DealTaskLinkText', function(...) dealt = table.concat({...}, ' ') end)");
    hear({5, kOx, L"Ox", LR"(<P t="[Wolves]" roleid="9002" type="8" key="3" baseid="4" shopid="5"></P>)"});
    tapAt(placeOf(kLines, gui::ComponentKind::TipsLink));
    // The script gets roleid, key, baseid and shopid, in this order.
    EXPECT_EQ(test::evaluate("dealt"), "9002 3 4 5");
    EXPECT_THAT(sent<msg::CRequestMsgItemTips>(), IsEmpty());
}

TEST_F(Chat, ATipThatOnlyLooksLikeMarkupShowsAsText)
{
    enterWorld();
    ChatTip(140382, {L"<Tom"});
    EXPECT_THAT(takeTips(), ElementsAre("<Tom came online."));
}

TEST_F(Chat, TheStripLiesUnderALargeDialog)
{
    enterWorld();
    tapOn("Hud/pets/button");
    const gui::Rectf strip = window("chatoutsimple").getUnclippedOuterRect().get();
    // Near its right end the strip lies beneath the pet dialog, near its left end it is free. The
    // two taps differ in nothing but that.
    const gui::Vector2f covered(strip.right() - 20, strip.top() + 10);
    ASSERT_TRUE(window("PetPropertyDlg").isHit(covered));
    savePicture("chat_under_dialog");
    tapAt(covered);
    EXPECT_FALSE(shows(kLines));
    tapAt({strip.left() + 20, covered.d_y});
    EXPECT_TRUE(shows(kLines));
    tapAt(covered);
    EXPECT_TRUE(shows(kLines)) << "a tap on the strip doesn't raise it over the dialog";
}

TEST_F(Chat, TalkGoesOnDuringAFight)
{
    enterWorld();
    server.setMute(false);
    server.forEachPlayer(sample::startFight);
    ASSERT_TRUE(playUntil([] { return shows("CharacterOperateDlg"); }));
    const size_t windows = manager().GetRootWindow()->getChildCount();
    hear({talk::kTeam, kRoleId, kRoleName, said(L"The wolf is mine!")});
    // The bubble is a window of its own on the root, so it shows as one more child.
    EXPECT_EQ(manager().GetRootWindow()->getChildCount(), windows + 1) << "the bubble";
    savePicture("chat_in_fight");
    tapOn("chatoutsimple");
    EXPECT_THAT(textOf(kLines), HasSubstr("The wolf is mine!"));

    takeTips();
    // Both requests are turned down during a fight, each with the same tip.
    test::evaluate("GetTeamManager():RequestQuitTeam(), GetTeamManager():RequestCallbackMember()");
    EXPECT_THAT(takeTips(), ElementsAre(tip(141363), tip(141363)));
}

TEST_F(Chat, TheStripSlidesOutAndIn)
{
    enterWorld();
    const gui::Vector2f rest = centreOf(kStrip);
    CChatOutBoxOperatelDlg::GetSingleton()->HideChatContent();
    advance(700);
    EXPECT_FALSE(shows(kStrip));
    CChatOutBoxOperatelDlg::GetSingleton()->ShowChatContent();
    advance(200);
    // A larger y is further down: after 200 the strip is still on its way up, and 500 later it
    // rests exactly where it began.
    EXPECT_GT(centreOf(kStrip).d_y, rest.d_y);
    advance(500);
    EXPECT_EQ(centreOf(kStrip), rest);
}

} // namespace
