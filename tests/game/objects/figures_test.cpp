/*
 * Tests what can be seen of characters, NPCs and pets: models, mounts, states, bubbles, jumps,
 * following, number popups and sprites in windows. Most tests add figures through the fixture,
 * change them by a direct call or by adding fresh data under the same key, let game time pass and
 * then read the sprite, the windows or the pixels. Objects that may vanish on the way are held by
 * weak handles. The waiting times matter, since many checks look at a moment in the middle of a
 * movement or a fade.
 */
#include "app/script/calls.h"
#include "config/rules/looks.h"
#include "game/role/data/role_data.h"
#include "game/ui/sprites/window_sprites.h"
#include "protocol/common.h"
#include "tests/game/objects/among_figures.h"
#include "ui/framework/windows.h"

namespace {

using namespace Lorivane;
using Figures = test::AmongFigures;

std::wstring layerOf(const CSceneObject& object, int layer)
{
    std::wstring name;
    object.GetSprite()->GetComponent(layer, name);
    return name;
}

// The last digit decides just for some numbers: 1010103 ends in 3 and is male, 2000010 ends in 0
// and is female, 1010108 ends in 8 and is a kid. The last group shows that 1001 or 1000000 belongs
// to none of the three, whatever its last digit.
TEST(Looks, TheLastDigitTellsAPlayersModel)
{
    for (const int model : {1, 4, 1010103})
        EXPECT_TRUE(looks::isMale(model)) << model;
    for (const int model : {6, 10, 2000010})
        EXPECT_TRUE(looks::isFemale(model)) << model;
    for (const int model : {5, 1010108})
        EXPECT_TRUE(looks::isKid(model) && !looks::isFemale(model)) << model;
    for (const int model : {1001, 1005, 1010, 1000000})
        EXPECT_FALSE(looks::isMale(model) || looks::isFemale(model) || looks::isKid(model)) << model;
}

TEST_F(Figures, AllThatShowsAroundThemIsDrawn)
{
    auto champion = role(501, cell(36, 56));
    champion.TitleID = 2;
    champion.camp = 1;
    champion.teamID = 5;
    champion.teamindex = 1;
    add(champion).UpdateSpriteComponent({{eSpriteWeapon, 40001}});
    auto rider = role(502, cell(50, 58));
    rider.shape = 6;
    rider.TitleID = 1;
    rider.characterstate = eCharacterStateBattle | eCharacterStateGameMaster;
    add(rider).SetSpriteComponent(eSpriteHorse, 401);
    addPet(501).AddClientTalk(L"Is it time to eat yet?");
    CNpc& farmer = addNpc(101, cell(56, 50));
    farmer.SetQuestState(enumNpcQuestState{3});
    farmer.AddVisitEffect();
    playFor(1000);

    kestal::gsp::SRefreshUserExp gain;
    // The message carries the new total, not the gain. The popup must show the difference, 1250,
    // so the total is built from the present one.
    gain.exp = GetMainRoleDataManager()->GetMainCharacterExperience() + 1250;
    receive(gain);
    // Short enough for the number to be still in view; popups are gone after about a second, as
    // the test of their turns shows.
    playFor(400);
    ASSERT_EQ(hero().popups().shown().size(), 1);
    EXPECT_EQ(hero().popups().shown()[0].value, 1250);
    showFigures();
    savePicture("figures");
}

TEST_F(Figures, ALostContextChangesNoName)
{
    showFigures();
    drawWorld();
    // With no time passing between frames nothing animates, so two pictures can differ only
    // through the name textures. Without this the comparison for equality could fail at random.
    frameTime = 0;
    const auto shown = [this] { return step(), picture(); };
    const plat::Image before = shown();
    scene().ReleaseAllSpriteNameTexture();
    EXPECT_FALSE(shown() == before);
    scene().ReloadAllSpriteNameTexture();
    EXPECT_TRUE(shown() == before);
}

TEST_F(Figures, PlacesAreRoundedAndKeptOnTheMap)
{
    CCharacter& other = add(role(501, {3, 40}));
    // The place that is drawn is rounded, here from 3 to 5, while the logic place keeps the exact
    // value.
    EXPECT_EQ(other.GetLocation(), CPOINT(5, 40));
    EXPECT_EQ(other.GetLogicLocation(), CPOINT(3, 40));
    // Both ends at once: a huge x must end at the last column, 2559, without overflowing when it
    // is rounded, and a negative y at 0.
    other.SetLogicLocation(INT_MAX, -7);
    EXPECT_EQ(other.GetLocation(), CPOINT(2559, 0));
}

TEST_F(Figures, AWalkerRunsAndThenStands)
{
    CCharacter& other = add(role(501, cell(40, 56)));
    other.MoveTo(cell(50, 56));
    // Checked in the middle of the way, while the role is still moving; the standing action is
    // checked only after it has arrived.
    playFor(800);
    EXPECT_EQ(other.GetSprite()->GetCurActionName(), L"run");
    ASSERT_TRUE(playUntil([&] { return !other.IsMoving(); }));
    EXPECT_EQ(other.GetCurAction(), eActionStand);
    EXPECT_EQ(other.GetGridLocation(), CPOINT(50, 56));
}

TEST_F(Figures, AMountChangesActionsAndDirections)
{
    CCharacter& other = add(role(501, cell(40, 56)));
    other.UpdateSpriteComponent({{eSpriteWeapon, 40001}, {eSpriteHorse, 401}, {eSpriteWeaponColor, 4}});
    EXPECT_EQ(layerOf(other, looks::kWeapon), L"1");
    EXPECT_EQ(other.GetSprite()->GetDefaultAction(), L"hstand") << "on no other action is the mount drawn";
    EXPECT_EQ(other.GetActionName(eActionRun), L"hrun");
    // Running away has no mounted form, so the name stays the same with a mount as without.
    EXPECT_EQ(other.GetActionName(eActionRunaway), L"run");

    // Taking the weapon away must drop its colour as well: of the three components set above, only
    // the mount is left.
    other.UpdateSpriteComponent({{eSpriteWeapon, 0}});
    EXPECT_EQ(other.components(), (ComponentMap{{eSpriteHorse, 401}}));
    EXPECT_TRUE(other.GetSprite()->IsOnly4Dir());
    other.SetSpriteComponent(eSpriteHorse, 0);
    EXPECT_EQ(other.GetActionName(eActionRun), L"run");
    EXPECT_FALSE(other.GetSprite()->IsOnly4Dir());

    // From here on the role is moving. A change of mount or model must swap the running action at
    // once and neither stop it nor leave the name that belonged to the former looks.
    other.MoveTo(cell(50, 56));
    playFor(800);
    for (const auto& [mount, action] : {std::pair(401, L"hrun"), {0, L"run"}}) {
        other.SetSpriteComponent(eSpriteHorse, mount);
        EXPECT_EQ(other.GetSprite()->GetCurActionName(), action);
    }
    for (const int model : {304, 1}) {
        other.ChangeSpriteModel(model);
        EXPECT_EQ(other.GetSprite()->GetCurActionName(), other.GetActionName(eActionRun)) << model;
    }
}

TEST_F(Figures, AMountIsDrawnWithItsRiderAndGoesAtOnce)
{
    CCharacter& rider = add(role(501, cell(40, 56)));
    showFigures();
    const auto hasCloudUnderFoot = [&] {
        showFigures();
        savePicture("mount" + std::to_string(rider.GetSpriteComponent(eSpriteHorse)));
        const CPOINT feet = rider.GetScreenPosition();
        // Looks at one pixel, 8 above the feet, where the mount is bright: the lowest byte of its
        // colour must exceed 0xE8. The ground there has to stay below that, or the check without a
        // mount fails.
        return (pixel(feet.x, feet.y - 8) & 0xFF) > 0xE8;
    };
    // From none to a mount and back, so that both its appearance and its removal must show in the
    // very next drawing.
    for (const int mount : {0, 401, 0}) {
        rider.SetSpriteComponent(eSpriteHorse, mount);
        EXPECT_EQ(hasCloudUnderFoot(), mount != 0);
    }
}

TEST_F(Figures, FreshDataReplacesTheStates)
{
    auto data = role(501, cell(40, 56));
    data.characterstate = eCharacterStateBattle | eCharacterStateHidden;
    CCharacter& other = add(data);
    // The same data a second time must not add a second mark over the head, which the count of 1
    // below checks.
    add(data);
    // The hidden state is stronger than this call: the role stays invisible until data without
    // that state arrive.
    other.SetVisible(true);
    EXPECT_FALSE(other.IsVisiable());
    EXPECT_EQ(other.GetHeadEffectNum(), 1);

    data.characterstate = 0;
    add(data);
    EXPECT_TRUE(other.IsVisiable());
    EXPECT_EQ(other.GetHeadEffectNum(), 0);

    // A leader who fights shows one mark at a time. When the battle state ends, the mark of the
    // leader has to return by itself, without new team data.
    other.SetTeamInfo(5, 1, 1);
    other.UpdateCharacterState(eCharacterStateBattle);
    other.UpdateCharacterState(0);
    EXPECT_EQ(other.GetHeadEffectNum(), 1) << "the leader's mark is back";
}

TEST_F(Figures, ThreeBubblesStackFollowAndGo)
{
    CCharacter& other = add(role(501, cell(40, 56)));
    // Four lines for three places: the first must give way. The last one is full of characters
    // that mean something in mark-up and must come out as plain text.
    for (const wchar_t* line : {L"one", L"two", L"three", L"\"><four"})
        other.AddClientTalk(line);
    playFor(3000);
    const auto stack = bubbles();
    ASSERT_EQ(stack.size(), 3);
    EXPECT_EQ(wordsIn(stack[0]), L"two");
    EXPECT_EQ(wordsIn(stack[2]), L"\"><four");
    // Neighbouring bubbles lie 3 pixels apart, measured from the lower edge of the upper one.
    EXPECT_EQ(stack[2]->getPixelPosition().d_y - stack[1]->getPixelPosition().d_y,
              stack[1]->getPixelSize().d_height + 3);

    const gui::Vector2f before = stack[2]->getPixelPosition();
    // A bubble follows its speaker by the same number of pixels, here 10 and 4.
    other.SetLocation(other.GetLocation() + CPOINT(10, 4));
    playFor(100);
    EXPECT_EQ(stack[2]->getPixelPosition() - before, gui::Vector2f(10, 4));
    // Brings the time since the lines were spoken to 4600 ms. The bubbles were still there at
    // 3100, so they must end in between.
    playFor(1500);
    EXPECT_TRUE(bubbles().empty());

    other.AddTalk(L"no mark-up & no <tag", true);
    ASSERT_EQ(bubbles().size(), 1);
    EXPECT_EQ(wordsIn(bubbles()[0]), L"no mark-up & no <tag");
    other.AddClientTalk(L"farewell");
    // The bubble has only just appeared, so it cannot have run out: it has to go together with the
    // speaker, without any time passing.
    scene().RemoveCharacterByID(501);
    EXPECT_TRUE(bubbles().empty());
}

TEST_F(Figures, ATeamLeapsTheGapTogetherAndBack)
{
    changeMap(1002, cell(70, 40));
    CCharacter& leader = add(role(501, cell(76, 40)));
    CCharacter& member = add(role(502, cell(74, 40)));
    leader.SetTeamInfo(5, 1, 1);
    member.SetTeamInfo(5, 2, 1);

    leader.SetJumpInfo(cell(78, 40), cell(90, 40), true);
    // The member was given no order of its own; the leader's jump must reach it through the team
    // at once.
    EXPECT_TRUE(member.IsGoingToJump());
    ASSERT_TRUE(playUntil([&] { return leader.IsJumping(); }, 3000));
    // Both flags have to be clear. A member on its way to the edge is going to jump but does not
    // jump yet, so one flag alone could end the wait too early.
    ASSERT_TRUE(playUntil([&] { return !member.IsJump() && !member.IsGoingToJump(); }, 4000));
    EXPECT_EQ(leader.GetGridLocation(), CPOINT(90, 40));
    EXPECT_EQ(member.GetGridLocation(), CPOINT(90, 40));
    EXPECT_EQ(member.GetMoveMask(), eMoveMaskNormal);

    leader.SetJumpInfo(cell(90, 40), cell(78, 40), true);
    // Given while the first jump is still under way. It must neither replace that one nor get
    // lost: the leader ends at 72, not at 78.
    leader.SetJumpInfo(cell(78, 40), cell(72, 40), true);
    ASSERT_TRUE(playUntil([&] { return !leader.IsJump() && !leader.IsGoingToJump(); }, 5000));
    EXPECT_EQ(leader.GetGridLocation(), CPOINT(72, 40)) << "the second jump has waited";
}

TEST_F(Figures, FollowersAndPetsKeepUp)
{
    CCharacter& leader = add(role(501, cell(36, 54)));
    CCharacter& member = add(role(502, cell(36, 55)));
    CPet& pet = addPet(501);
    leader.SetTeamInfo(5, 1, 1);
    member.SetTeamInfo(5, 2, 1);
    leader.MoveTo(cell(56, 54));
    playFor(5000);
    EXPECT_LE(member.distanceTo(leader.GetLogicLocation()), 48);
    EXPECT_LE(pet.distanceTo(leader.GetLogicLocation()), 120);

    // The leader is put down far away instead of walking there. Just 100 ms later the pet must be
    // near again, so it has to be brought along.
    leader.InitPosition(cell(94, 50), false);
    playFor(100);
    EXPECT_LE(pet.distanceTo(leader.GetLogicLocation()), 120);

    // The pet picks its words at random, so it is asked up to 100 times. The lowest bubble is the
    // latest one, and the wanted words contain the master's name.
    for (int tries = 0; tries < 100 && (bubbles().empty() || wordsIn(bubbles().back()) != L"Stranger!"); ++tries)
        pet.RandomTalk();
    EXPECT_THAT(bubbles(), testing::Contains(testing::ResultOf(wordsIn, L"Stranger!")));

    scene().RemoveCharacterByID(501);
    playFor(300);
    EXPECT_EQ(member.GetTeamFollowTarget(), nullptr);
}

TEST_F(Figures, AnNpcOfQuestsHidesWithoutOneAndFadesWhenItLeaves)
{
    // The row is changed before the NPC is added. The body type is what the scale of 0.8 below
    // comes from.
    rowOf(105).hide = 3;
    rowOf(105).bodytype = 3;
    const base::Weak farmer = &addNpc(105, cell(40, 56));
    EXPECT_FLOAT_EQ(farmer->GetScale(), 0.8f);
    farmer->SetQuestState(eNpcQuestWithoutMark);
    // Losing the quest hides the NPC only if the second argument is true; with false it stays in
    // view until the next call.
    farmer->SetQuestState(eNpcNoQuest, false);
    EXPECT_TRUE(farmer->IsVisiable());
    farmer->SetQuestState(eNpcNoQuest, true);
    EXPECT_FALSE(farmer->IsVisiable());
    farmer->SetQuestState(eNpcQuestWithoutMark);
    EXPECT_TRUE(farmer->IsVisiable());

    farmer->BeginLeaveScene();
    EXPECT_FALSE(farmer->CanBeVisited());
    playFor(500);
    // The division is one of integers: 100 / 6 is 16, so five steps take 80 and leave 175.
    EXPECT_EQ(farmer->GetAlpha(), 255 - 5 * (100 / 6));
    // At 16 a step, 255 is used up after 16 steps, about 1600 ms from the start, so the limit
    // leaves some room. The weak handle turns empty when the object is destroyed.
    EXPECT_TRUE(playUntil([&] { return !farmer; }, 2000));
}

TEST_F(Figures, AWeddingRunsThroughItsStepsAndGivesTheLooksBack)
{
    auto data = role(501, cell(40, 56));
    CCharacter& groom = add(data);
    groom.SetSpriteComponent(eSpriteWeapon, 40001);
    // The wedding starts through fresh data for a role in view. It moves the groom to its own
    // place and makes him speak at once, before any time passes.
    data.baitangstate = 1;
    add(data);
    EXPECT_EQ(groom.GetGridLocation(), CPOINT(42, 48));
    EXPECT_THAT(bubbles(), testing::Contains(testing::ResultOf(wordsIn, L"Bow to heaven!")));

    playFor(2500);
    EXPECT_EQ(groom.GetDirection(), QZDIR_RIGHT);
    playFor(2000);
    EXPECT_FALSE(groom.IsInBaiTangState());
    // Model and weapon must be those from before the wedding. The weapon was set by a call and is
    // not in the data, so it has to be kept on the client.
    EXPECT_EQ(groom.GetSprite()->GetModelName(), L"hero");
    EXPECT_EQ(layerOf(groom, looks::kWeapon), L"1");
}

TEST_F(Figures, PopupsMergeAndTakeTurnsByPriority)
{
    constexpr int kYellow = static_cast<int>(rules::NumberColour::Yellow);
    CCharacterInfoManager popups;
    // The last argument is the priority. 30 and 20 share theirs and merge into 50; the 7 has a
    // higher one and goes first; the -5 is not expected at any time.
    popups.add(19000, 30, kYellow, 1);
    popups.add(19000, 20, kYellow, 1);
    popups.add(19000, -5, kYellow, 3);
    popups.add(19000, 7, kYellow, 2);

    const auto shownAt = [&](int now) {
        popups.OnUpdate(now, {100, 100});
        std::vector<int> values;
        for (const PopoEffect& popup : popups.shown())
            values.push_back(popup.value);
        return values;
    };
    // Times are absolute. The 7 starts at 0, the next popup may follow 800 ms later, and each is
    // gone 1001 ms after its start: the 7 at 1001, the 50 at 1801. In between both are shown.
    EXPECT_EQ(shownAt(0), std::vector{7});
    EXPECT_EQ(shownAt(799), std::vector{7});
    EXPECT_EQ(shownAt(800), (std::vector{7, 50}));
    EXPECT_EQ(shownAt(1001), std::vector{50});
    EXPECT_TRUE(shownAt(1801).empty());
}

TEST_F(Figures, AWindowOwnsOneSprite)
{
    gui::Window& frame = ui::createWindow({"TaharezLook/FrameWindow"}, "Preview");
    manager().AddWndToRootWindow(&frame);
    frame.setArea({0, 100}, {0, 100}, {0, 240}, {0, 300});
    const base::Weak fox = AddWindowSprite(&frame, 201);
    // Without a place of its own the sprite goes to the middle of the window: 100 + 240 / 2 is 220
    // and 100 + 300 / 2 is 250.
    EXPECT_EQ(fox->GetUILocation(), CPOINT(220, 250));

    RunScriptString(R"(preview = GetGameUIManager():AddWindowSprite(
        CEGUI.WindowManager:getSingleton():getWindow("Preview"), 1, Lorivane.QZDIR_BOTTOMLEFT, 120, 230)
        preview:SetSpriteComponent(eSpriteWeapon, 40001)
        preview:SetUIScale(1.5))");
    // A window has room for one sprite, so the one made by the script has replaced the fox and
    // destroyed it.
    EXPECT_FALSE(fox);
    EXPECT_EQ(test::evaluate("preview:GetActionName(eActionAttack)"), "dao_attack1");
    frame.setPosition(gui::pixels({140, 100}));
    playFor(500);
    savePicture("window_sprite");
    // The given place counts from the window's corner and follows it: 140 + 120 is 260 and 100 +
    // 230 is 330. The scale does not change it.
    EXPECT_EQ(GetWindowSprite(&frame)->GetUILocation(), CPOINT(260, 330));

    ui::destroyWindow(&frame);
    playFor(200);
    // The script's variable outlives the sprite, which went with its window. A call through it
    // must give a readable error instead of reaching a destroyed object.
    EXPECT_THAT(test::evaluate("preview:GetModelID()"), testing::HasSubstr("is gone"));
}

} // namespace
