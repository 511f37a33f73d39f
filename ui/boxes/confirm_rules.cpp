/*
 * Keeps one table of rules for confirm boxes and looks a type up in it. A row says what happens to
 * a second box of its type, whether the box is modal and which string is its title. ConfirmBoxes
 * reads the first of these before it opens a box, the second when the window is shown, and the
 * title in GetConfirmTitleByType. The table is constant, so a type gets the same answer at each
 * call. A type without a row still gets a complete rule, and so needs a row only where it differs
 * from that.
 */
#include "ui/boxes/confirm_rules.h"

#include <algorithm>

namespace ui {
namespace {

using enum ConfirmRule::Second;

// Words for the isModal column. A modal row makes its box modal whatever else is open, but a
// modeless row is no promise of the opposite: show in confirm_boxes.cpp also makes a box modal
// when some window is the modal target already. An eConfirmDivorce box is modeless by its row, for
// example, yet it comes up modal when a modal dialog is open.
constexpr bool modal = true, modeless = false;
// The title string for rows that have no title of their own, and for types that have no row.
// Changing it changes the title of all of these together. Sharing a title isn't limited to this
// number: eConfirmNormal and eConfirmNormalRepair both use 1979.
constexpr int kGeneralTitle = 2034;

// clang-format off
constexpr ConfirmRule kRules[] = {
    {eConfirmNormal,                 refused,  modeless, 1979},
    {eConfirmOK,                     refused,  modeless, kGeneralTitle},
    {eConfirmResetPoint,             refused,  modeless, 1980},
    {eConfirmDropItem,               onePerId, modal,    1981},
    {eConfirmNormalRepair,           refused,  modeless, 1979},
    {eConfirmPearlRepair,            refused,  modeless, 1982},
    {eConfirmSetFlyFlag,             replaces, modeless, 1983},
    {eConfirmInitDuel,               refused,  modeless, 1984},
    {eConfirmInitPK,                 replaces, modeless, 1985},
    {eConfirmGiven,                  refused,  modal,    1986},
    {eConfirmDivorce,                refused,  modeless, 1987},
    {eConfirmFamilyExpel,            onePerId, modeless, 1988},
    {eConfirmFactionSummon,          refused,  modeless, 1989},
    {eConfirmChangeBidding,          refused,  modeless, 1990},
    {eConfirmFBAppoint,              replaces, modeless, 1991},
    {eConfirmBattleEscape,           refused,  modeless, 1992},
    {eConfirmKeJuSignUp,             replaces, modeless, 1993},
    {eConfirmKeJuGiveUp,             refused,  modeless, 1994},
    {eConfirmFightChief,             replaces, modal,    1995},
    {eConfirmBuyItem,                refused,  modal,    1996},
    {eConfirmStoreName,              refused,  modeless, 1997},
    {eConfirmCleanTempBag,           refused,  modeless, 1998},
    {eConfirmWeddingCard,            refused,  modeless, 1999},
    {eConfirmSellShop,               refused,  modeless, 2000},
    {eConfirmPetShopRelated,         refused,  modeless, 2001},
    {eConfirmItemShopRelated,        refused,  modeless, 2002},
    {eConfirmPetSkillBook,           replaces, modal,    2003},
    {eConfirmLevel3Drug,             replaces, modal,    2004},
    {eConfirmTakeTianZun,            refused,  modeless, 2005},
    {eConfirmPayTianZun,             refused,  modeless, 2006},
    {eConfirmFreePet,                replaces, modal,    2007},
    {eConfirmLevelUp,                refused,  modeless, 2008},
    {eConfirmAddGroup,               refused,  modeless, 2009},
    {eConfirmExchangeRepu,           replaces, modeless, 2010},
    {eConfirmMasterOutGoing,         refused,  modeless, 2011},
    {eConfirmExitDream,              refused,  modeless, kGeneralTitle},
    {eConfirmReturnDream,            refused,  modeless, kGeneralTitle},
    {eConfirmBuyStuff,               refused,  modal,    2012},
    {eConfirmInLay,                  refused,  modeless, 2013},
    {eConfirmBuyGem,                 refused,  modeless, 2014},
    {eConfirmQuench,                 refused,  modeless, kGeneralTitle},
    {eConfirmRefineEquip,            refused,  modeless, 2026},
    {eConfirmOpenShop,               refused,  modal,    2015},
    {eConfirmAcupointUp,             refused,  modal,    2016},
    {eConfirmExpelFamily,            refused,  modeless, 2017},
    {eConfirmAcution,                refused,  modal,    2018},
    {eConfirmFamilyApply,            refused,  modal,    2019},
    {eConfirmLeaveFamily,            refused,  modeless, 2020},
    {eConfirmUnnamed48,              refused,  modeless, 2021},
    {eConfirmRevokeInfo,             refused,  modal,    kGeneralTitle},
    {eConfirmStopKite,               refused,  modeless, 2022},
    {eConfirmGivePet,                refused,  modeless, 2023},
    {eConfirmDemonSlayerTask,        refused,  modal,    kGeneralTitle},
    {eConfirmLeaderJHSummon,         refused,  modeless, 2024},
    {eConfirmSaveAntique,            refused,  modal,    kGeneralTitle},
    {eConfirmDelAntique,             refused,  modal,    kGeneralTitle},
    {eConfirmDZXY,                   refused,  modal,    kGeneralTitle},
    {eConfirmRecast,                 refused,  modeless, 2025},
    {eConfirmRecast1,                refused,  modeless, kGeneralTitle},
    {eDrawPetStar,                   refused,  modal,    kGeneralTitle},
    {eConfirmBanTalk,                replaces, modeless, 2027},
    {eConfirmRepairAll,              refused,  modeless, kGeneralTitle},
    {eConfirmSendTrumpet,            refused,  modeless, kGeneralTitle},
    {eConfirmLeaveBoat,              refused,  modeless, 2028},
    {eConfirmBuyBaoChan,             onePerId, modeless, kGeneralTitle},
    {eConfirmUseFElement,            refused,  modeless, 2029},
    {eConfirmMixBindItem,            refused,  modal,    kGeneralTitle},
    {eConfirmAcceptZaxueLiansheng,   refused,  modeless, kGeneralTitle},
    {eConfirmVoteLeave,              refused,  modeless, 2030},
    {eConfirmLeaveFaction,           refused,  modal,    2031},
    {eConfirmSaveAccout,             refused,  modeless, kGeneralTitle},
    {eConfirmExitGame,               refused,  modal,    kGeneralTitle},
    {eConfirmApplyWulindahui,        refused,  modeless, kGeneralTitle},
    {eConfirmCharge,                 refused,  modeless, kGeneralTitle},
    {eConfirmEnterInstance,          refused,  modeless, 2032},
    {eConfirmSupplyFlag,             refused,  modeless, 2033},
    {eConfirmExpel5Days,             refused,  modeless, kGeneralTitle},
    {eConfirmDropSkill,              refused,  modal,    kGeneralTitle},
    {eConfirmApplyAntialise,         refused,  modeless, kGeneralTitle},
    {eConfirmPetEvolve,              refused,  modal,    kGeneralTitle},
    {eConfirmGemLevelUp,             refused,  modeless, kGeneralTitle},
    {eConfirmGemSmelt,               refused,  modeless, kGeneralTitle},
    {eConfirmQGEffectItem,           refused,  modeless, kGeneralTitle},
    {eConfirmCloseReplaceEquip,      refused,  modal,    kGeneralTitle},
    {eConfirmCloseReplaceEquipTip,   refused,  modal,    kGeneralTitle},
    {eConfirmCloseRemindUseItem,     refused,  modal,    kGeneralTitle},
    {eConfirmCloseRemindUseItemTip,  refused,  modal,    kGeneralTitle},
    {eConfirmAbandonTask,            refused,  modeless, kGeneralTitle},
    {eConfirmDeleteColorScheme,      refused,  modal,    kGeneralTitle},
    {eConfirmReportRole,             refused,  modal,    2569},
    {eConfirmLottery,                refused,  modeless, kGeneralTitle},
    {eConfirmEnterPetIsland,         refused,  modal,    kGeneralTitle},
    {eConfirmSelectNetType,          refused,  modal,    kGeneralTitle},
    {eConfirmXunBaoSell,             refused,  modal,    kGeneralTitle},
    {eConfirmBuyStallBoard,          refused,  modal,    kGeneralTitle},
    {eConfirmOpenPetIsland,          refused,  modeless, kGeneralTitle},
    {eConfirmCombineItem,            refused,  modeless, kGeneralTitle},
    {eConfirmAllCombineItem,         refused,  modeless, kGeneralTitle},
    {eConfirmGotoHighLevelMap,       refused,  modal,    kGeneralTitle},
    {eConfirmBreakFriend,            refused,  modeless, kGeneralTitle},
    {eConfirmTeamLeaderEnterFuben,   refused,  modeless, kGeneralTitle},
};
// clang-format on

} // namespace

// Returns a copy, since the rule for an unlisted type is made on the spot and a reference to it
// would dangle. For eConfirmDropItem the result is onePerId, modal, 1981, so boxes with different
// ids may be open together. For eConfirmFreePet it is replaces, modal, 2007, so an open box is
// cancelled to make room. For eConfirmOK it is refused, modeless, 2034, so a second box is turned
// away until the first has gone.
ConfirmRule confirmRuleOf(eConfirmType type)
{
    // The type is compared with each row and not used as an index. The rows can therefore stand in
    // an order of their own, and a number far outside the enum reads nothing beyond the table; it
    // simply isn't found. If a type had two rows, the first would count.
    const auto rule = std::ranges::find(kRules, type, &ConfirmRule::type);
    // A miss yields the end of the table, which must not be dereferenced. The rule made instead
    // keeps the number that was asked for, so boxes of two different unlisted types don't get in
    // each other's way, while a second box of the same one is refused. It differs from the row of
    // eConfirmNormal in its title, 2034 and not 1979.
    return rule != std::end(kRules) ? *rule : ConfirmRule{type, refused, modeless, kGeneralTitle};
}

} // namespace ui
