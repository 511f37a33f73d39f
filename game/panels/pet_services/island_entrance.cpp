/*
 * Offers up to eight islands, shows the pets and price of the chosen one, and sends the request to
 * enter. Init fills the slots and picks the last open one, which passes through OnMouseClickLevel
 * to SetIslandInfo. The island ids are kept in the windows themselves: each light holds that of
 * its slot, and the label holds the one that will be sent. Entering passes checks of price, bag,
 * pet room and yuanbao, with a question where needed, before anything goes out.
 */
#include "game/panels/pet_services/island_entrance.h"

#include "app/session/send.h"
#include "config/pet.h"
#include "game/npc/talk/npc_tips_dialog.h"
#include "game/panels/pet/kit/pet_fields.h"
#include "game/role/bag/money_colour.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "protocol/pet.h"
#include "ui/boxes/ask.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

constexpr int kBeforeLevelText = 128, kIslandLevelText = 3, kAfterLevelText = 2497;
constexpr int kEmptyYourBagTalk = 143794, kLittleRoomQuestion = 144767;
constexpr int kCannotPayTip = 142324, kPayQuestion = 142325;
constexpr uint32_t kUnaffordable = 0xFFFF0000;

constexpr char kOpenIsland[] = "set:MainControl8 image:petbtnnormal";
constexpr char kClosedIsland[] = "set:MainControl8 image:petbtndisable";
constexpr char kChosenIsland[] = "set:MainControl8 image:petbtnselected";
constexpr char kLit[] = "tl:FFFFFFFF tr:FFFFFFFF bl:FFFFFFFF br:FFFFFFFF";
constexpr char kGreyed[] = "tl:FF7F7F7F tr:FF7F7F7F bl:FF7F7F7F br:FF7F7F7F";

bool hasYuanbao(int price)
{
    return GetMainRoleDataManager()->GetYuanBaoNumber() >= price;
}

} // namespace

void CPetIslandEntranceDlg::OnCreate()
{
    for (int slot = 0; slot < kSlotCount; ++slot) {
        m_buttons[slot]->setID(slot);
        // The light lies on its button and would otherwise catch the clicks meant for it.
        m_lights[slot]->setMousePassThroughEnabled(true);
    }
    m_pane->EnableHorzScrollBar(true);
    m_pane->EnableAllChildDrag(&*m_pane);
    listen(GetRoleItemManager()->EventPackMoneyChange, &CPetIslandEntranceDlg::RefreshNeedMoney);
    listen(GetMainRoleDataManager()->EventYuanBaoNumberChange, &CPetIslandEntranceDlg::RefreshNeedMoney);
}

void CPetIslandEntranceDlg::Init(int64_t npcKey)
{
    // Kept so that the talk about a full bag can come from this NPC.
    m_npcKey = npcKey;
    UpdatePageInfo();
}

gui::String CPetIslandEntranceDlg::GetLevelImagePath(int level)
{
    // Pictures exist for 35, 45 and so on up to 105: level 75 gives ZP75, while 70 gives an empty
    // path.
    const bool hasPicture = level >= 35 && level <= 105 && level % 10 == 5;
    return hasPicture ? "set:MainControl2 image:ZP" + std::to_string(level) : "";
}

void CPetIslandEntranceDlg::UpdatePageInfo()
{
    std::vector<int> islands;
    pet::GetCPetIslandEntranceConfigTableInstance().getAllID(islands);
    std::optional<int> lastOpen;
    for (int slot = 0; slot < kSlotCount; ++slot) {
        gui::Window &button = *m_buttons[slot], &light = *m_lights[slot];
        const bool hasIsland = slot < std::ssize(islands);
        button.setVisible(hasIsland);
        // OnMouseClickLevel reads the island back from this id.
        light.setID(hasIsland ? islands[slot] : 0);
        if (!hasIsland) {
            light.setProperty("Image", "");
            continue;
        }
        // The island's id doubles as the lowest role level that may enter.
        const bool isOpen = mainRoleLevel() >= islands[slot];
        light.setProperty("ImageColours", isOpen ? kLit : kGreyed);
        button.setEnabled(isOpen);
        button.setProperty("Image", isOpen ? kOpenIsland : kClosedIsland);
        if (isOpen)
            lastOpen = slot;
    }
    // Forgets the former choice first, or OnMouseClickLevel would paint that slot as open even if
    // it has just been shown as closed. If no island is open, nothing is chosen and the details
    // stay as they were.
    m_selectedSlot.reset();
    if (lastOpen)
        OnMouseClickLevel(*lastOpen);
}

void CPetIslandEntranceDlg::OnMouseClickLevel(int slot)
{
    // The previous button is restored before the new one is marked, so a second click on the same
    // slot keeps it marked.
    if (const auto previous = std::exchange(m_selectedSlot, slot))
        m_buttons[*previous]->setProperty("Image", kOpenIsland);
    m_buttons[slot]->setProperty("Image", kChosenIsland);
    SetIslandInfo(static_cast<int>(m_lights[slot]->getID()));
}

void CPetIslandEntranceDlg::SetIslandInfo(int island)
{
    const auto& entrance = pet::GetCPetIslandEntranceConfigTableInstance().getRecorder(island);
    // An unknown island leaves the pets, label and price of the last one in place.
    if (entrance.id == XMLCONFIG::kNoId)
        return;
    auto next = entrance.typelist.begin();
    for (int line = 0; line < m_petLines.size(); ++line) {
        const pet::CPetAttr* kind = next == entrance.typelist.end() ? nullptr : petKindOf(*next++);
        m_petLines[line]->setVisible(kind != nullptr);
        if (kind)
            ui::setText(*m_petLines[line],
                        gui::fromWide(std::to_wstring(line + 1) + L'.' + kind->name + StringText(kBeforeLevelText) +
                                      std::to_wstring(kind->uselevel) + StringText(kIslandLevelText) +
                                      StringText(kAfterLevelText)));
    }
    showNumber(*m_islandLabel, island);
    // HandleConfirmEnterIsland sends this id, so it must change together with the price.
    m_islandLabel->setID(island);
    m_price = pet::GetCPetIsLandConfigTableInstance().getRecorder(island).money;
    RefreshNeedMoney();
}

void CPetIslandEntranceDlg::RefreshNeedMoney()
{
    // The colour depends on both price and yuanbao, so this runs when the island changes and when
    // the money does.
    gui::of(*m_priceLabel)
        .SetTextColor(hasYuanbao(m_price) ? GetMoneyColor(m_price) : kUnaffordable, gui::int64_tToString(m_price));
}

void CPetIslandEntranceDlg::HandleEnterIsland()
{
    // No island with a price has been shown yet, so there is nothing to enter.
    if (m_price == 0)
        return;
    if (GetRoleItemManager()->IsBagFull())
        return CNpcTipsDialog::GetSingletonDialogAndShowIt()->AddTipsMessage(m_npcKey, TipText(kEmptyYourBagTalk), 0, 0,
                                                                             true);
    const CMainRoleDataManager& role = *GetMainRoleDataManager();
    // Room for two or more pets goes straight to the payment question. With 7 pets of 8 the room
    // is 1, and the player is asked about that first.
    if (const int room = role.GetPetCapacity() - role.GetPetNum(); room > 1)
        PopConfirmEnterIsland();
    else
        Ask(this, eConfirmEnterPetIsland, TipText(kLittleRoomQuestion, {room}),
            &CPetIslandEntranceDlg::PopConfirmEnterIsland);
}

void CPetIslandEntranceDlg::PopConfirmEnterIsland()
{
    // Yuanbao is checked only now, after the question about room, so it is the amount held at this
    // moment that counts.
    if (hasYuanbao(m_price))
        Ask(this, eConfirmEnterPetIsland, TipText(kPayQuestion, {m_price}),
            &CPetIslandEntranceDlg::HandleConfirmEnterIsland);
    else
        ShowTip(kCannotPayTip, {m_price});
}

void CPetIslandEntranceDlg::HandleConfirmEnterIsland()
{
    // The dialog closes at once, without waiting for the server's answer.
    sendWith(&pet::CEnterPetIsland::islandid, static_cast<int>(m_islandLabel->getID()));
    OnClose();
}
