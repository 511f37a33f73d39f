/*
 * Drives the one input dialog through its many purposes and checks which request, if any, an entry
 * sends to the server. Most tests go through answer(), which opens the dialog for a purpose,
 * types, taps OK and reports whether the dialog stayed open; the messages are then read with
 * sent(). Others call SetEvent() themselves, because they need an open dialog to be given a second
 * purpose or target.
 */
#include "app/frame/application.h"
#include "game/role/data/role_data.h"
#include "game/ui/input/input_dialog.h"
#include "net/security/hashes.h"
#include "protocol/master.h"
#include "protocol/pet.h"
#include "protocol/pk.h"
#include "protocol/race.h"
#include "tests/game/tooltips/belongings.h"
#include "ui/boxes/box.h"

namespace {

using namespace kestal::gsp;
using namespace testing;
using enum CInPutDialog::EventType;

class InputDialog : public test::WithItems {
protected:
    void SetUp() override { enterWorld(); }

    // Searches from the last child of the sheet backwards, so of several boxes the one with the
    // highest index is taken. Throws if there is none, which fails the test where it looked.
    static gui::Window* boxOnTop()
    {
        const gui::Window& sheet = *gui::system().getGUISheet();
        for (size_t index = sheet.getChildCount(); index-- > 0;)
            if (gui::toUtf8(sheet.getChildAtIdx(index)->getName()).starts_with("box"))
                return sheet.getChildAtIdx(index);
        throw std::runtime_error("no box is open");
    }

    /// Whether the dialog is still open afterwards.
    bool answer(CInPutDialog::EventType purpose, const std::string& entry, int64_t target = 9001, int parameter = 0)
    {
        // A refused entry leaves the dialog open, so it is closed first and the new purpose starts
        // afresh.
        CInPutDialog::OnExit();
        GetInPutDialoig()->SetEvent(purpose, target, parameter);
        gui::enterLine(window("InPutDialog/edit"), entry);
        tapOn("InPutDialog/OK");
        return CInPutDialog::GetSingleton();
    }
};

TEST_F(InputDialog, AmountsAreHeldToTheirLimits)
{
    GetRoleItemManager()->SetPackMoney(30'000);
    // The key 101 is what the flower answers below pass as their parameter, and the stack of 7 is
    // what cuts their 50 down to 7.
    own(sample::kPelt, 101, 7);
    EXPECT_TRUE(answer(eBuyRenQi, "19999"));
    EXPECT_THAT(tips(), Contains(HasSubstr("at least 20,000")));
    // More than the purse holds is lowered to the 30,000 in it, whereas too little, as above, is
    // refused with a tip.
    EXPECT_FALSE(answer(eBuyRenQi, "999999"));
    EXPECT_THAT(sent<pk::CBuyRenqi>(), ElementsAre(Field(&pk::CBuyRenqi::num, 30'000)));
    // Both bids close the dialog, yet together they send a single message, with 400,000.
    EXPECT_FALSE(answer(eSetFBBidding, "399999"));
    EXPECT_FALSE(answer(eResetFBBidding, "400000"));
    EXPECT_THAT(sent<race::CCompetitiveBidding>(), ElementsAre(Field(&race::CCompetitiveBidding::num, 400'000)));
    EXPECT_TRUE(answer(eGiveFlower, "0", 9001, 101));
    EXPECT_FALSE(answer(eGiveFlower, "50", 9001, 101));
    EXPECT_THAT(sent<item::CGiveFlowersToFriend>(), ElementsAre(Field(&item::CGiveFlowersToFriend::num, 7)));
    // The dialog stays open and puts the lowest amount, 1, in place of the 0.
    EXPECT_TRUE(answer(eAddTimeLock, "0"));
    EXPECT_EQ(textOf("InPutDialog/edit"), "1");
}

TEST_F(InputDialog, WordsGoToTheirTarget)
{
    EXPECT_FALSE(answer(eChangePetName, "Ember", 0));
    // Both names close the dialog, but one message is expected from the two: a target of 0 and a
    // target of 3 are not treated alike.
    EXPECT_FALSE(answer(eChangePetName, "Ember", 3));
    EXPECT_THAT(sent<pet::CModPetName>(), ElementsAre(Field(&pet::CModPetName::petname, L"Ember")));
    EXPECT_FALSE(answer(eRequestAsPrentice, "Please"));
    EXPECT_THAT(sent<master::CSendRequestWordToMaster>(), SizeIs(1));
    // The second call meets the dialog still open. One OK must then send one request, to 9002, so
    // the later target replaces the earlier.
    for (const int64_t role : {9001, 9002})
        GetInPutDialoig()->SetEvent(eRequestAsMaster, role);
    savePicture("input_words");
    tapOn("InPutDialog/OK");
    EXPECT_THAT(sent<master::CSendRequestWordToPrentice>(),
                ElementsAre(Field(&master::CSendRequestWordToPrentice::roleid, 9002)));
}

TEST_F(InputDialog, OfAPasswordOnlyTheDigestLeaves)
{
    EXPECT_TRUE(answer(eProtectPassword, "", 0));
    gui::enterLine(window("InPutDialog/edit"), "sesame");
    savePicture("input_password");
    tapOn("InPutDialog/OK");
    const auto requests = sent<item::security::CEnterProtectFunction>();
    ASSERT_THAT(requests, SizeIs(1));
    // The length 6 counts the letters of the word without the closing zero of the C string, which
    // would change the digest.
    EXPECT_EQ(requests[0].digest, GNET::MD5Hash::Digest(GNET::Octets("sesame", 6)));
    EXPECT_THAT(guiLog(), Not(HasSubstr("sesame")));
}

TEST_F(InputDialog, ALostPasswordIsClearedAndTheClearingCalledOff)
{
    // Opens the password dialog, takes its other button and confirms the given number of boxes.
    // The box is looked up anew in each pass, as confirming one may bring up the next.
    const auto askAndConfirm = [this](int questions) {
        GetInPutDialoig()->SetEvent(eProtectPassword);
        tapOn("InputDialog/otherbtn");
        for (; questions > 0; --questions)
            tapAt(gui::of(ui::layoutChild(*boxOnTop(), ui::Box::okButton)).GetScreenPosOfCenter());
        EXPECT_FALSE(CInPutDialog::GetSingleton());
    };
    for (const float vigour : {99, 100}) {
        GetMainRoleDataManager()->RefreshAttributes({{AttrType::PHFORCE, vigour}});
        askAndConfirm(1);
    }
    // Times are in milliseconds, so this lies 25 hours ahead. With a clearing already under way
    // there are two boxes to confirm instead of one. Three rounds are confirmed in all, but two
    // messages are expected, so one round ends without sending.
    GetRoleItemManager()->forceClearTime = GetServerTime() + 90'000'000;
    askAndConfirm(2);
    using Clear = item::security::CClearProtectPassword;
    EXPECT_THAT(sent<Clear>(), ElementsAre(Field(&Clear::action, 1), Field(&Clear::action, 2)));
}

TEST_F(InputDialog, NothingOfAnEarlierPurposeStays)
{
    CInPutDialog& dialog = *GetInPutDialoig();
    auto& edit = dynamic_cast<gui::Editbox&>(window("InPutDialog/edit"));
    // A copy taken before the first purpose, to compare with once the others have had their chance
    // to move the field.
    const CEGUI::URect area = edit.getArea();
    for (const auto purpose : {eChangeOperateMoney, eAddTimeLock, eTakeOutMoney, eProtectPassword})
        dialog.SetEvent(purpose);
    gui::enterLine(edit, "sesame");
    dialog.SetEvent(eFreshCard);

    EXPECT_EQ(textOf("InPutDialog/edit"), "");
    // Longer than eight letters on purpose: a length limit left by an earlier purpose would cut
    // it.
    gui::enterLine(edit, "far more than eight letters");
    EXPECT_EQ(textOf("InPutDialog/edit"), "far more than eight letters");
    EXPECT_FALSE(edit.isTextMasked() || shows("InputDialog/otherbtn") || window("InPutDialog/OK").isDisabled());
    EXPECT_FALSE(gui::system().getModalTarget());
    EXPECT_EQ(edit.getArea(), area);
}

} // namespace
