#include "app/frame/game_state.h"
#include "app/frame/manager_order.h"
#include "app/session/send.h"
#include "base/utf8.h"
#include "config/framework/manager.h"
#include "config/item.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "protocol/npc.h"
#include "samples/server/game/scene/scene.h"
#include "tests/game/whole/rough_play.h"

#include <cstdlib>
#include <ctime>

namespace {

constexpr int kShares = 2;
constexpr double kWildNumbers[] = {-1, 0, 2e9};
/// To enter the world and use all that is there.
constexpr double kLongestSeconds = 30;

template <class T>
concept Number = std::same_as<T, int> || std::same_as<T, long long> || std::same_as<T, double>;

template <class T>
concept Numbers = Number<typename T::value_type>;

/// Calls `act` with each number of the column.
void forEachNumber(const XMLCONFIG::TableBase& table, std::wstring_view column, auto act)
{
    std::vector<int> ids;
    table.getAllID(ids);
    for (const int id : ids) {
        const XMLCONFIG::RecordRef record(table.type(), const_cast<void*>(table.recordOrDefault(id)));
        record.forEachField([&]<class T>(std::wstring_view name, T& field) {
            if (name != column)
                return;
            if constexpr (Number<T>)
                act(field);
            else if constexpr (Numbers<T>)
                for (auto& item : field)
                    act(item);
        });
    }
}

/// A column of a loaded table that has numbers.
struct Column {
    XMLCONFIG::TableBase* table;
    std::wstring name;

    std::vector<double> numbers() const
    {
        std::vector<double> numbers;
        forEachNumber(*table, name, [&](auto number) { numbers.push_back(static_cast<double>(number)); });
        return numbers;
    }

    void setNumbers(auto next) const
    {
        forEachNumber(*table, name,
                      [&](auto& number) { number = static_cast<std::decay_t<decltype(number)>>(next()); });
    }
};

/// Of the processor's time.
double seconds()
{
    return static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
}

/// Every column of numbers in the tables that the client has used, gone wild from its first row to its last. Those of
/// a round lie far apart, in tables that have nothing to do with each other. KESTAL_ALL_COLUMNS tries all rounds.
class WildTables : public test::RoughPlay, public testing::WithParamInterface<int> {
protected:
    static constexpr size_t kRounds = 60;

    /// Enters the world, and uses what is there.
    void live()
    {
        logOut();
        forgetRole();
        // Those that outlive a logout have read their tables too.
        app::managers().perform(app::order::kBeforePlay, &app::ManagerSlot::destroy);
        app::managers().perform(app::order::kEndWithProgram, &app::ManagerSlot::destroy);
        app::managers().start(app::order::kEndOfStart);
        try {
            beInWorld();
        } catch (const std::runtime_error&) {
            return; // there may be no way in
        }
        openEveryDialog();
        std::vector<int> items;
        kestal::gsp::item::GetCItemAttrTableInstance().getAllID(items);
        for (const int id : items)
            CToolTipsDlg::GetSingletonDialog()->RefreshItemTipsByBaseID(id, 100, 100);
        for (int shown = 0; shown < 8; ++shown)
            showAnItem();
        for (int npc = sample::kElder; npc <= sample::kFarmer; ++npc) {
            sendWith(&kestal::gsp::npc::CVisitNpc::npckey, sample::npcKeyOf(npc));
            playFor(frameTime);
        }
        beginBattle();
    }

    static std::vector<Column> columns()
    {
        std::vector<Column> columns;
        for (int group = 0; group < XMLCONFIG::kGroupCount; ++group)
            for (XMLCONFIG::TableBase* table : XMLCONFIG::helper::g_manager->usedTables(group))
                XMLCONFIG::AnyRecord(table->type()).ref().forEachField([&](std::wstring_view name, const auto&) {
                    if (Column column{table, std::wstring(name)}; name != L"id" && !column.numbers().empty())
                        columns.push_back(std::move(column));
                });
        return columns;
    }

    void tryRound(const std::vector<Column>& columns, size_t round)
    {
        for (const double wild : kWildNumbers) {
            std::string doing = std::to_string(wild) + " in";
            std::vector<std::vector<double>> before;
            for (size_t index = round; index < columns.size(); index += kRounds) {
                doing += " " + base::toUtf8(columns[index].table->name() + (L"." + columns[index].name));
                before.push_back(columns[index].numbers());
                columns[index].setNumbers([wild] { return wild; });
            }
            note(doing);
            const double start = seconds();
            live();
            EXPECT_LT(seconds() - start, kLongestSeconds) << doing;
            for (size_t index = round, place = 0; index < columns.size(); index += kRounds, ++place)
                columns[index].setNumbers([next = before[place].begin()]() mutable { return *next++; });
        }
    }
};

TEST_P(WildTables, NeitherCrashNorFreeze)
{
    beInWorld();
    live();
    const std::vector<Column> all = columns();
    EXPECT_GT(all.size(), 300);
    const size_t stride = std::getenv("KESTAL_ALL_COLUMNS") ? kShares : kRounds / 2;
    for (size_t round = GetParam(); round < kRounds; round += stride)
        tryRound(all, round);
    note("the end");
    expectHeroToWalk();
}

INSTANTIATE_TEST_SUITE_P(Shares, WildTables, testing::Range(0, kShares));

} // namespace
