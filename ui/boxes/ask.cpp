/*
 * Opens confirm and message boxes for an owner and hands back a Question with which the caller can
 * check or withdraw them. The button handlers are needed before the box exists, so they share a
 * Question that is still empty and is filled in once the manager returns the box. A click then
 * withdraws the box through it and passes on the answer.
 */
#include "ui/boxes/ask.h"

#include "config/texts.h"
#include "ui/boxes/message_manager.h"

namespace ui {
namespace {

// These captions stand in for empty ones in openMessageBox; openConfirmBox hands its captions on
// as they are.
constexpr int kAcceptString = 2035;
constexpr int kRefuseString = 2036;

/// The question is filled in once its box is open.
BoxHandler closeAndAnswer(std::shared_ptr<const Question> question, Answer answer)
{
    return [question, answer](const gui::EventArgs& args) {
        // A call that is not a real click leaves the box alone but still gives the answer.
        if (isRealClick(args))
            question->withdraw();
        // The answer comes after the box has been withdrawn, and may be empty when the caller does
        // not care about that button.
        if (answer)
            answer();
        return true;
    };
}

const std::wstring& captionOr(const std::wstring& caption, int usual)
{
    return caption.empty() ? VARQ_UTILS::GETSTRING(usual) : caption;
}

} // namespace

Question::Question(Box* box, std::function<void()> close) : m_box(box), m_close(std::move(close)) {}

bool Question::isOpen() const
{
    // A box that still exists but has been abandoned counts as closed.
    return m_box.get() && !m_box.get()->isAbandoned();
}

void Question::withdraw() const
{
    // `m_close` holds a plain pointer to the box, so it may run only while the box still exists. A
    // second call or an empty Question does nothing.
    if (m_box.get())
        m_close();
}

Question openConfirmBox(const base::Life& owner, eConfirmType type, const std::wstring& text, Answer onYes,
                        ConfirmOptions options)
{
    // Making room tells an earlier box's handler, which may end the owner.
    const base::LifeToken ownerLife = owner.token();
    const auto question = std::make_shared<Question>();
    stConfirmBoxInfo* box = GetMessageManager()->AddConfirmBox(
        type, text, closeAndAnswer(question, std::move(onYes)), closeAndAnswer(question, std::move(options.onNo)),
        options.id, 0, {}, options.yesCaption, options.noCaption);
    // Without a box the caller gets an empty Question, which reports itself as not open.
    if (!box)
        return {};
    box->owner = ownerLife;
    // The assignment fills the Question that both handlers share, and the caller receives a copy
    // of it.
    return *question = {box, [box] { GetMessageManager()->RemoveConfirmBox(box); }};
}

Question openMessageBox(const base::Life& owner, const Request& request, Answer onYes, Answer onNo)
{
    const auto question = std::make_shared<Question>();
    stMessageBoxInfo* box = GetMessageManager()->AddMessageBox(
        request.title, request.text, closeAndAnswer(question, std::move(onYes)),
        closeAndAnswer(question, std::move(onNo)), request.type, request.lifeMs, request.id, request.id2, {},
        captionOr(request.yesCaption, kAcceptString), captionOr(request.noCaption, kRefuseString));
    if (!box)
        return {};
    box->owner = owner.token();
    return *question = {box, [box] { GetMessageManager()->RemoveMessageBox(box); }};
}

} // namespace ui

void Tell(const std::wstring& text)
{
    // This box gets no owner, so it is not tied to the life of whoever calls.
    GetMessageManager()->AddConfirmBox(eConfirmOK, text, CMessageManager::HandleDefaultCancelEvent);
}
