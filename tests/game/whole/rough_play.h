#pragma once

#include "tests/game/fixture/in_world.h"

namespace test {

/// For treating the whole client badly. It may complain as much as it likes, but not crash, hang or let an exception
/// out.
class RoughPlay : public InWorld {
protected:
    struct Message {
        uint32_t type;
        std::string name;
        base::Bytes payload;
    };
    struct SoundMessage : Message {
        std::string layout; ///< See message_layouts.py.
    };

    RoughPlay();
    void TearDown() override;

    /// Unless it is there. The server goes on answering.
    void beInWorld();
    void openEveryDialog();
    /// The next item's tooltip, whole: identified and with a gem.
    void showAnItem();
    void changeMap(int map);
    void beginBattle();
    void beginCutScene();
    /// One or more of each type that the game handles.
    static std::vector<Message> wildMessages();
    /// One of each of these types: what the sample's server says while one plays, or else a made-up one. Before the
    /// first login; it ends on the login screen.
    std::vector<SoundMessage> learnMessages();
    void logOut();
    /// The server does, after a logout: where it stood, what it owned, its fight.
    void forgetRole();
    /// After a fresh login.
    void expectHeroToWalk();

    /// Printed after a crash, or when no other note follows for minutes: see watch.h.
    virtual void note(std::string doing);

private:
    size_t m_shown = 0;
};

} // namespace test
