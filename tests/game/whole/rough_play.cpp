#include "tests/game/whole/rough_play.h"

#include "app/frame/game_state.h"
#include "every_dialog.h"
#include "game/scene/main_character.h"
#include "game/scene/scene.h"
#include "net/protocol/handlers.h"
#include "protocol/common.h"
#include "samples/server/game/fight/fight.h"
#include "samples/server/game/roles.h"
#include "samples/server/game/scene/scene.h"

#include <csignal>
#include <fstream>
#include <sanitizer/common_interface_defs.h>
#include <unistd.h>

extern "C" [[gnu::weak]] void __sanitizer_set_death_callback(void (*)());

namespace test {
namespace {

// Nobody looks, so the software GL may skip the pixels.
[[maybe_unused]] const int kSkipsPixels = setenv("LP_NO_RAST", "1", true);

std::string lastNote;

void printLastNote()
{
    std::ignore = write(STDERR_FILENO, lastNote.data(), lastNote.size());
}

} // namespace

RoughPlay::RoughPlay()
{
    frameTime = 100;
    allowError("");
    std::signal(SIGALRM, [](int) { printLastNote(), _exit(1); });
    if (__sanitizer_set_death_callback)
        __sanitizer_set_death_callback(printLastNote);
    else
        for (const int crash : {SIGSEGV, SIGABRT, SIGFPE})
            std::signal(crash, [](int) { printLastNote(), _exit(1); });
}

void RoughPlay::TearDown()
{
    alarm(0);
    std::istringstream lines(log());
    for (std::string line; std::getline(lines, line);)
        EXPECT_THAT(line, testing::Not(testing::HasSubstr("uncaught")));
}

void RoughPlay::note(std::string doing)
{
    constexpr unsigned kLongestSeconds = 300;
    lastNote = "It happened at: " + std::move(doing) + "\n";
    alarm(kLongestSeconds);
}

void RoughPlay::beInWorld()
{
    if (!game().HasStarted() || !app::isInGame() || !GetNetConnection() || !GetScene()) {
        if (game().HasStarted())
            logOut();
        enterWorld();
    }
    server.setMute(false);
}

void RoughPlay::openEveryDialog()
{
    forEveryDialog([]<class Dialog>(const char*) {
        if constexpr (std::derived_from<Dialog, CDialog>)
            if (const auto dialog = Dialog::GetSingletonDialog(); dialog && dialog->GetWindow())
                dialog->GetWindow()->show();
    });
}

void RoughPlay::changeMap(int map)
{
    server.forEachPlayer([map](sample::Player& player) { sample::sendTo(player, map, sample::cell(44, 54)); });
    playFor(frameTime);
}

void RoughPlay::beginBattle()
{
    server.forEachPlayer(sample::startFight);
    playFor(2000);
}

void RoughPlay::beginCutScene()
{
    kestal::gsp::SStartPlayCG start;
    start.movieid = sample::kHillsCutScene;
    receive(start);
    playFor(500);
}

std::vector<RoughPlay::WildMessage> RoughPlay::wildMessages()
{
    std::vector<WildMessage> messages;
    std::ifstream file(buildFolder() / "tests/game/whole/wild_messages.txt");
    for (std::string line; std::getline(file, line);) {
        uint32_t type = 0;
        std::string name, hex;
        std::istringstream(line) >> type >> name >> hex;
        if (ProtocolHandlers::instance().handles(type))
            messages.push_back({type, name, fromHex(hex)});
    }
    return messages;
}

void RoughPlay::logOut()
{
    game().ExitGame(eExitToLoginTypeLogout);
    step(2);
    waitUntil([this] { return server.playerCount() == 0; });
}

void RoughPlay::forgetRole()
{
    server.setAccount("player", {.roles = {sample::makeRole(kRoleId, kRoleName, 24)}});
}

void RoughPlay::expectHeroToWalk()
{
    logOut();
    forgetRole();
    beInWorld();
    playFor(1000);
    const Lorivane::CPOINT before = GetMainCharacter()->GetLogicLocation();
    tapAt({400, 380});
    playFor(1000);
    EXPECT_NE(GetMainCharacter()->GetLogicLocation(), before);
}

} // namespace test
