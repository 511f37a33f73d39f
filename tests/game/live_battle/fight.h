#pragma once

#include "game/battle/battler/battler.h"
#include "game/battle/live/battle_manager.h"
#include "protocol/battle.h"
#include "tests/game/fixture/in_world.h"

namespace test {

namespace wire = kestal::gsp::battle;

/// The hero and the fox against three monsters, with the test in the server's place. Indices are the client's own;
/// the builders turn them for the side that is played.
class Fight : public InWorld {
protected:
    static constexpr int kHero = 1, kFox = 6, kWolf = 15, kBoar = 16, kToadstool = 17;
    static constexpr int kFullHp = 500;

    /// The kinds of a result's values.
    enum Kind {
        hp = wire::NewDemoResult::HP,
        bits = wire::NewDemoResult::TARGET_BITS,
        returned = wire::NewDemoResult::RETURNED_DAMAGE,
        struckBack = wire::NewDemoResult::STRIKE_BACK,
        stolen = wire::NewDemoResult::STOLEN_HP,
        attackerBits = wire::NewDemoResult::ATTACKER_BITS,
        protecter = wire::NewDemoResult::PROTECTER,
        protecterHp = wire::NewDemoResult::PROTECTER_HP,
        protecterBits = wire::NewDemoResult::PROTECTER_BITS
    };

    using InWorld::InWorld;

    /// With the automatic fight off, and the battle's scripts replaced by ones that write down their calls.
    void enter();
    /// Until all stand and the transition is over.
    void begin(bool secondSide = false, int type = 10);
    void startRound(std::map<int, int> aiActions = {}, int seconds = 30);
    void sendScript(std::vector<wire::NewResultItem> demos, std::vector<wire::AIAction> actions = {});
    /// Plays until the round is reported, and answers the play times.
    std::vector<int> finishRound();

    int onWire(int index) const { return m_secondSide ? battle_index::mirrored(index) : index; }
    wire::FighterInfo fighter(int index, int type, int id, const std::wstring& name = {}) const;
    wire::NewDemoResult result(int target, std::map<int, int> values) const;
    wire::NewDemoResult damage(int target, int amount, int moreBits = 0) const;
    wire::NewResultItem demo(int attacker, int operation, std::vector<wire::NewDemoResult> results, int id = 0) const;

    static CBattleManager& battle() { return *GetBattleManager(); }
    static CBattler& battler(int index);
    static int hpOf(int index) { return battler(index).GetBattlerData().Hp; }
    void tapBattler(int index);
    /// "who operation target id", with " auto" behind an automatic one; those since the last call.
    std::vector<std::string> commands();
    /// "Table.Function(argument)" for each call since the last time, in one text.
    static std::string scriptCalls() { return evaluate("takeCalls()"); }

private:
    bool m_secondSide = false;
};

} // namespace test
