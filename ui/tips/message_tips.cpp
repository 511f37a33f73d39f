/*
 * Shows short messages in two forms: a stack of tips that rise, and a single board that is reused
 * as long as its window exists. Both get their window from createTip and their text, start height
 * and id from InitMessageTip. A new tip makes stackTips lower the rise limits of the older ones,
 * so that they make room. The board's own events drive its two screen effects from begin through
 * fade to end, and one of the two is drawn right after the board.
 */
#include "ui/tips/message_tips.h"

#include "app/frame/application.h"
#include "app/frame/hooks.h"
#include "app/frame/managers.h"
#include "config/texts.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/widgets/tips/message_tip.h"
#include "ui/effects/overlay.h"
#include "ui/framework/hooks.h"
#include "ui/framework/ui_manager.h"
#include "ui/tips/markup.h"
#include "ui/tips/tips.h"

#include <cmath>
#include <ranges>

namespace ui {
namespace {

using app::Manager;
using gui::MessageTip;

constexpr char kWindowType[] = "TaharezLook/MessageTip";
constexpr unsigned kHighestTipId = 1000;
constexpr wchar_t kWhite[] = L"FFFFFFFF", kYellow[] = L"FFFFFF00";

// Heights are fractions of the screen, from its top.
constexpr float kTipStart = 0.48f, kFootOfTips = 0.41f;
constexpr float kBoardStart = 0.19f, kLowBoardEnd = 0.14f, kTallBoardEnd = 0.125f, kTallBoard = 0.08f;
constexpr double kScreenHeightsToBoardEffect = 6.3;

constexpr int kLastBeginnerLevel = 10;
constexpr int kBoardBeginEffect = 10172, kBoardFadeEffect = 10174;

/// Null before the GUI has started, and when the skin has no tips, which is logged.
MessageTip* createTip()
{
    gui::Window* root = GetGameUIManager()->GetRootWindow();
    if (!root)
        return nullptr;
    // The window has to exist before its type can be checked, so one of the wrong type is
    // destroyed again here.
    gui::Window& window = createWindow({kWindowType});
    auto* tip = dynamic_cast<MessageTip*>(&window);
    if (!tip) {
        gui::logError(gui::String("The skin lacks ") + kWindowType + ".");
        destroyWindow(&window);
        return nullptr;
    }
    tip->setAlwaysOnTop(true);
    root->addChild(tip);
    return tip;
}

float relativeHeight(const gui::Window& window)
{
    // A tip 54 pixels high in a parent of 1080 gives 0.05, which can be set against the fractions
    // above.
    return window.getPixelSize().d_height / window.getParentPixelSize().d_height;
}

void centre(gui::Window& tip, float width)
{
    // The offset is rounded to a whole pixel: a width of 301 in a parent of 1280 gives 489.5, so
    // 490.
    tip.setXPosition({0, std::round((tip.getParentPixelSize().d_width - width) / 2)});
}

void placeOverBoard(const ScreenEffect& effect)
{
    const gui::Sizef screen = gui::system().renderer().getDisplaySize();
    // The effect is centred across the screen, and its height is a divisor, not a fraction: 720 /
    // 6.3 gives pixel 114.
    effect->SetLocation(
        {static_cast<int>(screen.d_width / 2), static_cast<int>(screen.d_height / kScreenHeightsToBoardEffect)});
}

} // namespace

void MessageTips::InitMessageTip(MessageTip& tip, const std::wstring& markup, float top)
{
    tip.setText(gui::fromWide(markup));
    tip.setYPosition({top, 0});
    // Tips and board share one counter. It starts at 0, so the first id is 1; after 1000 comes 0,
    // then 1 again.
    m_lastTipId = m_lastTipId < kHighestTipId ? m_lastTipId + 1 : 0;
    tip.setID(m_lastTipId);
}

void MessageTips::AddMessageTip(const std::wstring& text, bool addToChat, bool enabled, bool /*checkSame*/)
{
    // The capture copies the string behind the reference, so the caller's text may be gone by the
    // time the tip is shown.
    GetGameApplication()->onceLeft([=, this] { showTip(text, addToChat, enabled); });
}

void MessageTips::showTip(const std::wstring& text, bool addToChat, bool enabled)
{
    // An empty text gets no window, and the return below also keeps it out of the chat.
    MessageTip* tip = text.empty() ? nullptr : createTip();
    if (!tip)
        return;
    tip->getRichEditbox()->SetHoriAutoCenter(true); // despite its name, vertically
    tip->setEnabled(enabled);
    tip->SetTipsType(gui::TipType::Message);
    // Window and chat get the same mark-up, so a plain text reaches the chat already wrapped and
    // white.
    const std::wstring markup = markupOf(text, kWhite);
    InitMessageTip(*tip, markup, kTipStart);
    centre(*tip, tip->getPixelSize().d_width);
    m_tips.emplace_back(tip);
    stackTips();
    if (addToChat)
        hooks().addToMessageChannel(markup);
}

void MessageTips::AddMessageTipById(int id)
{
    AddMessageTip(VARQ_UTILS::GetTipsMsg(id));
}

void MessageTips::stackTips()
{
    // References to windows that are gone yield null. They must go first, because the loop below
    // dereferences each one.
    std::erase_if(m_tips, [](const WindowRef& tip) { return !tip.get(); });
    float limit = kFootOfTips;
    // Runs from the newest tip up to the oldest. With heights of 0.05 and 0.04, the newest may
    // rise to 0.36 and the one before it to 0.32, so they don't overlap.
    for (const WindowRef& window : m_tips | std::views::reverse) {
        auto& tip = static_cast<MessageTip&>(*window.get());
        limit -= relativeHeight(tip);
        // A limit can only move up the screen, so older tips don't sink back once a newer one has
        // gone.
        tip.riseLimit = std::min(tip.riseLimit, limit);
    }
}

void MessageTips::AddSystemBoard(const std::wstring& text, bool addToChat, bool force)
{
    if (!app::managers()[Manager::scene].isPresent() || (hooks().isLoadingMap() && !force))
        return;
    if (addToChat)
        hooks().addToSystemChannel(text, isRichText(text));
    // This comes after the chat line, so a role up to level 10 still reads the announcement there.
    // Without a role the board is shown.
    if (const auto role = app::hooks().playedRole(); role && role->level <= kLastBeginnerLevel)
        return;

    auto* board = static_cast<MessageTip*>(m_board.get());
    if (board)
        board->InitSysMsgParamter();
    else if (!(board = createBoard()))
        return;
    // While the begin effect runs, a further announcement leaves it alone. Once the fade has taken
    // over, it starts anew.
    if (!m_beginEffect)
        OnSysMesBegin();
    board->SetTipsType(gui::TipType::SystemBoard);
    InitMessageTip(*board, markupOf(text, kYellow), kBoardStart);
    // The board is centred by the width of its text, which is known only after InitMessageTip has
    // set it.
    centre(*board, board->getTextSize().d_width);
    // A board 0.05 high stops at 0.14, while one of 0.1 rises further, to 0.125.
    board->riseLimit = relativeHeight(*board) < kTallBoard ? kLowBoardEnd : kTallBoardEnd;
}

MessageTip* MessageTips::createBoard()
{
    MessageTip* board = createTip();
    if (!board)
        return nullptr;
    m_board = board;
    board->SetTextFont("simhei-10");
    drawAfter(*board, m_life, [this] { DrawSysMsgEffect(); });
    // The handlers return nothing themselves, so the comma supplies the true that the event
    // expects.
    board->subscribeEvent(MessageTip::EventStartFade, [this](const gui::EventArgs&) { return OnSysMesFade(), true; });
    board->subscribeEvent(MessageTip::EventDestructionStarted,
                          [this](const gui::EventArgs&) { return OnSysMesEnd(), true; });
    return board;
}

void MessageTips::OnSysMesBegin()
{
    m_fadeEffect.release();
    if (m_beginEffect.start(VARQ_UTILS::GetEffectPath(kBoardBeginEffect)))
        placeOverBoard(m_beginEffect);
}

void MessageTips::OnSysMesFade()
{
    // Without a begin effect there is nothing to replace, so a repeated fade event doesn't restart
    // the fade effect.
    if (!m_beginEffect)
        return;
    m_beginEffect.release();
    if (m_fadeEffect.start(VARQ_UTILS::GetEffectPath(kBoardFadeEffect), [this] { OnSysMesEnd(); }))
        placeOverBoard(m_fadeEffect);
}

// Reached when the fade effect finishes or the board's window is destroyed, whichever comes first,
// so it releases both effects.
void MessageTips::OnSysMesEnd()
{
    m_fadeEffect.release();
    m_beginEffect.release();
}

void MessageTips::DrawSysMsgEffect() const
{
    const app::ManagerSlot& cutScenes = app::managers()[Manager::sceneMovie];
    // The begin effect has precedence over the fade effect. Without a cut-scene manager nothing is
    // drawn.
    if (app::managers()[Manager::scene].isPresent() && cutScenes.isPresent() && !cutScenes.isActive())
        (m_beginEffect ? m_beginEffect : m_fadeEffect).draw();
}

} // namespace ui
