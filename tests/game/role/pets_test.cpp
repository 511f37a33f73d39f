/*
 * Follows the role's pets through the messages that add, remove and change them, and checks both
 * the stored data and the order of the events told to scripts. The fixture enters the world before
 * it starts to listen, so the notes begin with the test's own messages. `heard` empties the notes,
 * and a test therefore calls it to drop what its preparation caused. The last test leaves scripts
 * aside and registers observers in C++.
 */
#include "game/battle/battle.h"
#include "protocol/pet.h"
#include "samples/server/game/fight/fight.h"
#include "tests/game/role/with_role.h"

namespace {

using namespace testing;
using namespace test;
using namespace kestal::gsp;

struct OwnPets : WithRole {
    static constexpr int kKey = 700;

    void SetUp() override
    {
        enterWorld();
        hear("GetMainRoleDataManager", {"PetNumChange", "Column2PetNumChange", "RemovePet", "PetDataChange",
                                        "BattlePetDataChange", "BattlePetStateChange", "MainPetAttributeChange",
                                        "PetSkillChange", "PetAwakeSkillChange", "SRsqStar", "StarUp"});
    }

    void add(int column)
    {
        pet::SAddPetToColumn message;
        message.columnid = column;
        message.pet.id = sample::kFoxPet;
        message.pet.key = kKey;
        message.pet.starid = 1;
        receive(message);
    }

    void remove(int column)
    {
        pet::SRemovePetFromCol message;
        message.columnid = column;
        message.petkey = kKey;
        receive(message);
    }

    void refreshPet(int key, std::map<int, float> attributes)
    {
        attr::SRefreshPetData message;
        message.columnid = kCarriedPets;
        message.petkey = key;
        message.datas = std::move(attributes);
        receive(message);
    }
};

TEST_F(OwnPets, AColumnHoldsAKeyOnceAndDropsIt)
{
    // One event is expected for three messages: the second repeats a key the column already holds,
    // and there is no column 9.
    for (const int column : {kSecondPetColumn, kSecondPetColumn, 9})
        add(column);
    EXPECT_EQ(heard(), "Column2PetNumChange");
    EXPECT_FALSE(carriedPet(kKey));
    remove(kSecondPetColumn);
    EXPECT_EQ(heard(), "Column2PetNumChange");
    EXPECT_EQ(data().GetPetNum(kSecondPetColumn), 0);

    // The message lists no pets and the column is empty already, but the event is told all the
    // same.
    pet::SGetPetcolumnInfo emptied;
    emptied.columnid = kSecondPetColumn;
    receive(emptied);
    EXPECT_EQ(heard(), "Column2PetNumChange");

    add(kCarriedPets);
    // `kept` is a global, so the script still holds the pet after its removal. Reading from it
    // then has to give an error text and not touch freed memory.
    EXPECT_EQ(evaluate("(function() kept = GetMainRoleDataManager():FindMyPetByID(700) return kept.baseid end)()"),
              "201");
    remove(kCarriedPets);
    remove(kCarriedPets);
    // The adding and the first removal each tell the number. The second removal finds no such key
    // and tells nothing.
    EXPECT_EQ(heard(), "PetNumChange PetNumChange RemovePet(700)");
    EXPECT_THAT(evaluate("kept.baseid"), HasSubstr("is gone"));
}

TEST_F(OwnPets, MessagesAreStoredAndToldInOrder)
{
    add(kCarriedPets);
    heard();
    const stMainPetData& fox = *carriedPet(kKey);
    // An experience that is not a number is stored as 0, while the other values of the same
    // message are taken as sent.
    refreshPet(kKey, {{AttrType::LEVEL, 3}, {AttrType::PET_GROW_RATE, 1.234f}, {AttrType::EXP, NAN}});
    // No pet has key 701, so this message leaves no event.
    refreshPet(kKey + 1, {{AttrType::LEVEL, 4}});
    EXPECT_EQ(heard(), "PetDataChange(700)");
    EXPECT_EQ(fox.nextexp, 180);
    EXPECT_EQ(fox.curexp, 0);
    EXPECT_FLOAT_EQ(fox.growrate, 1.234f);

    pet::SRefreshPetSkill learned;
    learned.petkey = kKey;
    // The skill of type 2 raises an event of its own and does not replace the ordinary skill
    // learned just before.
    for (const int8_t type : {0, 2}) {
        learned.skills = {Petskill(200001 + type, 0, type)};
        receive(learned);
    }
    EXPECT_EQ(heard(), "PetSkillChange(700) PetAwakeSkillChange(700)");
    EXPECT_THAT(fox.skills, ElementsAre(Field(&Petskill::skillid, 200001)));

    pet::SRsqStar star;
    star.petkey = kKey;
    star.starid = 2;
    receive(star);
    // The same star a second time is still answered with SRsqStar, but StarUp is told only when
    // the star changes.
    receive(star);
    EXPECT_EQ(heard(), "SRsqStar StarUp(700) SRsqStar");
    EXPECT_EQ(fox.colour, 2);
}

TEST_F(OwnPets, InABattleTheFighterChangesOnlyWithTheRound)
{
    const int fighter = mainRole().fightpet;
    add(kCarriedPets);
    server.forEachPlayer([](sample::Player& player) { sample::startFight(player); });
    ASSERT_TRUE(playUntil(isBattleRunning));
    heard();

    pet::SSetFightPet summon;
    summon.petkey = kKey;
    // During a battle the wish for another pet must leave the current fighter in place.
    receive(summon);
    EXPECT_EQ(mainRole().fightpet, fighter);
    refreshPet(fighter, {{AttrType::HP, 1}});
    EXPECT_EQ(heard(), "BattlePetDataChange MainPetAttributeChange PetDataChange(" + std::to_string(fighter) + ")");
}

TEST_F(OwnPets, AnObserverMayEndWhileItIsTold)
{
    struct Observer : CPetDataChangeNotify {
        // The function is moved out of the observer before it runs. The first observer deletes
        // itself in its own function, which would otherwise be destroyed while running. Nothing of
        // the observer is touched afterwards.
        void OnPetDataChangeNotify(const int&) override { std::exchange(onChange, {})(); }
        std::function<void()> onChange;
    };
    auto first = std::make_unique<Observer>(), second = std::make_unique<Observer>();
    Observer third;
    int told = 0;
    // Ends this observer and the next one while the list is being walked. Were the second still
    // told, the sum would be 11 and not 1.
    first->onChange = [&] { first.reset(), second.reset(); };
    second->onChange = [&] { told += 10; };
    third.onChange = [&] { ++told; };
    data().FirePetDataChange(kKey);
    EXPECT_EQ(told, 1);
}

} // namespace
