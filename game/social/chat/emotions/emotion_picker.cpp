/*
 * Shows emotions pack by pack in a dialog that hangs above a toggle button, and puts the clicked
 * one into the chat box that takes emotions. The config table of packs is matched with the
 * layout's group buttons at creation, and the resulting map then serves colouring, tooltips and
 * selection. Selecting a button refills the box, whose emotions get their own click and hover
 * handlers. Whether a pack can be used is asked of the emotion manager anew at each click.
 */
#include "game/social/chat/emotions/emotion_picker.h"

#include "config/chat.h"
#include "game/social/chat/chat.h"
#include "game/social/chat/chat_links.h"
#include "game/social/chat/emotions/emotion_grid.h"
#include "game/social/chat/emotions/emotion_manager.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"

#include <algorithm>

namespace {

constexpr int kPackNotOwnedTip = 144348, kPackTimeLeftTip = 144350, kPackForEverTip = 144518;
constexpr uint32_t kFreePackColour = 0xFF00FF00, kOwnedPackColour = 0xFFFFFF33, kLockedPackColour = 0xFF7F7F7F;
constexpr float kTipsFromPointer = 20;

// Milliseconds are cut to whole minutes, then split into days, hours and minutes: 93,780,000 ms
// give 1563 minutes, shown as 1, 2 and 3. The for-ever value is compared before the split, as it
// is a mark and not a duration.
std::wstring describeBoughtPack(int pack)
{
    if (!GetEmotionManager()->isEmotionPackCanUse(pack))
        return TipText(kPackNotOwnedTip);
    const int64_t time = GetEmotionManager()->GetEmotionPackTime(pack), minutes = time / 60'000;
    if (time == CEmotionManager::kForEver)
        return TipText(kPackForEverTip);
    return TipText(kPackTimeLeftTip, {minutes / (24 * 60), minutes / 60 % 24, minutes % 60});
}

/// As near to that point of the screen as the window is still whole there.
void placeOnScreen(gui::Window& window, gui::Vector2f point)
{
    const gui::Sizef screen = gui::system().renderer().getDisplaySize(), size = window.getPixelSize();
    // The upper bound is applied first and 0 last: on a screen 1280 wide, a window of 300 asked
    // for at 1100 lands at 980. One wider than the screen gets a negative bound, and the outer max
    // then keeps its left edge at 0.
    ui::moveTo(window, {std::max(std::min(point.d_x, screen.d_width - size.d_width), 0.f),
                        std::max(std::min(point.d_y, screen.d_height - size.d_height), 0.f)});
}

} // namespace

void CEmotionsDlg::OnCreate()
{
    m_box->setReadOnly(true);
    m_tips->hide();
    // Near a screen edge the tips can land under the pointer. Passing the mouse through keeps them
    // from taking the hover from the emotion beneath.
    m_tips->setMousePassThroughEnabled(true);
    // Has to precede the selection below: it makes the map that GetBtnByPackID reads, and the
    // subscription through which selecting pack 1 fills the box.
    InitAllGroupButton();
    listen(GetEmotionManager()->EventPacksChange, &CEmotionsDlg::RefreshEmotionPackInf);
    if (gui::GroupButton* first = GetBtnByPackID(1))
        first->setSelected(true);
}

void CEmotionsDlg::InitAllGroupButton()
{
    for (const auto& row : kestal::gsp::chat::GetCbiaoqingfenyeTableInstance()) {
        // The row id doubles as the number in the button's name: id 3 looks for
        // EmotionDlg/GroupButton3. A row without such a button is skipped and never enters the
        // map.
        auto* button = gui::GroupButton::from(gui::findWindow("EmotionDlg/GroupButton" + gui::int64_tToString(row.id)));
        if (!button)
            continue;
        const int pack = row.id;
        ui::setPlainText(*button, row.tagpagename);
        subscribe(*button, gui::GroupButton::EventSelectStateChanged, [this, pack] { InitPackEmotion(pack); });
        subscribe(*button, gui::Window::EventMouseEntersArea, [this, pack] { OnMouseEnterGroupBtn(pack); });
        m_packButtons[pack] = button;
    }
    RefreshEmotionPackInf();
}

gui::GroupButton* CEmotionsDlg::GetBtnByPackID(int pack) const
{
    return m_packButtons.contains(pack) ? gui::GroupButton::from(m_packButtons.at(pack).get()) : nullptr;
}

void CEmotionsDlg::RefreshEmotionPackInf()
{
    for (const auto& [pack, window] : m_packButtons) {
        gui::GroupButton* button = GetBtnByPackID(pack);
        if (!button)
            continue;
        // Free wins over owned, and owned over locked.
        const uint32_t ofPaid = GetEmotionManager()->isEmotionPackCanUse(pack) ? kOwnedPackColour : kLockedPackColour;
        const gui::Colour colour(CEmotionManager::isEmotionPackFree(pack) ? kFreePackColour : ofPaid);
        // A finger leaves the pointer hovering over what it has tapped.
        for (const auto state : {gui::GroupButton::Normal, gui::GroupButton::Hover, gui::GroupButton::Selected})
            button->setStateTextColour(state, colour);
    }
}

// The text is made at each hover, so the time left is current. Free packs get none.
void CEmotionsDlg::OnMouseEnterGroupBtn(int pack)
{
    if (gui::GroupButton* button = GetBtnByPackID(pack); button && !CEmotionManager::isEmotionPackFree(pack))
        button->setTooltipText(gui::fromWide(describeBoughtPack(pack)));
}

void CEmotionsDlg::InitPackEmotion(int pack)
{
    using Emotion = gui::RichEditboxEmotionComponent;
    talk::showEmotionPack(*m_box, pack, [this](Emotion& emotion, int id) {
        subscribe(emotion, Emotion::EventEmotionClick, [this, id] { HandleEmotionClicked(id); });
        subscribe(emotion, Emotion::EventMouseEnter, [this, id] { HandleEmotionMouseEnter(id); });
        subscribe(emotion, Emotion::EventMouseLeave, [this] { m_tips->hide(); });
    });
}

void CEmotionsDlg::HandleEmotionClicked(int id)
{
    // A locked pack gives only the tip. With no box to take it, a click inserts nothing, but the
    // dialog closes in each case.
    if (!GetEmotionManager()->isEmotionPackCanUse(CEmotionManager::GetPackIDByEmotionID(id))) {
        ChatTip(kPackNotOwnedTip);
    } else if (gui::RichEditbox* target = ChatLinks::GetEmotionTargetBox()) {
        target->InserEmotionInCarat(id);
        target->activate();
    }
    m_tips->hide();
    OnClose();
}

void CEmotionsDlg::HandleEmotionMouseEnter(int id)
{
    const gui::Vector2f pointer = gui::system().context().getMouseCursor().getPosition();
    placeOnScreen(*m_tips, pointer + gui::Vector2f(kTipsFromPointer, kTipsFromPointer));
    ui::setPlainText(*m_tips, GetEmotionManager()->GetEmotionTips(id));
    m_tips->show();
}

// Attaches to a button, or to none when null. The button that is already attached only moves the
// dialog, so its handlers aren't doubled.
void CEmotionsDlg::SetToggleBtn(gui::Window* button)
{
    if (button == m_toggle.get())
        return UpdatePos();
    m_toggle = button;
    if (!button)
        return;
    // The subscriptions to an earlier button stay, and fall silent.
    const auto follow = [&](const gui::String& event, void (CEmotionsDlg::*react)()) {
        subscribe(*button, event, [this, button, react] {
            // An empty reference passes as well; only a different attached button silences the
            // handler.
            if (!m_toggle.get() || m_toggle.get() == button)
                (this->*react)();
            return false;
        });
    };
    follow(gui::Window::EventMoved, &CEmotionsDlg::UpdatePos);
    follow(gui::Window::EventHidden, &CEmotionsDlg::OnClose);
    follow(gui::Window::EventDestructionStarted, &CEmotionsDlg::OnClose);
    UpdatePos();
}

void CEmotionsDlg::UpdatePos()
{
    if (const gui::Window* button = m_toggle.get()) {
        const gui::Vector2f corner = button->getUnclippedOuterRect().get().getPosition();
        // Sets the dialog's bottom edge on the button's top: a button at y 700 and a dialog 400
        // high give y 300. A button at 250 would give -150, which becomes 0.
        placeOnScreen(*GetWindow(), corner - gui::Vector2f(0, GetWindow()->getPixelSize().d_height));
    }
}
