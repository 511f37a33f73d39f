/*
 * Fills a strip of slots from the message queue: UpdateMessageList picks the boxes that wait,
 * SetMessageButtonEnabled dresses or empties each slot, and UpdateMessageLife writes the seconds
 * that are left. The slots hold weak pointers, so a box that has ended between two updates reads
 * as null, and the methods check for that. Flashes and clicks work on the slots as the last update
 * left them.
 */
#include "ui/boxes/message_button_list.h"

#include "app/frame/hooks.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/window/property_access.h"
#include "ui/boxes/message_manager.h"
#include "ui/effects/ui_effects.h"

#include <span>

namespace {

constexpr int kChatFlashEffect = 10204;
constexpr char kPlainFrame[] = "set:MainControl5 image:ControlBack";
constexpr char kLitFrame[] = "set:MainControl5 image:ControlLight";

struct ButtonImages {
    std::string normal, hover, pushed;
};

ButtonImages imagesNamed(const std::string& name, const std::string& imageset = "MainControl5")
{
    // "Mark" with the default imageset gives "set:MainControl5 image:MarkNormal", and likewise
    // Hover and Pushed.
    const std::string prefix = "set:" + imageset + " image:" + name;
    return {prefix + "Normal", prefix + "Hover", prefix + "Pushed"};
}

ButtonImages imagesOf(eMessageType type)
{
    switch (type) {
    case eMessageNormal:
    case eMessageFriend:
    case eMessageMaster: return imagesNamed("Mark");
    case eMessageTeam:
    case eMessageContract:
    case eMessageTeamSummon: return imagesNamed("Team");
    case eMessageFamily:
    case eMessageFaction:
    case eMessageFactionBattle: return imagesNamed("Gang");
    case eMessageTrade: return imagesNamed("Trade");
    case eMessagePK:
    case eMessageYeXiDiYing: return imagesNamed("PK");
    case eMessageGame: return imagesNamed("Game");
    case eMessageGroupChat: return imagesNamed("Group");
    case eMessageActivity:
    case eMessageDragonBoat:
    case eMessageFeedFamilyBoss:
    case eMessageFeedFactionBoss: return imagesNamed("Activity");
    // Empty names still go through setImage, so a slot that another type used before doesn't keep
    // that type's images.
    case eMessageFriendChat: return {};
    case eMessageMarriage: // the imageset misspells the third
        return {"set:MainControl image:FriendBtnNormal", "set:MainControl image:FriendBtnHover",
                "set:MainControl image:FreindBtnPushed"};
    default: return imagesNamed("TaskBtn", "MainControl");
    }
}

void setImage(gui::Window& window, const char* property, const std::string& image)
{
    // A window without the property is left alone, so a widget of another kind in the layout is no
    // error.
    if (gui::hasProperty(window, property))
        window.setProperty(property, image);
}

std::vector<stMessageBoxInfo*> waitingIn(const ui::MessageBoxes::Queue& queue)
{
    std::vector<stMessageBoxInfo*> waiting;
    // The last seven entries are taken before the filter: of nine boxes the first two are never
    // looked at, even if some of the seven don't qualify. The minimum is needed because last() may
    // not ask for more than the span holds.
    for (const auto& box : std::span(queue).last(std::min<size_t>(queue.size(), CMessageButtonListDlg::kSlotCount)))
        if (box->isChatBox() || (box->GetWindow() && !box->GetWindow()->isVisible()))
            waiting.push_back(box.get());
    // These pointers are borrowed from the queue; use them before it changes.
    return waiting;
}

} // namespace

CMessageButtonListDlg::CMessageButtonListDlg() : CSingletonDialog("MessageButtonListDlg.layout", 0)
{
    m_hideOnly = true;
}

void CMessageButtonListDlg::OnCreate()
{
    GetWindow()->hide();
    GetWindow()->setMousePassThroughEnabled(true);
    for (int slot = 0; slot < kSlotCount; ++slot)
        SetMessageButtonEnabled(slot, nullptr);
}

void CMessageButtonListDlg::Follow(const ui::MessageBoxes::Queue& queue)
{
    // An existing strip is updated even when nothing waits, as that empties it. The argument only
    // decides whether to make a strip: UpdateMessageList reads the manager's own queue again.
    if (GetSingleton() || (gui::isRunning() && !waitingIn(queue).empty()))
        GetSingletonDialog()->UpdateMessageList();
}

void CMessageButtonListDlg::UpdateMessageList()
{
    const ui::MessageBoxes::Queue& queue = GetMessageManager()->GetMessageList();
    const std::vector<stMessageBoxInfo*> waiting = waitingIn(queue);
    // With three boxes waiting, slots 0 to 2 are filled and 3 to 6 get null, which clears what
    // they showed before.
    for (int slot = 0; slot < kSlotCount; ++slot)
        SetMessageButtonEnabled(slot, slot < std::ssize(waiting) ? waiting[slot] : nullptr);
    UpdateMessageLife();
    // This goes by the whole queue, not by what waits: if the only box is on the screen, the strip
    // is visible but all its frames are hidden.
    SetVisible(!queue.empty() && !app::hooks().isBattleRunning());
}

void CMessageButtonListDlg::SetMessageButtonEnabled(int slot, stMessageBoxInfo* box)
{
    gui::Window& frame = *m_frames[slot];
    gui::Window& button = *m_buttons[slot];
    // Replacing the whole slot also empties shownSeconds, so the next UpdateMessageLife writes the
    // time that is cleared below, even if the number hasn't changed.
    m_slots[slot] = {box};

    const std::wstring title = box ? box->title : L"";
    ui::setPlainText(*m_titles[slot], title);
    ui::setText(*m_times[slot], "");
    button.setTooltipText(gui::escapeMarkup(gui::fromWide(title)));
    // The button may have flashed for another box. A refill ends a flash for the same box too.
    ui::removeEffects(button);
    frame.setEnabled(box);
    frame.setVisible(box);
    frame.setMousePassThroughEnabled(!box);
    // The frame is set anew on each refill, so a chat box stays lit only while its userID2 is
    // above 0.
    setImage(frame, "Image", box && box->isChatBox() && box->userID2 > 0 ? kLitFrame : kPlainFrame);
    if (!box)
        return;
    const ButtonImages images = imagesOf(box->type);
    setImage(button, "NormalImage", images.normal);
    setImage(button, "HoverImage", images.hover);
    setImage(button, "PushedImage", images.pushed);
}

void CMessageButtonListDlg::UpdateMessageLife()
{
    for (int index = 0; index < kSlotCount; ++index) {
        Slot& slot = m_slots[index];
        const stMessageBoxInfo* box = slot.box.get();
        // An empty shownSeconds equals no number, so the first pass always writes. Later passes
        // touch the text only when the second changes.
        if (!box || box->isChatBox() || slot.shownSeconds == box->secondsLeft())
            continue;
        slot.shownSeconds = box->secondsLeft();
        m_times[index]->setText(std::to_string(box->secondsLeft()));
    }
}

bool CMessageButtonListDlg::flash(eMessageType type, int64_t id)
{
    for (int slot = 0; slot < kSlotCount; ++slot) {
        const stMessageBoxInfo* box = m_slots[slot].box.get();
        if (!box || box->type != type || box->userID != id)
            continue;
        setImage(*m_frames[slot], "Image", kLitFrame);
        // Removing the old effect first keeps repeated flashes from piling up. The lit frame stays
        // until the slot is filled again.
        ui::removeEffects(*m_buttons[slot]);
        ui::playEffect(*m_buttons[slot], kChatFlashEffect);
        return true;
    }
    return false;
}

void CMessageButtonListDlg::HandleMessageBtnClicked(int slot)
{
    stMessageBoxInfo* box = m_slots[slot].box.get();
    // The box may have ended since the slot was filled.
    if (!box || box->type == eMessageFriendChat)
        return;
    if (box->type == eMessageGroupChat)
        GetMessageManager()->CloseGroupChatMiniBox(box->userID);
    else
        GetMessageManager()->ChangeCurrentShowMessageBox(box);
}
