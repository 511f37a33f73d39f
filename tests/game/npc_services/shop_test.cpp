/*
 * Exercises the windows that trade: the shop with its coins, ingots and scores, the sale from the
 * bag, the buying back, and the quick purchase. Some tests visit a merchant and watch the bag and
 * the money change by the server's answers; others open a window directly, feed it messages and
 * count the orders that leave. The client checks count, means and space before it sends an order,
 * so a refusal shows as a tip with no request. A sent order disables the button until an answer
 * arrives.
 */
#include "game/npc/shop/quick_buy.h"
#include "game/npc/shop/sell_dialog.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/ui/item_tips/tips_maker.h"
#include "protocol/common.h"
#include "protocol/msg.h"
#include "tests/game/npc_services/at_npc.h"
#include "ui/tips/tips.h"

namespace test {
namespace {

class Shop : public AtNpc {
protected:
    // Opens the shop if it isn't there yet. To ask whether it is open, use
    // CNpcSellItemDlg::GetSingleton(), which the tests expect to be null after closing.
    static CNpcSellItemDlg& shop() { return *CNpcSellItemDlg::GetSingletonDialogAndShowIt(); }
    static std::string ware(int number) { return "NpcSellItem/backimage/Item" + std::to_string(number); }
    static std::string tip(int id) { return gui::toUtf8(gui::fromWide(TipText(id))); }

    /// Without its colour.
    static std::string figure(const std::string& name)
    {
        const std::string text = textOf(name);
        // Cuts up to the last bracket: "[x]150" gives "150". Text without a bracket comes back
        // whole, because npos + 1 wraps round to 0.
        return text.substr(text.rfind(']') + 1);
    }

    void rightClick(int number)
    {
        // The event is fired at the ware's window itself, with the right button filled in by hand.
        gui::MouseEventArgs click(&window(ware(number)));
        click.button = CEGUI::RightButton;
        click.window->fireEvent(gui::Window::EventMouseClick, click);
    }
};

TEST_F(Shop, TheMerchantSells)
{
    enterWorld();
    const int potions = bagItemCount(sample::kPotion);
    const int64_t money = packMoney();
    visit(sample::kMerchant);
    choose("your goods");
    EXPECT_FALSE(CNpcDialog::GetSingleton());
    // The first ware is already chosen with a count of 1 when the shop opens, and a tap on it or
    // on its icon adds one more. Two taps make 3 pieces at 50, hence 150.
    press(ware(1));
    press(ware(1) + "/Icon");
    EXPECT_EQ(figure("NpcSellItem/money"), "150");
    savePicture("npc_shop");

    press("NpcSellItem/buyBtn");
    EXPECT_EQ(bagItemCount(sample::kPotion), potions + 3);
    EXPECT_EQ(figure("NpcSellItem/money1"), std::to_string(money - 150));
    // A completed purchase clears the choice, so the description is empty and the next press can
    // merely give a tip.
    EXPECT_EQ(textOf("NpcSellItem/sellDialog/shuoming/name") + textOf("NpcSellItem/sellDialog/shuoming/main"), "");
    press("NpcSellItem/buyBtn");
    EXPECT_EQ(lastTip(), tip(140948));

    press(ware(1));
    press("NpcSellItem/num");
    // The first digit typed replaces the count of 1 and isn't appended to it: 5 pieces are bought,
    // not 15.
    press("numberinput/btn5");
    savePicture("npc_shop_count");
    press("NpcSellItem/buyBtn");
    EXPECT_EQ(bagItemCount(sample::kPotion), potions + 3 + 5);

    press("NpcSellItem/NextPage");
    // The same list arriving again must not throw the player back to the first page. Cell 1 still
    // shows the Silk Pouch of the last page, where there is no next one.
    shop().AddNpcSellItem(sample::kMerchant, {}, sample::npcKeyOf(sample::kMerchant), eNpcSellGoods);
    EXPECT_EQ(textOf(ware(1) + "/name"), "Silk Pouch");
    EXPECT_EQ(textOf(ware(6) + "/name"), "Rebirth Pill");
    EXPECT_TRUE(window("NpcSellItem/NextPage").isDisabled());

    server.forEachPlayer([](sample::Player& player) { sample::sendTo(player, sample::kHills, sample::cell(44, 54)); });
    exchange();
    press(ware(1));
    press("NpcSellItem/buyBtn");
    step();
    // A purchase under way would have disabled the button, so an enabled one shows that nothing is
    // being waited for.
    EXPECT_FALSE(window("NpcSellItem/buyBtn").isDisabled()) << "the merchant is far away";
}

TEST_F(Shop, AWareStaysChosenWhenAnotherHasBeenBought)
{
    enterWorld();
    shop().AddNpcSellItem(sample::kMerchant, {}, 7, eNpcSellGoods);
    press(ware(1));
    press("NpcSellItem/buyBtn");
    // The player chooses another ware before the answer to the first order has come.
    press(ware(2));
    kestal::gsp::msg::SBuyItemMsg bought;
    bought.kind = 2;
    // The answer names the potion, one piece for 50. It may clear the choice of the potion but not
    // that of the second ware.
    bought.values = {sample::kPotion, 1, 50};
    receive(bought);
    EXPECT_EQ(textOf("NpcSellItem/sellDialog/shuoming/name"), textOf(ware(2) + "/name"));
}

TEST_F(Shop, MedicinesAndJarsTellWhatTheyGive)
{
    enterWorld();
    shop().AddNpcSellItem(sample::kMerchant, {}, 7, eNpcSellGoods);
    auto& box = dynamic_cast<gui::RichEditbox&>(window("NpcSellItem/sellDialog/shuoming/main"));
    // The description is built directly from the item id, without choosing a ware, so items that
    // this merchant's list needn't contain can be checked too.
    for (const int ware : {sample::kPotion, sample::kHerb, sample::kElixir, sample::kFirstJar, sample::kLastJar}) {
        Tip::Item::CTipsMaker::MakeTips(ware, box, nullptr, true);
        EXPECT_THAT(textOf("NpcSellItem/sellDialog/shuoming/main"), testing::ContainsRegex("HP|MP")) << ware;
    }
}

TEST_F(Shop, TheMerchantBuysPelts)
{
    enterWorld();
    const int64_t money = packMoney();
    visit(sample::kMerchant);
    choose("wolf pelts");
    // Four pelts at 40 each bring 160.
    EXPECT_EQ(packMoney(), money + 4 * 40);
    EXPECT_EQ(bagItemCount(sample::kPelt), 0);
    // With the pelts gone, a new visit must not offer to buy them.
    visit(sample::kMerchant);
    EXPECT_THAT(menu(), testing::Not(HasSubstr("pelts")));
}

TEST_F(Shop, TheCountStopsAtTheMeansAndAHugeTotalIsRefused)
{
    enterWorld();
    // At 50 each, 170 pays for three potions and leaves 20, so the 9 typed below is cut down to 3.
    GetRoleItemManager()->SetPackMoney(170);
    shop().AddNpcSellItem(sample::kMerchant, {}, 7, eNpcSellGoods);
    press("NpcSellItem/num");
    press("numberinput/btn9");
    EXPECT_EQ(textOf("NpcSellItem/num"), "3");
    press("numberinput/btn11");
    press("numberinput/closed");
    press("NpcSellItem/buyBtn");
    EXPECT_EQ(lastTip(), tip(140947));

    GetRoleItemManager()->SetPackMoney(1'000'000'000);
    // A right click takes as many as possible at once, which with this much money is 99.
    rightClick(2);
    EXPECT_EQ(textOf("NpcSellItem/num"), "99");
    npc::SUpdateModNameFlagPrice dearer;
    dearer.prices.resize(1);
    dearer.prices.front().itemid = sample::kHerb;
    dearer.prices.front().price = 44'000'000;
    receive(dearer);
    // 99 times 44,000,000 is 4,356,000,000, more than 32 bits hold. Wrapped round it would be
    // 61,032,704, which the 1,000,000,000 in the bag would cover, and the order would go out. The
    // total therefore has to stay in 64 bits up to the comparison with the money.
    EXPECT_EQ(figure("NpcSellItem/money"), "4356000000");
    press("NpcSellItem/buyBtn");
    EXPECT_EQ(lastTip(), tip(100003));
    EXPECT_TRUE(sent<npc::CBuyItemFromNpc>().empty());
}

TEST_F(Shop, TheQuestionBuysWhatItAskedAbout)
{
    enterWorld();
    GetRoleItemManager()->SetPackMoney(100'000);
    shop().AddNpcSellItem(2, {}, 0, eNpcSellRepair);
    EXPECT_EQ(textOf(ware(3) + "/name"), "") << "it has no price";
    rightClick(1);
    rightClick(1);
    press("NpcSellItem/buyBtn");
    // The press has brought up a question, and until that is answered no order may leave.
    EXPECT_TRUE(sent<npc::CBuyItemFromNpc>().empty());

    // Moves the choice to another ware while the question is still open. The order must keep to
    // the ware and count that were asked about, 40 pieces of 36124.
    rightClick(2);
    for (auto each = CEGUI::WindowManager::getSingleton().getIterator(); !each.isAtEnd(); ++each) {
        // The button is found by its caption, and hidden windows with the same caption are passed
        // over.
        if (gui::Window* button = each.getCurrentValue(); button->getText() == "OK" && button->isEffectiveVisible()) {
            press(gui::toUtf8(button->getName()));
            // Stops at once, as the press can close windows that the iterator still runs over.
            break;
        }
    }
    const npc::CBuyItemFromNpc order = sent<npc::CBuyItemFromNpc>().at(0);
    EXPECT_EQ(std::tuple(order.itemid, order.num, order.buytype), std::tuple(36124, 40, 4));
}

TEST_F(Shop, EachExchangeHasItsPriceItsRefusalAndItsScore)
{
    // A score shop: how to open it, what its first ware costs, the tip for too low a score, and
    // the flag that marks the score in messages.
    struct Case {
        void (CNpcSellItemDlg::*open)();
        int price, refusal;
        int8_t flag;
    };
    using Dialog = CNpcSellItemDlg;
    const Case cases[] = {
        {&Dialog::ExchangeGongde, 32, 145051, 3},
        {&Dialog::ExchangeAutumnDayScore, 33, 145162, 5},
        {&Dialog::ExchangeZhanDuiSaiScore, 34, 145623, 6},
        {&Dialog::ExchangeHuoYueDuShangChengScore, 35, 145659, 7},
    };
    enterWorld();
    for (const Case& each : cases) {
        SCOPED_TRACE(each.flag);
        // The requests are counted per case, so those of the case before have to go.
        server.forgetRequests();
        std::invoke(each.open, shop());
        EXPECT_FALSE(shows("NpcSellItem/tab11"));
        // One point short, such as 31 for a price of 32, must be refused; the exact price is sent
        // below and must be enough.
        receive(item::SExchangeSuc(each.flag, each.price - 1));
        step();
        press("NpcSellItem/buyBtn");
        EXPECT_EQ(lastTip(), tip(each.refusal));
        receive(item::SExchangeSuc(each.flag, each.price));
        press("NpcSellItem/buyBtn");
        const auto orders = sent<item::CExchangeItem>();
        ASSERT_EQ(orders.size(), 1);
        EXPECT_EQ(orders[0].flag, each.flag);
        EXPECT_EQ(orders[0].itemid, sample::kElixir);
        // The comparison counts as 0 or 1: the shop with flag 3 doesn't ask for its score on
        // opening, while those with 5, 6 and 7 ask once.
        EXPECT_EQ(sent<item::CReqScore>().size(), each.flag >= 5);
    }
    EXPECT_EQ(textOf(ware(2) + "/name"), "") << "the ruby is for level 40";

    // The same window turns from a score shop into an ordinary one, so the tab that was hidden and
    // the captions have to come back.
    shop().AddNpcSellItem(sample::kMerchant, {}, 7, eNpcSellGoods);
    EXPECT_TRUE(shows("NpcSellItem/tab11"));
    EXPECT_EQ(textOf("NpcSellItem/sellDialog/title/name"), "Shop");
    EXPECT_EQ(textOf("NpcSellItem/tab1"), "Goods");
}

TEST_F(Shop, TheVillageRewardsEveryEffort)
{
    enterWorld();
    const int elixirs = bagItemCount(sample::kElixir);
    for (const char* prizes : {"moon festival", "team contest", "the diligent"}) {
        visit(sample::kFarmer);
        choose("my efforts");
        choose(prizes);
        // The score comes from the server here; a zero would mean that it hadn't arrived.
        EXPECT_NE(figure("NpcSellItem/money1"), "0") << prizes;
        press("NpcSellItem/buyBtn");
    }
    EXPECT_EQ(bagItemCount(sample::kElixir), elixirs + 3);
    // What is left in the last of the three shops once its elixir has been paid for.
    EXPECT_EQ(figure("NpcSellItem/money1"), "165");
}

TEST_F(Shop, OnePremiumBalanceMustCoverThePrice)
{
    enterWorld();
    CMainRoleDataManager& role = *GetMainRoleDataManager();
    role.SetYuanBaoNumber(7);
    role.SetBindYuanBaoNuber(7);
    shop().BuyExpandCapacityItem(eExpandBagCapacity);
    // The window shows the sum of both balances, 7 and 7, yet neither covers the price alone, and
    // the two may not be added up to pay it.
    EXPECT_EQ(figure("NpcSellItem/money1"), "14");
    press("NpcSellItem/buyBtn");
    EXPECT_EQ(lastTip(), tip(142686));
    // With 10 the bound balance suffices by itself, and the order says so with buytype 6.
    role.SetBindYuanBaoNuber(10);
    press("NpcSellItem/buyBtn");
    EXPECT_EQ(sent<npc::CBuyItemFromNpc>().at(0).buytype, 6);

    role.SetBindYuanBaoNuber(10);
    step();
    shop().AddNpcSellItem(11, {}, 0, eNpcSellPortable);
    press("NpcSellItem/buyBtn");
    GetRoleItemManager()->SetPackMoney(7);
    step();
    press("NpcSellItem/buyBtn");
    EXPECT_EQ(lastTip(), tip(100003));
    GetRoleItemManager()->SetPackMoney(8);
    role.SetBindYuanBaoNuber(0);
    press("NpcSellItem/buyBtn");
    EXPECT_FALSE(CNpcSellItemDlg::GetSingleton());
    EXPECT_EQ(sent<item::CBuySuiShenShangDian>().size(), 1);
}

TEST_F(Shop, WhatIsSoldFromTheBagCanBeBoughtBack)
{
    enterWorld();
    // The sale and the buying back below change the bag and the money through the server's
    // answers.
    server.setMute(false);
    const int64_t money = packMoney();
    press("Hud/bag/button");
    press("MainPackDlg/tidy1");
    EXPECT_FALSE(shows("MainPackDlg"));
    press("SellItem/right/item0");
    // A second tap on the same piece must not count it twice: the total stays at 80, the worth of
    // one pair of boots.
    press("SellItem/right/item0");
    EXPECT_EQ(textOf("SellItem/sellMoney"), "80");
    savePicture("npc_sale");
    press("SellItem/sell");
    EXPECT_EQ(bagItemCount(sample::kBoots), 0);
    // The sale window is closed and given time to go before the bag's other button opens the shop.
    CSellItemToNpcDlg::OnExit();
    playFor(500);

    press("MainPackDlg/tidy2");
    EXPECT_EQ(figure(ware(1) + "/money"), "60");
    CNpcSellItemDlg::OnExit();
    playFor(500);
    press("MainPackDlg/tidy2");
    press("NpcSellItem/tab11");
    // Opening the tab of sold things asks the server for them once.
    EXPECT_EQ(sent<item::CGetBagInfo>().size(), 1);
    EXPECT_EQ(textOf(ware(1) + "/name"), "Cloud Boots");
    press(ware(1));
    press("NpcSellItem/buyBtn");
    EXPECT_EQ(bagItemCount(sample::kBoots), 1);
    // The sale brought 80 and the way back costs 250, so the player ends 170 poorer.
    EXPECT_EQ(packMoney(), money + 80 - 250);
    EXPECT_EQ(textOf(ware(1) + "/name"), "");
}

TEST_F(Shop, WhatWasSoldIsAskedForAnewEvenAfterALateAnswer)
{
    enterWorld();
    // The requests aren't forgotten between the rounds, so the total must be 1 and then 2.
    for (const size_t requests : {1, 2}) {
        shop().AddNpcSellItem(sample::kMerchant, {}, 7, eNpcSellGoods);
        press("NpcSellItem/tab11");
        EXPECT_EQ(sent<item::CGetBagInfo>().size(), requests);
        CNpcSellItemDlg::OnExit();
        playFor(500);
        // The answer comes after the shop has been closed. It must not be taken for a list that
        // the next shop can use, or the second request would be missing.
        receive(item::SGetBagInfo(BagTypes::REPURCHASE, {}));
    }
}

TEST_F(Shop, AFullBagTakesNothingBack)
{
    enterWorld();
    shop().AddNpcSellItem(sample::kMerchant, {}, 7, eNpcSellGoods);
    kestal::gsp::Item boots;
    boots.id = sample::kBoots;
    boots.key = 1;
    boots.number = 1;
    kestal::gsp::Bag sold;
    sold.capacity = 10;
    sold.items = {boots};
    receive(item::SGetBagInfo(BagTypes::REPURCHASE, sold));
    kestal::gsp::Bag full;
    // One cell with the boots in it makes the bag full.
    full.capacity = 1;
    // Enough for the 250 that the boots cost, so the refusal is due to the lack of space and not
    // of money.
    full.money = 1000;
    full.items = {boots};
    receive(item::SGetBagInfo(BagTypes::BAG, full));
    press("NpcSellItem/tab11");
    press(ware(1));
    press("NpcSellItem/buyBtn");
    EXPECT_EQ(lastTip(), tip(120059));
    EXPECT_TRUE(sent<npc::CRepurchaseFromNpc>().empty());
}

TEST_F(Shop, FourPiecesFitAndOneThatIsGoneLeavesItsCell)
{
    enterWorld();
    give(sample::kIronSword, 4);
    CSellItemToNpcDlg::GetSingletonDialogAndShowIt()->SetNpcID(7, {});
    // Nothing has been chosen yet, so this gives a tip.
    press("SellItem/sell");
    EXPECT_EQ(lastTip(), tip(141225));
    // The bag holds the boots and four swords, but the sale has room for four pieces, so the fifth
    // tap is refused.
    for (int cell = 0; cell < 5; ++cell)
        press("SellItem/right/item" + std::to_string(cell));
    EXPECT_EQ(lastTip(), tip(141034));
    // The boots at 80 and three swords at 100 make 380.
    EXPECT_EQ(textOf("SellItem/sellMoney"), "380");

    // Takes one sword out of the sale, which leaves 280.
    press("SellItem/cell2");
    // The boots leave the bag while they are up for sale. Their 80 must go from the total, which
    // leaves 200, and the two swords that remain must stay chosen.
    GetRoleItemManager()->RemoveItemList(BagTypes::BAG, {GetRoleItemManager()->GetItemKeyByBaseID(sample::kBoots)});
    EXPECT_EQ(textOf("SellItem/sellMoney"), "200");
    EXPECT_FALSE(CSellItemToNpcDlg::GetSingleton()->AlreadySelected(0));
    EXPECT_TRUE(CSellItemToNpcDlg::GetSingleton()->AlreadySelected(1));
    press("SellItem/sell");
    EXPECT_EQ(sent<npc::CSellItemToNpc>().at(0).itemkeys.size(), 2);
}

TEST_F(Shop, AQuickPurchaseNeedsACountAndTheIngots)
{
    constexpr int kHorn = 37741;
    enterWorld();
    server.setMute(false);
    server.forEachPlayer([](sample::Player& player) { sample::giveYuanbao(player, 10); });
    exchange();
    const int ingots = GetMainRoleDataManager()->GetYuanBaoNumber(), horns = bagItemCount(kHorn);
    // The second offer replaces the first, so the window must describe the horn.
    CGreenChannel::Offer(sample::kElixir);
    CGreenChannel::Offer(kHorn);
    EXPECT_THAT(textOf("Greenchannel/Describe"), testing::StartsWith("One blast"));
    savePicture("npc_quick_buy");

    // Of these counts just the 2 may lead to an order. It costs 10 ingots, exactly what was given
    // above; zero, a count that is too large and an empty field must send nothing.
    for (const char* count : {"0", "1000", "2", ""}) {
        window("Greenchannel/Num").setText(count);
        press("Greenchannel/OK");
    }
    EXPECT_THAT(tips(), Contains(tip(140783)));
    EXPECT_EQ(sent<npc::CBuyItemFromNpc>().size(), 1);
    EXPECT_EQ(bagItemCount(kHorn), horns + 2);
    EXPECT_EQ(GetMainRoleDataManager()->GetYuanBaoNumber(), ingots - 10);
}

TEST_F(Shop, EachPurchaseWaitsForTheBalanceTheWareOrARefusal)
{
    // These helpers return functions, so the table below can hold a shop's opening and its payment
    // without running them yet.
    const auto opens = [](enumNpcSellType type, int list = 0) {
        return [=] { shop().AddNpcSellItem(list, {}, 7, type); };
    };
    const auto exchanges = [](void (CNpcSellItemDlg::*open)()) { return [=] { std::invoke(open, shop()); }; };
    const auto offers = [](bool throughShop) {
        return [=] { CGreenChannel::GetSingletonDialogAndShowIt()->SetItem(sample::kElixir, 1, throughShop); };
    };
    const auto money = [] { GetRoleItemManager()->SetPackMoney(100'000); };
    const auto ingots = [] { GetMainRoleDataManager()->SetYuanBaoNumber(1000); };
    const auto boundIngots = [] { GetMainRoleDataManager()->SetBindYuanBaoNuber(1000); };
    const auto score = [this](int8_t kind) { return [=, this] { receive(item::SExchangeSuc(kind, 1000)); }; };
    // One row for each way to buy. The payment is also the balance message or change that is
    // expected to free the button again.
    const struct {
        const char* name;
        std::function<void()> open, pay;
        // The shop's button unless a row names another one, as the two quick purchases do.
        const char* button = "NpcSellItem/buyBtn";
    } cases[] = {
        {"goods", opens(eNpcSellGoods, sample::kMerchant), money},
        {"the bag's own", opens(eNpcSellRepair, 1), money},
        {"portable", opens(eNpcSellPortable, 11), boundIngots},
        {"capacity", [] { shop().BuyExpandCapacityItem(eExpandBagCapacity); }, ingots},
        {"literary score", exchanges(&CNpcSellItemDlg::ExchangeWenCai), score(1)},
        {"martial merit", exchanges(&CNpcSellItemDlg::ExchangeWuxun), score(2)},
        {"merit", exchanges(&CNpcSellItemDlg::ExchangeGongde), score(3)},
        {"festival", exchanges(&CNpcSellItemDlg::ExchangeAutumnDayScore), score(5)},
        {"team contest", exchanges(&CNpcSellItemDlg::ExchangeZhanDuiSaiScore), score(6)},
        {"activities", exchanges(&CNpcSellItemDlg::ExchangeHuoYueDuShangChengScore), score(7)},
        {"quickly, by a script", offers(false), ingots, "Greenchannel/OK"},
        {"quickly", offers(true), ingots, "Greenchannel/OK"},
    };
    const auto ware = [this] { give(sample::kElixir); };
    const auto refusal = [this] {
        kestal::gsp::msg::SSendMsgNotify notice;
        notice.msgid = shop::kTooFewCoinsTip;
        receive(notice);
    };
    enterWorld();
    // The means are there before the first window opens, so a missing balance can't stop an order.
    money(), ingots(), boundIngots();
    for (const auto& [name, open, pay, button] : cases) {
        SCOPED_TRACE(name);
        open();
        // A score has to be set after its shop has opened; for the other kinds this merely repeats
        // the balance.
        pay();
        // Three events end the waiting: a balance that is set anew, a ware that arrives, and a
        // refusal. The answers are made by hand, so each round shows the effect of one of them.
        for (const auto& answer : std::initializer_list<std::function<void()>>{pay, ware, refusal}) {
            server.forgetRequests();
            // Impatient taps must not buy again: three presses, one order.
            for (int taps = 0; taps < 3; ++taps)
                press(button);
            // The shops order through different messages, and a purchase may use just one of them,
            // once.
            EXPECT_EQ(sent<npc::CBuyItemFromNpc>().size() + sent<item::CExchangeItem>().size() +
                          sent<item::CBuySuiShenShangDian>().size(),
                      1);
            EXPECT_TRUE(window(button).isDisabled());
            answer();
            EXPECT_TRUE(playUntil([&] { return !window(button).isDisabled(); }, 500));
        }
        // A row has opened one of the two windows; closing both spares the loop from telling them
        // apart.
        CNpcSellItemDlg::OnExit();
        CGreenChannel::OnExit();
        playFor(500);
    }
}

TEST_F(Shop, ALogoutTakesEverythingAlong)
{
    enterWorld();
    visit(sample::kMerchant);
    shop().AddNpcSellItem(1, "MainPackDlg", 0, eNpcSellRepair);
    CSellItemToNpcDlg::GetSingletonDialogAndShowIt()->SetNpcID(0, "MainPackDlg");
    CGreenChannel::Offer(sample::kElixir);
    Send(kestal::gsp::CReturnToLogin());
    // The role's data is gone once the item manager is null. The windows depend on it, so none of
    // the four may outlive it.
    EXPECT_TRUE(playUntil([] { return !GetRoleItemManager(); }));
    playFor(500);
    EXPECT_FALSE(CNpcDialog::GetSingleton() || CNpcSellItemDlg::GetSingleton() || CSellItemToNpcDlg::GetSingleton() ||
                 CGreenChannel::GetSingleton());
}

} // namespace
} // namespace test
