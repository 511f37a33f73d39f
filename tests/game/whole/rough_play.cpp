/*
 * Holds the steps shared by tests that treat the client roughly: entering and leaving the world,
 * opening dialogs, battles, maps, and collecting messages to send. Errors are let through while a
 * test plays, and TearDown judges the log at the end. Messages come from two sources, those seen
 * in a session with the sample server and those in files of the build, and learnMessages joins
 * them with their layouts. Tests end with expectHeroToWalk, which starts from a fresh role so that
 * only damage within the client counts.
 */
#include "tests/game/whole/rough_play.h"

#include "app/frame/game_state.h"
#include "every_dialog.h"
#include "game/role/data/main_character_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "net/protocol/handlers.h"
#include "protocol/attr.h"
#include "protocol/common.h"
#include "samples/server/game/fight/fight.h"
#include "samples/server/game/role/goods.h"
#include "samples/server/game/roles.h"
#include "samples/server/game/scene/scene.h"
#include "tests/game/fixture/watch.h"
#include "tests/game/whole/payload_numbers.h"

#include <fstream>

namespace test {
namespace {

// Nobody looks, so the software GL may skip the pixels.
[[maybe_unused]] const int kSkipsPixels = setenv("LP_NO_RAST", "1", true);

/// Lines of a file that the build makes for these tests: a type number, a name and the rest.
struct Line {
    uint32_t type = 0;
    std::string name, rest;
};

/// Those of types that the game handles.
std::vector<Line> linesOf(const std::string& file)
{
    // The three parts are separated by white space, so `rest` is a single word.
    std::vector<Line> lines;
    std::ifstream in(buildFolder() / "tests/game/whole" / file);
    for (std::string text; std::getline(in, text);) {
        Line line;
        std::istringstream(text) >> line.type >> line.name >> line.rest;
        if (ProtocolHandlers::instance().handles(line.type))
            lines.push_back(std::move(line));
    }
    return lines;
}

} // namespace

RoughPlay::RoughPlay()
{
    frameTime = 100;
    allowError("");
}

void RoughPlay::TearDown()
{
    // The watch ends before the log is read. A line fails the test if it tells of something
    // uncaught, unless it also names the exception of Marshal.
    stopWatching();
    std::istringstream lines(log());
    for (std::string line; std::getline(lines, line);)
        // But a malformed message may have waited for the end of a battle.
        EXPECT_THAT(line, testing::AnyOf(testing::Not(testing::HasSubstr("uncaught")),
                                         testing::HasSubstr("Marshal::Exception")));
}

void RoughPlay::note(std::string doing)
{
    // Each note starts the watch anew, so the limit holds for one doing and not for the whole
    // test.
    constexpr int kLongestSeconds = 200;
    watch(std::move(doing), kLongestSeconds);
}

void RoughPlay::beInWorld()
{
    // Being half in, say in the game but without a scene, counts as being out. Such a client is
    // logged out first, while one that hasn't started has nothing to leave.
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

void RoughPlay::showAnItem()
{
    CRoleItemManager::Items items;
    // The counter moves only when there is a bag to look at. Odd counts show the bag and even ones
    // the equipment, and half the count picks the item: counts 1, 3 and 5 show items 0, 1 and 2 of
    // the bag, starting over behind the last.
    if (const auto manager = GetRoleItemManager(); manager && app::isInGame())
        manager->GetItemListByBag(items, ++m_shown % 2 ? BagTypes::BAG : BagTypes::EQUIP);
    if (items.empty())
        return;
    CRoleItem& item = *items[m_shown / 2 % items.size()];
    if (item.GetObject())
        item.GetObject()->SetNeedRequireData(false);
    if (auto* equipment = item.GetObjectAs<EquipObject>()) {
        equipment->identified = 1;
        equipment->gems = {sample::kCutRuby};
    }
    CToolTipsDlg::GetSingletonDialog()->SetTipsItem(&item, 100, 100, false);
}

void RoughPlay::changeMap(int map)
{
    server.forEachPlayer([map](sample::Player& player) { sample::sendTo(player, map, sample::cell(44, 54)); });
    // Only the time of one frame, so the change of map may still be under way when the next step
    // begins.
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

std::vector<RoughPlay::Message> RoughPlay::wildMessages()
{
    std::vector<Message> messages;
    for (const Line& line : linesOf("wild_messages.txt"))
        messages.push_back({line.type, line.name, fromHex(line.rest)});
    return messages;
}

std::vector<RoughPlay::SoundMessage> RoughPlay::learnMessages()
{
    std::map<uint32_t, base::Bytes> known;
    // Keeps the longest payload of each type, and of equally long ones the latest, since a longer
    // one tends to have more entries in its lists. The function refers to the local `known`, so it
    // has to be taken off the server before this method returns.
    server.onSend = [&](uint32_t type, base::ByteView payload) {
        if (base::Bytes& longest = known[type]; payload.size() >= longest.size())
            longest.assign(payload.begin(), payload.end());
    };
    beInWorld();
    openEveryDialog();
    playFor(1000);
    beginBattle();
    playFor(3000);
    // One message with all the attributes of the role, to have more in it than the updates sent
    // during play.
    kestal::gsp::attr::SRefreshRoleData whole;
    whole.datas.insert(mainRole().attributes.begin(), mainRole().attributes.end());
    server.forEachPlayer([&](sample::Player& player) { player.send(whole); });
    logOut();
    // The session has left its marks on the account, and what follows shall start without them.
    forgetRole();
    server.onSend = nullptr;
    // Fills in types that the session didn't show; emplace leaves the ones already learnt alone.
    // Unsound payloads stay out, because numbersIn could not follow a layout through them.
    for (const Message& message : wildMessages())
        if (isSound(message.type, message.payload))
            known.emplace(message.type, message.payload);

    std::vector<SoundMessage> messages;
    // A type needs both a layout and a payload to be used.
    for (const Line& line : linesOf("message_layouts.txt"))
        if (const auto found = known.find(line.type); found != known.end())
            messages.push_back({{line.type, line.name, found->second}, line.rest});
    return messages;
}

void RoughPlay::logOut()
{
    game().ExitGame(eExitToLoginTypeLogout);
    step(2);
    // The result isn't looked at, so a logout that takes too long doesn't fail the test here.
    waitUntil([this] { return server.playerCount() == 0; });
}

void RoughPlay::forgetRole()
{
    server.setAccount("player", {.roles = {sample::makeRole(kRoleId, kRoleName, 24)}});
}

void RoughPlay::expectHeroToWalk()
{
    // The role is replaced while nobody is logged in, so the login that follows gets the new one.
    logOut();
    forgetRole();
    beInWorld();
    playFor(1000);
    const Lorivane::CPOINT before = GetMainCharacter()->GetLogicLocation();
    const gui::Vector2f ground(400, 380);
    // Asked before the tap, which could itself change what lies there. If the hero stays put, the
    // message names the window that may have caught the tap.
    const gui::Window* above = gui::system().getTargetWndAtPosition(ground);
    tapAt(ground);
    playFor(1000);
    EXPECT_NE(GetMainCharacter()->GetLogicLocation(), before) << (above ? above->getNamePath() : "no window above");
}

} // namespace test
