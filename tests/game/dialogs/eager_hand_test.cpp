/*
 * Checks that hasty taps on a slow line leave the role with the same belongings as on a good one.
 * The first case plays its scenes without lag, takes the result as the measure and repeats them
 * with lag. Others look at the buttons themselves, which must go grey while an answer is awaited
 * and come back afterwards. The tour at the end records every step of a walk through a dialog
 * without lag and replays it on a slow line.
 */
#include "app/session/awaited.h"
#include "base/clock.h"
#include "game/activities/antiques/antique_dialog.h"
#include "game/activities/tavern/tavern_dialog.h"
#include "game/activities/zone/zone_record.h"
#include "game/npc/shop/quick_buy.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/panels/character/character_label.h"
#include "game/panels/pet/pet_label.h"
#include "game/panels/pet_services/egg_box.h"
#include "game/panels/pet_services/transfer.h"
#include "protocol/instancezone.h"
#include "protocol/pet.h"
#include "samples/server/game/roles.h"
#include "tests/game/dialogs/every_button.h"
#include "tests/game/open_dialogs.h"
#include "tests/game/pet_services/at_healer.h"

namespace test {
namespace {

/// What the role owns by the server's books, and what is open on its screen.
std::string belongings(sample::GameServer& server)
{
    // Everything goes into one text, so that two states compare with == and a failure shows both
    // in readable form.
    std::ostringstream out;
    server.forEachPlayer([&](const sample::Player& player) {
        const sample::RoleRecord& record = sample::recordOf(player);
        out << record.experience << " exp, " << record.yuanbao << " ingots\n";
        for (const int attribute : {AttrType::POINT, AttrType::CONS, AttrType::STR, AttrType::LEVEL})
            out << record.attributes.at(attribute) << ' ';
        for (const auto& [id, bag] : record.bags) {
            out << "\nbag " << id << ": " << bag.money;
            for (const auto& item : bag.items)
                out << ", " << item.number << " x " << item.id;
        }
        for (const Pet& own : record.pets)
            out << "\npet " << own.id << ": " << own.point << ' ' << own.bfp.cons << ' ' << own.bfp.str;
    });
    out << "\nopen:";
    for (const std::string& dialog : openDialogs())
        out << ' ' << dialog;
    // Counts the places only while the egg box is open. What is taken there is read from its
    // pictures on the screen, not from the server's record.
    for (int number = 1; number <= 12 && CZaDanDlg::GetSingleton(); ++number)
        out << (gui::findWindow("PetBoxDlg/Back/Box" + std::to_string(number) + "/pic")->isVisible() ? " taken" : " -");
    return out.str();
}

/// Taps again what still offers the same: on a good line nothing does that has been taken.
class EagerHand : public AtHealer {
protected:
    // prepare runs without lag and may wait for its answers; play runs with the lag that is being
    // tested.
    struct Case {
        const char* name;
        std::function<void()> prepare;
        std::function<void()> play;
    };

    void startAnew()
    {
        // Logging out and in again must not suffer from the lag of the run before.
        server.setLag(0);
        if (game().HasStarted()) {
            game().ExitGame(eExitToLoginTypeLogout);
            step(2);
            // The account gets its fresh role only after the server has let the old player go, so
            // that nothing of the last run is carried into the next.
            waitUntil([this] { return server.playerCount() == 0; });
        }
        server.setAccount("player", {.roles = {sample::makeRole(kRoleId, kRoleName, 60)}});
        enter();
    }

    /// A tap takes its time, which passes for the server, too.
    void tapInTime(const std::string& name)
    {
        const int64_t before = base::nowMs();
        tapOn(name);
        server.tick(static_cast<int>(base::nowMs() - before));
    }

    // Taps up to three times while the button offers what it did before the first tap. A button
    // that hides, goes grey or changes its words thereby ends the taps, just as it would stop a
    // player.
    void hurry(const std::string& name)
    {
        const auto look = [&] { return shows(name) && !window(name).isDisabled() ? textOf(name) : "gone"; };
        const std::string offer = look();
        for (int taps = 0; taps < 3 && look() == offer; ++taps) {
            tapInTime(name);
            app::Awaited::takeWordForAnswer(); // the server may always tell of something else
            // The taps are some 300 ms apart, so at a lag of 5000 all three are over long before
            // an answer can come.
            playFor(300);
        }
    }
};

TEST_F(EagerHand, ComesToTheSameOnASlowLine)
{
    const auto board = [](int number) { return "PetBoxDlg/Back/Box" + std::to_string(number); };
    const Case cases[] = {
        {"the role's points",
         [] {
             CCharacterLabelDlg::GetSingletonDialog()->Show(CCharacterLabelDlg::kProperties);
             dynamic_cast<CEGUI::TabControl&>(window("CharacterPropertyDlg/pages")).setSelectedTabAtIndex(1);
         },
         [this] {
             // Until a point fewer is free.
             for (int time = 0; time < 3 && textOf("CharacterPropertyDlg/Points/free") == "5"; ++time) {
                 tapInTime("CharacterPropertyDlg/Points/more2");
                 hurry("CharacterPropertyDlg/Points/confirm");
             }
         }},
        {"a pet's points",
         [this] {
             addCub([](Pet& cub) { cub.point = 20; });
             CPetLabelDlg::GetSingletonDialog()->Show(0);
             press("PetPropertyDlg/relax"); // the cub is chosen when no other fights
         },
         [this] {
             press("PetPropertyDlg/Points/recommend");
             press("PetPropertyDlg/Points/less0");
             hurry("PetPropertyDlg/Points/confirm");
         }},
        {"a meeting in the tavern", [] { CXiaKeJiuGuanDlg::GetSingletonDialogAndShowIt(); },
         [this] {
             press("quackdirecternew/hundred");
             // The first meeting is agreed to in a question. The hurried taps follow at once,
             // while its answer may still be under way.
             agree();
             hurry("quackdirecternew/hundred");
             hurry("quackdirecternew/thousand");
         }},
        {"a villager's shop", [] { standAt(sample::kMerchant); },
         [this] {
             // On a slow line all three visits are made before the first menu comes. The list of
             // open dialogs at the end then shows whether a late answer has opened one too many.
             for (int time = 0; time < 3; ++time) {
                 GetMainCharacter()->OnVisitNpc(sceneNpcOfBase(sample::kMerchant));
                 playFor(300);
             }
             ASSERT_TRUE(playUntil([] { return CNpcDialog::GetSingleton(); }));
             playFor(100);
             choose("your goods");
         }},
        {"digging for antiques",
         [this] {
             give(sample::kSpade, 20);
             CAntiqueDlg::GetSingletonDialogAndShowIt();
         },
         [this] { hurry("CBGDialog/quick"); }},
        {"eggs for the last places",
         [&, this] {
             // Writing to the record tells the client nothing, so the message below brings it the
             // same capacity. Both sides must agree on 3.
             server.forEachPlayer([](sample::Player& player) { sample::recordOf(player).petCapacity = 3; });
             pet::SRefreshPetColumnCapacity room;
             room.columnid = kCarriedPets;
             room.capacity = 3;
             receive(room);
             sendWith(&pet::CEnterPetIsland::islandid, 55);
             exchange();
             for (const int number : {2, 7, 12}) {
                 press(board(number));
                 playFor(1500);
             }
         },
         [&, this] {
             for (const int number : {2, 7, 12}) {
                 tapInTime(board(number));
                 playFor(100);
                 hurry("PetBoxDlg/Back/OK");
             }
         }},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        std::string expected;
        // The run without lag has to come first, since its result is what the runs at 400 and 5000
        // are measured against.
        for (const int lag : {0, 400, 5000}) {
            startAnew();
            one.prepare();
            playFor(500);
            // Set only after the preparation has had 500 ms to finish, so that the lag falls on
            // the hurried taps alone.
            server.setLag(lag);
            one.play();
            // Longer than the greatest lag of 5000, so that late answers are in before the books
            // are read. Large frames shorten the wait, and the next run gets its finer ones back.
            frameTime = 500;
            playFor(7000);
            frameTime = 100;
            const std::string found = belongings(server);
            if (lag == 0)
                expected = found;
            EXPECT_EQ(found, expected) << lag;
        }
    }
}

TEST_F(EagerHand, SeesWhichButtonsWaitAndUntilWhen)
{
    // The button watched is not always the one tapped: a tap on tenyear must make thousand wait as
    // well, and a confirmation must hold back the buttons that spread points.
    const struct {
        const char* button;
        std::function<void()> open, tap;
    } cases[] = {
        {"CharacterPropertyDlg/Points/more2",
         [] {
             CCharacterLabelDlg::GetSingletonDialog()->Show(CCharacterLabelDlg::kProperties);
             dynamic_cast<CEGUI::TabControl&>(window("CharacterPropertyDlg/pages")).setSelectedTabAtIndex(1);
         },
         [this] {
             press("CharacterPropertyDlg/Points/more2");
             press("CharacterPropertyDlg/Points/confirm");
         }},
        {"PetPropertyDlg/Points/recommend",
         [this] {
             addCub([](Pet& cub) { cub.point = 20; });
             CPetLabelDlg::GetSingletonDialog()->Show(0);
             press("PetPropertyDlg/relax");
         },
         [this] {
             press("PetPropertyDlg/Points/recommend");
             press("PetPropertyDlg/Points/confirm");
         }},
        {"quackdirecternew/thousand", [] { CXiaKeJiuGuanDlg::GetSingletonDialogAndShowIt(); },
         [this] { press("quackdirecternew/tenyear"); }},
        {"CBGDialog/quick",
         [this] {
             give(sample::kSpade, 20);
             CAntiqueDlg::GetSingletonDialogAndShowIt();
         },
         [this] { press("CBGDialog/go"); }},
        {"PartnerRecord/gobtn",
         [this] {
             kestal::gsp::instancezone::enchou::SEnChouInfo record;
             record.entertimes = 2;
             receive(record);
         },
         [this] { press("PartnerRecord/gobtn"); }},
        {"enchoulu/Get", [] { CEnChouRewardDlg::GetSingletonDialogAndShowIt()->InitReward(1, 1); },
         [this] { press("enchoulu/Get"); }},
        {"PetPassing/Start",
         [this] {
             addCub();
             addCub();
             CDouZhuanXingYiDlg::GetSingletonDialogAndShowIt()->SetNpcID(0);
             press("PetPassing/petback/Pet2");
         },
         [this] {
             press("PetPassing/Start");
             agree();
         }},
        {"PetBoxDlg/again",
         [this] {
             sendWith(&pet::CEnterPetIsland::islandid, 55);
             exchange();
         },
         [this] {
             press("PetBoxDlg/again");
             agree();
         }},
        {"NpcSellItem/buyBtn",
         [] {
             CNpcSellItemDlg::GetSingletonDialogAndShowIt()->AddNpcSellItem(
                 sample::kMerchant, {}, sample::npcKeyOf(sample::kMerchant), eNpcSellGoods);
         },
         [this] { press("NpcSellItem/buyBtn"); }},
        {"Greenchannel/OK", [] { CGreenChannel::Offer(sample::kElixir); }, [this] { press("Greenchannel/OK"); }},
    };
    // The counter lives as long as the loop and numbers the pictures from 1.
    for (int number = 0; const auto& [button, open, tap] : cases) {
        SCOPED_TRACE(button);
        startAnew();
        open();
        playFor(500);
        // Without this check a button that was grey from the start would pass the one after the
        // tap.
        EXPECT_FALSE(window(button).isDisabled());
        // From here on no answer comes. The button has to go grey within 100 ms and, by a time
        // limit of the client's own, be free again within 12 seconds.
        server.setMute(true);
        tap();
        playFor(100);
        EXPECT_TRUE(window(button).isDisabled());
        savePicture("waiting_" + std::to_string(++number));
        EXPECT_TRUE(playUntil([&] { return !window(button).isDisabled(); }, 12'000)) << "no answer comes";
    }
}

TEST_F(EagerHand, BuysOneRankOnAnyLine)
{
    const auto tapTwice = [this](const std::string& name) {
        // The place is found once, before the first tap. The second tap lands there whatever has
        // come up in the meantime, as with a hand that does not look.
        const gui::Vector2f place = centreOf(name);
        for (int taps = 0; taps < 2; ++taps) {
            tapAt(place, 0);
            playFor(250);
        }
    };
    // Both the button and the OK of the question are tapped twice, which must still buy a single
    // rank.
    const auto rise = [&] {
        tapTwice("Vip/buy");
        savePicture("rank_asked");
        tapTwice(confirmBox() + "/OK");
    };
    const auto ingots = [] { return GetMainRoleDataManager()->GetYuanBaoNumber(); };
    frameTime = 50;
    for (const int lag : {0, 200, 1500}) {
        SCOPED_TRACE(lag);
        startAnew();
        RunScriptString("VipDialog.getInstanceAndShow()");
        server.setLag(lag);
        rise();
        // About 500 ms have been played since the first tap on OK. That is enough for the answer
        // at a lag of 0 or 200, but not at 1500.
        EXPECT_EQ(window("Vip/buy").isDisabled(), lag == 1500);
        playFor(2000);
        EXPECT_EQ(textOf("Vip/rank"), "Patron");
        // A second purchase would show here, even if the rank's name stayed the same.
        EXPECT_EQ(ingots(), 150);
        EXPECT_EQ(question(), "");
    }
    // The lag is still 1500 from the last round, so word of the loss is on its way while the taps
    // are made. Only 150 - 149 = 1 ingot is left, and the server refuses.
    server.forEachPlayer([](const sample::Player& player) { sample::giveYuanbao(player, -149); });
    rise();
    EXPECT_TRUE(window("Vip/buy").isDisabled());
    playFor(2000);
    EXPECT_FALSE(window("Vip/buy").isDisabled()) << "it is refused";
    EXPECT_EQ(textOf("Vip/rank"), "Patron");
    EXPECT_EQ(ingots(), 1);
}

/// The same wherever a hand gets to.
class EagerTour : public EveryButton {
protected:
    // The first pass explores the dialog through tapAllAfter(), whose calls of startAnew() and
    // tap() arrive at the overrides below and fill m_steps. The second pass repeats these steps
    // with lag and expects the same belongings after each.
    void playTwice(const std::string& opening, const std::function<void()>& open)
    {
        SCOPED_TRACE(opening);
        m_lag = 0;
        m_steps.clear();
        tapAllAfter(opening, open);
        m_lag = 1500;
        // The overrides add to m_steps only while the lag is 0. That keeps the vector unchanged,
        // and this reference valid, during the replay.
        for (const Step& step : m_steps) {
            if (step.button.empty()) {
                startAnew();
                open();
                settle();
                continue;
            }
            tap(step.button);
            // Walks may end later, too.
            if (!playUntil([&] { return belongings(server) == step.end; }, 6000)) {
                ADD_FAILURE() << step.button << '\n' << belongings(server) << "\ninstead of\n" << step.end;
                // Later steps build on this state, so comparing them would only repeat the same
                // difference.
                return;
            }
        }
    }

private:
    struct Step {
        std::string button; ///< none for a new beginning
        std::string end = {};
    };

    void startAnew() override
    {
        // The login itself goes without lag in both passes; the lag of the pass applies from the
        // moment the world is entered.
        server.setLag(0);
        EveryButton::startAnew();
        server.setLag(m_lag);
        if (m_lag == 0)
            m_steps.push_back({});
    }

    void tap(const std::string& name) override
    {
        // Empty until the first tap, so that only the second one depends on the words being
        // unchanged.
        std::optional<gui::String> offer;
        for (int taps = 0; taps < 2; ++taps) {
            const Choices now = choices();
            const auto found = now.find(name);
            if (found == now.end() || (offer && *offer != found->second.words))
                break;
            offer = found->second.words;
            // The tap may destroy the button. The reference then yields null, which also ends the
            // wait below.
            const ui::WindowRef button(found->second.button);
            const int64_t before = base::nowMs();
            tapAt(found->second.place);
            server.tick(static_cast<int>(base::nowMs() - before));
            playFor(250);
            // Nobody taps what is grey.
            playUntil(
                [&] { return !button.get() || !button.get()->isEffectiveVisible() || !button.get()->isDisabled(); },
                12'000);
        }
        settle();
        // Written even if the button was not to be found, so that each tap of the first pass has
        // its counterpart in the second.
        if (m_lag == 0)
            m_steps.push_back({name, belongings(server)});
    }

    void settle()
    {
        // More than the 1500 ms of lag, so that an answer to the last tap can arrive before the
        // belongings are read.
        playFor(2500);
        CGreenChannel::OnExit(); // it sells what the player has run out of, and on a good line he knows sooner
    }

    int m_lag = 0;
    std::vector<Step> m_steps;
};

/// Some of the dialogs, or with KESTAL_ALL_DIALOGS each, and the main screen.
TEST_F(EagerTour, ComesToTheSameOnASlowLine)
{
    allowError("is not sent: a field fails its check"); // some are opened without the item that they are for
    const int stride = std::getenv("KESTAL_ALL_DIALOGS") ? 1 : 12;
    if (stride > 1) {
        // Marks the main screen's buttons as tapped, which keeps the short tour to the dialogs. In
        // the full one they count as new and are tapped, too.
        enterWorld();
        leaveOut();
    }
    // Only classes derived from CDialog are counted, so the short tour takes those numbered 0, 12,
    // 24 and so on.
    forEveryDialog([&, number = 0]<class Dialog>(const char* name) mutable {
        if constexpr (std::derived_from<Dialog, CDialog>)
            if (number++ % stride == 0)
                playTwice(name, [] { Dialog::GetSingletonDialogAndShowIt(); });
    });
}

} // namespace
} // namespace test
