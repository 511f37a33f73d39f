/*
 * Checks which commands a turn sends, how the automatic fight repeats them and what may end or
 * disturb a turn. A turn goes from the hero to the pet and then to waiting, and startRound() opens
 * the next one. Commands come from scripts or from taps on battlers, and commands() gives them
 * back with "hero" or "pet" in front. With begin(true) the player sits on the second side, so the
 * client's battler numbers differ from those sent.
 */
#include "app/services/operate_state.h"
#include "game/npc/services/npc_dialog.h"
#include "game/role/pets/pet_data.h"
#include "game/role/role.h"
#include "game/ui/tooltips/pet_tips.h"
#include "protocol/npc.h"
#include "protocol/team.h"
#include "samples/server/game/scene/scene.h"
#include "tests/game/live_battle/fight.h"

using namespace test;
using namespace testing;

namespace {

using Commands = Fight;

TEST_F(Commands, AreSentAndRememberedForTheAutomaticFight)
{
    // A script run on the battle manager as b, the command it sends, and what the automatic fight
    // sends for the hero in the following round.
    struct Case {
        std::string script;
        std::string sent;
        std::string repeated;
    };
    // From the second side: the wolf is the server's 1, the hero its 15.
    const Case cases[] = {
        {"b:SendBattleCommand(15, eAttackOperate)", "1 1 0", "1 0 0"},
        {"b:SendBattleCommand(0, eDefenceOperate)", "4 0 0", "4 0 0"},
        {"b:SetCurSelectedSkillID(111101) b:SendBattleCommand(15, eSkillOperate)", "2 1 111101", "2 0 111101 auto"},
        {"b:SendBattleCommand(1, eProtectOperate)", "5 15 0", "2 0 111101 auto"},
        {"b:SetSummonID(4) b:SendBattleCommand(0, eSummonOperate)", "6 0 4", "2 0 111101 auto"},
        {"b:SetDefaultSkillID(111102) b:SendBattleCommand(15, eSkillOperate, true)", "2 1 111102", "2 0 111102 auto"},
        {"b:SetDefaultSkillID(0) b:SendBattleCommand(15, eSkillOperate, true)", "1 1 0", "1 0 0 auto"},
        {"b:SendBattleCommand(15, eItemOperate)", "1 1 0", "1 0 0 auto"},
    };
    begin(true);
    // The cases share one fight and depend on their order. Protecting and summoning are not
    // remembered, so after them the automatic fight still repeats skill 111101 from the third
    // case. Its commands carry target 0. A skill command with default skill 0, or an item command
    // with no item chosen, goes out as the plain attack "1 1 0".
    for (const Case& c : cases) {
        startRound();
        // The script ends in "return true", so a script that fails stops the test here.
        ASSERT_EQ(evaluate("(function(b) " + c.script + " return true end)(GetBattleManager())"), "true");
        EXPECT_THAT(commands(), ElementsAre("hero " + c.sent)) << c.script;

        battle().BeginAutoOperate();
        startRound({}, 20);
        step(2);
        EXPECT_THAT(commands(), ElementsAre("hero " + c.repeated, "pet 1 0 0 auto")) << c.script;
        battle().EndAutoOperate();
    }
}

TEST_F(Commands, APetsSkillWarnsOfLowManaWhileThePetIsCommanded)
{
    begin();
    // Shows the tips anew on each call, so the text follows the turn and the MP of that moment.
    const auto warns = [] {
        CPetSkillTipsDlg::GetSingletonDialog()->ShowPetSkillTips(200001, 100, 100);
        return textOf("PetSkillTips").ends_with("The pet lacks MP");
    };
    startRound();
    fightingPet()->attributes[AttrType::MP] = 0;
    // The pet has no MP already, but it is still the hero's turn. The hero's command below passes
    // the turn to the pet, and then the warning appears.
    EXPECT_FALSE(warns());
    evaluate("GetBattleManager():SendBattleCommand(15, eAttackOperate)");
    EXPECT_TRUE(warns());
    fightingPet()->attributes[AttrType::MP] = 60;
    EXPECT_FALSE(warns());
}

TEST_F(Commands, TheAutomaticFightTakesOverWhenTheTimeIsUp)
{
    begin();
    startRound({}, 1);
    // The round allows one second, and the automatic fight waits half a second more before it
    // sends. So at 990 it is off, at 1440 it is on but silent, and at 1640, past 1500, both
    // commands are out.
    playFor(990);
    EXPECT_FALSE(battle().IsAutoOperate());
    playFor(450);
    EXPECT_TRUE(battle().IsAutoOperate());
    EXPECT_THAT(commands(), IsEmpty()) << "there is half a second to switch it off";
    playFor(200);
    EXPECT_THAT(commands(), ElementsAre(StartsWith("hero"), "pet 1 0 0 auto"));
    EXPECT_EQ(battle().GetBattleState(), eBattleStateWait);
}

TEST_F(Commands, SwitchingTheAutomaticFightOffCountsNoRound)
{
    begin();
    startRound();
    sendScript({});
    EXPECT_THAT(finishRound(), IsEmpty());
    EXPECT_TRUE(battle().IsAutoOperate()) << "the player gave no command";

    startRound();
    battle().EndAutoOperate();
    // This outlasts the half second after which the automatic fight would have sent its commands.
    playFor(600);
    EXPECT_EQ(battle().GetRoundCount(), 2);
    EXPECT_THAT(commands(), IsEmpty());
}

TEST_F(Commands, AMissOrARefusalGivesTheControlsBack)
{
    begin();
    startRound();
    CGameOperateState& cursor = *GetGameOperateState();
    for (const auto& tap : std::vector<std::function<void()>>{[this] {
                                                                  tapAt({480, 20});
                                                              },
                                                              [this] { tapBattler(kWolf); }}) {
        // Puts the client into item targeting by hand. Tapping empty ground or the wolf, which the
        // item may not go to, must both restore the normal cursor and the windows.
        cursor.ChangeGameCursorType(eCursorBattleItem);
        cursor.SetOperateState(eCursorStateItem);
        tap();
        EXPECT_EQ(cursor.GetGameCursorType(), eCursorBattleNormal);
        EXPECT_TRUE(manager().GetRootWindow()->isVisible());
    }
    // With the normal cursor a tap on one's own side sends nothing; with the protect cursor below
    // the same tap is a command.
    tapBattler(kFox);
    EXPECT_THAT(commands(), IsEmpty());

    RunScriptString("GetGameOperateState():ChangeGameCursorType(eCursorBattleProtect)");
    tapBattler(kFox);
    EXPECT_THAT(commands(), ElementsAre("hero 5 6 0"));
}

// What else goes on in the world must not take the turn away, nor change it.
TEST_F(Commands, ATurnOutlastsWhatArrivesMeanwhile)
{
    const auto offerLead = [this] { receive(kestal::gsp::team::SAskforSetLeader()); };
    const auto askQuestion = [this] {
        kestal::gsp::npc::SAskQuestion asked;
        asked.questionid = 1;
        asked.npckey = sample::npcKeyOf(sample::kElder);
        receive(asked);
        // Closes the dialog the question may have opened, so that the next tap can reach the
        // battler.
        CNpcDialog::OnExit();
    };
    const auto set = [](const std::string& key) {
        RunScriptString("local s = GetGameConfigManager() s:SetConfigValue('" + key + "', 0) s:ApplyConfig()");
    };

    begin();
    // Each event strikes three times: in the hero's turn, in the pet's and during the automatic
    // fight.
    for (const std::function<void()>& event :
         std::vector<std::function<void()>>{offerLead, askQuestion, [&] { set("sound"); },
                                            [] { RunScriptString("GetGameOperateState():ResetCursor()"); }}) {
        startRound();
        event();
        tapBattler(kWolf);
        EXPECT_THAT(commands(), ElementsAre("hero 1 15 0"));
        event();
        EXPECT_TRUE(battle().IsMainPetOperate());
        tapBattler(kWolf);
        EXPECT_THAT(commands(), ElementsAre("pet 1 15 0"));

        // Applying "sound" must leave the automatic fight on, while applying "battle" as 0
        // switches it off. That also leaves it off for the next event.
        battle().BeginAutoOperate();
        event();
        EXPECT_TRUE(battle().IsAutoOperate());
        set("battle");
        EXPECT_FALSE(battle().IsAutoOperate());
    }
}

TEST_F(Commands, InstructionsStayUntilTheirCommanderTakesThemBack)
{
    begin(true);
    // Delivers one instruction and returns the text the target then bears. The same instruction
    // given twice takes itself back, hence the empty text on the second call.
    const auto instruct = [this](int commander, int target) {
        wire::SAddConductInfo order;
        order.conductorid = onWire(commander);
        order.targetid = onWire(target);
        order.conduct = L"Strike";
        receive(order);
        return battler(target).GetBattleCommand();
    };
    EXPECT_EQ(instruct(kHero, kWolf), L"Strike");
    EXPECT_EQ(instruct(kHero, kWolf), L"");
    instruct(kHero, kWolf);
    instruct(kFox, kBoar);

    wire::SConductInfoForOneRound over;
    // Ends the hero's instructions alone: the one the fox gave for the boar stays.
    over.battleid = onWire(kHero);
    receive(over);
    EXPECT_EQ(battler(kWolf).GetBattleCommand(), L"");
    EXPECT_EQ(battler(kBoar).GetBattleCommand(), L"Strike");
}

TEST_F(Commands, TheServerMayEndATurn)
{
    begin(true);
    startRound();
    const auto stateAfterWordOn = [this](int index) {
        wire::SSendBattlerOperateState word;
        word.battleid = onWire(index);
        word.state = eOperateStateWait;
        receive(word);
        return battle().GetBattleState();
    };
    // A word on a battler counts just in that battler's own turn. The fox's early word is not kept
    // for later: after the hero's word the pet still has its turn, and it takes a second word on
    // the fox to reach the waiting state.
    EXPECT_EQ(stateAfterWordOn(kFox), eBattleStateOperateChar);
    EXPECT_EQ(stateAfterWordOn(kHero), eBattleStateOperatePet);
    EXPECT_EQ(stateAfterWordOn(kHero), eBattleStateOperatePet);
    EXPECT_EQ(stateAfterWordOn(kFox), eBattleStateWait);
}

} // namespace
