#pragma once

#include "base/weak.h"
#include "ui/boxes/box_types.h"
#include "ui/framework/window_owner.h"

#include <string>

// Questions to the player. `owner` is whoever must still exist for the answer to make sense, a dialog or a manager:
// the box goes with it. An answer is a member function of the owner or any other callable, and takes nothing. The box
// has closed when it is called.

namespace ui {

struct Box;
using Answer = std::function<void()>;

/// A question that may be open still.
class Question {
public:
    Question() = default;
    Question(Box* box, std::function<void()> close);

    bool isOpen() const;
    /// Closes exactly this box, without an answer.
    void withdraw() const;

private:
    base::Weak<Box> m_box;
    std::function<void()> m_close;
};

struct ConfirmOptions {
    /// Some types allow a box for each id.
    int64_t id = 0;
    /// Also when the manager closes the box with its callback: for a battle, or for the next of its type.
    Answer onNo;
    std::wstring yesCaption;
    std::wstring noCaption;
};

struct Request {
    eMessageType type = eMessageNormal;
    std::wstring title;
    std::wstring text;
    int lifeMs = 30000;
    // For `CMessageManager::IsHaveSameMessageBox`.
    int64_t id = 0;
    int64_t id2 = 0;
    /// "Accept" and "Refuse" when empty.
    std::wstring yesCaption;
    std::wstring noCaption;
};

Question openConfirmBox(const base::Life& owner, eConfirmType type, const std::wstring& text, Answer onYes,
                        ConfirmOptions options);
Question openMessageBox(const base::Life& owner, const Request& request, Answer onYes, Answer onNo);

template <class Owner, class Handler>
Answer answerOf(Owner* owner, Handler handler)
{
    if constexpr (std::is_member_function_pointer_v<Handler>)
        return answerOf(owner, std::bind_front(handler, owner));
    else if constexpr (std::derived_from<Owner, WindowOwner>)
        return owner->callback(Answer(handler));
    else
        return base::whileAlive(*owner, Answer(handler));
}

} // namespace ui

/// Asks at once, unless the type's rule forbids a second box:
///
///     Ask(this, eConfirmFreePet, TipText(kReallyFree, {pet.name}), &CPetDlg::FreePet);
///     Ask(this, eConfirmDropItem, text, [key] { Send(item::CDropItem{key}); }, {.id = key});
template <class Owner, class Yes>
ui::Question Ask(Owner* owner, eConfirmType type, const std::wstring& text, Yes onYes, ui::ConfirmOptions options = {})
{
    if (options.onNo)
        options.onNo = ui::answerOf(owner, options.onNo);
    return ui::openConfirmBox(*owner, type, text, ui::answerOf(owner, onYes), std::move(options));
}

/// Somebody else's request: it counts down, and waits in the strip while another is shown. No answer in time is a no.
///
///     AskInTime(this, {eMessageTeam, StringText(kTitle), text, 20000}, &CTeam::Accept, &CTeam::Refuse);
template <class Owner, class Yes, class No>
ui::Question AskInTime(Owner* owner, const ui::Request& request, Yes onYes, No onNo)
{
    return ui::openMessageBox(*owner, request, ui::answerOf(owner, onYes), ui::answerOf(owner, onNo));
}

/// A box that has only an OK button.
void Tell(const std::wstring& text);
