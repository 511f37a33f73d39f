/*
 * Gives tests a fight that runs against the sample server and is steered by touches. begin()
 * enters the world if there is no battle manager yet, starts the fight and waits for the command
 * bar; battle(), hpOf() and tapBattler() need that to have happened. Commands are then read back
 * as short texts.
 */
#pragma once

#include "game/battle/battler/battler.h"
#include "game/battle/live/battle_manager.h"
#include "protocol/battle.h"
#include "samples/server/game/fight/fight.h"
#include "tests/game/bag/with_bag.h"

namespace test {

/// The sample game's fight, played by touches against its server.
class SampleFight : public WithBag {
protected:
    static constexpr int kHero = 1, kFox = 6, kWolf = 15, kBoar = 16, kToadstool = 17;
    // kBar stands first because the paths after it are built from it. kBox lacks its number, 1 to
    // 6, which the caller appends.
    static inline const std::string kBar = "CharacterOperateDlg", kAttack = kBar + "/back/skill5",
                                    kSkills = kBar + "/back/skill", kDefend = kBar + "/back/skill2",
                                    kEscape = kBar + "/back/skill7", kAuto = kBar + "/back/cancel",
                                    kBox = "SkillList/back/skill", kBack = "SkillList/back/cancel";

    using WithBag::WithBag;

    /// Until the first command is asked for.
    void begin()
    {
        if (!GetBattleManager())
            enterWorld();
        server.setMute(false);
        server.forEachPlayer(sample::startFight);
        ASSERT_TRUE(awaitBar());
    }

    bool awaitBar()
    {
        return hurryUntil([] { return shows(kBar); });
    }

    // Plays in long frames of 150 to get through a round quickly, then restores the usual frame
    // time whether or not the condition was met.
    bool hurryUntil(const std::function<bool()>& done)
    {
        const int usual = std::exchange(frameTime, 150);
        const bool reached = playUntil(done, 120'000);
        frameTime = usual;
        return reached;
    }

    static CBattleManager& battle() { return *GetBattleManager(); }
    static int hpOf(int index) { return battle().FindBattlerByID(index)->GetBattlerData().Hp; }

    void tapBattler(int index)
    {
        // A frame runs first so that the position is current. The tap goes 30 above the feet, to
        // hit the body.
        step();
        const Lorivane::CPOINT feet = battle().FindBattlerByID(index)->GetScreenPosition();
        tapAt({static_cast<float>(feet.x), static_cast<float>(feet.y - 30)});
    }

    /// "operation target id" of each since the last call.
    std::vector<std::string> commands()
    {
        std::vector<std::string> texts;
        for (const auto& action : sent<kestal::gsp::battle::CSendAction>())
            texts.push_back(std::to_string(action.operation.operatetype) + " " + std::to_string(action.operation.aim) +
                            " " + std::to_string(action.operation.operateid));
        // Without this the next call would list the same commands again.
        server.forgetRequests();
        return texts;
    }
};

} // namespace test
