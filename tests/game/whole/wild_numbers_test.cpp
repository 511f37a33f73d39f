/*
 * Puts extreme numbers where the client expects ordinary ones, and checks that it neither crashes
 * nor works too long on any of them. One test replaces the numbers in learned messages one at a
 * time and delivers each variant; the other does the same to the attributes of chat links, which
 * it shows in the tooltip dialog and presses. Both note the input before they use it, measure the
 * processor time it takes, and end with a hero who has to walk.
 */
#include "app/frame/game_state.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "tests/game/whole/payload_numbers.h"
#include "tests/game/whole/rough_play.h"

#include <ctime>
#include <regex>

namespace {

constexpr int kShares = 2;
/// Of the processor's time. A sound client takes half a second, to draw all dialogs for the first time.
constexpr double kLongestSeconds = 10;

double processorSeconds()
{
    return static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
}

/// What the sample's server says while one plays, and made-up messages of the types that it doesn't, repeated with one
/// number after the other gone wild.
class WildNumbers : public test::RoughPlay, public testing::WithParamInterface<int> {
protected:
    void SetUp() override
    {
        // Learning has to precede the first login and ends on the login screen, so the stage can
        // be set only afterwards.
        m_messages = learnMessages();
        setTheStage();
    }

    void setTheStage()
    {
        beInWorld();
        openEveryDialog();
        server.setMute(true);
    }

    /// With every third wild value in the place of that number, from `first` on.
    static std::vector<base::Bytes> wildVariants(const base::Bytes& payload, const test::PayloadNumber& number,
                                                 size_t first)
    {
        constexpr size_t kStride = 3;
        std::vector<base::Bytes> variants;
        // A `first` of 4 starts at 4 % 3 = 1 and takes the values 1, 4, 7 and so on. Three numbers
        // in a row thus cover all the wild values between them, at a third of the cost.
        for (size_t index = first % kStride; index < wildValueCount(number); index += kStride)
            variants.push_back(withWildValue(payload, number, index));
        return variants;
    }

    std::vector<SoundMessage> m_messages;
};

TEST_P(WildNumbers, InAMessageNeitherCrashNorFreeze)
{
    constexpr size_t kMostNumbers = 150;
    int delivered = 0, types = 0;
    for (const SoundMessage& message : m_messages) {
        const auto& [type, name, payload] = static_cast<const Message&>(message);
        // These two lead out of the world each time.
        if (name == "SEnterWorld" || name == "SRoleList" || ++types % kShares != GetParam())
            continue;
        const auto numbers = test::numbersIn(payload, message.layout);
        // Long messages are thinned out: 300 numbers give a stride of 3 and so 100 tried ones,
        // while fewer than 150 give a stride of 1. No message has more than 150 of its numbers
        // tried.
        const size_t stride = numbers.size() / kMostNumbers + 1;
        for (size_t index = 0; index < numbers.size(); index += stride) {
            // Dividing by the stride numbers the chosen places 0, 1, 2. With a stride of 3 the
            // bare index would be 0, 3, 6 and pick the same third of the wild values each time.
            for (const base::Bytes& wild : wildVariants(payload, numbers[index], index / stride)) {
                if (!test::isSound(type, wild))
                    continue;
                if (!GetNetConnection() || !app::isInGame())
                    setTheStage();
                note(name + " " + test::toHex(wild));
                // Taken after the stage is set, so that logging in again doesn't count against the
                // message.
                const double start = processorSeconds();
                server.send(type, wild);
                exchange();
                showAnItem();
                if (++delivered % 4 == 0)
                    step();
                EXPECT_LT(processorSeconds() - start, kLongestSeconds) << name << " " << test::toHex(wild);
            }
        }
    }
    EXPECT_GT(types, 180);
    EXPECT_GT(delivered, 1000);
    note("the end");
    expectHeroToWalk();
}

using WildLinks = test::RoughPlay;

/// A player may send any of these to another one.
TEST_F(WildLinks, NeitherCrashNorFreezeWhoeverPressesThem)
{
    const std::string markups[] = {
        "<G t='x' m='1001' x='52' y='48' npcid='0' j='0' goto='0' npckey='0'/>",
        "<G t='x' m='0' x='0' y='0' npcid='101' j='4' goto='1' npckey='0'/>",
        "<P t='x' roleid='1' type='1' key='1' baseid='5101' shopid='0' counter='0' bind='0' loseefftime='0'/>",
        "<N roleid='1' RoleName='x' c='0'/>",
        "<F id='1' name='x' headID='1' leader='x' rank='1' level='1' aim='x'/>",
        "<VB url='x' seconds='3' channel='1' sendid='1' text='x'/>",
        "<E e='150'/>",
        "<BI s='MainControl' i='stone0' type='1'/>",
    };
    beInWorld();
    server.setMute(true);
    // The equals sign and quotes belong to the match, so only attributes that are numbers as a
    // whole are replaced: type='1' is, while t='x' and i='stone0' stay. The replacement has to
    // write them again.
    const std::regex number("='-?\\d+'");
    for (const std::string& markup : markups) {
        for (std::sregex_iterator found(markup.begin(), markup.end(), number), end; found != end; ++found) {
            for (const int64_t wild : test::kWildNumbers) {
                const std::string link = markup.substr(0, found->position()) + "='" + std::to_string(wild) + "'" +
                                         markup.substr(found->position() + found->length());
                note(link);
                const double start = processorSeconds();
                CToolTipsDlg::GetSingletonDialogAndShowIt();
                auto& text = dynamic_cast<gui::RichEditbox&>(window("ItemTips"));
                text.Clear();
                text.AppendParseText(link);
                text.Refresh();
                step();
                const auto shown = text.document().components();
                // The copy keeps its own pointers, so that a press which changes the text can't
                // pull the list away from under the loop.
                for (const gui::ComponentPtr& component : std::vector(shown.begin(), shown.end())) {
                    gui::MouseEventArgs press(&text);
                    press.button = CEGUI::LeftButton;
                    component->onMouseEnter();
                    component->onMouseButtonDown(press);
                }
                step();
                EXPECT_LT(processorSeconds() - start, kLongestSeconds) << link;
            }
        }
    }
    expectHeroToWalk();
}

INSTANTIATE_TEST_SUITE_P(Shares, WildNumbers, testing::Range(0, kShares));

} // namespace
