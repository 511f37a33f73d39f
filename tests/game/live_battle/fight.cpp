/*
 * Plays the server's part in a battle: it builds the server's messages, hands them to the client,
 * and reads back what the client requests or calls in Lua. begin comes first, since it settles the
 * side and brings the fighters in; a round then runs through startRound, sendScript and
 * finishRound. The builders take the client's own indices and turn them by m_secondSide, so a
 * message built before begin could carry the indices of the wrong side.
 */
#include "tests/game/live_battle/fight.h"

#include "app/script/calls.h"

namespace test {

void Fight::enter()
{
    enterWorld();
    // A nil argument is written as nothing, so a plain EndBattle() gives "Battle.EndBattle()".
    // takeCalls empties the list as it reads, so the next reading starts afresh.
    RunScriptString(R"lua(
        local calls = {}
        function takeCalls() local text = table.concat(calls, " "); calls = {}; return text end
        for name, functions in pairs{
            LuaBattleUIManager = {"ChangeBattleRound", "SetTotalDamage"}, Battle = {"EnterBattle", "EndBattle"},
            PetOperateDlg = {"GetSingletonDialogAndShowIt"}, BattleAutoFightDlg = {"CSetAutoFight"}} do
            for _, f in ipairs(functions) do
                _G[name][f] = function(value) calls[#calls + 1] = ("%s.%s(%s)"):format(name, f, value == nil and "" or tostring(value)) end
            end
        end)lua");
    battle().EndAutoOperate();
}

void Fight::begin(bool secondSide, int type)
{
    // A second begin in one test finds the manager in place and starts another battle without
    // entering the world again.
    if (!GetBattleManager())
        enter();
    // Set before the fighters are built, because fighter() turns each index by it.
    m_secondSide = secondSide;
    wire::SSendBattleStart start;
    start.enemyside = secondSide;
    start.battletype = type;
    receive(start);

    wire::SSendAddFighters joining;
    joining.fighters = {fighter(kFox, eBattlerPet, 201), fighter(kHero, eBattlerCharacter, kRoleId, kRoleName),
                        fighter(kWolf, eBattlerCreeps, 301, L"Wolf"), fighter(kBoar, eBattlerCreeps, 302, L"Boar"),
                        fighter(kToadstool, eBattlerCreeps, 303, L"Toadstool")};
    receive(joining);
    // Long frames: there is nothing to see here.
    const int usual = std::exchange(frameTime, 350);
    step(7);
    frameTime = usual;
}

void Fight::startRound(std::map<int, int> aiActions, int seconds)
{
    wire::SSendRoundStart round;
    round.operatetime = seconds;
    for (const auto& [index, action] : aiActions)
        round.aiactions[onWire(index)] = action;
    receive(round);
}

void Fight::sendScript(std::vector<wire::NewResultItem> demos, std::vector<wire::AIAction> actions)
{
    // A report left from an earlier round would otherwise end the wait in finishRound at once.
    server.forgetRequests();
    wire::SSendRoundScript script;
    script.results.assign(demos.begin(), demos.end());
    script.aiactions.assign(actions.begin(), actions.end());
    receive(script);
}

std::vector<int> Fight::finishRound()
{
    EXPECT_TRUE(playUntil([this] { return !server.received<wire::CSendRoundPlayEnd>().empty(); }, 15'000));
    // Extra frames give a mistaken second report time to arrive, which the count below would
    // catch.
    step(3);
    const auto reports = sent<wire::CSendRoundPlayEnd>();
    EXPECT_EQ(reports.size(), 1);
    return reports.empty() ? std::vector<int>()
                           : std::vector<int>(reports[0].playtimes.begin(), reports[0].playtimes.end());
}

wire::FighterInfo Fight::fighter(int index, int type, int id, const std::wstring& name) const
{
    wire::FighterInfo info;
    info.fightertype = type;
    info.dataid = id;
    info.name = name;
    info.battleid = onWire(index);
    // The monsters' 12 is the number that BetweenPlayersOnlyTheFoesBarsAreMissing looks for as
    // their level.
    info.fighterattrs = {kFullHp, type == eBattlerCreeps ? 12 : kFullHp, kFullHp, type == eBattlerCharacter ? 1 : 0, 0};
    return info;
}

wire::NewDemoResult Fight::result(int target, std::map<int, int> values) const
{
    wire::NewDemoResult made;
    made.targetid = onWire(target);
    made.resultmap = std::move(values);
    return made;
}

wire::NewDemoResult Fight::damage(int target, int amount, int moreBits) const
{
    // The amount is a loss: 30 becomes an hp value of -30.
    return result(target, {{hp, -amount}, {bits, eBattleResultHPChange | moreBits}});
}

wire::NewResultItem Fight::demo(int attacker, int operation, std::vector<wire::NewDemoResult> results, int id) const
{
    wire::NewResultItem made;
    made.execute.attackerid = onWire(attacker);
    made.execute.operatetype = operation;
    made.execute.operateid = id;
    made.demoresults.assign(results.begin(), results.end());
    return made;
}

CBattler& Fight::battler(int index)
{
    if (CBattler* found = battle().FindBattlerByID(index))
        return *found;
    throw std::runtime_error("no battler " + std::to_string(index));
}

void Fight::tapBattler(int index)
{
    step();
    const Lorivane::CPOINT feet = battler(index).GetScreenPosition();
    tapAt({static_cast<float>(feet.x), static_cast<float>(feet.y - 30)});
}

std::vector<std::string> Fight::commands()
{
    std::vector<std::string> texts;
    // An automatic pet action reads like "pet 3 15 7 auto". The aim stays as sent and is not
    // turned back by onWire.
    for (const wire::CSendAction& action : sent<wire::CSendAction>())
        texts.push_back((action.ischaracter ? "hero " : "pet ") + std::to_string(action.operation.operatetype) + " " +
                        std::to_string(action.operation.aim) + " " + std::to_string(action.operation.operateid) +
                        (action.isauto ? " auto" : ""));
    // This drops the other kinds of request too, so a round report that has already come is lost
    // to finishRound.
    server.forgetRequests();
    return texts;
}

} // namespace test
