/*
 * Checks what the scene shows and keeps as server messages, battles, films and map changes come
 * in, and in two plain tests at the end how region data is read and how an effect's alpha runs. A
 * scene test enters the world, hands in messages with receive() or calls the scene directly, and
 * then looks at the figures, windows and tips or at the requests recorded by sent<>(). Time passes
 * through step() and playFor(), so what needs a frame to happen is checked after one of them.
 */
#include "app/frame/game_state.h"
#include "app/session/account_file.h"
#include "app/session/net_connection.h"
#include "app/settings/ini_manager.h"
#include "base/utf8.h"
#include "game/battle/battle.h"
#include "game/battle/demo/demo_show.h"
#include "game/scene/objects/npcs/pet.h"
#include "protocol/battle.h"
#include "protocol/common.h"
#include "protocol/npc.h"
#include "protocol/task.h"
#include "tests/game/scene/on_map.h"
#include "ui/boxes/message_manager.h"

namespace {

using namespace testing;
using namespace test;
using namespace kestal::gsp;
using Scene = OnMap;

std::string summary(std::string_view section, std::string_view key)
{
    std::string value;
    // A new manager for each call, so that the value comes from the file as it is now, with
    // whatever rememberRole() has written since the last look.
    CIniManager(app::kAccountFile).GetValueByName(section, key, value);
    return value;
}

TEST_F(Scene, TheHeroStandsInTheVillage)
{
    enterWorld();
    EXPECT_EQ(hero().GetLogicLocation(), cell(44, 54));
    EXPECT_EQ(textOf("Place/name"), "Willow Village");
    EXPECT_FALSE(game().IsShowLoginBar() || game().IsDrawingServantIntro());
    EXPECT_EQ(scene().GetSceneNpcIDs().size(), 5);
    EXPECT_TRUE(scene().FindPetByMasterID(sample::kFirstTraveller));
    server.setMute(false);
    playFor(14'500); // a traveller sets out, and says something
    EXPECT_TRUE(sceneCharacter(sample::kFirstTraveller)->IsMoving());
    const uint32_t grass = pixel(150, 420);
    // Compares green, bits 8 to 15, with bits 16 to 23. A black or grey screen has both equal and
    // fails.
    EXPECT_GT(grass >> 8 & 0xFF, grass >> 16 & 0xFF) << "the map is drawn";
    savePicture("scene-village");
}

TEST_F(Scene, TheAccountFileKeepsOneRoleForEachAccountAndServer)
{
    enterWorld();
    EXPECT_EQ(summary("Account1", "server1name") + summary("Account1", "server1lvl"), "One24");
    const std::wstring account = base::toWide(summary("Account1", "username"));
    // Entering the world has stored server One with level 24. This adds a second server to the
    // same account, with an id of 2 to the power of 40, which would not survive being cut to 32
    // bits.
    app::rememberRole(account, L"Two", {.id = 1LL << 40});
    app::rememberRole(L"another", L"One", {.level = 3});
    // The same account and server again: the entry is overwritten, not added. So there are 2
    // accounts, with 2 servers and 1, which gives "221", and the levels 25 and 3 give "253".
    app::rememberRole(account, L"One", {.level = 25});
    EXPECT_EQ(summary("AccountInfo", "num") + summary("Account1", "servernum") + summary("Account2", "servernum"),
              "221");
    EXPECT_EQ(summary("Account1", "server2roleid"), "1099511627776");
    EXPECT_EQ(summary("Account1", "server1lvl") + summary("Account2", "server1lvl"), "253");
}

TEST_F(Scene, ASilentServerLeadsBackToTheLogin)
{
    enterWorld();
    game().SetConnectionLost();
    step();
    EXPECT_FALSE(app::isInGame() || GetScene() || GetMainCharacter());
    EXPECT_THAT(tips(), Contains("The connection to the server was lost."));
}

TEST_F(Scene, AMalformedRoleCostsOnlyItself)
{
    allowError("malformed role");
    extendMainScript("function LuaForCppSceneAddHorse(text) horse = text end");
    enterWorld();
    auto broken = stranger(201), whole = strangerWithPet(202);
    // A single byte in slot 3 is what spoils this role; the other one leaves that slot alone and
    // is accepted.
    broken.extradata[3] = sample::encoded(int8_t{1});
    move::TeamInfoOctets team;
    team.teamid = 5;
    // Two values share the byte: the upper half, 3, is expected back as the team index. In
    // dirschool below, 0x52 gives direction 5 from the upper half, and the lower 2 comes out as
    // school 12.
    team.indexstate = 0x32;
    move::HorseOctets horse;
    horse.horseid = 9;
    whole.dirschool = 0x52;
    whole.extradata[2] = sample::encoded(team);
    whole.extradata[19] = sample::encoded(horse);
    // An empty slot must not count as malformed.
    whole.extradata[30] = {};

    move::SAddUserScreen view;
    // The broken role comes first and an entirely empty entry second, so the good one is reached
    // only if reading goes on after both.
    view.roles = {
        sample::roleInView(broken, sample::cell(40, 56)), {}, sample::roleInView(whole, sample::cell(40, 56))};
    receive(view);
    EXPECT_FALSE(sceneCharacter(201));
    const CCharacter* role = sceneCharacter(202);
    ASSERT_TRUE(role && scene().FindPetByMasterID(202));
    // The shape 6 set by stranger() comes out as model 1010106.
    EXPECT_EQ(std::tuple(role->GetModelID(), +role->GetDirection(), +role->GetSchool(), role->GetTeamIndex()),
              std::tuple(1010106, 5, 12, 3));
    EXPECT_EQ(evaluate("horse"), "roldid=202,grade=0,footid=0,horseid=9,level=0,score=0");

    move::SRemoveUserScreen gone;
    // The hero's own id is in the list on purpose: he has to stay when the others go.
    gone.roles = {202, kRoleId};
    receive(gone);
    EXPECT_FALSE(sceneCharacter(202) || scene().FindPetByMasterID(202));
    EXPECT_TRUE(sceneCharacter(kRoleId));
}

TEST_F(Scene, TheServerPlacesTurnsAndDyesThoseInView)
{
    enterWorld();
    auto dyed = stranger(201);
    dyed.extradata[20] = sample::encoded(int64_t{0xFF102030});
    meet(dyed);
    const CCharacter& role = *sceneCharacter(201);
    Lorivane::QZCOLOR weapon;
    role.GetSprite()->GetComponentColor(looks::kWeapon, weapon);
    // The first and third colour bytes change places on the way from the message, 102030 to
    // 302010, while the leading FF stays.
    EXPECT_EQ(weapon, Lorivane::QZCOLOR(0xFF302010));

    move::SSetRoleLocation place;
    place.roleid = kRoleId;
    place.pos = sample::cell(50, 55);
    place.highlevel = 1;
    // Sets a walk going, so that the placement has a path to cancel. The answer to the relocation
    // request must then name the new place and level, not the walk's goal.
    hero().ActiveMoveTo(cell(60, 50));
    receive(place);
    receive(move::SRelocateRolePos());
    EXPECT_FALSE(hero().hasPath());
    ASSERT_EQ(sent<move::CRelocateRolePos>().size(), 1);
    EXPECT_EQ(game::pointOf(sent<move::CRelocateRolePos>()[0].pos), cell(50, 55));
    EXPECT_EQ(sent<move::CRelocateRolePos>()[0].highlevel, 1);

    move::SRoleTurn turn;
    turn.roleid = 201;
    turn.dir = Lorivane::QZDIR_LEFT;
    receive(turn);
    EXPECT_EQ(role.GetDirection(), Lorivane::QZDIR_LEFT);

    move::SNPCMoveTo errand;
    errand.npckey = sample::npcKeyOf(sample::kHerald);
    errand.speed = 1500;
    // destpos is still at its default here, so the herald must not set out. The same message is
    // sent again below with a real goal.
    receive(errand);
    EXPECT_FALSE(sceneNpc(errand.npckey)->hasPath()) << "(0, 0) is nowhere";
    errand.destpos = sample::cell(44, 54);
    receive(errand);
    playFor(300);
    EXPECT_EQ(sceneNpc(errand.npckey)->GetLogicLocation(), cell(44, 54));
}

TEST_F(Scene, TheViewFollowsAHeroWhomTheServerPutsElsewhere)
{
    enterWorld();
    move::SSetRoleLocation place;
    place.roleid = kRoleId;
    place.pos = sample::cell(5, 5);
    receive(place);
    playFor(200);
    EXPECT_TRUE(Lorivane::GetEngine()->GetViewport().PtInRect(hero().GetLocation()));
}

TEST_F(Scene, OneReasonToHideDoesNotUndoAnother)
{
    enterWorld();
    // The hero needs a team of his own before role 102 can become his teammate further down.
    setTeam(kRoleId, 1);
    for (const int64_t id : {50, 101, 102})
        meet(strangerWithPet(id));
    scene().SetShieldCharacter(true);
    // Joining the hero's team lifts the shield from 102, but the conversation that follows hides
    // it for a reason of its own. The hero stays visible in a conversation, though not in a film.
    setTeam(102, 2);
    scene().OnEnterSceneNpcSpeakState();
    EXPECT_TRUE(hero().IsVisiable());
    EXPECT_FALSE(sceneCharacter(102)->IsVisiable() || scene().FindPetByMasterID(102)->IsVisiable());
    scene().OnExitSceneNpcSpeakState();
    scene().OnEnterMovieScene();
    // Whoever comes into view during the film must start out hidden, and appear when it ends.
    meet(stranger(51));
    EXPECT_FALSE(sceneCharacter(51)->IsVisiable() || hero().IsVisiable());

    // The film moves the scene to another map and place; leaving it must bring the hero back to
    // where he stood before.
    scene().OnSceneMovieChangeMap(sample::kHills, sample::kVillage, 900, 900);
    scene().OnExitMovieScene(sample::kHills);
    scene().UpdateNpcStateAfterEndMovie();
    EXPECT_EQ(hero().GetLogicLocation(), cell(44, 54));
    for (const int64_t id : {kRoleId, int64_t{50}, int64_t{51}, int64_t{102}})
        EXPECT_TRUE(sceneCharacter(id)->IsVisiable()) << id;
    // The shield is still on, so 101 and its pet stay hidden after the film, while the teammate
    // 102 is shown again. Ending one state must not simply show everybody.
    EXPECT_FALSE(sceneCharacter(101)->IsVisiable() || scene().FindPetByMasterID(101)->IsVisiable());
}

TEST_F(Scene, AMissingMapLocksNobodyOut)
{
    allowError("map 1002 cannot be loaded");
    allowError("there is no map 77");
    // Takes away the files of a map that is otherwise known, whereas 77 is not known at all. The
    // two failures are told apart by the errors allowed above.
    storage.remove("/map/hills");
    enterWorld();
    for (const int map : {sample::kHills, 77}) {
        changeMap(map, cell(11, 50));
        EXPECT_FALSE(game().IsDrawingServantIntro() || isChangingMap());
        // Tapping and playing on while the map is missing shows that the scene bears input and
        // frames in that state.
        tapAt({300, 300});
        playFor(300);
    }
    EXPECT_THAT(log(), HasSubstr("/map/hills/"));
    changeMap(sample::kVillage, cell(44, 54));
    EXPECT_TRUE(hero().ActiveMoveTo(cell(50, 54)));
}

TEST_F(Scene, ManyMapChangesLeaveNothingBehind)
{
    enterWorld();
    scene().ClearScene();
    step();
    // With the scene cleared, this count is the base line. Strangers, pets, speech and effects
    // from the twenty changes must all be gone again for the numbers to match.
    const int spritesOfPlayer = Lorivane::GetEngine()->GetAllSpriteCount();
    scene().EnableJumpMapFadeEffect(true);
    task::SDreamlandStatus dream;
    for (int change = 0; change < 20; ++change) {
        meet(strangerWithPet(300));
        sceneCharacter(300)->AddClientTalk(L"Farewell");
        // Leaves a walk under way at each change, so that its leftovers could be reported from the
        // new map.
        hero().GetMapWalker().SetTarget(800, 800, currentMapId());
        dream.status = change % 3;
        receive(dream);
        playFor(100);
        // Forgets what the old map's walk rightly sent. After the loop, the count therefore covers
        // just the time since the last change.
        server.forgetRequests();
        // Integer division: changes 0 to 9 lead to the village again, 10 to 19 to the map with the
        // next number, so both a reload and a real change are covered.
        changeMap(sample::kVillage + change / 10, cell(44, 54));
        EXPECT_TRUE(scene().isOnJumpMapState());
    }
    playFor(600);
    EXPECT_FALSE(scene().isOnJumpMapState());
    EXPECT_EQ(Lorivane::GetEngine()->GetAllSpriteCount(), spritesOfPlayer);
    EXPECT_EQ(sent<move::CCheckMove>().size() + sent<move::CRoleStop>().size(), 0) << "of the walk on the old map";
    receive(SReturnLogin());
    step();
}

TEST_F(Scene, ASummonsIsAnsweredOrRunsOut)
{
    using Answer = npc::CGeneralSummonCommand;
    enterWorld();
    npc::SGeneralSummonCommand summons;
    summons.summontype = 3;
    summons.id2 = 42;
    summons.mapid = sample::kHills;
    receive(summons);
    // The same summons twice must make one box, not two.
    receive(summons);
    ASSERT_EQ(GetMessageManager()->GetMessageList().size(), 1);
    const stMessageBoxInfo& box = *GetMessageManager()->GetMessageList()[0];
    savePicture("scene-summons");
    tapAt(gui::of(box.part(ui::Box::okButton)).GetScreenPosOfCenter());

    receive(summons);
    // One past 300'000, so the box runs out without a tap. That is answered as well, with agree 0
    // and with id 0 instead of 42.
    GetMessageManager()->Run(0, 300'001);
    const auto is = [](int64_t id, int agree) {
        return AllOf(Field(&Answer::summontype, 3), Field(&Answer::id2, id), Field(&Answer::agree, agree));
    };
    EXPECT_THAT(sent<Answer>(), ElementsAre(is(42, 1), is(0, 0)));
}

TEST_F(Scene, ABattleHidesWhatIsSaidAndPutsOffASummons)
{
    enterWorld();
    CNpc& herald = *sceneNpcOfBase(sample::kHerald);
    const auto shownBubbles = [] {
        int count = 0;
        const gui::Window& root = *manager().GetRootWindow();
        for (size_t i = 0; i < root.getChildCount(); ++i) {
            const gui::Window& child = *root.getChildAtIdx(i);
            // Hidden bubbles still exist as children of the root window. Counting the visible ones
            // is what tells hiding from removing.
            count += child.getType() == "TaharezLook/POPORichEditbox" && child.isVisible();
        }
        return count;
    };
    herald.AddClientTalk(L"Hear me!");
    EXPECT_EQ(shownBubbles(), 1);

    receive(battle::SSendBattleStart());
    // Said during the battle, so it is not seen now, but it must be kept: two bubbles are expected
    // once the battle is over.
    herald.AddClientTalk(L"Is nobody there?");
    EXPECT_EQ(shownBubbles(), 0);
    npc::SGeneralSummonCommand summons;
    summons.summontype = 5;
    receive(summons);
    EXPECT_THAT(GetMessageManager()->GetMessageList(), IsEmpty());
    GetMessageManager()->AddMessageBox(L"Ann", {}, {}, {}, eMessageFriendChat);
    EXPECT_FALSE(shows("MessageButtonListDlg"));

    receive(battle::SSendBattleEnd());
    ASSERT_TRUE(playUntil([] { return !isInBattle(); }));
    EXPECT_EQ(shownBubbles(), 2);
    EXPECT_EQ(GetMessageManager()->GetMessageList().size(), 1);

    CBattleDemoShow demonstration;
    // A demonstration battle hides the bubbles in the same way, and ending it brings both back.
    demonstration.sceneFlag = 1;
    demonstration.InitBattler();
    EXPECT_EQ(shownBubbles(), 0);
    demonstration.EndBattleScene();
    EXPECT_EQ(shownBubbles(), 2);
}

TEST_F(Scene, TheHeraldSpeaksByTheClock)
{
    enterWorld();
    const auto bubbles = [] { return manager().GetRootWindow()->getChildCount(); };
    const size_t before = bubbles();
    // Cuts the clock down to a full second, so that the limit below is met exactly: nothing after
    // 119 seconds, a bubble after 120.
    game().SetTime(GetServerTime() - GetServerTime() % 1000);
    scene().LoadNpcAutoPopInf();
    game().SetTime(GetServerTime() + 119'000);
    scene().CheckNpcAutoPopo();
    EXPECT_EQ(bubbles(), before);
    game().SetTime(GetServerTime() + 1000);
    scene().CheckNpcAutoPopo();
    EXPECT_EQ(bubbles(), before + 1);

    // Set back, the clock makes it wait no longer than usual.
    for (const int change : {-3'600'000, 120'000}) {
        game().SetTime(GetServerTime() + change);
        scene().CheckNpcAutoPopo();
    }
    // The next bubble was due 120 seconds after the last. With the clock an hour back, that moment
    // is 3720 seconds off, yet one further bubble must have come after the usual 120.
    EXPECT_EQ(bubbles(), before + 2);
}

TEST(RegionFile, IsReadAndWrittenAndRefusedWhenDamaged)
{
    Lorivane::XOStream file;
    // The last number, 3, is how many entries follow. Each has a key, with the column in the upper
    // 16 bits and the row in the lower, and a 16-bit value. Column 3, row 5 occurs twice, and the
    // later value, 4, wins over 7.
    file.push_byte("QUYU", 4) << 1 << 1 << 3;
    file << (3 << 16 | 5) << uint16_t{7} << 0 << uint16_t{1024} << (3 << 16 | 5) << uint16_t{4};
    CRegionBuffer<unsigned short> read, again;
    ASSERT_TRUE(read.LoadFromMem(file));
    Lorivane::XBuffer written;
    ASSERT_TRUE(read.SaveToMem(written) && again.LoadFromMem(written));
    // Cells are 16 wide and high: (63, 80) is column 3, row 5. Division rounds towards zero, so
    // -15 still falls into column 0 while -16 is outside. A cell without an entry gives 0.
    const std::pair<CPOINT, int> cases[] = {
        {{63, 80}, 4}, {{-15, 0}, 1024}, {{-16, 0}, 0}, {{64, 80}, 0}, {{48, 96}, 0}};
    for (const auto& [point, value] : cases)
        EXPECT_EQ(again.At(point), value) << PrintToString(point);
    // One byte short is refused, and so is data that starts one byte late and thus lacks the
    // leading mark.
    EXPECT_FALSE(read.LoadFromMem(file.bytes().data(), file.size() - 1));
    EXPECT_FALSE(read.LoadFromMem(file.bytes().data() + 1, file.size() - 1));
}

TEST(SceneEffect, FollowsItsCurve)
{
    using enum CSceneEffect::Curve;
    // The points fit an effect of 3000: the blend rises over 750, so 375 gives 0.5, and falls over
    // the last 750; the black one falls from 2000 to the end, so 2500 gives 0.5; fadeOut falls all
    // the way, 1 - 750 / 3000 = 0.75.
    const std::tuple<CSceneEffect::Curve, int, float> cases[] = {
        {movieBlend, 375, 0.5f}, {movieBlend, 2249, 1},    {movieBlend, 2625, 0.5f}, {movieBlack, 900, 0},
        {movieBlack, 2000, 1},   {movieBlack, 2500, 0.5f}, {fadeOut, 750, 0.75f}};
    for (const auto& [curve, time, alpha] : cases) {
        // A new effect for each case, so that the time passed in counts from its start.
        CSceneEffect effect({}, 3000, curve);
        EXPECT_FALSE(effect.Update(time));
        EXPECT_NEAR(effect.GetAlpha(), alpha, 0.001) << time;
    }
}

} // namespace
