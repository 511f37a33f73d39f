/*
 * Builds the contents of the insert panel's tabs and puts what is clicked into a chat line. Each
 * switch or showing goes through showTab, which ends a running phrase edit, throws the old cells
 * away and calls one builder. Emotions, history lines and phrases go to the box that ChatLinks
 * names as target at the time of the click, while an item link is handed to ChatLinks whole. Cells
 * live in deques, so handlers can hold references to them until the next rebuild.
 */
#include "game/social/chat/insert/insert_panel.h"

#include "config/chat.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/social/chat/chat_links.h"
#include "game/social/chat/emotions/emotion_grid.h"
#include "game/social/chat/windows/chat_window.h"
#include "game/ui/icons/icon_manager.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "gui/text/strings.h"
#include "protocol/msg_records.h"
#include "ui/tips/tips.h"

#include <ranges>

namespace {

constexpr int kOfferedPack = 1;
constexpr float kOfferedEmotionScale = 1.4f;
constexpr int kItemsInRow = 8;
constexpr float kItemStepX = 77, kItemStepY = 72, kRowGap = 2;
constexpr uint32_t kItemLinkColour = 0xFFFFFF00;
constexpr int kLongestLine = CChatOutputDialog::kLongestLine;

void placeCell(gui::Window& cell, float x, float y)
{
    cell.setPosition({{0, x}, {0, y}});
}

void tellLineTooLong()
{
    ShowText(CChatOutputDialog::kLineTooLongText);
}

} // namespace

void CInsetdialogDlg::OnCreate()
{
    m_list->setReadOnly(true);
    // Raises the event that m_tabs ties to showTab, which builds the first contents.
    m_tabs[kEmotionTab]->setSelected(true);
    GetWindow()->activate();
    // The bag and the history change while it is hidden.
    subscribe(*GetWindow(), gui::Window::EventShown, [this] { showTab(m_tab); });
}

void CInsetdialogDlg::OnClose()
{
    // Closing only hides the panel and leaves the cells alive, so a phrase still in its editor has
    // to be saved here.
    SaveEditedString();
    CSingletonDialog::OnClose();
}

void CInsetdialogDlg::showTab(int tab)
{
    // In the order of Tab, since the tab number is the index.
    static constexpr void (CInsetdialogDlg::*kBuilders[kTabCount])() = {
        &CInsetdialogDlg::InitEmotion, &CInsetdialogDlg::InitItemTab, &CInsetdialogDlg::InitHistoryTab,
        &CInsetdialogDlg::InitExpression};
    // Must come before the clearing: m_edited points into m_phrases, and would be left pointing at
    // a destroyed cell.
    SaveEditedString();
    // Kept so that showing the panel again rebuilds the same tab.
    m_tab = tab;
    m_items.clear();
    m_history.clear();
    m_phrases.clear();
    m_list->Clear();
    // Items and phrases go into the scrolling list, the other two into m_list. The builders rely
    // on this choice, as each fills its own list without looking at what is visible.
    const bool mayBeLong = tab == kItemTab || tab == kPhraseTab;
    m_list->setVisible(!mayBeLong);
    m_scrollingList->setVisible(mayBeLong);
    std::invoke(kBuilders[tab], this);
}

void CInsetdialogDlg::InitEmotion()
{
    talk::showEmotionPack(*m_list, kOfferedPack, [this](gui::RichEditboxEmotionComponent& emotion, int id) {
        emotion.scale = {kOfferedEmotionScale, kOfferedEmotionScale};
        subscribe(emotion, gui::RichEditboxEmotionComponent::EventEmotionClick, [id] { OnClickEmotion(id); });
    });
}

void CInsetdialogDlg::OnClickEmotion(int id)
{
    gui::RichEditbox* target = ChatLinks::GetEmotionTargetBox();
    // Below the limit and not at it, as one more emotion is about to be added.
    if (target && target->GetEmotionNum() < kLongestLine)
        target->InserEmotionInCarat(id);
    else if (target)
        tellLineTooLong();
}

void CInsetdialogDlg::InitItemTab()
{
    CRoleItemManager::Items items;
    GetRoleItemManager()->GetItemListByBag(items, BagTypes::BAG);
    for (int index = 0; const CRoleItem* item : items) {
        const int key = item->GetKey();
        // A deque doesn't move its elements when it grows at the end, so the reference held by the
        // handlers stays valid while further cells are added.
        talk::BagItemCell& cell = m_items.emplace_back();
        gui::Window* window = cell.load(*m_scrollingList, "insetcell.layout", gui::int64_tToString(key) + "_", key);
        if (!window)
            return;
        // Index 10 gives row 1 and column 2, so the cell stands at x 154 and y 73.
        const auto [row, column] = std::div(index++, kItemsInRow);
        placeCell(*window, column * kItemStepX, row * kItemStepY + 1);
        // Double clicks are reported only to windows that want them; otherwise the second press
        // comes as another plain one.
        window->setWantsMultiClickEvents(true);
        cell.icon->setProperty("Image", GetIconManager()->GetImagePathByID(item->GetIcon()));
        cell.icon->setMousePassThroughEnabled(true);
        cell.light->setMousePassThroughEnabled(true);
        cell.light->hide();

        cell.subscribe(*window, gui::Window::EventMouseButtonDown, [&cell] { cell.light->show(); });
        // The loss of capture ends a press wherever the pointer is let go, so the light goes out
        // after a drag off the cell too.
        cell.subscribe(*window, gui::Window::EventInputCaptureLost, [&cell] { cell.light->hide(); });
        cell.subscribe(*window, gui::Window::EventMouseClick, [key, window] { OnClickItem(key, *window); });
        cell.subscribe(*window, gui::Window::EventMouseDoubleClick, [key] { OnDoubleClickItem(key); });
    }
}

void CInsetdialogDlg::OnClickItem(int key, const gui::Window& cell)
{
    // Looked up again by key, as the item may have left the bag since the tab was built. In that
    // case no tooltip is shown.
    const CRoleItem* item = bagItem(key);
    const gui::Vector2f place = cell.getUnclippedOuterRect().get().getPosition();
    if (item)
        CToolTipsDlg::GetSingletonDialog()->SetTipsItem(item, place.d_x, place.d_y, true);
}

void CInsetdialogDlg::OnDoubleClickItem(int key)
{
    if (const CRoleItem* item = bagItem(key))
        ChatLinks::AddObjectTipsLinkToCurInputBox(item->GetName(), mainRoleId(), kestal::gsp::msg::ShowInfo::SHOW_ITEM,
                                                  key, item->GetBaseID(), 0, BagTypes::BAG, true, 0, 0,
                                                  gui::Colour(kItemLinkColour));
    // It would cover the line that the link stands in now.
    CToolTipsDlg::GetSingletonDialog()->HideToolTipsDialog();
}

void CInsetdialogDlg::InitHistoryTab()
{
    const CChatOutputDialog* chat = CChatOutputDialog::GetSingleton();
    if (!chat)
        return;
    // AddChatHistory appends at the end, so the reversed view puts the latest line on top.
    for (int index = 0; const gui::String& markup : chat->GetChatHistory() | std::views::reverse) {
        talk::HistoryCell& cell = m_history.emplace_back();
        gui::Window* button = cell.load(*m_list, "inserthistorybutton.layout", gui::int64_tToString(index), index);
        if (!button)
            return;
        // With buttons 40 high the third one, index 2, stands at y 84.
        placeCell(*button, 5, index++ * (button->getPixelSize().d_height + kRowGap));
        cell.box->setMousePassThroughEnabled(true);
        cell.box->AppendParseText(markup);
        cell.box->Refresh();
        cell.subscribe(*button, CEGUI::PushButton::EventClicked, [&cell] { OnClickHistory(*cell.box); });
    }
}

void CInsetdialogDlg::OnClickHistory(const gui::RichEditbox& entry)
{
    gui::RichEditbox* target = ChatLinks::GetEmotionTargetBox();
    if (!target)
        return;
    // A sum equal to the limit still fits. The check comes before the append, so a refused entry
    // leaves the line untouched.
    if (entry.GetCharCount() + target->GetCharCount() > size_t{kLongestLine})
        return tellLineTooLong();
    target->AppendParseText(entry.GenerateParseText());
    target->Refresh();
    target->SetCaratEnd();
}

void CInsetdialogDlg::InitExpression()
{
    for (int index = 0; const auto& phrase : kestal::gsp::chat::GetCquickchatTableInstance()) {
        talk::PhraseCell& cell = m_phrases.emplace_back();
        gui::Window* button = cell.load(*m_scrollingList, "insetchatcell.layout", gui::int64_tToString(index), index);
        if (!button)
            return;
        const gui::Sizef size = button->getPixelSize();
        // Two columns, filled row by row: index 5 is on the right in the third row, at x 210 and y
        // 84 for buttons of 200 by 40.
        placeCell(*button, index % 2 ? size.d_width + 10 : 3, index / 2 * (size.d_height + kRowGap));
        cell.show(index++, phrase.tips);
        cell.subscribe(*button, CEGUI::PushButton::EventClicked, [this, &cell] { OnExpression(cell); });
        cell.subscribe(*cell.editButton, CEGUI::PushButton::EventClicked, [this, &cell] { toggleEditing(cell); });
    }
}

void CInsetdialogDlg::OnExpression(const talk::PhraseCell& cell)
{
    const CChatOutputDialog* chat = CChatOutputDialog::GetSingleton();
    gui::RichEditbox* target = ChatLinks::GetEmotionTargetBox();
    // Phrases go only into the chat window's own input. With another target or no chat window, the
    // click merely ends an edit that is running.
    if (!chat || target != &chat->GetInputBox())
        return SaveEditedString();
    target->InsertTextInCarat(gui::fromWide(cell.text()));
    target->Refresh();
    // The text is already in by now and nothing is taken out again; mayBeSent refuses the line
    // until it is shortened.
    if (target->GetCharCount() > target->getMaxTextLength() || target->GetEmotionNum() > kLongestLine)
        tellLineTooLong();
}

// One phrase is edited at a time. The first press starts the edit and disables the other cells'
// buttons, and the next press saves.
void CInsetdialogDlg::toggleEditing(talk::PhraseCell& cell)
{
    if (m_edited)
        return SaveEditedString();
    m_edited = &cell;
    for (talk::PhraseCell& other : m_phrases)
        other.editButton->setEnabled(&other == &cell);
    cell.beginEditing();
}

void CInsetdialogDlg::SaveEditedString()
{
    if (!m_edited)
        return;
    // m_edited is emptied before endEditing runs, so a nested call from there would find nothing
    // to save twice.
    std::exchange(m_edited, nullptr)->endEditing();
    for (talk::PhraseCell& cell : m_phrases)
        cell.editButton->enable();
}
