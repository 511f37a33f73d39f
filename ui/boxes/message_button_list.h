#pragma once

#include "base/weak.h"
#include "ui/boxes/message_boxes.h"
#include "ui/framework/dialog.h"

/// The strip of the requests that wait: a button for each, which brings its box onto the screen.
class CMessageButtonListDlg : public CSingletonDialog<CMessageButtonListDlg> {
public:
    CMessageButtonListDlg();
    void OnCreate() override;

    /// Shows what waits in the queue. The strip is made when the first box has to wait.
    static void Follow(const ui::MessageBoxes::Queue& queue);
    void UpdateMessageList();
    void UpdateMessageLife();
    /// Null empties the slot.
    void SetMessageButtonEnabled(int slot, stMessageBoxInfo* box);

    // False when the strip doesn't list the box.
    bool Flash(const stMessageBoxInfo& box) { return flash(box.type, box.userID); }
    bool SetFriendChatFlash(int64_t friendId) { return flash(eMessageFriendChat, friendId); }
    bool SetGroupChatFlash(int64_t groupId) { return flash(eMessageGroupChat, groupId); }

    static constexpr int kSlotCount = 7;

private:
    struct Slot {
        base::Weak<stMessageBoxInfo> box;
        std::optional<int> shownSeconds;
    };

    void HandleMessageBtnClicked(int slot);
    bool flash(eMessageType type, int64_t id);

    Children<gui::Window, kSlotCount> m_frames{this, "MessageButtonListDlg/Message#", 1};
    Children<CEGUI::PushButton, kSlotCount> m_buttons{this, "MessageButtonListDlg/Message#/MessageButton", 1,
                                                      CEGUI::PushButton::EventClicked,
                                                      &CMessageButtonListDlg::HandleMessageBtnClicked};
    Children<gui::Window, kSlotCount> m_titles{this, "MessageButtonListDlg/Message#/LifeCount", 1};
    Children<gui::Window, kSlotCount> m_times{this, "MessageButtonListDlg/Message#/Time", 1};
    std::array<Slot, kSlotCount> m_slots;
};
