/*
 * Opens tooltips for items, skills and other things, then reads back their words, buttons and
 * place, and the requests that a press on them sends. The item tests put an item in a bag, hand it
 * to the one tooltip dialog and look at the windows whose names start with ItemTips. As that
 * dialog is reused within a test, several checks depend on what an earlier call left open in it.
 * Skills have dialogs of their own, and the placing beside a point is tested as plain arithmetic
 * without a world.
 */
#include "app/frame/application.h"
#include "config/item.h"
#include "game/activities/antiques/antique_tip.h"
#include "game/battle/dialogs/skill_panel.h"
#include "game/role/data/role_data.h"
#include "game/social/chat/insert/insert_panel.h"
#include "game/ui/cells/float_skill_dialog.h"
#include "game/ui/item_tips/tips_maker.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "game/ui/tooltips/pet_tips.h"
#include "game/ui/tooltips/skill_tips.h"
#include "game/ui/tooltips/star_suit_tips.h"
#include "gui/widgets/cells/item_cell.h"
#include "gui/widgets/tips/message_tip.h"
#include "tests/game/tooltips/belongings.h"
#include "ui/boxes/ask.h"
#include "ui/boxes/message_manager.h"
#include "ui/tips/tips.h"

namespace {

using namespace kestal::gsp;
using namespace testing;

class Tooltips : public test::WithItems {
protected:
    void SetUp() override { enterWorld(64); }

    static CToolTipsDlg& tooltip() { return *CToolTipsDlg::GetSingletonDialog(); }
    // The cast is to a reference, so a window of another type throws and fails the test instead of
    // giving null.
    static gui::RichEditbox& box(const std::string& name) { return dynamic_cast<gui::RichEditbox&>(window(name)); }
    static std::string wordsIn(const std::string& name) { return gui::toUtf8(box(name).GetPureText()); }

    // Returns an item that counts as fully known, so that SetTipsItem shows it at once. With own()
    // alone the tooltip may stay hidden until the server has sent the item's data.
    CRoleItem& described(int baseId, int key, int bag = BagTypes::BAG)
    {
        CRoleItem& item = own(baseId, key, 1, bag);
        item.GetObject()->SetNeedRequireData(false);
        return item;
    }
};

// Leaves entering the world to its tests, because one must replace table rows before that and the
// other needs a lower level.
struct SundryItem : test::WithItems {
    static constexpr int kHorn = 37741;
};

TEST(PlaceBeside, ATooltipChangesSidesWhereTheScreenEnds)
{
    // The place is the point plus a gap, 77 for items and 38 for skills. In the second case 900 +
    // 77 + 300 passes 1024, so the tooltip goes left to 900 - 300 = 600, and 577 + 200 passes 768,
    // so it goes up to 577 - 200 = 377. The fourth is taller than the screen and ends at the
    // bottom edge: 768 - 800 = -32. A skill keeps its gap on the left as well: 900 - 300 + 38 =
    // 638.
    const struct {
        gui::Vector2f point;
        gui::Sizef size;
        TipsGap gap;
        gui::Vector2f place;
    } cases[] = {{{10, 10}, {300, 200}, kBesideItem, {87, 87}},
                 {{900, 500}, {300, 200}, kBesideItem, {600, 377}},
                 {{10, 700}, {300, 200}, kBesideItem, {87, 577}},
                 {{10, 50}, {300, 800}, kBesideItem, {87, -32}},
                 {{900, 10}, {300, 200}, kBesideSkill, {638, 48}}};
    for (const auto& [point, size, gap, place] : cases)
        EXPECT_EQ(placeBeside(point, size, {1024, 768}, gap), place);
}

TEST_F(Tooltips, EachKindOfItemHasItsLines)
{
    const std::pair<int, std::vector<std::string>> cases[] = {
        {sample::kFodder, {"Effect: Feeds the pet", "Beans and dried fish."}},
        {sample::kElixir, {"Type: Rare medicine", "Level: 2", "Effect: Restores 1000"}},
        {sample::kCutRuby, {"Fits: Weapon", "When set: Attack +10"}},
        {sample::kPelt, {"Effect: The merchant buys it."}},
        {sample::kLetter, {"Type: Quest item", "In the elder's hand."}},
        {sample::kRobe, {"Not identified. Type: Armour", "Have it identified."}}};
    int key = 100;
    for (const auto& [baseId, lines] : cases) {
        // The key is raised before use, so the items have keys from 101 on and none takes
        // another's place.
        tooltip().SetTipsItem(&described(baseId, ++key), 100, 100, false);
        for (const std::string& line : lines)
            EXPECT_THAT(wordsIn("ItemTips"), HasSubstr(line));
    }

    Tip::Item::CTipsMaker::MakeTips(sample::kAzureSword, box("ItemTips"), nullptr, true);
    EXPECT_THAT(wordsIn("ItemTips"), HasSubstr("Attack +38")); // seven tenths of the row's
    // Goes by the kind alone. With no item behind the tooltip there is nothing to use, so the
    // button must be hidden.
    tooltip().RefreshItemTipsByBaseID(sample::kPotion, 100, 100);
    EXPECT_THAT(wordsIn("ItemTips"), HasSubstr("Effect: Restores 150 HP."));
    EXPECT_FALSE(shows("ItemTips/use"));
    // The box must be as high as its text, or the last lines would be cut off.
    EXPECT_GE(box("ItemTips").getTextRenderArea().getHeight(), box("ItemTips").GetExtendSize().d_height);
    savePicture("tooltip_kind");
    // The potion's tooltip is still up, so an id that yields no tooltip has to close it and not
    // leave the old words there.
    tooltip().RefreshItemTipsByBaseID(7, 100, 100);
    EXPECT_FALSE(tooltip().IsVisible());
}

TEST_F(SundryItem, SaysWhatItsOwnRowTells)
{
    // Leaves this table a single record without fields, so the words found below can't come from
    // it.
    setRows("item.CGroceryEffect", "<record id='1'/>");
    enterWorld();
    const auto wordsOf = [this](int item) {
        CToolTipsDlg::GetSingletonDialog()->SetTipsItem(&own(item, item), 100, 100, false);
        return textOf("ItemTips");
    };
    EXPECT_THAT(wordsOf(sample::kPelt), HasSubstr("Effect: The merchant buys it."));
    EXPECT_THAT(wordsOf(kHorn), AllOf(HasSubstr("One blast"), Not(HasSubstr("Effect:"))));
}

TEST_F(SundryItem, HasWordsBetweenItsLines)
{
    enterWorld(12); // too low for a gem's hole
    std::vector<int> ids;
    kestal::gsp::item::GetCItemAttrTableInstance().getAllID(ids);
    for (const int id : ids) {
        CRoleItem& item = own(id, id);
        item.GetObject()->SetNeedRequireData(false);
        if (auto* equipment = item.GetObjectAs<EquipObject>()) {
            // Identified and set with a gem, so that the longer text of equipment is built, with
            // its gem lines among those checked.
            equipment->identified = 1;
            equipment->gems = {sample::kCutRuby};
            equipment->gemAttributes = {{81, 10}};
        }
        CToolTipsDlg::GetSingletonDialog()->SetTipsItem(&item, 100, 100, false);
        // Finds two separators with nothing but empty B tags between them, which is what a section
        // without words would leave behind. It needs the parse text, since the pure text has no
        // tags.
        EXPECT_THAT(gui::toUtf8(dynamic_cast<gui::RichEditbox&>(window("ItemTips")).GenerateParseText()),
                    Not(ContainsRegex("\"TipsSeparator\"></I>(<B></B>)+<I s=\"MainControl\" i=\"TipsSeparator\"")))
            << id;
    }
}

TEST_F(Tooltips, EquipmentShowsAllThatIsInItAndStaysOnTheScreen)
{
    CRoleItem& sword = described(sample::kAzureSword, 101);
    auto& data = *sword.GetObjectAs<EquipObject>();
    data.identified = 1;
    data.gems = {sample::kCutRuby};
    data.gemAttributes = {{81, 10}};
    data.crystalnum = 3;
    data.skill = 400002;
    // These characters mean something in markup. The name must come out as it was typed and not be
    // parsed.
    data.producer = L"<T \"Smith\" & [font='x']";
    data.sexNeed = 2;
    data.roleNeed = {1, 6};
    sword.SetBind(true);
    tooltip().SetTipsItem(&sword, 800, 600, false);

    // The pattern fixes the order of the lines too, since each part is sought after the one before
    // it.
    EXPECT_THAT(wordsIn("ItemTips"),
                MatchesRegex(".*Score 275.*Type: Sword.*Level: 5.*Attack \\+55\\+15%.*Attack \\+10.*Set with 1 gem.*"
                             "Rain's Edge.*<T \"Smith\" & \\[font='x'\\] made this.*For women only.*"
                             "Swordsman, Swordswoman only.*It hums when rain is near\\..*"));
    EXPECT_THAT(gui::toUtf8(box("ItemTips").GenerateParseText()),
                ContainsRegex("e=\"150\".*e=\"149\".*maleOn.*stone0.*stone0"));
    EXPECT_EQ(textOf("ItemTips/use"), "Wear");
    // The unclipped rectangle still counts what sticks out of the screen, which a clipped one
    // would hide from the checks below.
    const gui::Rectf area = tooltip().GetWindow()->getUnclippedOuterRect().get();
    // A right edge at the given x means that the tooltip went to the left of the point.
    EXPECT_EQ(area.right(), 800);
    EXPECT_GE(area.top(), 0);
    EXPECT_LE(area.bottom(), 640);
    savePicture("tooltip_equipment");

    tapAt({20, 300});
    EXPECT_FALSE(tooltip().IsVisible());
    EXPECT_EQ(tooltip().RefreshTips(), 0) << "late data would open it again";
}

TEST_F(Tooltips, ItWaitsHiddenForTheItemsData)
{
    // Something is visible first, so the wait for the sword's data has to hide it and not leave
    // the pelt's words up.
    tooltip().SetTipsItem(&described(sample::kPelt, 101), 100, 100, false);
    CRoleItem& sword = own(sample::kIronSword, 102);
    exchange();
    // Forgets what was asked so far, so that the list checked below can be exact.
    server.forgetRequests();
    tooltip().SetTipsItem(&sword, 100, 100, false);
    EXPECT_FALSE(tooltip().IsVisible());
    EXPECT_THAT(sent<item::CItemTips>(), ElementsAre(Field(&item::CItemTips::itemkey, 102)));

    GNET::OctetsStream tips;
    tips << 1;
    receive(item::SItemTips(BagTypes::BAG, 102, tips));
    EXPECT_TRUE(tooltip().IsVisible());
    EXPECT_THAT(wordsIn("ItemTips"), HasSubstr("Attack +20"));
}

TEST_F(Tooltips, AScriptMayWriteTheTipsItself)
{
    // rawset sets the global without going through a metatable of _G. After the script has written
    // its words and returned 1, the box must hold those words and nothing of the native text.
    test::evaluate(R"(rawset(_G, 'LuaMakeTips', function(box, bag, key)
        box:AppendParseText('<T t="Item ' .. key .. '"></T>', false)
        return 1
    end))");
    tooltip().SetTipsItem(&described(sample::kPelt, 101), 100, 100, false);
    EXPECT_EQ(wordsIn("ItemTips"), "Item 101");
}

TEST_F(Tooltips, TheButtonsFitTheBag)
{
    tooltip().SetTipsItem(&described(sample::kPotion, 101, BagTypes::TEMP), 100, 100, true);
    EXPECT_TRUE(shows("ItemTips/use") && shows("ItemTips/delete"));
    EXPECT_EQ(textOf("ItemTips/use") + textOf("ItemTips/delete"), "TakeDiscard");
    // The last argument is true as before, but here it hides both buttons, while an item in the
    // TEMP bag keeps them.
    tooltip().SetTipsItem(&described(sample::kPotion, 102), 100, 100, true);
    EXPECT_FALSE(shows("ItemTips/use") || shows("ItemTips/delete"));
    tooltip().SetTipsItem(&described(sample::kBoots, 103, BagTypes::EQUIP), 100, 100, false);
    EXPECT_TRUE(shows("ItemTips/use") && !shows("ItemTips/delete"));
    // A hidden window still has its text, so Destroy is found although that button isn't shown.
    EXPECT_EQ(textOf("ItemTips/use") + textOf("ItemTips/delete"), "Take offDestroy");
}

TEST_F(Tooltips, AButtonActsOnlyOnTheItemShown)
{
    tooltip().SetTipsItem(&described(sample::kRedPacket, 101), 100, 100, false);
    tapOn("ItemTips/use");
    EXPECT_THAT(sent<item::CUseItem>(), ElementsAre(Field(&item::CUseItem::itemkey, 101)));

    // The server gives the key to another item while the tooltip stays.
    tooltip().SetTipsItem(&described(sample::kRedPacket, 102), 100, 100, false);
    tooltip().keepsOpen = true;
    // The newcomer has the same kind and the same key, so neither number can tell it from the item
    // shown.
    described(sample::kRedPacket, 102);
    ASSERT_TRUE(tooltip().IsVisible());
    tapOn("ItemTips/use");
    EXPECT_THAT(sent<item::CUseItem>(), SizeIs(1));
}

TEST_F(Tooltips, ItsButtonsDoNothingForAKindOfItem)
{
    tooltip().RefreshItemTipsByBaseID(sample::kPotion, 100, 100, false, 0, false);
    for (const char* button : {"ItemTips/use", "ItemTips/delete"}) {
        tapOn(button);
        EXPECT_TRUE(tooltip().IsVisible()) << button;
    }
}

TEST_F(Tooltips, ItOutlivesItsItem)
{
    {
        // No bag holds this item, and the test's only pointer to it goes at the closing brace.
        const auto passing = std::make_shared<CRoleItem>();
        passing->SetObjectID(sample::kPelt);
        passing->GetObject()->SetNeedRequireData(false);
        tooltip().SetTipsItem(passing.get(), 100, 100, false);
    }
    // The 1 says that the tips could be made again, where a closed tooltip answers 0.
    EXPECT_EQ(tooltip().RefreshTips(), 1);
    EXPECT_THAT(textOf("ItemTips/name"), EndsWith("Wolf Pelt"));
    tapOn("ItemTips/use");
    EXPECT_FALSE(tooltip().IsVisible());
    EXPECT_THAT(sent<item::CUseItem>(), IsEmpty());
}

TEST_F(Tooltips, APressOutsideClosesTheOtherPopUpsToo)
{
    CCbgantiquetips::GetSingletonDialogAndShowIt();
    CInsetdialogDlg::GetSingletonDialogAndShowIt();
    CBattleSkillTip::GetSingletonDialogAndShowIt();
    tapAt({940, 300});
    // Closing may destroy a dialog or only hide it, and either will do.
    for (const CDialog* popUp : std::initializer_list<CDialog*>{
             CCbgantiquetips::GetSingleton(), CInsetdialogDlg::GetSingleton(), CBattleSkillTip::GetSingleton()})
        EXPECT_FALSE(popUp && popUp->IsVisible());
}

TEST_F(Tooltips, AnIdleFrameRebuildsNoWindow)
{
    tooltip().SetTipsItem(&described(sample::kElixir, 101), 100, 100, false);
    Tell(L"Dusk is falling.");
    for (const wchar_t* tip : {L"One", L"Two", L"Three"})
        ShowMessage(tip);
    // Lets the windows settle first, since the frames in which they appear do draw them anew.
    playFor(500);

    // Shared with the handlers, which stay subscribed to the windows after this function has
    // returned.
    const auto rebuilt = std::make_shared<std::set<std::string>>();
    // Walks down the tree and has each window note its name when it starts to draw its content
    // anew. A message tip is passed over together with its children.
    const std::function<void(gui::Window&)> watch = [&](gui::Window& watched) {
        if (dynamic_cast<gui::MessageTip*>(&watched))
            return;
        watched.subscribeEvent(gui::Window::EventRenderingStarted, [rebuilt, &watched](const gui::EventArgs&) {
            return rebuilt->insert(gui::toUtf8(watched.getName())).second;
        });
        for (size_t index = 0; index < watched.getChildCount(); ++index)
            watch(*watched.getChildAtIdx(index));
    };
    watch(*manager().GetRootWindow());
    playFor(200);
    EXPECT_THAT(*rebuilt, IsEmpty());
    // The counter-check: the watch does notice a redraw, and one changed text costs that one
    // window and not its parents.
    window("ItemTips/name").setText("Changed");
    playFor(50);
    EXPECT_THAT(*rebuilt, ElementsAre("ItemTips/name"));
}

TEST_F(Tooltips, ASkillWarnsOfWhatTheRoleLacksUnlessItIsPinned)
{
    auto& skill = *CAcupointSkillTipsDlg::GetSingletonDialog();
    skill.RefreshAcupointSkillTips(131101, 100, 100, 0, false);
    EXPECT_THAT(wordsIn("SkillTips"), HasSubstr("Not learned yet"));

    // One point short of the 10 that the skill costs.
    GetMainRoleDataManager()->RefreshAttributes({{AttrType::MP, 9}});
    skill.RefreshAcupointSkillTips(111101, 100, 100, 0, false);
    EXPECT_THAT(wordsIn("SkillTips"), AllOf(HasSubstr("Costs 10 MP"), HasSubstr("Not enough MP")));
    // 90,000,000 ms are 25 hours, hence 1 d 1 h.
    CPetSkillTipsDlg::GetSingletonDialog()->ShowPetTimeSkillTips(200001, GetServerTime() + 90'000'000, 350, 100);
    EXPECT_THAT(wordsIn("PetSkillTips"), AllOf(HasSubstr("pale flame"), HasSubstr("Lasts 1 d 1 h")));
    CStarSuitTipsDlg::GetSingletonDialog()->ShowStarSuitTips(3, 2, 0, 0);
    gui::system().setPointerPosition({900, 400});
    CAcupointTipsDlg::GetSingletonDialog()->RefreshAcupointTips(1111);
    EXPECT_EQ(textOf("AcupointTips/name"), "Crane's Beak");
    savePicture("tooltip_skills");

    // MP is still 9, so the warning is missing because of the 5 given here. It also sets the level
    // shown, and the tooltip is centred at x = 480 although the point is 0, 0.
    skill.RefreshAcupointSkillTips(111101, 0, 0, 5, false);
    EXPECT_THAT(wordsIn("SkillTips"), AllOf(HasSubstr("Level 5"), Not(HasSubstr("Not enough"))));
    EXPECT_NEAR(centreOf("SkillTips").d_x, 480, 1);
    CPetSkillTipsDlg::OnExit();
    tapOn("SkillTips/closebtn");
    EXPECT_FALSE(skill.IsVisible());
}

TEST_F(Tooltips, ADraggedSkillIsDroppedAtOnceOrAfterAQuestion)
{
    CFloatSkillDlg& dragged = *CFloatSkillDlg::GetSingletonDialog();
    // Clears first, so that a skill still held from the call before can't pass for the new one.
    const auto carries = [&](int skill, int source) {
        dragged.ClearSkill();
        dragged.InputSkill(skill, false, source);
        return dragged.IsVisible();
    };
    EXPECT_FALSE(carries(131101, 0)) << "the role doesn't know it";
    EXPECT_TRUE(carries(111101, 0));
    dragged.LeftClickFloatCell();
    EXPECT_FALSE(dragged.IsVisible());
    // The source makes the difference: a skill from 0 is dropped by the click at once, one from 1
    // only brings up the question.
    EXPECT_TRUE(carries(111101, 1));
    dragged.LeftClickFloatCell();
    EXPECT_TRUE(GetMessageManager()->HaveConfirmBox(eConfirmDropSkill));
}

} // namespace
