#include "app/frame/game_state.h"
#include "game/role/data/main_character_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "net/protocol/handlers.h"
#include "protocol/attr.h"
#include "samples/server/game/role/goods.h"
#include "tests/game/whole/payload_numbers.h"
#include "tests/game/whole/rough_play.h"

#include <cmath>
#include <ctime>
#include <fstream>
#include <regex>

namespace {

constexpr int kShares = 2;
/// Of the processor's time. A sound client takes half a second, to draw all dialogs for the first time.
constexpr double kLongestSeconds = 10;

constexpr int64_t kWildNumbers[] = {-1, 0, INT16_MAX, 65535, 1'000'000, 2'000'000'000, INT32_MAX, INT32_MIN, INT64_MAX};
constexpr float kWildFractions[] = {-1, 0, 1e6, 2e9, 1e30, -1e30, NAN};

double processorSeconds()
{
    return static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
}

void replace(base::Bytes& payload, const test::PayloadNumber& number, uint64_t bits)
{
    for (size_t byte = 0; byte < number.size; ++byte)
        payload[number.offset + byte] = static_cast<uint8_t>(bits >> 8 * (number.size - 1 - byte));
}

/// The payload with every third wild value in the place of that number, from `first` on.
std::vector<base::Bytes> wildVariants(const base::Bytes& payload, const test::PayloadNumber& number, size_t first)
{
    constexpr size_t kStride = 3;
    std::vector<base::Bytes> variants;
    const size_t count = number.isFraction ? std::size(kWildFractions) : std::size(kWildNumbers);
    for (size_t index = first % kStride; index < count; index += kStride)
        replace(variants.emplace_back(payload), number,
                number.isFraction ? std::bit_cast<uint32_t>(kWildFractions[index]) : kWildNumbers[index]);
    return variants;
}

/// The client ends the connection after a message that breaks its own rules.
bool isSound(uint32_t type, const base::Bytes& payload)
{
    const auto message = aio::Protocol::Create(type);
    try {
        return message && (message->unmarshal(GNET::OctetsStream(GNET::Octets(base::ByteView(payload)))), true);
    } catch (const GNET::Marshal::Exception&) {
        return false;
    }
}

/// Lines of a file that the build makes for these tests: a type number, a name and the rest.
struct Line {
    uint32_t type = 0;
    std::string name, rest;
};

std::vector<Line> linesOf(const std::string& file)
{
    std::vector<Line> lines;
    std::ifstream in(test::buildFolder() / "tests/game/whole" / file);
    for (std::string text; std::getline(in, text);) {
        Line& line = lines.emplace_back();
        std::istringstream(text) >> line.type >> line.name >> line.rest;
    }
    return lines;
}

/// What the sample's server says while one plays, and made-up messages of the types that it doesn't, repeated with one
/// number after the other gone wild.
class WildNumbers : public test::RoughPlay, public testing::WithParamInterface<int> {
protected:
    void SetUp() override
    {
        server.onSend = [this](uint32_t type, base::ByteView payload) {
            if (base::Bytes& longest = m_sent[type]; payload.size() >= longest.size())
                longest.assign(payload.begin(), payload.end());
        };
        beInWorld();
        openEveryDialog();
        playFor(1000);
        beginBattle();
        playFor(3000);
        kestal::gsp::attr::SRefreshRoleData whole;
        whole.datas.insert(mainRole().attributes.begin(), mainRole().attributes.end());
        server.forEachPlayer([&](sample::Player& player) { player.send(whole); });
        logOut();
        forgetRole();
        server.onSend = nullptr;
        for (const Line& line : linesOf("wild_messages.txt"))
            if (const base::Bytes payload = test::fromHex(line.rest); isSound(line.type, payload))
                m_sent.emplace(line.type, payload);
        setTheStage();
    }

    void setTheStage()
    {
        beInWorld();
        openEveryDialog();
        server.setMute(true);
    }

    /// The next item's tooltip, whole: identified and with a gem.
    void showAnItem()
    {
        CRoleItemManager::Items items;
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

    std::map<uint32_t, base::Bytes> m_sent;

private:
    size_t m_shown = 0;
};

TEST_P(WildNumbers, InAMessageNeitherCrashNorFreeze)
{
    constexpr size_t kMostNumbers = 150;
    int delivered = 0, types = 0;
    for (const auto& [type, name, layout] : linesOf("message_layouts.txt")) {
        // These two lead out of the world each time.
        if (!m_sent.contains(type) || !ProtocolHandlers::instance().handles(type) || name == "SEnterWorld" ||
            name == "SRoleList" || ++types % kShares != GetParam())
            continue;
        const base::Bytes payload = m_sent[type];
        const auto numbers = test::numbersIn(payload, layout);
        const size_t stride = numbers.size() / kMostNumbers + 1;
        for (size_t index = 0; index < numbers.size(); index += stride) {
            for (const base::Bytes& wild : wildVariants(payload, numbers[index], index / stride)) {
                if (!isSound(type, wild))
                    continue;
                if (!GetNetConnection() || !app::isInGame())
                    setTheStage();
                note(name + " " + test::toHex(wild));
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
    const std::regex number("='-?\\d+'");
    for (const std::string& markup : markups) {
        for (std::sregex_iterator found(markup.begin(), markup.end(), number), end; found != end; ++found) {
            for (const int64_t wild : kWildNumbers) {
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
