/*
 * Checks what a battle draws, mostly by comparing a pixel's colour before and after instead of
 * asking the battle's objects. Config rows are set before begin, then a watcher records the bare
 * picture, and last the effect is set off; a watcher made later would take the effect itself for
 * the ground. The effects are one small label, written by the fixture and looked for at kOnLabel
 * from its point. The title is sought in a row of pixels, the pet's words among the windows.
 */
#include "config/pet.h"
#include "engine/world/iworld.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/field/world_effects.h"
#include "gui/richtext/rich_editbox.h"
#include "tests/game/live_battle/fight.h"

using namespace test;
using namespace testing;
using Lorivane::CPOINT;

namespace {

struct Ground : Fight {
    /// "geffect/label" is dark at this distance from its point.
    static constexpr CPOINT kOnLabel{-22, -122};

    Ground()
    {
        storage.write("/effect/geffect/label.efct.lmx",
                      "<effect total_frames='12' fps='25' hasaudio='0' bbox_left='-100' bbox_top='-200' "
                      "bbox_right='100' bbox_bottom='60'><clip res_file='ani/battler/choosing' layer='1'/></effect>");
    }

    // The world point at the top left of the screen: add it to a screen point to get a world
    // point, subtract it for the way back.
    static CPOINT corner() { return battler(kHero).GetLocation() - battler(kHero).GetScreenPosition(); }

    /// Tells whether the picture has changed since now where a label at that point of the screen would be.
    std::function<bool()> watchLabelAt(CPOINT point)
    {
        const CPOINT at = point + kOnLabel;
        return [this, at, before = pixel(at.x, at.y)] { return pixel(at.x, at.y) != before; };
    }
};

TEST_F(Ground, AFormationLaysTheEffectOfItsLevelUnderItsSide)
{
    setRows("team.CZhenFaeffect", "<r id='1' zhenfaid='1' zhenfaLv='2' effectid='7'/>");
    setRows("EffectPath.CEffectPathNoneDrama", "<r id='7' Path='geffect/label'/>");
    begin();
    const auto underFriends = watchLabelAt(battler(kHero).GetScreenPosition());
    const auto underFoes = watchLabelAt(battler(kWolf).GetScreenPosition());
    // Formation 1 has a row for level 2 alone, so the foes' pair {1, 2} finds an effect and the
    // friends' {1, 3} finds none.
    battle().takeSides(false, {1, 3}, {1, 2});
    EXPECT_TRUE(playUntil(underFoes, 2000));
    EXPECT_FALSE(underFriends());

    battle().RemoveFormationEffect();
    step();
    EXPECT_FALSE(underFoes());
}

TEST_F(Ground, AnAiActionPlaysItsEffectsAndChangesTheGround)
{
    // The two entries part their fields with different signs and both must be read: 0,0 means the
    // battler's own place, 700;200 a point of the small screen.
    setRows("battle.CBattleAIConfig", "<r id='1' playeffect='label:0,0;label,700;200'/>"
                                      "<r id='2' changeground='5' changegroundeffect='4'/>");
    begin();
    const auto onBoar = watchLabelAt(battler(kBoar).GetScreenPosition());
    const auto inView = watchLabelAt(battle_ground::fromSmallScreen({700, 200}) - corner());
    startRound({{kBoar, 1}});
    EXPECT_TRUE(playUntil([&] { return onBoar() && inView(); }, 300));

    startRound({{kBoar, 2}});
    playFor(1000);
    EXPECT_TRUE(battle().IsStartBattleAniRunning());
    savePicture("battle_blinds");
    playFor(1100);
    EXPECT_FALSE(battle().IsStartBattleAniRunning());
}

TEST_F(Ground, AMagicLeavesItsCrackForThreeRounds)
{
    constexpr CPOINT kStruck{700, 400}, kCrackLift{0, 200};
    setRows("battle.CBattleMagicConfig", "<r id='1' crack='geffect/label'/>");
    begin();
    // The crack shows 200 above the struck point, so the label's point is (700, 200) and the
    // watched pixel (678, 78).
    const auto isCracked = watchLabelAt(kStruck - kCrackLift);
    GetBattleMagicControl()->AddBattleEffect(
        battle_ground::lay(L"geffect/label", Lorivane::QZEL_BATTLE_HEIGHT, corner() + kStruck).get(), 1, true);
    ASSERT_TRUE(playUntil(isCracked, 2000));
    for (int round = 1; round <= 3; ++round) {
        startRound();
        step();
        // Still there after the starts of rounds one and two, gone with the third.
        EXPECT_EQ(isCracked(), round < 3);
    }
}

TEST_F(Ground, ATitleStandsBelowTheName)
{
    begin();
    const CPOINT feet = battler(kHero).GetLocation() - corner();
    const auto belowName = [&] {
        std::vector<uint32_t> row;
        // Letters leave gaps, so 41 points across are compared rather than one.
        for (int x = -40; x <= 40; x += 2)
            row.push_back(pixel(feet.x + x, feet.y + 38));
        return row;
    };
    const auto bare = belowName();
    stBattlerData titled = battler(kHero).GetBattlerData();
    titled.TitleID = 1;
    battle().AddBattler(titled);
    playFor(300);
    savePicture("battle_title");
    EXPECT_NE(belowName(), bare);
}

TEST_F(Ground, APetNamesItsOwner)
{
    setRows("message.CStringRes", "<r id='769' msg='$master$'/>");
    begin();
    const auto& row = kestal::gsp::pet::GetPetGossipTableInstance().getRecorder(201);
    // With a single line in the list the choice of words is fixed; 201 is the fox's data id in
    // begin.
    const_cast<std::vector<std::wstring>&>(row.battlechat) = {L"For $master$!"};
    battler(kFox).AddGossip(1);
    battler(kFox).AddGossip(0);

    std::vector<std::wstring> said;
    const gui::Window& root = *manager().GetRootWindow();
    for (size_t place = 0; place < root.getChildCount(); ++place)
        if (const auto* bubble = dynamic_cast<gui::RichEditbox*>(root.getChildAtIdx(place)))
            said.push_back(gui::toWide(bubble->GetPureText()));
    EXPECT_THAT(said, ElementsAre(L"For Autumn Reed!"));
}

} // namespace
