/*
 * Sends attribute changes to the main role and checks the stored numbers, the order of the events
 * and the limits on health. It also covers titles, which scripts add and choose, and the JSON text
 * built from foreign strings. Except for that last one, the tests enter the world first, because
 * the role's data is read from its managers.
 */
#include "game/scene/hero/main_character.h"
#include "tests/game/role/with_role.h"

#include <climits>

namespace {

using namespace testing;
using namespace test;
using RoleData = WithRole;

TEST_F(RoleData, AttributesAreTruncatedRoundedOrClamped)
{
    enterWorld();
    // A plain number is cut toward zero, so -2.9 becomes -2. A share is stored in hundredths and
    // rounded: .125 is 12.5 and becomes 13. What is no number turns to 0, and what doesn't fit an
    // int stops at its nearest limit.
    const struct {
        int attribute;
        float sent;
        int stored;
    } cases[] = {{AttrType::SPEED, 2.9f, 2},          {AttrType::SPEED, -2.9f, -2},
                 {AttrType::PHY_CRIT_PCT, .125f, 13}, {AttrType::SPEED, NAN, 0},
                 {AttrType::SPEED, 1e30f, INT_MAX},   {AttrType::HEAL_CRIT_PCT, -INFINITY, INT_MIN}};
    for (const auto& [attribute, value, stored] : cases) {
        refresh({{attribute, value}});
        EXPECT_EQ(data().GetMainCharacterAttribute(attribute), stored) << value;
    }
    // For an attribute without a value the manager answers -1, while the data object answers 0.
    EXPECT_EQ(evaluate("GetMainRoleDataManager():GetMainCharacterAttribute(7), "
                       "GetMainRoleDataManager():GetMainCharacterData():GetValue(7)"),
              "-1, 0");
}

TEST_F(RoleData, ANewLevelIsToldInOrder)
{
    enterWorld(20);
    hear("GetMainRoleDataManager", {"MainCharacterDataChange", "QiLiChange", "XuemaiChange", "ActivityChange"});
    hearCalls({"NotifyManager.EventLevelChange", "XiakeMng.OnLevelUp"});
    // The map sorts the attributes by key, so the order written here has no effect on the order of
    // the events.
    refresh({{AttrType::LEVEL, 22}, {AttrType::QILIZHI, 1}, {AttrType::PET_XUEMAI, 2}, {AttrType::ACTIVENESS, 3}});
    EXPECT_EQ(heard(), "NotifyManager.EventLevelChange(22) XuemaiChange ActivityChange QiLiChange "
                       "MainCharacterDataChange XiakeMng.OnLevelUp");
    EXPECT_EQ(mainRole().nexp, 50 * 22 * 22);
    EXPECT_EQ(GetMainCharacter()->GetLevel(), 22);
    EXPECT_THAT(tips(), Not(Contains("You have reached a new level.")));
    refresh({{AttrType::LEVEL, 23}});
    EXPECT_THAT(tips(), Contains("You have reached a new level."));
}

TEST_F(RoleData, HealthStaysWithinTheWoundAndTheMaximum)
{
    enterWorld();
    refresh({{AttrType::HP, 50}, {AttrType::UP_LIMITED_HP, 80}, {AttrType::MAX_HP, 100}});
    // Each row goes on from the result of the one before. 50 + 99 stops at the wound's limit of
    // 80; the limit's 80 + 50 stops at the maximum of 100; a limit lowered to 60 pulls the health
    // down with it; and the greatest loss ends at 0.
    const int steps[][4] = {{99, 0, 80, 80}, {0, 50, 80, 100}, {0, -40, 60, 60}, {INT_MIN, 0, 0, 60}};
    for (const auto& [change, limitChange, hp, limit] : steps) {
        data().UpdateHpChange(change, limitChange);
        EXPECT_EQ(mainRoleAttribute(AttrType::HP), hp);
        EXPECT_EQ(mainRoleAttribute(AttrType::UP_LIMITED_HP), limit);
    }
}

TEST_F(RoleData, ScriptsKeepTheTitles)
{
    setRows("title.CTitleConfig", "<record id='5' titlename='Wolf Bane'/>");
    enterWorld();
    hear("GetMainRoleDataManager", {"MainCharacterDataChange"});
    // No title is worn yet, so taking it off must tell nothing. `had` keeps the number of titles
    // for the comparison below.
    RunScriptString("role = GetMainRoleDataManager() me = role:GetMainCharacterID() role:UnloadCurTitle(me) "
                    "had = role:GetAllTitleID():size()");
    EXPECT_EQ(heard(), "");

    // The second adding of title 5 neither makes another entry nor renames it: the name shown is
    // the one from the row.
    RunScriptString("role:AddTitle(5, '', 0) role:AddTitle(5, 'Other', 0) role:UpdateCurTitle(me, 5, '')");
    EXPECT_EQ(heard(), "MainCharacterDataChange");
    EXPECT_EQ(evaluate("role:GetCurTilte(), role:GetAllTitleID():size() - had"), "Wolf Bane, 1");
    EXPECT_EQ(GetMainCharacter()->GetTitleID(), 5);
}

TEST(SimpleJson, EscapesForeignText)
{
    // Left as it is, the first value would close its own string and add a member "b" to the
    // object.
    const std::pair<std::string, std::string> members[] = {{"a", "\",\"b\":\"\\"}, {"c", "\n"}};
    EXPECT_EQ(CMainRoleDataManager::makeSimpleJson(members), R"({"a":"\",\"b\":\"\\","c":"\u000a"})");
}

} // namespace
