/*
 * Checks how skills are sorted by id, learned through acupoints and used outside a battle.
 * `setAcupoint` sends the level as the server would, and the tests then ask the skill manager and
 * watch the tips and requests that follow. Tips are part of the result here: some questions must
 * be answered without any.
 */
#include "protocol/skill.h"
#include "tests/game/role/with_role.h"

namespace {

using namespace testing;
using namespace test;
using namespace kestal::gsp;

struct Skills : WithRole {
    void setAcupoint(int acupoint, int level)
    {
        skill::SUpdateAcupoint message;
        message.acupointid = acupoint;
        message.level = level;
        receive(message);
    }
};

TEST(SkillKinds, FollowFromTheId)
{
    // The ids stand at the borders between kinds. The kind does not simply grow with the id:
    // 499999 gives 5, but 500000 gives 2 again.
    const std::pair<int, int> kinds[] = {{99999, 0},  {100000, 1}, {109999, 1}, {110000, 2}, {200000, 3},
                                         {499999, 5}, {500000, 2}, {600000, 6}, {899999, 8}, {900000, 0}};
    for (const auto& [id, kind] : kinds)
        EXPECT_EQ(GetSkillTypeByID(id), kind) << id;
}

TEST_F(Skills, OnlyTheRequestTellsWhyAnAcupointCannotRise)
{
    enterWorld();
    const int main = mainRole().school * 100 + 11, second = main + 1;
    setAcupoint(second, 0);
    // At level 60 the first acupoint can rise no further; at level 0 it holds back the second,
    // which depends on it.
    for (const auto& [level, asked, tip] :
         {std::tuple(60, main, "You have mastered this skill."), std::tuple(0, second, "First raise ")}) {
        setAcupoint(main, level);
        // A new level may bring tips of its own, so they have to be gone before silence is
        // checked.
        awaitNoTips();
        EXPECT_FALSE(skills().IsTheAcupointCanLevelUp(asked));
        skills().HasLevelUpSkill();
        EXPECT_THAT(tips(), IsEmpty());
        EXPECT_EQ(skills().RequestAcupointLevelUp(asked), -1);
        EXPECT_THAT(tips(), ElementsAre(StartsWith(tip)));
    }
}

TEST_F(Skills, AnAcupointOpensItsSkillsOnce)
{
    enterWorld();
    const int acupoint = 1312, mending = 131201;
    ASSERT_FALSE(skills().IsSkillLearned(mending));
    setAcupoint(acupoint, 1);
    // The second level raises the skill to 2 but must not announce it as learned again.
    setAcupoint(acupoint, 2);
    EXPECT_THAT(tips(), Contains("Learned: Spring Rain.").Times(1));
    EXPECT_TRUE(shows("ItemBack/Name"));
    EXPECT_EQ(evaluate("GetRoleSkillManager():IsSkillLearned(131201), GetRoleSkillManager():GetRoleSkillLevel(131201)"),
              "true, 2");
}

TEST_F(Skills, AreUsedOutsideBattle)
{
    setRows("skill.CSkillitem", "<record id='111101' targettype='1' sType='Art'/>");
    enterWorld();
    skills().UseSkillOutBattle(111101);
    // This id has no row, so only the skill before it leads to a request, aimed at the role
    // itself.
    skills().UseSkillOutBattle(111999);
    EXPECT_THAT(sent<skill::CUseSceneSkill>(), ElementsAre(Field(&skill::CUseSceneSkill::targetid, kRoleId)));

    // Cooking pauses, and says nothing meanwhile.
    refresh({{AttrType::ENERGY, 10}});
    skills().UseSkillOutBattle(kCookingSkill);
    // Nine is too little energy, but the use just before began the pause, so the next try is
    // dropped without a word. After 2200 ms the same try gets its answer.
    refresh({{AttrType::ENERGY, 9}});
    skills().UseSkillOutBattle(kCookingSkill);
    EXPECT_THAT(tips(), IsEmpty());
    playFor(2200);
    skills().UseSkillOutBattle(kCookingSkill);
    EXPECT_THAT(tips(), ElementsAre(HasSubstr("too tired to cook")));
}

} // namespace
