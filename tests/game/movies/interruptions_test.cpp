// Whatever takes the scene from the player's eyes for a while: the same messages lead to the same end.

#include "app/frame/application.h"
#include "base/utf8.h"
#include "engine/world/sprite/sprite.h"
#include "engine/world/world.h"
#include "game/npc/talk/speech_dialogs.h"
#include "game/scene/movie/movie_manager.h"
#include "platform/audio.h"
#include "protocol/battle.h"
#include "protocol/common.h"
#include "protocol/pet.h"
#include "protocol/school.h"
#include "tests/game/quests/with_quests.h"

namespace test {
namespace {

using sample::npcKeyOf;

constexpr int kProcession = 11153;
// Each of these strangers meets changes of its own in meanwhile(): two form a team, one mounts a
// horse, one walks off with a pet, one leaves, one comes only then, and one is set down far away.
constexpr int64_t kLeader = 301, kMember = 302, kRider = 303, kPetOwner = 304, kLeaver = 305, kComer = 306, kLost = 307;

class Interruptions : public WithQuests {
protected:
    // begin runs before the messages of meanwhile() and end after them, so all of them arrive
    // during the interruption.
    struct Interruption {
        const char* name;
        std::function<void()> begin;
        std::function<void()> end;
    };

    Interruptions()
    {
        frameTime = 200;
        // To look the same at any time, nobody does anything at random, and neither effects nor banners move.
        setRows("npc.CSceneNPCConfig", "");
        setRows("pet.PetGossip", "");
        // Merchant, Herald and Healer have a hide value. The errands of the first two are switched
        // in opposite directions during the interruption, while Healer never gets one.
        setRows("npc.CNPCConfig", "<record id='101' modelID='101' npctype='1' name='Elder'/>"
                                  "<record id='102' modelID='102' npctype='1' name='Merchant' hide='2'/>"
                                  "<record id='103' modelID='103' npctype='1' name='Herald' hide='1'/>"
                                  "<record id='104' modelID='104' npctype='1' name='Healer' hide='1'/>"
                                  "<record id='105' modelID='105' npctype='1' name='Farmer'/>"
                                  "<record id='111' modelID='111' name='Bundle'/>"
                                  "<record id='11153' modelID='103' name='Bridal chair'/>");
        std::string stills;
        // The remainder by 3 spreads the effects over three still pictures: 10147 leaves 1 and
        // gets shadow2, 10148 gets shadow3 and 10149 shadow1.
        for (const int effect : {10147, 10148, 10149, 10150, 10151, 10152, 10153, 10154, 10164, 10165, 10169, 10213})
            stills += "<record id='" + std::to_string(effect) + "' Path='ani/figure/shadow" +
                      std::to_string(effect % 3 + 1) + "'/>";
        setRows("EffectPath.CEffectPathNoneDrama", stills);
        storage.remove("/map/scenery/banner.dis");
        // The first script stays on the map, the second leaves it and the third also comes back,
        // to another place. Their last wait outlasts meanwhile(), so it is the skipping that ends
        // them.
        storage.write("/cfg/movie/1.txt", "SetCam pos=80,70\nWait time=60000\n");
        storage.write("/cfg/movie/2.txt", "Setmap id=1002 pos=58,56\nWait time=60000\n");
        storage.write("/cfg/movie/3.txt", "Setmap id=1002 pos=58,56\nWait time=2000\nSetmap id=1001 pos=9,9\n"
                                          "Wait time=60000\n");
        std::string maze = storage.read("/map/village/maze.dat");
        // One bit of the last byte makes the second maze differ from the first. end() reads the
        // last cell to tell which of them is in force. The file must not be empty, since back()
        // needs a character.
        maze.back() ^= 4;
        storage.write("/map/village/maze1.dat", maze);
    }

    void arrive(move::RoleBasicOctets looks, CPOINT at, const std::map<int8_t, GNET::Octets>& extra = {})
    {
        // insert leaves an entry alone that the looks already have under the same key, so extra
        // can add but not replace.
        looks.extradata.insert(extra.begin(), extra.end());
        meet(looks, at);
    }
    void showNpc(int base, CPOINT at)
    {
        move::NpcBasic npc;
        // The key follows from the base id, so there is one figure of each kind, and send() finds
        // it again by the same number.
        npc.npckey = npcKeyOf(base);
        npc.npcbaseid = base;
        npc.pos = game::posOf(at);
        npc.dir = Lorivane::QZDIR_BOTTOMLEFT;
        move::SAddUserScreen view;
        view.npcs = {npc};
        receive(view);
    }
    void walk(int64_t role, CPOINT to)
    {
        move::SRoleMove step;
        step.roleid = role;
        step.destpos = game::posOf(to);
        receive(step);
    }
    void place(int64_t role, CPOINT at)
    {
        // Sets the figure down at the place at once, where walk() lets it go there.
        move::SSetRoleLocation placed;
        placed.roleid = role;
        placed.pos = game::posOf(at);
        receive(placed);
    }
    void send(int npc, CPOINT to, int speed)
    {
        move::SNPCMoveTo order;
        order.npckey = npcKeyOf(npc);
        order.destpos = game::posOf(to);
        order.speed = speed;
        receive(order);
    }
    /// Step 0 ends it.
    void setErrand(int family, int npc, int step)
    {
        // The state is UNDONE even when the errand ends; the step alone makes the difference.
        special::SRefreshSpecialQuest quest;
        quest.questid = family;
        quest.questtype = step;
        quest.queststate = State::UNDONE;
        quest.dstnpcid = npc;
        receive(quest);
    }
    void play(int cutScene)
    {
        kestal::gsp::SStartPlayCG start;
        start.movieid = cutScene;
        receive(start);
    }

    void before()
    {
        // Every case starts here, after whatever the last one left behind. The map is therefore
        // entered anew before anybody is shown.
        changeMap(sample::kVillage, cell(44, 54));
        arrive(stranger(kLeader), cell(44, 60));
        arrive(stranger(kMember), cell(42, 60));
        arrive(stranger(kRider), cell(40, 56));
        arrive(strangerWithPet(kPetOwner), cell(48, 58));
        arrive(strangerWithPet(kLeaver), cell(48, 50));
        arrive(stranger(kLost), cell(50, 60));
        // Turns back what meanwhile() does to the errands: Herald's is off again and Merchant's
        // on, before either figure is shown.
        setErrand(quests::Id::schoolquestid, sample::kHerald, 0);
        setErrand(quests::Id::tianzunquestid, sample::kMerchant, quests::Step::TZFindNpc);
        showNpc(sample::kElder, cell(43, 40));
        showNpc(sample::kMerchant, cell(40, 50));
        showNpc(sample::kHerald, cell(52, 46));
        showNpc(sample::kHealer, cell(50, 52));
        showNpc(sample::kFarmer, cell(31, 75));
    }

    void meanwhile()
    {
        // The messages and the times between them are the same in every case, so any difference at
        // the end comes from the interruption.
        setTeam(kLeader, 1);
        setTeam(kMember, 2);
        walk(kLeader, cell(27, 43));
        walk(kPetOwner, cell(61, 42));
        send(sample::kFarmer, cell(44, 62), 300);
        send(sample::kElder, {}, 500);
        // Gives the walks time to begin, so that the changes below meet figures that are already
        // on their way.
        playFor(1000);

        setErrand(quests::Id::tianzunquestid, sample::kMerchant, 0);
        setErrand(quests::Id::schoolquestid, sample::kHerald, quests::Step::BuyItem);
        showNpc(kProcession, cell(46, 50));

        // The stranger and the player get the same changes, because the hero must come through an
        // interruption as well as others do.
        for (const int64_t rider : {kRider, kRoleId}) {
            move::SRoleComponentsChange mounts;
            mounts.id = rider;
            mounts.components = {{eSpriteHorse, 401}, {eSpriteWeapon, 40001}};
            receive(mounts);
            move::SUpdateRoleSceneState fights;
            fights.roleid = rider;
            fights.scenestate = eCharacterStateBattle;
            receive(fights);
            move::SChangeColor dyed;
            dyed.roleid = rider;
            dyed.colorid = 1;
            receive(dyed);
        }
        // From cell 50,60 to 94,50, a leap of 44 cells that no walk leads up to.
        place(kLost, cell(94, 50));
        move::STransfromShape turns;
        turns.roleid = kMember;
        turns.shape = 304;
        receive(turns);
        kestal::gsp::school::SShouxiShape chief;
        // Elder gets a new shape and name while under the order to walk given above.
        chief.npckey = npcKeyOf(sample::kElder);
        chief.shape = 6;
        chief.name = L"Chief disciple";
        receive(chief);
        kestal::gsp::pet::SShowPetAround pet;
        pet.roleid = kRider;
        pet.showpetkey = 1;
        pet.petid = 201;
        receive(pet);

        move::SRemoveUserScreen gone;
        // This one came with a pet. If the pet stayed behind in just one of the cases, the number
        // of things found would differ.
        gone.roles = {kLeaver};
        receive(gone);
        arrive(stranger(kComer), cell(46, 62), {{3, sample::encoded(int32_t{1})}});
        walk(kComer, cell(101, 50));
        move::SAddPickupScreen drops;
        // The reference is good only as long as nothing more is added to the list.
        move::PickUpItem& drop = drops.items.emplace_back();
        drop.dropid = 9;
        drop.npcbaseid = 111;
        drop.pos = sample::cell(46, 56);
        receive(drops);
        // Switches to the maze that the constructor wrote with its last byte changed.
        evaluate("GetScene():SetSceneMapMaze(0, 1)");
        playFor(3000);
    }

    /// Pets go where they like, and items fall as they may.
    static bool standsAnyhow(const CSceneObject& object)
    {
        return object.IsSceneObjectType(eScenePet) || object.IsSceneObjectType(eSceneItem);
    }

    std::string describe(const CSceneObject& object)
    {
        // Everything goes into one line of text, so that two states can be compared as strings and
        // a failure shows both in full. The place is left out where chance decides it.
        std::ostringstream out;
        const auto& sprite = static_cast<const Lorivane::Sprite&>(*object.GetSprite());
        if (!standsAnyhow(object))
            out << object.GetLogicLocation().x << ',' << object.GetLogicLocation().y << " faces "
                << object.GetDirection() << " speed " << sprite.GetMoveSpeed();
        // As an int the alpha is printed as a number; a byte would come out as a character.
        out << (object.IsVisiable() ? " shown " : " hidden ") << int{object.GetAlpha()} << " level "
            << object.IsInHighLevel() << object.GetMoveMask() << ' ' << base::toUtf8(object.GetName());
        // A layer without a component still adds its space, so the others keep their places in the
        // line.
        for (int layer = 0; layer <= looks::kMountColour; ++layer) {
            std::wstring component;
            Lorivane::QZCOLOR dye;
            sprite.GetComponent(layer, component);
            out << ' ' << base::toUtf8(component);
            if (sprite.GetComponentColor(layer, dye))
                out << ':' << dye.data;
        }
        out << ' ' << base::toUtf8(sprite.GetModelName() + L' ' + sprite.GetDefaultAction());
        // The map sorts by name, so the order in which effects were attached doesn't matter.
        std::map<std::wstring, int> effects;
        sprite.countEffects(effects);
        for (const auto& [name, count] : effects)
            out << ' ' << count << " x " << base::toUtf8(name);
        return out.str();
    }

    std::map<std::string, std::string> end()
    {
        showFigures();
        std::map<std::string, std::string> found;
        scene().forEachObject([&](CSceneObject& object) {
            // Type and id together make the key, so the same figure is found under the same key in
            // each case.
            found[std::to_string(object.GetSceneObjectType()) + ' ' + std::to_string(object.GetID())] =
                describe(object);
        });
        const auto& world = static_cast<Lorivane::World&>(*engine().GetWorld());
        Lorivane::World::Counts effects;
        world.GetAllEffectDetail(effects);
        for (const auto& [name, count] : effects)
            found["effect " + base::toUtf8(name)] = std::to_string(count);
        // The corner of the view shows whether the camera has returned to the hero, and the maze,
        // the music and the effects are recorded beside it.
        const Lorivane::CRECT view = world.GetViewport();
        found["view"] = std::to_string(view.left) + ',' + std::to_string(view.top);
        found["last cell"] = std::to_string(world.GetMazeMask(106 * 16, 95 * 16));
        found["music"] = plat::recording_audio().record().music;
        return found;
    }

    /// With everybody in the same pose.
    plat::Image still(const std::string& name)
    {
        // With no time passing, all figures are caught at the same moment of the pose they are
        // given below. The old value is put back at the end.
        const int time = std::exchange(frameTime, 0);
        manager().GetRootWindow()->setVisible(false);
        scene().forEachObject([](CSceneObject& object) {
            // The poses and the hiding of pets and items aren't undone. Call this after end(),
            // which describes visibility, and let before() follow.
            object.PlayAction(eActionStand);
            if (standsAnyhow(object))
                object.SetVisible(false);
        });
        showFigures();
        savePicture(name);
        plat::Image image = picture();
        skipWorld();
        manager().GetRootWindow()->setVisible(true);
        frameTime = time;
        return image;
    }
};

TEST_F(Interruptions, LeadToTheSameEnd)
{
    enterWorld();
    const auto skip = [] { GetSceneMovieManager()->RequestBreakMovie(); };
    // "nothing" has to stay first, as its result is what the others are measured against.
    const Interruption cases[] = {
        {"nothing", [] {}, [] {}},
        {"a cut-scene on this map", [&] { play(1); }, skip},
        {"a cut-scene on another map", [&] { play(2); }, skip},
        {"a cut-scene there and back", [&] { play(3); }, skip},
        {"a battle", [&] { receive(kestal::gsp::battle::SSendBattleStart()); },
         [&] { receive(kestal::gsp::battle::SSendBattleEnd()); }},
        {"a conversation", [] { CNewSceneNpcSpeakDlg::GetSingletonDialogAndShowIt(); },
         [] { CNewSceneNpcSpeakDlg::OnExit(); }},
        {"a pause", [] { SetBackgroundMode(true); }, [] { SetBackgroundMode(false); }},
    };
    std::map<std::string, std::string> expected;
    std::optional<plat::Image> expectedPicture;
    for (const Interruption& interruption : cases) {
        SCOPED_TRACE(interruption.name);
        before();
        playFor(500);
        interruption.begin();
        meanwhile();
        interruption.end();
        // Long enough for walks to finish and for an ending cut-scene to hand the world back. It
        // is the same for all, so each case lasts 16.5 seconds in total.
        playFor(12'000);

        const auto found = end();
        // The distance from the start of the array is the index, so the battle's picture is called
        // interrupted_by_4. This needs the loop to run over references, not copies.
        const plat::Image seen = still("interrupted_by_" + std::to_string(&interruption - cases));
        // Empty only in the first round, which then compares its result with itself.
        if (!expectedPicture) {
            expected = found;
            expectedPicture = seen;
        }
        // Goes through what is expected, so a missing thing shows as "gone". Things that are there
        // in excess are caught only by the comparison of sizes below.
        for (const auto& [what, state] : expected)
            EXPECT_EQ(found.contains(what) ? found.at(what) : "gone", state) << what;
        EXPECT_EQ(found.size(), expected.size());
        EXPECT_TRUE(seen == *expectedPicture);
    }
}

} // namespace
} // namespace test
