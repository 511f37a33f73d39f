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
        GetRoleItemManager()->SetPackMoney(0);
    }
    static CWarningManager& warnings() { return *GetWarningManager(); }
};

TEST_F(Reminders, OneLightsUpAndOpensItsPanel)
{
    record("CTaskDialog", "OpenAcceptQuest");
    warnings().SetShow(14, true);
    warnings().SetShow(eAvailableQuestWarning, false);
    const std::string icon = warnings().HasWarning() ? "Reminders/icon2" : "Reminders/icon1";
    warnings().SetShow(eAvailableQuestWarning, true);
    savePicture("reminder");
    tapOn(icon);
    EXPECT_EQ(evaluate("calls"), "OpenAcceptQuest()");
    warnings().SetShow(eAvailableQuestWarning, false);
    EXPECT_FALSE(shows(icon));
}

TEST_F(Reminders, ALowReserveIsAnnouncedOnceWhileThereIsARefill)
{
    warnings();
    record("WaringButtonDlg", "InsertWarning");
    record("WaringButtonDlg", "RemoveWarning");
    warnings().RefreshHpReserved(5000);
    EXPECT_EQ(evaluate("calls"), "");
    own(32014, 101);
    own(32014, 102);
    EXPECT_EQ(evaluate("calls"), "InsertWarning(10)");
    warnings().RefreshHpReserved(5001);
    warnings().RefreshHpReserved(0);
    GetRoleItemManager()->RemoveItemList(BagTypes::BAG, {101, 102});
    // The bag speaks of a reminder of its own, too.
    EXPECT_EQ(evaluate("(calls:gsub('RemoveWarning%(8%)', ''))"),
              "InsertWarning(10)RemoveWarning(10)InsertWarning(10)RemoveWarning(10)");
}

TEST_F(Reminders, WithNoneLitTheDeathNoteLeadsToTheActivities)
{
    CWarningManager::RemoveInstance();
    receive(battle::SDeadLess20());
    EXPECT_EQ(textOf("warndialog/ok"), "See the activities");
    savePicture("death_note");
    tapOn("warndialog/ok");
    EXPECT_THAT(sent<task::activelist::CRefreshActivityListFinishTimes>(), SizeIs(1));
    EXPECT_FALSE(CDeathNoteDlg::GetSingleton());
}

} // namespace
