// A phone goes into the pocket at any time. There the game goes on without a GL context, and often the old one is gone
// when it comes out again. The same play must lead to the same state and the same picture.

#include "app/entry.h"
#include "base/random.h"
#include "samples/server/game/fight/fight.h"
#include "tests/game/scene/on_map.h"
#include "tests/support/colours.h"
#include "tests/support/memory.h"
#include "ui/tips/tips.h"

#include <numeric>
#include <sstream>

namespace {

/// What the player finds where he looks.
struct Sight {
    std::string place;
    std::string state;
    plat::Image picture;
};

void describe(std::ostream& out, const gui::Window& window)
{
    if (!window.isVisible())
        return;
    out << window.getType() << ' ' << window.getUnclippedOuterRect().get() << ' ' << window.getAlpha() << ' '
        << window.getText() << '\n';
    for (size_t index = 0; index < window.getChildCount(); ++index)
        describe(out, *window.getChildAtIdx(index));
}

/// Effects that loop begin when they have been loaded, so a glow may be in another phase. Whatever is missing differs
/// much more.
int clearDifferences(const plat::Image& a, const plat::Image& b)
{
    constexpr int kClear = 128;
    return std::inner_product(a.pixels().begin(), a.pixels().end(), b.pixels().begin(), 0, std::plus(),
                              [](int one, int other) { return std::abs(one - other) > kClear; });
}

struct Habit {
    const char* name;
    /// Whether the phone is in the pocket in a frame, counted from the world's entry.
    bool (*pockets)(int frame);
    bool losesContext;
};

void PrintTo(const Habit& habit, std::ostream* out)
{
    *out << habit.name;
}

class Play : public test::OnMap {
public:
    explicit Play(const Habit& habit) : m_habit(habit)
    {
        base::seedRandom(1);
        srand48(1);
    }

    std::vector<Sight> run()
    {
        sample::teachCutScenes(server);
        enterWorld();
        server.setMute(false);
        clock.advance(1'100'000 - base::nowMs()); // logging in takes as many frames as the network needs
        beforeFrame = [this] { hold(m_habit.pockets(m_frame++)); };

        playFor(2000);
        look("village");
        hero().ActiveMoveTo(cell(56, 56));
        playFor(3000);
        look("walk");
        tapOn("Hud/bag/button");
        playFor(1000);
        look("bag");
        server.forEachPlayer(sample::startFight);
        playFor(5000);
        look("battle");
        frameTime = 350;
        playFor(60'000);
        look("after the battle");
        server.forEachPlayer([](sample::Player& player) { sendTo(player, sample::kHills, sample::cell(11, 50)); });
        playFor(6000);
        look("cut-scene");
        playFor(30'000);
        ShowMessage(L"The hills are quiet today.");
        playFor(1000);
        look("hills");
        TearDown();
        return std::move(m_sights);
    }

private:
    void TestBody() override {}

    void hold(bool pocketed)
    {
        if (std::exchange(m_isPocketed, pocketed) == pocketed)
            return;
        if (pocketed)
            return putIntoPocket();
        takeOut(m_habit.losesContext);
        skipWorld(); // a new context doesn't know
    }

    void look(const char* place)
    {
        hold(false);
        const plat::Image shown = picture();
        skipWorld();
        m_sights.push_back({place, state(), shown});
    }

    std::string state()
    {
        std::ostringstream out;
        describe(out, *gui::system().getGUISheet());
        for (int type = 0; type < eSceneMax; ++type)
            for (const auto& [id, object] : scene().GetSceneObjects(enumSceneObjType(type)))
                out << "object " << type << ' ' << id << ' ' << testing::PrintToString(object->GetLocation())
                    << object->IsVisiable() << '\n';
        for (const sample::Frame& request : server.received())
            out << "sent " << request.type << ' ' << test::toHex(request.payload) << '\n';
        return out.str();
    }

    const Habit& m_habit;
    bool m_isPocketed = false;
    int m_frame = 0;
    std::vector<Sight> m_sights;
};

class Pocket : public testing::TestWithParam<Habit> {};

TEST_P(Pocket, ChangesNothingInThePlay)
{
    static const std::vector<Sight> undisturbed = Play({"", [](int) { return false; }, false}).run();
    const std::vector<Sight> disturbed = Play(GetParam()).run();
    for (size_t i = 0; i < undisturbed.size(); ++i) {
        const auto& [place, state, picture] = undisturbed[i];
        EXPECT_EQ(disturbed.at(i).state, state) << place;
        EXPECT_LT(clearDifferences(disturbed[i].picture, picture), 1000) << place;
    }
}

INSTANTIATE_TEST_SUITE_P(Habits, Pocket,
                         testing::Values(Habit{"EveryOtherFrame", [](int frame) { return frame % 2 == 0; }, false},
                                         Habit{"SevenFramesInTen", [](int frame) { return frame % 10 < 7; }, true},
                                         Habit{"UntilSomebodyLooks", [](int) { return true; }, true}),
                         [](const auto& info) { return info.param.name; });

class LongPocket : public test::OnMap {
protected:
    /// Quests, chat and lost fights tell the player something all the time.
    size_t bytesAfter(int tips)
    {
        size_t most = 0;
        for (; tips > 0; --tips) {
            ShowMessage(L"The shop in the village has new goods.", TipEcho::none);
            playFor(2000);
            finishReads(); // what a busy machine reads later would count as growth
            if (tips <= 5) // at any one moment an animation may just be gone
                most = std::max(most, test::allocatedBytes());
        }
        return most;
    }
};

TEST_F(LongPocket, HoldsNoMoreThanAShortOne)
{
    frameTime = 500;
    enterWorld();
    server.setMute(false);
    putIntoPocket();
    const size_t early = bytesAfter(60);
    EXPECT_LT(bytesAfter(120), early + (512 << 10));
}

using TurnedPhone = test::OnMap;

TEST_F(TurnedPhone, ShowsTheWholeScreenAndTakesTouches)
{
    enterWorld();
    server.setMute(false);
    playFor(1000);
    frameTime = 0; // so that nothing moves
    const plat::Image before = picture();
    surface.resize(640, 960);
    app::initGl(640, 960);
    step();

    // It keeps its shape, in the middle.
    const plat::Image after = picture();
    constexpr int kTop = 267, kHeight = 427;
    int different = 0;
    for (int y = 0; y < 960; ++y)
        for (int x = 0; x < 640; ++x) {
            const bool shown = y >= kTop && y < kTop + kHeight - 1;
            const uint32_t expected = shown ? before.pixel(x * 3 / 2, (y - kTop) * 3 / 2) : 0xFF000000;
            different += !test::sameColour(after.pixel(x, y), expected, 128);
        }
    EXPECT_LT(different, 640 * 960 / 100);

    frameTime = 100;
    tap(320, kTop - 20);
    playFor(500);
    EXPECT_FALSE(hero().hasPath());
    tapOn("Hud/bag/button");
    playFor(500);
    EXPECT_TRUE(shows("MainPackDlg"));
    savePicture("turned_phone");
}

/// Many phones start a game that lies on its side while they are still held upright, and others in half a screen.
class ChangingScreen : public test::OnMap {
public:
    static constexpr test::CPOINT kScreen{936, 432};

    explicit ChangingScreen(test::CPOINT first = kScreen, int framesBefore = 0) : OnMap(first.x, first.y)
    {
        beforeFrame = [this, framesBefore] {
            m_framesBeforeGui += !app::managers()[app::Manager::gameUi].isPresent();
            if (m_frame++ != framesBefore)
                return;
            surface.resize(kScreen.x, kScreen.y);
            app::initGl(kScreen.x, kScreen.y);
        };
    }

    /// What the login screen looks like in the end, and the number of frames before there was a GUI.
    std::pair<std::string, int> start()
    {
        play();
        step(5);
        std::ostringstream out;
        describe(out, *gui::system().getGUISheet());
        out << engine().GetViewport().Width() << ' ' << GetResolutionAdapter().get_display_w();
        TearDown();
        return {out.str(), m_framesBeforeGui};
    }

private:
    void TestBody() override {}

    int m_frame = 0;
    int m_framesBeforeGui = 0;
};

TEST(ChangedWhileStarting, TheScreenIsFilledAllTheSame)
{
    const auto usual = ChangingScreen().start();
    for (int frames = 0; frames < usual.second + 5; ++frames)
        EXPECT_EQ(ChangingScreen({432, 936}, frames).start(), usual) << frames;
    for (int frames = 0; frames < usual.second; ++frames)
        EXPECT_EQ(ChangingScreen({468, 432}, frames).start(), usual) << frames;
}

} // namespace
