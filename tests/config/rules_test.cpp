/*
 * Tests the game rules that are worked out from config tables. Each test writes the rows it needs
 * as XML and calls the rule functions, which look them up in the tables; nothing is converted,
 * since a table without a binary file falls back to its XML. A loaded table keeps its rows, so
 * they are written before the first rule that reads them, and the fixture starts afresh for the
 * next test. Many expected values sit at the edge of a range, where two rows overlap, or where a
 * row is missing.
 */
#include "base/time_text.h"
#include "config/rules/activities.h"
#include "config/rules/battle.h"
#include "config/rules/battle_script.h"
#include "config/rules/chat.h"
#include "config/rules/items.h"
#include "config/rules/looks.h"
#include "config/rules/pets.h"
#include "config/rules/quests.h"
#include "config/rules/scene.h"
#include "config/rules/skills.h"
#include "config/rules/text_fields.h"
#include "config/texts.h"
#include "tests/config/tables_fixture.h"

#include <gmock/gmock.h>

namespace {

using namespace rules;
using testing::ElementsAre;
using Rules = TablesTest;

// Items are inserted unescaped, so they must already be valid XML text.
std::string list(const std::string& name, const std::string& tag, const std::vector<std::string>& items)
{
    std::string xml;
    for (const std::string& item : items)
        xml += "<" + tag + ">" + item + "</" + tag + ">";
    return "<" + name + ">" + xml + "</" + name + ">";
}

std::string ints(const std::string& name, const std::vector<int>& items)
{
    std::vector<std::string> digits;
    for (const int item : items)
        digits.push_back(std::to_string(item));
    return list(name, "int", digits);
}

std::string texts(const std::string& name, const std::vector<std::string>& items)
{
    return list(name, "string", items);
}

// Attributes are written in single quotes, which spares the C++ strings their escapes. Lists are
// child elements and go into the second argument.
std::string row(const std::string& attributes, const std::string& lists = "")
{
    return "<r " + attributes + ">" + lists + "</r>";
}

TEST_F(Rules, Texts)
{
    writeRows("message.CStringRes", row("id='2963' msg='$parameter1$d $parameter2$h $parameter3$m'"));
    // 299 seconds are 4 minutes and 59 seconds; the odd seconds are dropped, not rounded.
    EXPECT_EQ(StringCover::int64_tToTimeDHMShort(2 * 86400 + 3 * 3600 + 299), L"2d 3h 4m");
    // The id exists in CStringRes, but GetTipsMsg doesn't look there.
    EXPECT_EQ(VARQ_UTILS::GetTipsMsg(2963), L"");
}

TEST_F(Rules, BattleLayouts)
{
    // Without a table there is nothing to scale by, so the spot comes back as written, even for a
    // height of 0.
    EXPECT_EQ(battleLayoutFor(800, 0).scaled(L"1;2"), (Spot{1, 2}));
    writeRows("SystemSetting.Resolution", row("id='0' longa='0' wide='0'") + row("id='1' longa='1024' wide='768'") +
                                              row("id='2' longa='640' wide='360'") +
                                              row("id='3' longa='1920' wide='1080'"));
    EXPECT_EQ(battleLayoutFor(1920, 1080).row->id, 3);
    // No row has this size, so the one of the same 4:3 shape is taken, 1024 by 768.
    EXPECT_EQ(battleLayoutFor(800, 600).row->id, 1);
    const BattleLayout wide = battleLayoutFor(1280, 720);
    // 1280 by 720 has the shape of rows 2 and 3. Row 2 is used: 1280 / 640 = 2, which doubles both
    // numbers.
    EXPECT_EQ(wide.scaled(L"10;20"), (Spot{20, 40}));
    // Three numbers don't make a spot, so the default one is returned.
    EXPECT_EQ(wide.scaled(L"1;2;3"), Spot{});
}

TEST_F(Rules, FormationsAndAttacks)
{
    writeRows("battle.CFormationbaseConfig",
              row("id='1' name='Crane' fear1='4'", texts("positiondes", {"a", "b"}) + texts("positionweak", {"w"})));
    EXPECT_EQ(formationBuffText(1, 2, 16)->effect, L"b");
    EXPECT_EQ(formationBuffText(1, 4, 15)->effect, L"w");
    // An empty effect differs from no result: (1, 4, 5) gives a result without text, (1, 2, 6)
    // gives none at all.
    EXPECT_EQ(formationBuffText(1, 4, 5)->effect, L"");
    EXPECT_FALSE(formationBuffText(1, 2, 6));
    EXPECT_TRUE(isFormationRestrained(1, 0));
    EXPECT_FALSE(isFormationRestrained(7, 0));

    writeRows("team.CZhenFaeffect", row("id='2' zhenfaid='1' zhenfaLv='2' effectid='8'") +
                                        row("id='3' zhenfaid='1' zhenfaLv='2'") +
                                        row("id='4' zhenfaid='1' zhenfaLv='3' effectid='9'"));
    // Row 3 matches but has no effectid, and row 4 has another zhenfaLv, so one effect remains.
    EXPECT_THAT(formationEffects(1, 2), ElementsAre(8));

    writeRows("battle.CSkillInfo", row("id='1' stagelist='5, 3,8,'"));
    writeRows("item.CBattleiniNpc", row("id='1' battleid='10;20'"));
    writeRows("npc.CAttackTime", row("id='60010000'") + row("id='100024'"));
    // The order of the list is kept, and neither the blank nor the trailing comma adds a stage.
    EXPECT_THAT(skillStages(1), ElementsAre(5, 3, 8));
    EXPECT_TRUE(isSummonItemForBattle(1, 20));
    // Item 2 has no row, and its empty default must not match battle 0.
    EXPECT_FALSE(isSummonItemForBattle(2, 0));
    // The table has no 60010024, so 6001 gets 60010000, which is 6001 * 10000. In the next case
    // the row that ends in 24 exists and is used.
    EXPECT_EQ(attackTimesOf(6001, 24).id, 60010000);
    EXPECT_EQ(attackTimesOf(1010110, 24).id, 100024);

    writeRows("item.CItemBuff", row("id='1'", ints("monsterids", {7})) + row("id='2'"));
    // An empty list sets no limit, so item 2 affects monster 8 as well.
    EXPECT_THAT((std::array{itemAffectsMonster(1, 7), itemAffectsMonster(1, 8), itemAffectsMonster(2, 8)}),
                ElementsAre(true, false, true));
}

TEST_F(Rules, BlockedWordsAndEmotions)
{
    // Words are applied in the order of their ids, each to what the earlier ones left. In `abc`,
    // `ab` is masked first, so `bc` no longer matches. In `abx`, the result `**x` then contains
    // `*x`, which masks the rest. Word 1 matches `ab` without its blanks, whereas word 4 is
    // nothing but blanks and masks two spaces.
    writeRows("chat.CBanWords", row("id='1' BanWords=' a\tb '") + row("id='2' BanWords='bc'") +
                                    row("id='3' BanWords='\t'") + row("id='4' BanWords='  '") +
                                    row("id='5' BanWords='*x'"));
    const BlockedWords words;
    const std::pair<std::wstring, std::wstring> cases[] = {
        {L"abc", L"**c"}, {L"abab bc", L"**** **"}, {L"a   b", L"a** b"}, {L"abx", L"***"}, {L"fine", L"fine"}};
    for (auto [message, masked] : cases) {
        // Worked out before the call because mask() changes the message in place; its return value
        // tells whether it did.
        const bool changes = message != masked;
        EXPECT_EQ(words.mask(message), changes);
        EXPECT_EQ(message, masked);
    }

    writeRows("chat.Cbiaoqingfenye",
              row("id='2' initialnum='15' endnum='40' charge='1'") + row("id='1' initialnum='1' endnum='20'"));
    // 18 lies in both ranges, and the lower id wins although it stands second in the file. The end
    // of a range belongs to it, so 40 is still found and 41 is not.
    EXPECT_THAT((std::array{emotionPackOf(18), emotionPackOf(40), emotionPackOf(41)}), ElementsAre(1, 2, -1));
    EXPECT_THAT((std::array{isEmotionPackFree(1), isEmotionPackFree(2), isEmotionPackFree(3)}),
                ElementsAre(true, false, false));
}

TEST_F(Rules, Looks)
{
    writeRows("game.Cranseconfig", row("id='1' color='FF102030'") + row("id='2' color='none'"));
    // FF102030 becomes FF302010: the second and the last byte change places. A colour that can't
    // be read and a missing row both give 0xFF000000.
    EXPECT_THAT((std::array{dyeTint(0), dyeTint(1), dyeTint(2), dyeTint(3)}),
                ElementsAre(0xFF808000, 0xFF302010, 0xFF000000, 0xFF000000));

    // 150 is taken as a percentage, while 151 is out of range and falls back to 1.
    EXPECT_THAT((std::array{bodyScale(1), bodyScale(6), bodyScale(150), bodyScale(151)}), ElementsAre(.6f, 1, 1.5f, 1));

    writeRows("effect.Ccoloreffect", row("id='3' blue='33'") + row("id='5' blue='55'") + row("id='10' blue='11'"));
    // Digits are taken from the lowest up, so 305 gives 5, 0, 3. The effect of 0 is in row 10,
    // hence 55, 11, 33.
    EXPECT_THAT(digitEffects(305, NumberColour::Blue), ElementsAre(55, 11, 33));
    EXPECT_THAT(digitEffects(5, NumberColour{5}), ElementsAre(0));

    writeRows("EffectPath.CEffectPath", row("id='1' Name='rain' Patn='fx/rain'"));
    EXPECT_EQ(effectPathNamed(L"rain"), L"fx/rain");
    // Names are compared with their case.
    EXPECT_EQ(effectPathNamed(L"Rain"), L"");
}

TEST_F(Rules, Items)
{
    writeRows("item.CAttributeDesConfig", row("id='1230' numid='1231' percentid='1232' numbasevalue='=$parameters$' "
                                              "numpositivedes='+$parameters$' percentnegativedes='-$parameters$%'"));
    // Zero takes the positive text. In the next case INT_MIN loses its sign for the negative text,
    // and 2147483648 doesn't fit an int.
    EXPECT_EQ(attributeDescription(1231, 0, false), L"+0");
    EXPECT_EQ(attributeDescription(1232, INT_MIN, false), L"-2147483648%");
    // 1239 finds row 1230, so the search doesn't need the last digit to match. It is neither the
    // numid nor the percentid of that row, which leaves the text for base values.
    EXPECT_EQ(attributeDescription(1239, 4, true), L"=4");
    EXPECT_EQ(attributeDescription(1239, 4, false), L"");

    writeRows("game.Cyinliangc", row("id='1' number='10000' company='w'") +
                                     row("id='2' platformid='p' number='1000' company='k'") +
                                     row("id='3' platformid='zero'"));
    // `other` has no row of its own and uses row 1, whose platform is empty: 25000 / 10000 is cut
    // to 2. An amount below the row's number is shown in full, and a number of 0 must not be
    // divided by.
    EXPECT_THAT(
        (std::array{countText(25000, L"other"), countText(9999, L""), countText(9999, L"p"), countText(5, L"zero")}),
        ElementsAre(L"2w", L"9999", L"9k", L"5"));

    writeRows("npc.CAntiquePrice", row("id='1' ratio='25000'"));
    // The ratio counts ten-thousandths: 2147483647 * 25000 / 10000 = 5368709117.5, cut to a whole
    // number. Neither the product nor the result fits 32 bits.
    EXPECT_EQ(antiquePrice(INT_MAX, 1), 5368709117);

    writeRows("item.Cequipstars", row("id='1' stars='1234'"));
    writeRows("item.CEquipMakeUpConfig", row("id='1'", ints("quencheffect", {4, 5, 6})));
    writeRows("item.CEquipScoreConfig", row("id='1'", texts("effectscore", {"1;2", "3;4"})));
    EXPECT_THAT(starEmoticons(1), ElementsAre(149, 149, 149, 149, 150, 151, 152, 153));
    // Stars count from 1: the third has the value 6, and a fourth gives 0.
    EXPECT_THAT((std::array{mostStarsOf(1), starValueOf(1, 3), starValueOf(1, 4)}), ElementsAre(3, 6, 0));
    // Here both positions count from 0: text 1 is `3;4`, and its part 0 is 3. Part 2 and text 2
    // don't exist and give 0.
    EXPECT_THAT((std::array{equipmentWeight(1, 1, 0), equipmentWeight(1, 1, 2), equipmentWeight(1, 2, 0)}),
                ElementsAre(3, 0, 0));

    writeRows("item.CItemduihuan", row("id='1' wuxun='5'") + row("id='2' gongde='5'"));
    writeRows("item.CitemUseTip", row("id='1' kind='1' idnum='7'") + row("id='2' kind='2' idnum='8'"));
    // The member pointer chooses the currency field, and goods where it is 0 are left out.
    EXPECT_THAT(exchangeGoods(&kestal::gsp::item::CItemduihuan::wuxun), ElementsAre(1));
    // A row of kind 1 is compared with the second argument, one of kind 2 with the first. That is
    // why (7, 8) finds nothing although both numbers are in the table.
    EXPECT_THAT((std::array{hasUseReminder(1, 7), hasUseReminder(8, 1), hasUseReminder(7, 8)}),
                ElementsAre(true, true, false));

    writeRows("item.CGemEffect", row("id='1'", ints("equiptype", {2, 3})));
    // The middle hex digit decides: it is 3 in 0x138, which is in the list, and 1 in 0x213, whose
    // outer digits 2 and 3 don't count.
    EXPECT_THAT((std::array{gemFitsEquipment(1, 0x138), gemFitsEquipment(1, 0x213)}), ElementsAre(true, false));

    // Without a table even 0 isn't low. The missing file is looked for again, so the row written
    // next takes effect.
    EXPECT_FALSE(isLowOnMoney(0));
    writeRows("effect.CMoneyGuide", row("id='0' lessmoney='50'"));
    EXPECT_THAT((std::array{isLowOnMoney(50), isLowOnMoney(51)}), ElementsAre(true, false));
}

TEST_F(Rules, Pets)
{
    writeRows("message.CStringRes", row("id='1099' msg='good'"));
    writeRows("pet.CPetAttr", row("id='1'", ints("growrate", {80, 100, 120}) + ints("addpoint", {3, -1, 1})));
    EXPECT_THAT((std::array{petGrowthText(1, 95), petGrowthText(1, 105), petGrowthText(1, 106)}),
                ElementsAre(L"good", L"good", L""));
    // The points are the list's shares times 2. The negative share gives 0, as do the two places
    // that the list doesn't fill.
    EXPECT_THAT(recommendedPetPoints(1, 11), ElementsAre(6, 0, 2, 0, 0));

    writeRows("pet.CPetGradeLevelCfg", row("id='2' gradelevel='B' mingrade='1' maxgrade='5'") +
                                           row("id='3' gradelevel='A' mingrade='5' maxgrade='9'") +
                                           row("id='8' gradelevel='S' mingrade='10' maxgrade='99'"));
    // 5 lies in two ranges, and the lower id wins.
    EXPECT_EQ(petGradeName(5), L"B");
    EXPECT_EQ(petGradeName(10), L"");

    writeRows("pet.CPetXueMaiConfig", row("id='1' colourrgb='FF00FF00' colourhover='80112233'"));
    EXPECT_EQ(petNameColours(1).hover, 0x80112233);
    EXPECT_EQ(petNameColours(2).name, 0xFFFFFFFF);
    EXPECT_EQ(petNameMarkup(1), L"[colrect='tl:FF00FF00 tr:FF00FF00 bl:FF00FF00 br:FF00FF00']");

    writeRows("pet.CPetBloodPowerConfig", row("id='30'", ints("powervalue", {10, 20})));
    writeRows("pet.CPetDouzhuanRate", row("id='1' four='0.5'"));
    // The second argument counts from 1, so 0 and 3 miss the list of two and give 0.
    EXPECT_THAT((std::array{bloodPower(30, 0), bloodPower(30, 2), bloodPower(30, 3)}), ElementsAre(0, 20, 0));
    EXPECT_THAT((std::array{colourTransferRate(1, 4), colourTransferRate(1, 5)}), ElementsAre(0.5, 0));
}

TEST_F(Rules, Skills)
{
    writeRows("role.AcupointInfo", row("id='1123' maxlevel='9'") + row("id='1111' maxlevel='2'"));
    writeRows("role.AcupointLevelUp", row("id='3'", ints("needExp", {1, 2}) + ints("needMoney", {3, 4})));
    // The costs come from row 3 of AcupointLevelUp, not from a row 1123, and level 2 takes the
    // second entry of each list. The third number stays 0 because its list is absent.
    EXPECT_EQ(acupointCost(1123, 2), (AcupointCost{2, 4, 0}));
    EXPECT_EQ(acupointCost(1111, 2), AcupointCost{});
    EXPECT_EQ(acupointCost(1101, 2), AcupointCost{});

    writeRows("role.SkillInfoConfig",
              row("id='1'", ints("SkillLevelRequireList", {5, 10}) + texts("SkillDesList", {"a", "b"})));
    // Level 4 is below the first requirement; reaching 10 exactly is enough for the second text.
    EXPECT_EQ(unlockedSkillDescription(1, 4), std::nullopt);
    EXPECT_EQ(unlockedSkillDescription(1, 10), L"b");

    writeRows("skill.CSchoolSkillitem", row("id='1'", ints("levellimit", {5, 10}) + texts("leveldescribe", {"first"})));
    writeRows("skill.CSkillitem", row("id='1' skilldescribe='plain' paramA='1.5' paramB='1' paramC='1e30'"));
    EXPECT_EQ(skillStageDescription(1, 0), L"first");
    // The stage that starts at 10 has no text of its own, so the skill's general description steps
    // in. Level 0 already shows the first text, though its limit is 5.
    EXPECT_EQ(skillStageDescription(1, 10), L"plain");
    // 1.5 * 3 = 4.5 comes out as 5. The huge paramC would overflow an int, so b stops at INT_MAX.
    EXPECT_EQ(skillCost(1, 3).a, 5);
    EXPECT_EQ(skillCost(1, 3).b, INT_MAX);

    writeRows("skill.CSkillConsume", row("id='1'", ints("numberrand", {0, 10, 20})) + row("id='2'"));
    // An empty list gives 0, but a missing row gives 1, so the two must be told apart.
    EXPECT_THAT((std::array{consumptionMultiple(1, 10), consumptionMultiple(2, 10), consumptionMultiple(3, 10)}),
                ElementsAre(2, 0, 1));
}

TEST_F(Rules, AnAcupointIsRaisedAfterTheOneItDependsOn)
{
    // 1111 can't pass its maxlevel of 2. 1123 has to wait until 1111 reaches level 2, while 1122
    // sets no dependLevel and is still refused as long as 1111 has no entry in the map.
    writeRows("role.AcupointInfo", row("id='1111' maxlevel='2'") + row("id='1122' maxlevel='9' dependAcupoint='1111'") +
                                       row("id='1123' maxlevel='9' dependAcupoint='1111' dependLevel='2'"));
    const struct {
        int acupoint;
        std::map<int, int> levels;
        bool can;
    } cases[] = {
        {1111, {}, true},  {1111, {{1111, 2}}, false}, {1123, {{1111, 1}}, false}, {1123, {{1111, 2}}, true},
        {1122, {}, false}, {1211, {}, true},           {1223, {{0, 5}}, false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(canRaiseAcupoint(c.acupoint, c.levels), c.can) << "case " << &c - cases;
}

TEST_F(Rules, UsableSkillsStandInTheirOrder)
{
    std::string uses, places;
    for (const auto& [id, use, place] : {std::array{1, 1, 5}, {2, 3, 4}, {3, 1, 4}, {4, 2, 1}, {5, 1, 0}, {6, 1, 2}}) {
        uses += row("id='" + std::to_string(id) + "' bCanUseInBattle='" + std::to_string(use) + "'");
        places += row("id='" + std::to_string(id) + "' skillsort='" + std::to_string(place) + "'");
    }
    writeRows("skill.CSkillitem", uses);
    writeRows("skill.CSchoolSkillitem", places);
    writeRows("skill.CSkillTypeConfig", row("id='1' skilltype='12'") + row("id='6' skilltype='9'"));
    // 4 drops out for its use of 2, 5 for its place of 0, 6 for its skilltype of 9, and 7 has no
    // rows. 2 and 3 share place 4, which goes to 2, the first one given. Sorting by place then
    // puts 2 before 1.
    EXPECT_THAT(usableSkills({1, 2, 3, 4, 5, 6, 7}), ElementsAre(2, 1));
}

TEST_F(Rules, Scene)
{
    const int64_t start = timeIn(L"2014-3-7 9:05:00").value();
    EXPECT_EQ(StringCover::int64_tToPrecisionTime(start), L"2014-3-7  9:05");
    // Padded numbers and dashes in the time are read as well; a date without a time is not.
    EXPECT_EQ(timeIn(L"2014-03-07 09-05-01"), start + 1);
    EXPECT_EQ(timeIn(L"2014-3-7"), std::nullopt);
    // Beyond the time_t of ARM.
    EXPECT_EQ(StringCover::int64_tToPrecisionTime(timeIn(L"2099-12-31 23:59:00").value()), L"2099-12-31  23:59");

    writeRows("npc.CSceneNPCBase",
              row("id='1' npcappear='2014-3-7 9:05:00' npcdisappear='2014-3-7 9:05:01'") + row("id='2'"));
    // Table times are in seconds and the clock is in milliseconds. Both ends count: the window of
    // one second runs from 0 to 1000, so 1001 is outside.
    for (const auto& [after, visible] : {std::pair{-1, false}, {0, true}, {1000, true}, {1001, false}})
        EXPECT_EQ(isSceneNpcVisible(1, start * 1000 + after), visible) << after;
    // An NPC without times isn't limited to a window.
    EXPECT_TRUE(isSceneNpcVisible(2, 0));
    EXPECT_THAT((std::array{sceneNpcScale(0), sceneNpcScale(1), sceneNpcScale(50)}), ElementsAre(1, .6f, 1));

    writeRows("npc.CSceneNPCConfig", row("id='3' mapid='5'") + row("id='2' mapid='6'") + row("id='1' mapid='5'"));
    writeRows("npc.CSenceAnimation", row("id='1' function='2' step='1'") + row("id='2' function='1' step='1'"));
    // The result is in the order of ids, not of the file.
    EXPECT_THAT(sceneNpcsOn(5), ElementsAre(1, 3));
    // Rows 1 and 2 have the same step, but the one with function 1 is found, and no row has step
    // 2.
    EXPECT_THAT((std::array{sceneAnimationStep(1).id, sceneAnimationStep(2).id}), ElementsAre(2, -1));
}

TEST_F(Rules, Quests)
{
    writeRows("task.CTaskNode",
              row("id='1'", texts("taskID", {"77", "123*"})) + row("id='3'", texts("taskID", {"12*", "999999*"})));
    // A trailing star stands for any further digits or none, so `12*` covers 12 and 120. 1234 fits
    // both `12*` and `123*` and gets the type of the longer one, which also has the lower id. 77
    // is listed without a star and gets no type.
    const std::pair<int, int> types[] = {{12, 3}, {120, 3}, {1234, 1}, {77, 0}, {1, 0}, {9999990, 0}};
    for (const auto& [task, type] : types)
        EXPECT_EQ(taskTypeOf(task), type) << task;

    writeRows("task.CMainMissionInfo",
              row("id='1' MissionName='Hunt($n$)' AIInfoBattleLevel=' II' ActiveInfoMapID='5' ActiveInfoLeftPos='1' "
                  "ActiveInfoRightPos='2' ActiveInfoBottomPos='1'") +
                  row("id='2' MissionName='$n$'") + row("id='3' MissionName='Rest'"));
    // The marker is replaced together with its brackets, and without a battle level it just
    // disappears.
    EXPECT_THAT((std::array{scenarioQuestName(1), scenarioQuestName(2), scenarioQuestName(3)}),
                ElementsAre(L"Hunt II", L"", L"Rest"));
    // Table units are 16 position units wide. The area spans x from 16 to 31 and y from 0 to 15,
    // so 32 is already outside.
    EXPECT_THAT((std::array{isInQuestArea(1, {5, 16, 15}), isInQuestArea(1, {5, 32, 0}), isInQuestArea(1, {6, 16, 0})}),
                ElementsAre(true, false, false));

    writeRows("item.CTaskRelative", row("id='1' usemap='5' rbx='1' rby='1'") + row("id='2'"));
    // The same units apply: rby 1 ends at 15. Item 2 names no map and can be used anywhere.
    EXPECT_THAT((std::array{canUseQuestItemAt(1, {5, 0, 15}), canUseQuestItemAt(1, {5, 0, 16}),
                            canUseQuestItemAt(2, {9, 99, 99})}),
                ElementsAre(true, false, true));

    writeRows("specialquest.CchoolQuestMax",
              row("id='2' levelmin='1' levelmax='30' max='20'") + row("id='1' levelmin='1' levelmax='10' max='5'"));
    // Level 10 is in both ranges and gets the limit of the lower id. No range covers 31, which
    // gives 0.
    EXPECT_THAT((std::array{schoolQuestLimit(10), schoolQuestLimit(11), schoolQuestLimit(31)}), ElementsAre(5, 20, 0));

    // Task and level share the number 3, so a mix-up of the two fields would show in the results.
    writeRows("task.CArrowEffect", row("id='1' task='7' startlevel='3'") + row("id='2' task='3' startlevel='3'"));
    EXPECT_THAT(guidesOfQuest(3), ElementsAre(2));
    EXPECT_THAT(guidesOfLevel(3), ElementsAre(1, 2));
}

TEST_F(Rules, Activities)
{
    writeRows("fuben.CEnChouLuAwardCfg",
              row("id='1' fubenid='1' minrank='1' maxrank='9'") + row("id='2' fubenid='2' minrank='1' maxrank='9'"));
    writeRows("fuben.CEnChouLuNewConfig", row("id='207' levelall='14'"));
    EXPECT_THAT((std::array{zoneReward(2, 9).id, zoneReward(2, 10).id}), ElementsAre(2, -1));
    // The row id is 2 * 100 + 7 = 207, and 7 of 14 levels make 0.5. There is no row 208, so 8
    // gives 0 and nothing is divided.
    EXPECT_THAT((std::array{zoneProgress(2, 7), zoneProgress(2, 8)}), ElementsAre(0.5f, 0));

    writeRows("message.CStringRes", row("id='2953' msg='nothing'") + row("id='2954' msg=' merit'"));
    writeRows("game.COffLinePvpPaiMingAward", row("id='1' minpaiming='1' maxpaiming='10' wuxun='50' npclevel='40'") +
                                                  row("id='2' minpaiming='5' maxpaiming='20'"));
    EXPECT_EQ(arenaLevelOfRank(7), 40);
    // Rank 7 is in both rows and uses row 1. Rank 11 is in row 2 alone, which has no reward, so
    // text 2953 is shown.
    EXPECT_THAT((std::array{arenaRewardText(7), arenaRewardText(11)}), ElementsAre(L"50 merit", L"nothing"));
}

TEST_F(Rules, SkillsArePlannedForTheirResults)
{
    writeRows("battle.CSkillInfo", row("id='1' stagelist='1,2,1,3,4,99'") + row("id='2' stagelist='2'"));
    writeRows("battle.CStageInfo", row("id='1' stagenum='1' executetype='1'") + row("id='2' stagenum='1'") +
                                       row("id='3' stagenum='2' executetype='1'") + row("id='4' stagenum='3'"));
    // Writes a plan as text: stage ids, with brackets around a parallel group, then the steps of
    // the results. The results are taken by value because planSkill renumbers their steps, so they
    // must be read after the call.
    const auto plan = [](int skill, std::vector<ResultStep> results) {
        std::string text;
        for (const StageGroup& group : planSkill(skill, results)) {
            text += group.parallel ? "(" : "";
            for (const auto* stage : group.stages)
                text += std::to_string(stage->id);
            text += group.parallel ? ")" : "";
        }
        for (const ResultStep& result : results)
            text += " " + std::to_string(result.step);
        return text;
    };
    // Equal steps in a row are numbered 1, 2, 3, and a new step starts again at 1. Stages whose
    // stagenum is above the highest number reached are left out: here that is 1, so 3 and 4 are
    // missing. Stage 99 has no row and is skipped.
    EXPECT_EQ(plan(1, {{5}, {6}}), "(1)2(1) 1 1");
    EXPECT_EQ(plan(1, {{5}, {5}, {6}}), "(1)2(13) 1 2 1");
    // The numbers stop at the skill's highest stagenum, 3, so the fourth result shares step 3.
    // Neighbouring stages of executetype 1 form one group, as in (13).
    EXPECT_EQ(plan(1, {{5}, {5}, {5}, {5}}), "(1)2(13)4 1 2 3 3");
    EXPECT_EQ(plan(2, {{5}, {5}}), "2 1 1");

    // Colons, commas and semicolons all separate parts, and three parts make an effect. The
    // incomplete `c:1` at the end is dropped.
    EXPECT_THAT(aiEffectsIn(L"a:0,0;b;20:-10,c:1"), ElementsAre(AiEffect{L"a", 0, 0}, AiEffect{L"b", 20, -10}));
}

} // namespace
