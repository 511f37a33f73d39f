/*
 * Plays a fight by touches and checks which windows show, which cursor is set and which commands
 * are sent. Table rows and entry hooks are put in place before begin(), which brings the fight to
 * the first command bar; taps then go to windows found by their path. Results are read back
 * through commands(), which starts afresh on each call, so an expectation covers what was sent
 * since the one before.
 */
#include "app/script/calls.h"
#include "app/services/operate_state.h"
#include "app/settings/game_config.h"
#include "game/battle/dialogs/battle_bag.h"
#include "game/battle/dialogs/skill_panel.h"
#include "game/role/items/role_item.h"
#include "protocol/item.h"
#include "samples/server/game/role/role.h"
#include "tests/game/fight/sample_fight.h"
#include "ui/boxes/message_manager.h"

using namespace test;
using namespace testing;

namespace {

struct Dialogs : SampleFight {
    static eGameCursorType cursor() { return GetGameOperateState()->GetGameCursorType(); }

    static gui::ItemCell& cell(int position, const std::string& table = "ItemTable")
    {
        return *static_cast<gui::ItemTable&>(window("BattleBag/" + table)).GetCell(position);
    }

    void tapCell(int position) { tapAt(gui::of(cell(position)).GetScreenPosOfCenter()); }

    // Reads the six boxes in order. A box without a skill gives 0, so a single skill reads 200001,
    // 0, 0, 0, 0, 0.
    static std::vector<int> offered()
    {
        std::vector<int> skills;
        for (int box = 1; box <= 6; ++box)
            skills.push_back(static_cast<gui::SkillBox&>(window(kBox + std::to_string(box))).GetSkillID());
        return skills;
    }
};

TEST_F(Dialogs, AttackAsksForATargetAndCanBeTakenBack)
{
    begin();
    tapOn(kAttack);
    EXPECT_FALSE(shows(kDefend));
    // While a target is awaited, the button at kAuto is the way back, so the tap below cancels the
    // attack instead of starting the automatic fight.
    EXPECT_THAT(window(kAuto).getProperty("NormalImage").c_str(), HasSubstr("ReturnNormal"));
    tapOn(kAuto);
    EXPECT_TRUE(shows(kDefend));
    EXPECT_EQ(cursor(), eCursorBattleNormal);
    EXPECT_FALSE(battle().IsAutoOperate());

    tapOn(kAttack);
    tapBattler(kBoar);
    EXPECT_THAT(commands(), ElementsAre("1 16 0"));
    EXPECT_FALSE(shows(kBar));
    EXPECT_TRUE(shows("PetOperateDlg"));
}

TEST_F(Dialogs, TheAutomaticFightCanBeStopped)
{
    begin();
    tapOn(kAuto);
    ASSERT_TRUE(hurryUntil([] { return battle().GetRoundCount() == 2; }));
    EXPECT_FALSE(shows(kBar));
    tapOn("BattleAutoFightDlg/stop");
    EXPECT_TRUE(shows(kBar) && shows("BattleScreen/items"));
    EXPECT_FALSE(shows("BattleAutoFightDlg"));
}

TEST_F(Dialogs, EscapeIsConfirmedOrForbidden)
{
    begin();
    server.setMute(true);
    GetGameConfigManager()->SetConfigValue(L"taopao", 1);
    const auto question = [] { return CMessageManager::GetInstance()->HaveConfirmBox(eConfirmBattleEscape); };
    tapOn(kEscape);
    ASSERT_TRUE(question());
    // Ending the turn withdraws the question unanswered, so no command goes out. EndAutoOperate()
    // below precedes the second try, which needs the bar again.
    battle().FinishBattleOperate();
    step(2);
    EXPECT_FALSE(question()) << "it goes with the bar";
    EXPECT_THAT(commands(), IsEmpty());

    battle().EndAutoOperate();
    tapOn(kEscape);
    tapEnding("MessageBox/OK");
    EXPECT_THAT(commands(), ElementsAre("9 0 0"));

    // Escape is forbidden in a battle of type 31. Its turn is opened directly, because no round
    // start is received here.
    receive(kestal::gsp::battle::SSendBattleEnd());
    kestal::gsp::battle::SSendBattleStart duel;
    duel.battletype = 31;
    receive(duel);
    battle().BeginBattleOperate(eMainBattlerChar);
    EXPECT_TRUE(window(kEscape).isDisabled());
}

TEST_F(Dialogs, ASkillShowsItsTipAndWaitsForItsTarget)
{
    begin();
    tapOn("BattleScreen/items");
    tapOn(kSkills);
    EXPECT_FALSE(shows(kBar));
    EXPECT_THAT(offered(), ElementsAre(111101, 111102, 111201, 0, 0, 0));

    // The finger stays down from pickUp() to lift(). The tip shows meanwhile; the release chooses
    // the skill and clears the panel away so that a target can be tapped.
    pickUp(window(kBox + "1"));
    EXPECT_EQ(textOf("skilltipsdialog/name"), "Crane's Beak");
    EXPECT_THAT(textOf("skilltipsdialog/richeditbox"), HasSubstr("swift thrust"));
    savePicture("fight_skills");
    lift();
    EXPECT_FALSE(shows("skilltipsdialog") || shows(kBox + "1") || shows("BattleScreen/items") || shows("BattleBag"));

    tapOn(kBack);
    EXPECT_TRUE(shows(kBox + "1"));
    EXPECT_EQ(cursor(), eCursorBattleSkill);
    tapOn(kBack);
    EXPECT_TRUE(shows(kBar));
    // The wolf gets skill 111101 although the bar is back; a plain attack would read "1 15 0".
    tapBattler(kWolf);

    tapOn("PetOperateDlg/skill");
    EXPECT_FALSE(shows("PetOperateDlg"));
    EXPECT_THAT(offered(), ElementsAre(200001, 0, 0, 0, 0, 0));
    tapOn(kBox + "1");
    tapBattler(kBoar);
    EXPECT_THAT(commands(), ElementsAre("2 15 111101", "2 16 200001"));
    EXPECT_FALSE(CBattleSkillPanel::GetSingleton());
}

TEST_F(Dialogs, ASkillForOneselfIsSentAtOnce)
{
    // With this row 111201 lies in the first box, where the test above finds it third. Its
    // targettype 1 makes the tap send the command at once, aimed at the hero's own index 1.
    setRows("skill.CSkillitem", "<r id='111201' targettype='1' bCanUseInBattle='1'/>");
    begin();
    tapOn(kSkills);
    tapOn(kBox + "1");
    EXPECT_THAT(commands(), ElementsAre("2 1 111201"));
    EXPECT_TRUE(shows("PetOperateDlg"));
}

TEST_F(Dialogs, TheBagEnablesWhatItsUserMayUse)
{
    struct Case {
        std::string row;
        bool character, pet;
    };
    const Case cases[] = {{"battleuser='0'", false, false},
                          {"battleuser='1'", true, false},
                          {"battleuser='2'", false, true},
                          {"battleuser='3'", true, true},
                          {"itemtypeid='57'", true, false},
                          {"itemtypeid='57'", true, false},
                          {"itemtypeid='57'", false, false},
                          {"itemtypeid='57'", false, false},
                          {"itemtypeid='57' battleuser='1'", false, false}};
    std::string rows;
    // A row that names its own itemtypeid must not get a second one: the first case ends in
    // itemtypeid 22, the fifth keeps its 57.
    for (int id = 1; const Case& c : cases)
        rows += "<r id='" + std::to_string(id++) + "' icon='1000' battleuse='1' " + c.row +
                (c.row.starts_with("item") ? "/>" : " itemtypeid='22'/>");
    setRows("item.CItemAttr", rows);
    // These rows share their ids with the items of type 57. With battlestyle 1, limit 24 lets the
    // character use item 5, while 23 bars item 8. The list '8;0' admits item 6, while '8' alone
    // bars item 7. Item 9 has no row here and is refused in spite of its battleuser 1.
    setRows("item.CBattleiniNpc",
            "<r id='5' battlestyle='1' battleslimit='24'/><r id='6' battleid='8;0' battleslimit='99'/>"
            "<r id='7' battleid='8' battleslimit='99'/><r id='8' battlestyle='1' battleslimit='23'/>");
    // Empties the bags in the server's record and in the entry detail alike, so that item n, given
    // later, lies in cell n - 1.
    server.beforeEntry.push_back([](sample::Player& player, auto& detail) {
        for (auto& [id, bag] : sample::recordOf(player).bags)
            bag.items.clear();
        detail.bags = sample::recordOf(player).bags;
    });
    begin();
    tapOn("BattleScreen/items");
    server.forEachPlayer([&](sample::Player& player) {
        for (int id = 1; id <= std::ssize(cases); ++id)
            sample::giveItem(player, id);
    });
    exchange();

    // The position is already raised when a failure prints it, so the number shown is the item's
    // id, not its cell.
    for (int position = 0; const Case& c : cases)
        EXPECT_EQ(!cell(position++).isDisabled(), c.character) << position;
    CBattleBagDialog::GetSingleton()->OpenDialogByPet();
    for (int position = 0; const Case& c : cases)
        EXPECT_EQ(!cell(position++).isDisabled(), c.pet) << position;
}

TEST_F(Dialogs, TheBagFollowsItsItemsAndRefusesLockedOnes)
{
    begin();
    tapOn("BattleScreen/items");
    server.forEachPlayer([](sample::Player& player) {
        sample::takeItem(player, sample::kPotion, 4);
        sample::takeItem(player, sample::kElixir);
        sample::giveItem(player, sample::kLetter);
    });
    exchange();
    EXPECT_TRUE(cell(0).GetTextUnit(gui::ItemCell::BottomRight)->text.empty());
    EXPECT_FALSE(cell(2).GetImage());
    EXPECT_TRUE(cell(0, "QuestItem").GetImage());

    // The lock is set on the client's own item, without a word from the server.
    itemIn(cell(1))->SetFlag(kestal::gsp::Item::LOCK);
    tapCell(1);
    EXPECT_THAT(tips(), Contains(HasSubstr("locked")));
    EXPECT_TRUE(shows("BattleBag"));

    awaitNoTips();
    tapCell(0);
    EXPECT_EQ(cursor(), eCursorBattleItem);
    EXPECT_EQ(textOf("BattleScreen/hint"), "Tap whom it is for.");
    EXPECT_TRUE(shows(kBar)) << "there is a way back";
    tapAt({30, 300});
    EXPECT_EQ(cursor(), eCursorBattleNormal);

    tapOn("BattleScreen/items");
    // The cell's window id is the item's key, the last number of the command. It is read before
    // the tap that uses the item.
    const std::string key = std::to_string(cell(0).getID());
    tapCell(0);
    tapBattler(kFox);
    EXPECT_THAT(commands(), ElementsAre("3 6 " + key));
}

TEST_F(Dialogs, AllGoWithTheBattle)
{
    begin();
    tapOn(kSkills);
    tapOn("BattleScreen/items");
    // The finger is still down when the battle ends, so its release comes after the windows have
    // gone and must not bring them back.
    pickUp(window(kBox + "1"));
    receive(kestal::gsp::battle::SSendBattleEnd());
    lift();
    for (const char* name : {"CharacterOperateDlg", "SkillList", "skilltipsdialog", "BattleBag"})
        EXPECT_FALSE(shows(name)) << name;
}

TEST_F(Dialogs, AllGoWithTheWorld)
{
    begin();
    tapOn(kSkills);
    tapOn("BattleScreen/items");
    RunScriptString("GetNetConnection():send(kestal.gsp.CReturnToLogin())");
    ASSERT_TRUE(playUntil([] { return !GetBattleManager(); }));
    playFor(300);
    EXPECT_FALSE(shows("BattleScreen") || CBattleBagDialog::GetSingleton() || CBattleSkillPanel::GetSingleton());
}

} // namespace
