#pragma once

#include "base/events.h"
#include "ui/boxes/box.h"
#include "ui/boxes/box_types.h"

#include <memory>
#include <optional>
#include <vector>

/// A request of another player or of the server.
struct stMessageBoxInfo : ui::Box {
    static constexpr int kUsualLife = 30000;

    /// A friend's or a group's unread chat: it has no window and only shows in the strip. `userID` tells whose it is,
    /// and `userID2` is 1 while it flashes.
    bool isChatBox() const { return type == eMessageFriendChat || type == eMessageGroupChat; }
    int secondsLeft() const { return life / 1000; }

    eMessageType type = eMessageNormal;
    std::wstring title;
    std::wstring okCaption;
    /// Milliseconds left.
    int life = kUsualLife;
};

namespace ui {

/// The queue of requests. At most one is on the screen, the current one; the others wait in `CMessageButtonListDlg`.
/// Each stays until a handler closes it or its time is up. Handlers may open and close boxes freely.
class MessageBoxes {
public:
    using Queue = std::vector<std::unique_ptr<stMessageBoxInfo>>;

    /// `cancel` is also told when the time is up.
    stMessageBoxInfo* AddMessageBox(const std::wstring& title, const std::wstring& text, BoxHandler ok,
                                    BoxHandler cancel, eMessageType type = eMessageNormal,
                                    int life = stMessageBoxInfo::kUsualLife, int64_t userId = 0, int64_t userId2 = 0,
                                    const script::Value& userData = {}, const std::wstring& okCaption = {},
                                    const std::wstring& cancelCaption = {});
    void MessageBoxRun(int now, int delta);

    void CloseMessageBoxByType(eMessageType type, bool fireCallback);
    /// Silently. A box that has gone already is ignored.
    void RemoveMessageBox(const stMessageBoxInfo* box) { close(box, false); }
    void CloseCurrentShowMessageBox() { RemoveMessageBox(m_current); }
    /// The box goes on waiting in the strip.
    void HideCurrentMessageBox();
    bool HideCurrentMessage(const gui::EventArgs&) { return HideCurrentMessageBox(), true; }
    /// During an exam only the exam's own boxes come up.
    void ChangeCurrentShowMessageBox(stMessageBoxInfo* box);

    /// Oldest first.
    const Queue& GetMessageList() const { return m_queue; }
    bool HaveMessageBox(eMessageType type) const;
    bool IsHaveSameMessageBox(eMessageType type, int64_t userId, int64_t userId2) const;
    stMessageBoxInfo* AlreadyHaveSameTitleMessageBox(const std::wstring& title) const;

    // Of the current box.
    script::Value GetUserData() const { return m_current ? m_current->userData : script::Value(); }
    int64_t GetUserID() const { return m_current ? m_current->userID : -1; }
    int64_t GetUserID2() const { return m_current ? m_current->userID2 : -1; }
    // Of the box whose cancel handler the manager is calling.
    script::Value GetAutoCloseMessageUserData() const
    {
        return m_autoClosing ? m_autoClosing->userData : script::Value();
    }
    int64_t GetAutoCloseMessageUserID() const { return m_autoClosing ? m_autoClosing->userID : -1; }
    int64_t GetAutoCloseMessageUserID2() const { return m_autoClosing ? m_autoClosing->userID2 : -1; }

    // False when there is no such chat box.
    bool SetFriendChatFlash(int64_t friendId) { return flash(findChatBox(eMessageFriendChat, friendId)); }
    bool SetGroupChatFlash(int64_t groupId) { return flash(findChatBox(eMessageGroupChat, groupId)); }
    void CloseFriendChatMiniBox(int64_t friendId) { RemoveMessageBox(findChatBox(eMessageFriendChat, friendId)); }
    void CloseGroupChatMiniBox(int64_t groupId) { RemoveMessageBox(findChatBox(eMessageGroupChat, groupId)); }

    /// The queue or the current box has changed.
    CBroadcastEvent EventMessageListChange;

protected:
    void cancelAllMessageBoxes();

private:
    void close(const stMessageBoxInfo* box, bool fireCallback);
    void setCurrent(stMessageBoxInfo* box);
    void showCountdown();
    void announceChange();
    stMessageBoxInfo* findChatBox(eMessageType type, int64_t id) const;
    static bool flash(stMessageBoxInfo* box);

    Queue m_queue;
    stMessageBoxInfo* m_current = nullptr;
    const stMessageBoxInfo* m_autoClosing = nullptr;
    /// What the current box's button says.
    std::optional<int> m_shownSeconds;
};

} // namespace ui
