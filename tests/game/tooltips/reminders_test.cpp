/*
 * Checks when reminders light up, what a click on them opens, and how the death note picks its
 * suggestion from them. Tests change the state a reminder depends on, such as the bag, purse, pets
 * or quests, and then ask IsLit() or read the script calls noted by record(). Reminders are held
 * by one CWarningManager, so a test that must start with none lit removes the instance first.
 * Several tests replace a script function to make a condition true.
 */
#include "game/npc/guide/guide_manager.h"
#include "game/npc/quests/task_manager.h"
#include "game/panels/character/acupoint_panel.h"
#include "game/panels/character/character_label.h"
#include "game/role/data/role_data.h"
#include "game/role/pets/pet_data.h"
#include "game/role/role.h"
#include "game/ui/reminders/death_note.h"
#include "game/ui/reminders/warnings.h"
#include "protocol/battle.h"
#include "protocol/task.h"
#include "tests/game/tooltips/belongings.h"

namespace {

using namespace kestal::gsp;
using namespace testing;
using test::evaluate;

class Reminders : public test::WithItems {
protected:
    void SetUp() override
    {
        enterWorld();
        // An empty purse, so that a reminder that depends on money waits until a test provides it.
        GetRoleItemManager()->SetPackMoney(0);
    }
    static CWarningManager& warnings() { return *GetWarningManager(); }
};

TEST_F(Reminders, OneLightsUpAndOpensItsPanel)
{
    record("CTaskDialog", "OpenAcceptQuest");
    warnings().SetShow(14, true);
    // Switched off before HasWarning() is asked, so the answer covers the other reminders alone.
    // If one of them is lit, the quest's icon comes second, otherwise first.
    warnings().SetShow(eAvailableQuestWarning, false);
    const std::string icon = warnings().HasWarning() ? "Reminders/icon2" : "Reminders/icon1";
    warnings().SetShow(eAvailableQuestWarning, true);
    savePicture("reminder");
    tapOn(icon);
    EXPECT_EQ(evaluate("calls"), "OpenAcceptQuest()");
    warnings().SetShow(eAvailableQuestWarning, false);
    EXPECT_FALSE(shows(icon));
}

TEST_F(Reminders, ThoseThatKnowTheirConditionCannotBeSwitched)
{
    evaluate("rawset(PetPropertyDlg, 'GetAwakeablePet', function() return 1 end)");
    // The condition is already true here, yet switching does not light it; RefreshState() does, by
    // asking the script. Switching it off afterwards has no effect either.
    warnings().SetShow(ePetAwakeWarning, true);
    EXPECT_FALSE(warnings().IsLit(ePetAwakeWarning));
    warnings().RefreshState(ePetAwakeWarning);
    warnings().SetShow(ePetAwakeWarning, false);
    EXPECT_TRUE(warnings().IsLit(ePetAwakeWarning));
}

TEST_F(Reminders, ALowReserveIsAnnouncedOnceWhileThereIsARefill)
{
    // Called for the manager itself, which should be there before the reserve and the bag change.
    warnings();
    record("WaringButtonDlg", "InsertWarning");
    record("WaringButtonDlg", "RemoveWarning");
    warnings().RefreshHpReserved(5000);
    EXPECT_EQ(evaluate("calls"), "");
    own(32014, 101);
    // A second refill must not repeat the announcement: one InsertWarning(10) is noted for both.
    own(32014, 102);
    EXPECT_EQ(evaluate("calls"), "InsertWarning(10)");
    // 5000 counts as low and 5001 does not, so this takes the reminder away and the 0 after it
    // brings it back.
    warnings().RefreshHpReserved(5001);
    warnings().RefreshHpReserved(0);
    // Without a refill the reminder goes, though the reserve is still 0. In the check below, the
    // extra parentheses keep the first of the two values that gsub returns.
    GetRoleItemManager()->RemoveItemList(BagTypes::BAG, {101, 102});
    // The bag speaks of a reminder of its own, too.
    EXPECT_EQ(evaluate("(calls:gsub('RemoveWarning%(8%)', ''))"),
              "InsertWarning(10)RemoveWarning(10)InsertWarning(10)RemoveWarning(10)");
}

TEST_F(Reminders, WornEquipmentThatCanBeStrengthenedLeadsToTheWorkshop)
{
    setRows("item.CEquipStrengthen",
            R"(<record id="40101" nextequipid="40001" needitemid="35003" needitemnum="2" needmoney="100"/>)");
    GetNewRoleGuideManager()->SendGuideFinish(30020);
    record("WorkshopLabel", "Show");
    warnings();
    own(sample::kRobe, 101, 1, BagTypes::EQUIP);
    own(sample::kStarRuby, 102);
    // Exactly the price in the row above, so what is still lacking is the second ruby.
    GetRoleItemManager()->SetPackMoney(100);
    EXPECT_FALSE(warnings().IsLit(eWorkshopQhWarning));
    own(sample::kStarRuby, 103);
    EXPECT_TRUE(warnings().IsLit(eWorkshopQhWarning));
    warnings().Click(eWorkshopQhWarning);

    // One short of the price puts the reminder out again. The click that follows must do nothing,
    // as one Show is expected in all; its 101 is the key of the worn robe.
    GetRoleItemManager()->SetPackMoney(99);
    EXPECT_FALSE(warnings().IsLit(eWorkshopQhWarning));
    warnings().Click(eWorkshopQhWarning);
    EXPECT_EQ(evaluate("calls"), "Show(1,3,101,0)");
}

TEST_F(Reminders, PetsAreCheckedAsTheyAndTheBloodlineChange)
{
    warnings();
    GetMainRoleDataManager()->RefreshAttributes({{AttrType::PET_XUEMAI, 1}});
    EXPECT_TRUE(warnings().IsLit(ePetXuemaiWarning));
    EXPECT_FALSE(warnings().IsLit(ePetAwakeWarning));
    evaluate("rawset(PetPropertyDlg, 'GetAwakeablePet', function() return 1 end)");
    // Replacing the script function lights nothing by itself. The pet's event makes the manager
    // look again.
    GetMainRoleDataManager()->EventStarUp(fightingPet()->key);
    EXPECT_TRUE(warnings().IsLit(ePetAwakeWarning));
    record("PetLabel", "Show");
    warnings().Click(ePetXuemaiWarning);
    EXPECT_EQ(evaluate("calls"), "Show(2)");
}

class Porcelain : public Reminders {
protected:
    void SetUp() override
    {
        // The row must come before the base SetUp(), which enters the world, so that the shards
        // are known there from the start.
        setRows("item.CItemAttr", R"(<record id="50015" itemtypeid="22"/>)");
        Reminders::SetUp();
    }
};

TEST_F(Porcelain, FiveShardsAreWantedWhileTheQuestIsOnOffer)
{
    constexpr int kShards = 50015, kQuest = 803001;
    warnings();
    own(kShards, 101, 5);
    EXPECT_FALSE(warnings().IsLit(eCiqiWarning));
    // Five shards were not enough alone; the quest on offer completes the condition.
    GetTaskManager()->AddAcceptableQuest({kQuest});
    EXPECT_TRUE(warnings().IsLit(eCiqiWarning));
    // The same key again, so this sets the stack to 4. Added to the 5 it would be 9, and the
    // reminder would stay lit.
    own(kShards, 101, 4);
    EXPECT_FALSE(warnings().IsLit(eCiqiWarning));
}

TEST_F(Reminders, TheirClicksOpenTheNativePanels)
{
    warnings().Click(eLearnSkillWarning);
    EXPECT_TRUE(CAcupointLevelupDlg::GetSingleton());
    warnings().Click(eMpReserveWarning);
    EXPECT_TRUE(CCharacterLabelDlg::GetSingleton());
}

TEST_F(Reminders, TheDeathNoteSuggestsWhatIsLit)
{
    // Drops the reminders lit on entering the world. The next call of warnings() works with a new
    // manager, and RefreshState() then lights the one that the note should suggest.
    CWarningManager::RemoveInstance();
    GetNewRoleGuideManager()->SendGuideFinish(30042);
    evaluate("rawset(WorkshopCxNew, 'IsMeetWarning', function() return 1 end)");
    record("WorkshopLabel", "Show");
    warnings().RefreshState(eWorkshopCxWarning);
    receive(battle::SDeadLess20());
    EXPECT_EQ(textOf("warndialog/ok"), "Add stars to my gear");
    tapOn("warndialog/ok");
    EXPECT_EQ(evaluate("calls"), "Show(2,3,0,0)");
}

TEST_F(Reminders, WithNoneLitTheDeathNoteLeadsToTheActivities)
{
    // Nothing is refreshed after this, so the note finds no reminder lit and falls back on the
    // activities.
    CWarningManager::RemoveInstance();
    receive(battle::SDeadLess20());
    EXPECT_EQ(textOf("warndialog/ok"), "See the activities");
    savePicture("death_note");
    tapOn("warndialog/ok");
    EXPECT_THAT(sent<task::activelist::CRefreshActivityListFinishTimes>(), SizeIs(1));
    EXPECT_FALSE(CDeathNoteDlg::GetSingleton());
}

} // namespace
