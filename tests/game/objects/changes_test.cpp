// What the server, or a script, changes about those who are in view.

#include "engine/world/sprite/sprite.h"
#include "engine/world/world.h"
#include "tests/game/objects/among_figures.h"

namespace {

using namespace Lorivane;
using namespace testing;
using namespace test;

class Changes : public AmongFigures {
protected:
    Changes()
    {
        // The rows are set in the constructor because GoogleTest runs it before SetUp, which
        // enters the world and may already look them up.
        setRows("EffectPath.CEffectPathNoneDrama", "<record id='10153' Path='ani/figure/shadow2'/>"
                                                   "<record id='10168' Path='ani/figure/fighting'/>"
                                                   "<record id='10181' Path='ani/figure/gain0'/>"
                                                   "<record id='10213' Path='ani/figure/gain1'/>"
                                                   "<record id='10258' Path='ani/figure/watching'/>"
                                                   "<record id='10259' Path='ani/figure/fighting'/>"
                                                   "<record id='10267' Path='ani/figure/leap'/>");
        setRows("EffectPath.CEffectPath", "<record id='5203' Patn='ani/figure/visited'/>");
        setRows("npc.CNPCConfig", "<record id='105' modelID='105' npctype='1'/><record id='11153' modelID='103'/>"
                                  "<record id='11455' modelID='110'/>");
        setRows("game.Cfootprint", "<record id='7' effectpath='ani/figure/leader'/>");
    }

    // Gives the last part of each effect's path, repeated as often as the sprite counts it:
    // "ani/figure/shadow2" counted twice gives "shadow2" twice. The figures are shown first, so
    // that the count is taken after they have been drawn.
    std::vector<std::wstring> effectsOn(const CSceneObject& object)
    {
        showFigures();
        std::map<std::wstring, int> counts;
        static_cast<const Sprite*>(object.GetSprite())->countEffects(counts);
        std::vector<std::wstring> names;
        for (const auto& [name, count] : counts)
            names.insert(names.end(), count, name.substr(name.rfind(L'/') + 1));
        return names;
    }
    // Goes through a received message, so the test covers its handler as well as the character.
    // The bits are the whole new state, not an addition to the old one.
    void setStates(int64_t role, int bits)
    {
        move::SUpdateRoleSceneState change;
        change.roleid = role;
        change.scenestate = bits;
        receive(change);
    }
    void transform(int64_t role, int shape)
    {
        move::STransfromShape change;
        change.roleid = role;
        change.shape = shape;
        receive(change);
    }
};

TEST_F(Changes, StatesAndFootprintsBringTheirEffects)
{
    const CCharacter& other = add(role(501, cell(40, 56)));
    // The states are set one after another without a reset between them. The exact match therefore
    // also proves that the effect of the former bit has gone, while the shadow stays.
    const std::pair<int, const wchar_t*> cases[] = {
        {0x4, L"watching"}, {0x80, L"visited"}, {0x800, L"fighting"}, {0x4000, L"leap"}};
    for (const auto& [bit, effect] : cases) {
        setStates(501, bit);
        EXPECT_THAT(effectsOn(other), UnorderedElementsAre(L"shadow2", effect));
    }
    setStates(501, 0);

    // Adding data under a key that is in view already must update that character, since `other` is
    // still used afterwards. The footprint takes the place of the shadow, and data without one
    // bring the shadow back.
    auto walker = role(501, cell(40, 56));
    walker.footprint = 7;
    add(walker);
    EXPECT_THAT(effectsOn(other), ElementsAre(L"leader"));
    add(role(501, cell(40, 56)));
    EXPECT_THAT(effectsOn(other), ElementsAre(L"shadow2"));
}

TEST_F(Changes, ABonfireAndAProcessionTakeTheirEffectsWithThem)
{
    // The petals are looked for among the effects of the world, whereas gain0 is expected on the
    // character's own sprite; hence the two ways of asking.
    const auto showsPetals = [] {
        World::Counts effects;
        static_cast<World*>(GetEngine()->GetWorld())->GetAllEffectDetail(effects);
        return std::ranges::any_of(effects, [](const auto& each) { return each.first.ends_with(L"gain1"); });
    };
    const CCharacter& other = add(role(501, cell(40, 56)));
    // Weak handles, because both NPCs are removed further down. Each is used just once more, for
    // its key, before its own removal.
    const base::Weak bonfire = &addNpc(11455, cell(40, 60)), procession = &addNpc(11153, cell(50, 56));
    evaluate("GetScene():FindCharacterByID(501):UpdateLongZhouGouHuoEffect(Lorivane.CPOINT(640, 960))");
    EXPECT_THAT(effectsOn(other), UnorderedElementsAre(L"shadow2", L"gain0"));
    EXPECT_TRUE(showsPetals());
    scene().RemoveNpcByID(procession->GetID());
    scene().RemoveNpcByID(bonfire->GetID());
    EXPECT_THAT(effectsOn(other), ElementsAre(L"shadow2"));
    EXPECT_FALSE(showsPetals());
}

TEST_F(Changes, ATransformedRiderGetsItsOwnLooksBack)
{
    CCharacter& rider = add(role(501, cell(40, 56)));
    rider.UpdateSpriteComponent({{eSpriteWeapon, 40001}, {eSpriteHorse, 401}});
    rider.SetHairColor(0xFF302010);
    const ISprite& sprite = *rider.GetSprite();

    // The other shape neither rides nor uses the mounted stand. Weapon, mount and hair colour are
    // not set again after this, so what the last checks find must have been kept through both
    // changes of model.
    transform(501, 304);
    EXPECT_FALSE(sprite.IsRiding());
    EXPECT_EQ(sprite.GetDefaultAction(), L"stand1");
    transform(501, 1);
    EXPECT_TRUE(sprite.IsRiding());
    EXPECT_EQ(sprite.GetDefaultAction(), L"hstand");
    std::wstring weapon;
    QZCOLOR hair;
    EXPECT_TRUE(sprite.GetComponent(looks::kWeapon, weapon) && sprite.GetComponentColor(looks::kHair, hair));
    EXPECT_EQ(weapon, L"1");
    EXPECT_EQ(hair, QZCOLOR(0xFF302010));
}

TEST_F(Changes, MarksStandOneOverTheOther)
{
    auto data = role(501, cell(40, 56));
    // Answers how far down the column above the feet the figure or its marks begin. Index 0 is 250
    // pixels above the feet, so 130 would mean 120 pixels above them, and a smaller number is
    // higher up. If nothing differed, the answer would be 250.
    const auto topOf = [&](int states) {
        data.characterstate = states;
        CCharacter& other = add(data);
        const CPOINT feet = other.GetScreenPosition();
        const auto column = [&] {
            showFigures();
            std::vector<uint32_t> pixels;
            for (int y = feet.y - 250; y < feet.y; ++y)
                pixels.push_back(pixel(feet.x, y));
            return pixels;
        };
        const auto seen = column();
        savePicture("marks" + std::to_string(states));
        // The same column without the figure serves as the background to compare with. `feet` was
        // taken before, so both columns lie at the same place.
        other.setHidden(HiddenBy::State, true);
        const auto ground = column();
        // Removed, so that the next call starts with a new character and not with one that has had
        // other states.
        scene().RemoveSceneObjectByID(eSceneCharacter, 501);
        return std::ranges::mismatch(seen, ground).in1 - seen.begin();
    };
    // With both marks the topmost pixel must be at least 20 higher than with one, which would fail
    // if they were drawn at the same height.
    EXPECT_LE(topOf(0x4 | 0x8), topOf(0x4) - 20);
}

TEST_F(Changes, ARoleWithoutAModelStandsInItsPlaceWithItsMarksOnceItHasOne)
{
    // Adding a role of shape 999 reports this error, which is expected here.
    allowError("There is no model for shape 999");
    auto unseen = role(501, cell(40, 56));
    unseen.shape = 999;
    unseen.dir = Lorivane::QZDIR_LEFT;
    unseen.characterstate = 0x4;
    const CCharacter& other = add(unseen);
    // The first role stays where it is. Its place, direction and mark came while there was no
    // model to show them on, and must be found on the model that arrives now.
    transform(501, 304);
    EXPECT_EQ(other.GetLogicLocation(), cell(40, 56));
    EXPECT_EQ(other.GetDirection(), Lorivane::QZDIR_LEFT);
    EXPECT_THAT(effectsOn(other), ElementsAre(L"watching"));

    unseen.dwID = 502;
    const CCharacter& walker = add(unseen);
    // The second role is told to move while it has no model. Once it gets one it must stand at the
    // destination, not where it was added.
    move::SRoleMove step;
    step.roleid = 502;
    step.destpos = sample::cell(50, 56);
    receive(step);
    transform(502, 304);
    EXPECT_EQ(walker.GetLogicLocation(), cell(50, 56));
}

TEST_F(Changes, AnNpcCanBeToldItsSpeedAlone)
{
    const CNpc& farmer = addNpc(105, cell(40, 56));
    // No destination is filled in. The speed must be taken over, 500 becoming 0.5 on the sprite,
    // without sending the NPC on a path.
    move::SNPCMoveTo order;
    order.npckey = farmer.GetID();
    order.speed = 500;
    receive(order);
    EXPECT_FLOAT_EQ(farmer.GetSprite()->GetMoveSpeed(), 0.5f);
    EXPECT_FALSE(farmer.hasPath());
}

TEST_F(Changes, AHiddenRoleHidesItsPet)
{
    const CCharacter& other = add(role(501, cell(40, 56)));
    addPet(501);
    setStates(501, eCharacterStateHidden);
    // Both must be hidden: the check fails if either of them can be seen.
    EXPECT_FALSE(other.IsVisiable() || scene().FindPetByMasterID(501)->IsVisiable());
    scene().RemovePetByMasterID(501);
    // A pet that arrives after its master was hidden must start hidden too, not just one that was
    // there when the state changed.
    EXPECT_FALSE(addPet(501).IsVisiable());
    setStates(501, 0);
    EXPECT_TRUE(other.IsVisiable() && scene().FindPetByMasterID(501)->IsVisiable());
}

TEST_F(Changes, WhoTurnsOutToBeATeamMateIsShownWithItsPet)
{
    scene().SetShieldCharacter(true);
    auto mate = role(501, cell(40, 56));
    add(mate);
    addPet(501);
    EXPECT_FALSE(scene().FindPetByMasterID(501)->IsVisiable());
    // The hero joins a team first, so that the data sent for the other role can carry the same
    // team. Nothing but the team's fields differs from what was added before, and that must lift
    // the shield from role and pet.
    setTeam(kRoleId, 1);
    mate.teamID = hero().GetTeamID();
    mate.teamindex = 2;
    EXPECT_TRUE(add(mate).IsVisiable() && scene().FindPetByMasterID(501)->IsVisiable());
}

TEST_F(Changes, AnNpcThatComesBackWhileItFadesStays)
{
    // Set before the NPC is added, so that it has this type from the start.
    rowOf(105).npctype = CNpc::kFadingPickUp;
    const base::Weak bundle = &addNpc(105, cell(40, 56));
    move::SRemoveUserScreen gone;
    gone.npcs = {bundle->GetID()};
    receive(gone);
    playFor(500);
    // Proves that the fade has begun, without which the return below would test nothing.
    EXPECT_LT(bundle->GetAlpha(), 255);
    // The same base gives the same key, 7105, so this is the leaving NPC coming back. The weak
    // handle must still hold afterwards: the old object stays and is not replaced by a new one.
    addNpc(105, cell(40, 56));
    playFor(3000);
    ASSERT_TRUE(bundle);
    EXPECT_EQ(bundle->GetAlpha(), 255);
}

TEST_F(Changes, ABossTakesTheShapeThatScriptsName)
{
    // The shape must reach both an NPC that stands in the scene already and one of the same base
    // that is added later.
    evaluate("GetScene():SetFactionBossInfo(0, 304, 105)");
    EXPECT_EQ(sceneNpcOfBase(105)->GetSprite()->GetModelName(), L"ogre");
    EXPECT_EQ(addNpc(105, cell(40, 56)).GetSprite()->GetModelName(), L"ogre");
}

TEST_F(Changes, TheHerosOwnRecordKeepsWhatItDoesNotHold)
{
    // The data received next carry the hero's own key but no value for this field, so the 5 must
    // survive them.
    hero().OnGongdeChange(5);
    meet(stranger(kRoleId));
    EXPECT_EQ(hero().GetGongde(), 5);

    move::SHideRole hide;
    hide.hide = 1;
    receive(hide);
    // After the hiding and a change of map, the hero must have no move mask left and go at its
    // usual speed.
    changeMap(sample::kVillage, cell(44, 54));
    EXPECT_EQ(hero().GetMoveMask(), eMoveMaskNull);
    EXPECT_FLOAT_EQ(hero().GetSprite()->GetMoveSpeed(), 0.45f);
}

} // namespace
