#pragma once

#include "tests/game/fixture/in_world.h"

namespace test {

/// For treating the whole client badly. It may complain as much as it likes, but not crash, hang or let an exception
/// out.
class RoughPlay : public InWorld {
protected:
    struct WildMessage {
        uint32_t type;
        std::string name;
        base::Bytes payload;
    };

    RoughPlay();
    void TearDown() override;

    /// Unless it is there. The server goes on answering.
    void beInWorld();
    void openEveryDialog();
    void changeMap(int map);
    void beginBattle();
    void beginCutScene();
    /// One or more of each type that the game handles.
    static std::vector<WildMessage> wildMessages();
    void logOut();
    /// The server does, after a logout: where it stood, what it owned, its fight.
    void forgetRole();
    /// After a fresh login.
    void expectHeroToWalk();

    /// Printed after a crash, or when no other note follows for minutes.
    static void note(std::string doing);
};

} // namespace test
