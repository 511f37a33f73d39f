/*
 * Flies icons of gained items to the bag's button, in two ways that share ItemFlight.
 * CAddNewItemsEffect plays its gains one after the other, and the front of m_groups is the one
 * whose turn it is; gathered items fly side by side in a list of their own. Both move only when
 * their run function is called with the time passed, and both flash the button at the end.
 */
#include "game/role/flights/item_flights.h"

#include "app/bridge/channel_manager.h"
#include "app/script/calls.h"
#include "config/rules/items.h"
#include "game/role/flights/flight.h"
#include "game/ui/icons/icon_manager.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/widgets/cells/item_cell.h"

#include <list>

namespace {

constexpr int kBagButtonTip = 144956;
constexpr int kRestTime = 500, kItemFlightTime = 1000, kTurnTime = kRestTime + kItemFlightTime;
constexpr size_t kMostIcons = 10;
constexpr float kFlyingCellSide = 77;

void flashBagButton()
{
    CallScriptFunction("MainControl.SetPackBtnFlash");
}

} // namespace

/// An item's cell that rests a moment, and then flies.
class ItemFlight {
public:
    ItemFlight(const gui::String& name, const gui::Vector2f& start, const gui::Window& target, int icon,
               const std::wstring& count = {})
        : m_way{start, target.getPixelPosition(), kItemFlightTime, kItemFlightTime},
          m_cell("TaharezLook/ItemCell", name, start)
    {
        // The cast gives null when there is no window, and the flight then runs its time unseen.
        if (auto* cell = dynamic_cast<gui::ItemCell*>(m_cell.get())) {
            cell->setSize({{0, kFlyingCellSide}, {0, kFlyingCellSide}});
            cell->SetImage(GetIconManager()->GetItemIconByID(icon));
            cell->SetTextUnitText(gui::fromWide(count), gui::ItemCell::BottomRight);
        }
    }

    /// False when it has arrived.
    bool advance(int delta)
    {
        m_age += delta;
        // During the rest the time is negative, which placeAfter clamps to the start. At an age of
        // 1000 the cell is half way, at 1500 it is there.
        m_cell.moveTo(m_way.placeAfter(m_age - kRestTime));
        return m_age <= kTurnTime;
    }

private:
    Flight m_way;
    FlyingWindow m_cell;
    int m_age = 0;
};

namespace {

std::list<ItemFlight>& gatheredItems()
{
    // A list, because a FlyingWindow can be neither copied nor moved: each flight is built in
    // place and stays there until it is erased.
    static std::list<ItemFlight> flights;
    return flights;
}

} // namespace

CAddNewItemsEffect::CAddNewItemsEffect() = default;
// Defined here, where ItemFlight is complete; the header only declares it, and the unique_ptr
// needs the whole type to delete it.
CAddNewItemsEffect::~CAddNewItemsEffect() = default;

void CAddNewItemsEffect::PlayAddItemsEffect(const std::vector<int>& icons, const std::vector<int>& counts)
{
    // A gain of more than ten kinds gets no turn at all.
    if (icons.size() > kMostIcons)
        return;
    std::vector<stUnitInfo>& group = m_groups.emplace_back();
    // Icons and counts belong together by index; what one list has beyond the other is dropped.
    for (size_t index = 0; index < std::min(icons.size(), counts.size()); ++index)
        group.push_back({icons[index], counts[index]});
    // A size of one means that nothing was playing. Otherwise Run starts the group when its turn
    // comes.
    if (m_groups.size() == 1)
        StartPlayEffect(group);
}

void CAddNewItemsEffect::StartPlayEffect(const std::vector<stUnitInfo>& group)
{
    // Reset before the early return, so a group that shows nothing still holds its turn for the
    // full 1500 ms.
    m_elapsed = 0;
    const gui::Window* target = windowNamedByTip(kBagButtonTip);
    if (group.size() != 1 || !target)
        return;
    const gui::Sizef display = target->getRootContainerSize();
    // On a screen 1024 wide the cell starts at x 489, and 200 above the bottom.
    const gui::Vector2f start(display.d_width == 800 ? 327 : (display.d_width - 46) / 2, display.d_height - 200);
    const auto [icon, count] = group.front();
    m_flight = std::make_unique<ItemFlight>(
        "AddItem_ItemCell_", start, *target, icon,
        count > 1 ? rules::countText(count, ZVOR::ChannelManager::GetPlatformLoginSuffix()) : std::wstring());
}

void CAddNewItemsEffect::Run(int delta)
{
    // Reached on the call after the last group was dropped. Nothing of this object may be touched
    // once it is removed.
    if (m_groups.empty())
        return RemoveInstance();
    if (m_flight)
        m_flight->advance(delta);
    if ((m_elapsed += delta) <= kTurnTime)
        return;
    // The old window has to go before the next group starts, since both use the same window name.
    m_flight.reset();
    m_groups.pop_front();
    if (!m_groups.empty())
        StartPlayEffect(m_groups.front());
    flashBagButton();
}

void AddNewFossickEffect(int x, int y, int itemId)
{
    // Several of these cells can be in the air together, so the running number keeps their names
    // apart.
    static int cellsMade = 0;
    const auto& row = kestal::gsp::item::GetCItemAttrTableInstance().getRecorder(itemId);
    if (const gui::Window* target = row.id == XMLCONFIG::kNoId ? nullptr : windowNamedByTip(kBagButtonTip))
        gatheredItems().emplace_back("AddItem_ItemCell_" + std::to_string(cellsMade++),
                                     gui::Vector2f(static_cast<float>(x), static_cast<float>(y)), *target, row.icon);
}

void FossickItemEffRun(int delta)
{
    // Flights that arrive in the same step flash the button once.
    if (gatheredItems().remove_if([delta](ItemFlight& flight) { return !flight.advance(delta); }) > 0)
        flashBagButton();
}

void ClearFossickEffect()
{
    gatheredItems().clear();
}
