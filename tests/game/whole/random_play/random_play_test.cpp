/*
 * Plays a long row of random steps against the client and checks now and then that a player can
 * still get in, walk and open a dialog. SetUp first learns real messages from a played session and
 * then opens the Lua side, which gets its random numbers from here. Each step seeds the
 * generators, draws a kind of action by weight, plays it and lets some time pass. Notes carry seed
 * and step in the form that parsePiece reads, so a failure can be narrowed down to few steps.
 */
#include "app/frame/game_state.h"
#include "app/script/script_engine.h"
#include "app/session/login_manager.h"
#include "app/session/net_connection.h"
#include "base/random.h"
#include "every_dialog.h"
#include "game/battle/battle.h"
#include "game/battle/live/battle_manager.h"
#include "game/role/bag/bag_dialog.h"
#include "platform/app.h"
#include "platform/input/keyboard.h"
#include "samples/server/game/scene/scene.h"
#include "tests/game/fixture/bindings.h"
#include "tests/game/whole/payload_numbers.h"
#include "tests/game/whole/random_touches.h"

#include <iostream>
#include <lua.hpp>

namespace {

constexpr int kStepsOfRound = 150;
constexpr int64_t kMorning = 1'750'000'000'000;

/// What is played: of one seed, or of some short ones. See README.md.
struct Piece {
    int seed = 0;
    std::vector<std::pair<int, int>> steps{{1, 200}};

    // Both ends of a range belong to it.
    bool contains(int step) const
    {
        return std::ranges::any_of(steps, [step](auto range) { return range.first <= step && step <= range.second; });
    }
};

/// "7:1-200,230" is seed 7 with these steps.
Piece parsePiece(const std::string& text)
{
    // In "7:1-200,230" the colon drops the default steps. "1-200" gives 1, where stoi stops at the
    // dash, and 200 from behind it. "230" has no dash, so find answers npos, adding one wraps to
    // 0, and the whole text is read again as the end: (230, 230). A bare "7" keeps steps 1 to 200.
    std::istringstream in(text);
    Piece piece;
    in >> piece.seed;
    if (in.get() == ':')
        piece.steps.clear();
    for (std::string range; std::getline(in, range, ',');)
        piece.steps.emplace_back(std::stoi(range), std::stoi(range.substr(range.find('-') + 1)));
    return piece;
}

const char* const chosenPiece = std::getenv("RANDOM_PLAY");

std::vector<std::string> pieces()
{
    return chosenPiece ? std::vector<std::string>{chosenPiece} : std::vector<std::string>{"1", "2"};
}

/// Touches, messages, scripts, layouts and all that can happen to a connection, in any order. Each step is drawn by a
/// generator of its own, so it stays the same when others are left out.
class RandomPlay : public test::RandomTouches, public testing::WithParamInterface<std::string> {
protected:
    void SetUp() override
    {
        // This comes first, as its visit to the world starts the game whose script engine
        // openScripts then uses.
        m_messages = learnMessages();
        m_wildMessages = wildMessages();
        openScripts();
    }

    void TearDown() override
    {
        RunScriptString("play.isCalm = true"); // the windows die after this
        RandomTouches::TearDown();
    }

    void playStep(int number)
    {
        m_step = number;
        // Step 230 of seed 7 gets 7 * 100003 + 230 = 700251. Two seeds share no step as long as
        // the steps stay below 100003.
        seed(piece.seed * 100'003u + number);
        // The game's own random numbers follow from the step too, and so does its clock, whatever
        // was played before.
        base::seedRandom(below(INT32_MAX));
        game().SetTime(kMorning + number * 1000);
        // Outside the world two of three steps go on without a login, so the login screen gets its
        // share of the play.
        if (!app::isInGame() && below(3) == 0) {
            note("logs in");
            enterAgain();
        }
        // Draws a number below the sum of the weights, and the loop takes off weights until it
        // falls within one. With 60 and 3 in front, a draw of 61 leaves 1 after the touches, which
        // is less than 3, so it taps twice.
        int chosen = below(std::accumulate(std::begin(kKinds), std::end(kKinds), 0,
                                           [](int sum, const Kind& kind) { return sum + kind.weight; }));
        const Kind* kind = kKinds;
        for (; chosen >= kind->weight; ++kind)
            chosen -= kind->weight;
        note(kind->name);
        (this->*kind->play)();
        letTimePass();
    }

    void expectToPlayOn()
    {
        // The scripts are kept calm during the check and let loose again at its end. The root
        // window has to be back before the hero is told to walk, since the tap goes to whatever
        // sheet is up.
        RunScriptString("play.isCalm = true");
        note("the end of a round");
        gui::system().setGUISheet(GetGameUIManager()->GetRootWindow()); // a script may have put up another one
        expectHeroToWalk();
        CMainPackDlg::GetSingletonDialogAndShowIt(); // a script may have destroyed the button
        step();
        EXPECT_TRUE(shows("MainPackDlg"));
        RunScriptString("play.isCalm = false");
    }

    void note(std::string doing) override
    {
        // A line such as "7:230 types" can be played again with "7:230" as the chosen piece. It is
        // flushed at once, so it is still seen if the step ends the process.
        const std::string line = std::to_string(piece.seed) + ":" + std::to_string(m_step) + " " + doing;
        if (chosenPiece)
            std::cout << line << std::endl;
        RoughPlay::note(line);
    }

    const Piece piece = parsePiece(GetParam());

private:
    struct Kind {
        int weight;
        const char* name;
        void (RandomPlay::*play)();
    };

    void openScripts()
    {
        lua_State* state = GetScriptEngine()->getLuaState();
        // A Lua function can't capture anything in C++, so the fixture travels along as an upvalue
        // of the closure. Scripts thereby report through `calling` what they are about to do,
        // under the number of the current step.
        lua_pushlightuserdata(state, this);
        lua_pushcclosure(
            state,
            [](lua_State* state) {
                static_cast<RandomPlay*>(lua_touserdata(state, lua_upvalueindex(1)))->note(luaL_checkstring(state, 1));
                return 0;
            },
            1);
        lua_setglobal(state, "calling");
        test::openBindings();
        const std::string names = test::readFile(test::buildFolder() / "tests/game/whole/script_calls.txt");
        // The sample's scripts show their errors in a dialog, which would lie over all else.
        RunScriptString("LuaErrorDialog.showError = function() end");
        // The names go in as a long string in double brackets, where quotes and line breaks need
        // no escape. The three parts run as one chunk, so the later ones find `calledScripts` and
        // `called` set.
        const std::string code = "calledScripts = [[" + names +
                                 "]] called = " + test::dofile("whole/called_scripts.lua") +
                                 test::dofile("whole/random_play/random_play.lua");
        if (luaL_dostring(state, code.c_str()))
            throw std::runtime_error(lua_tostring(state, -1));
    }

    /// Unless a script leaves on the way.
    void enterAgain()
    {
        logOut();
        if (!GetLoginManager())
            return;
        logIn();
        skipWorld();
        // This wait and the next also end when the connection is gone, so a login that was cut off
        // isn't waited out.
        waitUntil([] { return !GetNetConnection() || GetNetConnection()->GetUserID() != 0; });
        playUntil([] { return !GetNetConnection() || app::isInGame(); }, 3000);
    }

    void letTimePass()
    {
        // One of 30 steps is followed by three seconds and one by a single long frame of 4000. The
        // others get a frame of 1 to 250. The usual 100 has to be back afterwards, as other steps
        // count on it.
        const int kind = below(30);
        if (kind == 0)
            return pass(3000);
        frameTime = kind == 1 ? 4000 : 1 + below(250);
        playFor(1);
        frameTime = 100;
    }

    void tapTwice()
    {
        // Both targets are drawn before the first touch. The second finger goes down before the
        // first is lifted, so the two taps overlap.
        const Lorivane::FPOINT first = target(), second = target();
        for (const auto phase : {plat::TouchPhase::began, plat::TouchPhase::ended})
            for (const Lorivane::FPOINT at : {first, second})
                touch(phase, at.x, at.y);
    }

    void loseATouch()
    {
        const Lorivane::FPOINT at = target();
        touch(plat::TouchPhase::began, at.x, at.y);
        step();
        touch(plat::TouchPhase::cancelled, at.x, at.y);
    }

    void type()
    {
        // Among them are a negative number, one too large for 32 bits and a tag that is never
        // finished.
        static constexpr std::string_view texts[] = {"12", "Hello", "-1", "99999999999", "<T t='", "#12\\[", "\u4e71"};
        plat::keyboard().type(texts[below(std::size(texts))]);
        if (below(2))
            plat::keyboard().backspace();
        if (below(2))
            plat::keyboard().enter();
    }

    void receiveSound()
    {
        const SoundMessage& message = m_messages[below(m_messages.size())];
        base::Bytes payload = message.payload;
        // Read once from the untouched payload: the replacements keep sizes and counts, so the
        // offsets hold for the second number as well. Without numbers the loop must not start,
        // because below(0) would divide by zero.
        const auto numbers = test::numbersIn(payload, message.layout);
        for (int count = numbers.empty() ? 0 : below(3); count > 0; --count) {
            const test::PayloadNumber& number = numbers[below(numbers.size())];
            payload = withWildValue(payload, number, below(wildValueCount(number)));
        }
        deliver(message.type, message.name, payload);
    }

    void receiveWild()
    {
        const Message& message = m_wildMessages[below(m_wildMessages.size())];
        deliver(message.type, message.name, message.payload);
    }

    void deliver(uint32_t type, const std::string& name, const base::Bytes& payload)
    {
        note("receives " + name);
        server.send(type, payload);
        exchange();
    }

    void runScript(const char* function)
    {
        // The random number is the script's own seed, so what Lua chooses is repeated with the
        // step.
        RunScriptString("play." + std::string(function) + "(" + std::to_string(below(INT32_MAX)) + ")");
    }
    void callFromScript() { runScript("call"); }
    void subscribe() { runScript("subscribe"); }
    void hookScript() { runScript("hook"); }
    void act() { runScript("act"); }

    /// Calls `visit` for one of them.
    void withSomeDialog(auto&& visit)
    {
        // Counts first and then walks again to the one drawn. Both walks have to leave out the
        // same types, or the draw could miss. `left` goes below zero behind the chosen dialog, so
        // no second one is visited.
        int count = 0;
        forEveryDialog([&]<class Dialog>(const char*) { count += std::derived_from<Dialog, CDialog>; });
        int left = below(count);
        forEveryDialog([&]<class Dialog>(const char* name) {
            if constexpr (std::derived_from<Dialog, CDialog>)
                if (left-- == 0) {
                    note("with " + std::string(name));
                    visit.template operator()<Dialog>();
                }
        });
    }

    void openDialog()
    {
        withSomeDialog([]<class Dialog> {
            if (const auto dialog = Dialog::GetSingletonDialog(); dialog && dialog->GetWindow())
                dialog->GetWindow()->show();
        });
    }

    void closeDialog()
    {
        withSomeDialog([]<class Dialog> {
            // GetSingleton doesn't make a dialog that isn't there, unlike GetSingletonDialog in
            // openDialog.
            if (CDialog* dialog = Dialog::GetSingleton())
                dialog->DestroyDialog();
        });
    }

    void openSlippedDialog()
    {
        withSomeDialog([this]<class Dialog> {
            // Opened once only to learn the name of its layout file. It must be destroyed before
            // the slip is written, because a dialog that exists would be handed out again without
            // reading the file. Afterwards the sound text goes back for later steps.
            const auto dialog = Dialog::GetSingletonDialog();
            if (!dialog)
                return;
            std::string file = "/ui/layouts/" + gui::toUtf8(dialog->GetLayoutFileName());
            // Takes an unsigned char, since tolower is undefined for negative values.
            std::ranges::transform(file, file.begin(), [](unsigned char letter) { return std::tolower(letter); });
            const std::string sound = storage.read(file);
            if (CDialog* open = Dialog::GetSingleton())
                open->DestroyDialog();
            storage.write(file, withSlip(sound));
            if (const auto opened = Dialog::GetSingletonDialog(); opened && opened->GetWindow())
                opened->GetWindow()->show();
            storage.write(file, sound);
        });
    }

    std::string withSlip(std::string text)
    {
        // Needs a text that isn't empty. In case 3 a quote at 5 puts the "x" at 6, right behind
        // it. If no quote follows, `quote` is npos, the minimum is the last index, and the "x"
        // lands at the end.
        const size_t at = below(text.size());
        const size_t quote = text.find('"', at);
        switch (below(5)) {
        case 0: return text.erase(at, 1);
        case 1: return text.erase(at, below(200));
        case 2: return text.insert(at, text.substr(below(text.size()), below(200)));
        case 3: return text.insert(std::min(quote, text.size() - 1) + 1, "x");
        default: return text.substr(0, at);
        }
    }

    void travel() { changeMap(below(2) ? sample::kVillage : sample::kHills); }

    void fight()
    {
        beginBattle();
        if (isInBattle() && below(2))
            GetBattleManager()->BeginAutoOperate();
    }

    void fightOn() { pass(10'000); }
    void loseConnection() { server.disconnectAll(); }
    void exit() { game().ExitGame(enumExitType(below(eExitToLoginMax))); }
    void loseGraphics() { loseContext(); }

    void pause()
    {
        plat::app().pause();
        step(1 + below(3));
        plat::app().resume();
    }

    // The weights add up to 209, so touches make up 60 of 209 draws. A changed weight or order
    // gives the same seed other steps, and pieces noted earlier no longer play what they did.
    static constexpr Kind kKinds[] = {
        {60, "touches", &RandomPlay::touchSomething},
        {3, "taps twice", &RandomPlay::tapTwice},
        {2, "loses a touch", &RandomPlay::loseATouch},
        {5, "types", &RandomPlay::type},
        {20, "receives", &RandomPlay::receiveSound},
        {10, "receives", &RandomPlay::receiveWild},
        {40, "calls", &RandomPlay::callFromScript},
        {10, "subscribes", &RandomPlay::subscribe},
        {10, "hooks", &RandomPlay::hookScript},
        {10, "acts", &RandomPlay::act},
        {15, "opens a dialog", &RandomPlay::openDialog},
        {5, "closes a dialog", &RandomPlay::closeDialog},
        {5, "opens a slipped dialog", &RandomPlay::openSlippedDialog},
        {1, "opens every dialog", &RandomPlay::openEveryDialog},
        {2, "travels", &RandomPlay::travel},
        {3, "begins a fight", &RandomPlay::fight},
        {2, "fights on", &RandomPlay::fightOn},
        {1, "watches a cut-scene", &RandomPlay::beginCutScene},
        {1, "loses the connection", &RandomPlay::loseConnection},
        {2, "leaves", &RandomPlay::exit},
        {1, "loses the graphics", &RandomPlay::loseGraphics},
        {1, "pauses", &RandomPlay::pause},
    };

    int m_step = 0;
    std::vector<SoundMessage> m_messages;
    std::vector<Message> m_wildMessages;
};

TEST_P(RandomPlay, FindsNothing)
{
    int played = 0;
    // Ends with the last range, so the ranges have to be given in rising order: "7:230,1-200"
    // would never get to 230.
    for (int step = 1; step <= piece.steps.back().second; ++step) {
        if (!piece.contains(step))
            continue;
        playStep(step);
        // Counts the steps played and not their numbers. The default 200 steps are checked after
        // 150 and once more at the end.
        if (++played % kStepsOfRound == 0)
            expectToPlayOn();
    }
    expectToPlayOn();
}

INSTANTIATE_TEST_SUITE_P(Pieces, RandomPlay, testing::ValuesIn(pieces()));

} // namespace
