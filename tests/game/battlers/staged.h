#pragma once

#include "app/frame/application.h"
#include "game/battle/battler/battler.h"
#include "game/battle/demo/demo_show.h"
#include "tests/game/fixture/in_world.h"

namespace test {

/// A demonstration with the hero, a friend and the fox against three monsters.
class Staged : public InWorld {
protected:
    static constexpr int kHero = 1, kFriend = 2, kFox = 6, kWolf = 15, kBoar = 16, kOgre = 17;
    static constexpr int kFullHp = 500;

    using InWorld::InWorld;

    static stBattlerData fighter(int index)
    {
        stBattlerData data;
        data.iBattleID = index;
        data.eBattlerType = index == kFox ? eBattlerPet : index < kWolf ? eBattlerCharacter : eBattlerCreeps;
        data.BattlerDataID = index == kFox ? 201 : index == kOgre ? 304 : 301 + index % 2;
        data.iShapeID = data.eBattlerType == eBattlerCharacter ? (index % 2 == 1 ? 1 : 6) : 0;
        data.MaxHp = data.Hp = kFullHp;
        data.UpLimitHp = data.eBattlerType == eBattlerCreeps ? 12 : kFullHp;
        return data;
    }

    /// Until all stand, and the first round waits for its demos.
    void begin()
    {
        enterWorld();
        show.emplace();
        show->sceneFlag = 1;
        for (const int index : {kHero, kFriend, kFox, kWolf, kBoar, kOgre})
            show->AddTempBattlerData(fighter(index));
        GetGameApplication()->EnterBattleDemo();
        show->InitBattler();
        frameTime = 1000;
        step(2);
        frameTime = 60;
    }

    /// Plays it as the one demo of a round; answers the milliseconds until the next round.
    int playDemo(const stBattleDemoScript& demo)
    {
        const int round = show->GetRoundCount();
        show->PushDemoScript(round, demo);
        show->PushRoundStartData(round + 1, {});
        show->NextDemo();
        int time = 0;
        for (; show->GetRoundCount() == round && time < 20'000; time += frameTime)
            tick();
        return time;
    }

    /// A frame in which nothing is drawn.
    void tick(int frames = 1)
    {
        for (; frames > 0; --frames) {
            clock.advance(frameTime);
            engine().OnIdle();
        }
    }

    CBattler& battler(int index) const
    {
        if (CBattler* found = show->FindBattlerByID(index))
            return *found;
        throw std::runtime_error("no battler " + std::to_string(index));
    }

    int hpOf(int index) const { return battler(index).GetBattlerData().Hp; }

    std::optional<CBattleDemoShow> show;
};

} // namespace test
