/*
 * Tests fighters on a staged battlefield: how they take results, what their bars, digits and buffs
 * show, and where they stand. Each test calls begin() first, then changes the battle through the
 * show or through a battler, and lets time pass with tick() or step() before it reads the outcome.
 * Bars are counted among the windows, so a check on them covers the whole field and not one
 * battler.
 */
#include "engine/world/sprite/sprite.h"
#include "gui/widgets/progress_bars.h"
#include "tests/game/battlers/staged.h"

#include <climits>

using namespace test;

namespace {

using Battlers = Staged;

constexpr int kWatcher = 31;

// Looks at the root's direct children alone, so a bar placed inside another window would not be
// counted.
std::vector<gui::ProgressBarTwoValue*> shownBars()
{
    std::vector<gui::ProgressBarTwoValue*> bars;
    gui::Window& root = *GetGameUIManager()->GetRootWindow();
    for (size_t child = 0; child < root.getChildCount(); ++child)
        if (auto* bar = dynamic_cast<gui::ProgressBarTwoValue*>(root.getChildAtIdx(child)); bar && bar->isVisible())
            bars.push_back(bar);
    return bars;
}

TEST_F(Battlers, TakeEachKindOfResult)
{
    enum State { stands, lies, gone };
    constexpr int kHp = eBattleResultHPChange, kLimit = eBattleResultULHPChange;
    // The rows run in one battle, so each builds on those before it. The hero starts at 500 of
    // 500. In the third row he has 450 of 450: the limit rises by 30 first, and then 450 + 40 is
    // cut to 480. With the health first, it would have ended at 450. A dodge lacks the health bit,
    // so its -99 is ignored, and INT_MIN must stop at 0 without overflowing.
    const struct {
        int index, bits, hp, limit;
        int hpAfter, limitAfter;
        State state;
    } cases[] = {
        {kHero, kHp | kLimit, -120, -50, 380, 450, stands},
        {kHero, kHp, 900, 0, 450, 450, stands},
        {kHero, kHp | kLimit, 40, 30, 480, 480, stands},
        {kHero, eBattleResultDodge, -99, 0, 480, 480, stands},
        {kHero, kHp | eBattleResultDeath, INT_MIN, 0, 0, 480, lies},
        {kHero, kHp | eBattleResultRelive, 70, 0, 70, 480, stands},
        {kFriend, kHp | eBattleResultGhost, -500, 0, 0, 500, lies},
        {kFriend, eBattleResultRebirth, 0, 0, 0, 500, stands},
        {kFriend, eBattleResultFlyOut, 0, 0, 0, 0, gone}, // rolls
        {kWolf, eBattleResultFlyOut, 0, 0, 0, 0, gone},   // blinks
        {kBoar, eBattleResultSeized, 0, 0, 0, 0, gone},
        {kHero, eBattleResultRunaway, 0, 0, 0, 0, gone},
    };

    begin();
    for (const auto& [index, bits, hp, limit, hpAfter, limitAfter, state] : cases) {
        SCOPED_TRACE(bits);
        stBattleDemoResult result{.TargetID = index, .HPChange = hp, .MaxHPChange = limit, .eTargetResult = bits};
        // The second is applied already, and counts for nothing.
        playDemo(
            {.stMagicCasting = {.AttackerID = kOgre, .eBattleOperate = eItemOperate},
             .listResult = {result, {.TargetID = index, .HPChange = -1, .eTargetResult = kHp, .bgeneresult = true}}});
        // Leaving the field takes a while, by rolling or blinking for instance; the other results
        // have to show after a single tick.
        tick(state == gone ? 38 : 1);
        ASSERT_EQ(!show->FindBattlerByID(index), state == gone);
        // A battler that has left can no longer be looked up, so nothing more is read from it.
        if (state == gone)
            continue;
        EXPECT_EQ(hpOf(index), hpAfter);
        EXPECT_EQ(battler(index).GetBattlerData().UpLimitHp, limitAfter);
        EXPECT_EQ(battler(index).GetSprite()->GetDefaultAction() == L"death", state == lies);
        EXPECT_TRUE(battler(index).IsOnBattlePosition());
    }
    EXPECT_FALSE(show->FindBattlerByID(kFox)) << "it runs with its owner";
}

TEST_F(Battlers, ABarEndsOnItsValueAndGoesWithItsBattler)
{
    begin();
    ASSERT_EQ(shownBars().size(), 6);
    battler(kHero).OnHitNumber(-37, eBattleResultHPChange, false);
    tick(5);
    // 500 - 37 leaves 463. The values are compared exactly, so the bar has to land on its target
    // and not merely come close.
    EXPECT_EQ(std::ranges::count(shownBars(), 463 / 500.0f, &gui::ProgressBarTwoValue::getProgress), 1);

    // The weak pointer turns empty when the battler is destroyed, which has to happen within the
    // call. Its bar must go at the same time.
    const base::Weak<CBattler> hero = &battler(kHero);
    show->RemoveBattler(kHero);
    EXPECT_FALSE(hero);
    EXPECT_EQ(shownBars().size(), 5);
}

TEST_F(Battlers, DamageLeavesItsDigitsForAMoment)
{
    begin();
    const auto effects = [this] {
        std::map<std::wstring, int> counts;
        static_cast<Lorivane::Sprite*>(battler(kWolf).GetSprite())->countEffects(counts);
        std::erase_if(counts, [](const auto& count) { return !count.first.starts_with(L"geffect/number/"); });
        return counts;
    };
    battler(kWolf).OnHitNumber(-9, eBattleResultHPChange, false);
    battler(kWolf).OnHitNumber(-122, eBattleResultHPChange, false);
    tick(10);
    // 122 is drawn as one 1 and two 2s, each digit an effect of its own. No 9 from the first hit
    // is left by now, and 12 ticks later the others are gone too.
    EXPECT_THAT(effects(), testing::ElementsAre(testing::Pair(L"geffect/number/countsubhp/1", 1),
                                                testing::Pair(L"geffect/number/countsubhp/2", 2)));
    tick(12);
    EXPECT_THAT(effects(), testing::IsEmpty());
}

TEST_F(Battlers, ThoseWithoutAPlaceOrAKindDoNoHarm)
{
    begin();
    // Index 29 has no place on the field. With a highest health of 0, a bar's share could not be
    // computed by plain division, and asking for the bar must not add a seventh.
    stBattlerData stray = fighter(29);
    stray.MaxHp = 0;
    show->AddBattler(stray);
    battler(29).ShowHpBar(true);
    stBattlerData odd = fighter(20);
    odd.eBattlerType = eBattlerNpc;
    EXPECT_FALSE(show->AddBattler(odd));
    // Lets the stray go through some updates, as trouble could also come from those.
    tick(4);

    EXPECT_FALSE(battler(29).IsVisiable());
    EXPECT_EQ(battler(29).GetDodgePosition(), BattleField::kNoPlace);
    EXPECT_EQ(shownBars().size(), 6);
    EXPECT_FALSE(show->FindBattlerByID(20));
}

TEST_F(Battlers, FightersStandOnTheGroundAndWatchersRide)
{
    begin();
    // Both get the same data, horse included, and differ in their index alone, so the index
    // decides who rides. The friend is already on the field and is added a second time.
    for (const int index : {kFriend, kWatcher}) {
        stBattlerData rider = fighter(kFriend);
        rider.iBattleID = index;
        rider.components = {{eSpriteHorse, 401}};
        show->AddBattler(rider);
    }
    step(12);
    savePicture("battlers_with_mounts");
    EXPECT_EQ(battler(kFriend).GetSprite()->GetHorseHeight(), 0);
    EXPECT_GT(battler(kWatcher).GetSprite()->GetHorseHeight(), 0);
    EXPECT_EQ(battler(kWatcher).GetSprite()->GetDefaultAction(), L"hstand") << "on no other action is the mount drawn";
}

TEST_F(Battlers, BuffsAndTargets)
{
    begin();
    // Set before the buffs, because the text of 500012 names the formation and its effect.
    show->SetFormations(1, 2);
    CBattler& hero = battler(kHero);
    hero.ProcessBuffChange({kHero, 500012, 3});
    hero.ProcessBuffChange({kHero, 500059, 2});
    tick(10);
    EXPECT_THAT(hero.GetBattleBuffs()[0].texts, testing::ElementsAre(L"Crane's Wings", L"Damage +5%"));
    EXPECT_EQ(hero.GetAlpha(), 128);
    // A count of -1 takes the buff away, and with it the half transparency of 128.
    hero.ProcessBuffChange({kHero, 500059, -1});
    tick(10);
    EXPECT_EQ(hero.GetAlpha(), 255);

    for (const auto& [index, bit] : {std::pair(kFriend, 4), {kFox, 8}, {kWolf, 256}}) {
        EXPECT_TRUE(battler(index).CanUseTo(bit));
        // With all other bits set the answer still has to be no, so each of these three answers to
        // its own bit alone.
        EXPECT_FALSE(battler(index).CanUseTo(~bit));
    }
    EXPECT_TRUE(battler(kWolf).AffectedByCatch());
    EXPECT_FALSE(battler(kOgre).AffectedByCatch());
}

struct OnLargeScreen : Staged {
    OnLargeScreen() : Staged(1920, 1080) {}
};

TEST_F(OnLargeScreen, AllPlacesLieInTheLogicalView)
{
    begin();
    for (int index = 1; index <= battle_index::kLastWatcher; ++index)
        if (index != 29 && index != 30)
            show->AddBattler(fighter(index));
    step(12);
    // The upper 100 rows do not count as part of the field, so a battler standing there fails the
    // check as well.
    const Lorivane::CRECT screen(0, 100, engine().GetScreenWidth(), engine().GetScreenHeight());
    show->forEachBattler(
        [&](const CBattler& one) { EXPECT_TRUE(screen.PtInRect(one.GetScreenPosition())) << one.GetBattleID(); });
    // The two sides have to face each other, in opposite directions along the same diagonal.
    EXPECT_EQ(battler(kHero).GetDirection(), Lorivane::QZDIR_TOPLEFT);
    EXPECT_EQ(battler(kWolf).GetDirection(), Lorivane::QZDIR_BOTTOMRIGHT);
    savePicture("battlers_full_field");
}

} // namespace
