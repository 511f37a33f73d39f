/*
 * Shows one guide at a time with its words beside a window, and locks the screen around it.
 * startModalGuide picks the target and sets m_currentId and the lock, showModalGuide builds the
 * dialog and enters it in m_shown, and runModalGuide follows the window each frame. Finishing and
 * failing both go through takeDownModalGuide, which clears the shared state; finishing then queues
 * the successor, failing the same guide again. Most of the methods here find their guide by
 * m_currentId, so it has to be set before and cleared with the guide.
 */
#include "app/frame/managers.h"
#include "base/log.h"
#include "config/task.h"
#include "config/texts.h"
#include "game/battle/battle.h"
#include "game/battle/live/battle_manager.h"
#include "game/npc/guide/guide_manager.h"
#include "game/npc/services/npc_dialog.h"
#include "game/npc/talk/speech_dialogs.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "ui/effects/overlay.h"
#include "ui/framework/ui_manager.h"
#include "ui/kit/rich_text.h"

namespace {

constexpr int kFirstVisitGuide = 30001, kTraceListGuide = 30018;
/// The centre, then the corners: top left, bottom left, top right, bottom right.
constexpr int kLockEffects[] = {10230, 10301, 10302, 10303, 10304};
constexpr int kPointedBattler = 15;
constexpr float kLongestLock = 10, kLongestFrame = 1;
constexpr float kFadedAlpha = 0.05f;
constexpr float kLinkTopMargin = 6;

// These guides can do without a window: they may start without one, and CheckTargetWindow accepts
// them as they are.
bool pointsAtBattler(int guide)
{
    return guide == 30004 || guide == 30008;
}

bool isUsable(const gui::Window* window)
{
    return window && window->isEffectiveVisible() && window->getEffectiveAlpha() > kFadedAlpha;
}

// A faded click window only hides the dialog for a while; one that is gone or hidden makes the
// guide fail. A null window does not count as fading.
bool isFading(const gui::Window* window)
{
    return window && window->getEffectiveAlpha() < kFadedAlpha;
}

// Left edge and width come from the window, top and height from the link: a link at y 200 with
// height 24 gives an area from 206 to 230.
gui::Rectf firstLinkOf(const gui::Window& window)
{
    const auto* box = dynamic_cast<const gui::RichEditbox*>(&window);
    const gui::RichEditboxComponent* link = box ? box->GetFirstLinkTextCpn() : nullptr;
    const float top = (link ? box->GetCpnScreenPos(link).d_y : 0) + kLinkTopMargin;
    return {{window.getPixelPosition().d_x, top},
            gui::Sizef(window.getPixelSize().d_width, link ? link->getPixelSize().d_height : 0)};
}

/// Null when the layout cannot be shown.
gui::Window* loadGuideDialog(int id, int variant, const std::wstring& text)
{
    // The id is put before the layout's window names: guide 30001 with variant 2 loads
    // guidedlg2.layout and looks for 30001guidedlg2/text.
    const std::string prefix = std::to_string(id), root = "guidedlg" + (variant != 0 ? std::to_string(variant) : "");
    gui::Window* sheet = gui::system().getGUISheet();
    gui::Window* dialog = sheet ? gui::system().loadWindowLayout(root + ".layout", prefix) : nullptr;
    if (!dialog)
        return nullptr;
    sheet->addChild(dialog);
    gui::of(dialog).setTopMost(true);
    if (auto* box = dynamic_cast<gui::RichEditbox*>(gui::findWindow(prefix + root + "/text"))) {
        box->setReadOnly(true);
        box->SetHoriAutoCenter(true);
        box->SetVertAutoCenter(true);
        box->SetForceHideVerscroll(true);
        ui::setRichText(*box, text);
    }
    return dialog;
}

} // namespace

void CNewRoleGuideManager::startModalGuide(const GuideTarget& target)
{
    const Row& row = rowOf(target.id);
    gui::Window* click = findTarget(row, target.clickName);
    gui::Window* highlight = findTarget(row, target.highlightName);
    const bool hasWindows = isUsable(click) && isUsable(highlight);
    gui::Window* sheet = gui::system().getGUISheet();
    // Leaves before any state changes, so the guide stays queued and is tried again once the
    // speech dialog is closed and the windows are usable.
    if (!sheet || CNewSceneNpcSpeakDlg::GetSingleton() || (!hasWindows && !pointsAtBattler(row.id)))
        return;

    // Set before showing: a dialog that fails to load ends in FinishGuide, which must find the
    // lock to release, and showModalGuide reads m_locksScreen to decide whether to draw it.
    m_currentId = row.id;
    m_locksScreen = true;
    m_lockedSeconds = 0;
    if (hasWindows)
        return AddGuideToWindow(row.id, highlight, click, row.text);
    // Without windows the battler's rectangle is both highlight and click area, and the whole
    // sheet awaits the click. The names stay empty, by which takeDownModalGuide knows to reset the
    // sheet.
    const Lorivane::FRECT at = GetBattleManager()->getBattlerRect(kPointedBattler);
    const gui::Rectf battler(at.left, at.top, at.right, at.bottom);
    showModalGuide({.id = row.id, .highlightRect = battler, .clickRect = battler}, *sheet, row.text);
}

void CNewRoleGuideManager::AddGuideToWindow(int id, gui::Window* highlight, gui::Window* click,
                                            const std::wstring& text)
{
    if (!highlight || !click)
        return;
    GuideInf guide{id, {}, highlight, click, gui::toWide(highlight->getName()), gui::toWide(click->getName())};
    // Measured first, since placeDialog works from the highlight's rectangle.
    measure(guide);
    showModalGuide(std::move(guide), *click, text);
    // The guide is in m_shown only if its dialog could be loaded; otherwise the other dialogs are
    // left open.
    if (shown(id) && isInBattle())
        GetGameUIManager()->CloseDialogBeforeBattle();
}

void CNewRoleGuideManager::showModalGuide(GuideInf guide, gui::Window& click, const std::wstring& text)
{
    const int id = guide.id;
    // Counted as shown before the dialog exists, so a guide without words or layout leaves the
    // queue too and is not tried every frame.
    reportShown(id);
    gui::Window* dialog = text.empty() ? nullptr : loadGuideDialog(id, rowOf(id).uiposition, text);
    if (!dialog) {
        base::logVerbose("%d guide error, no content", id);
        // The guide is not in m_shown yet, so FinishGuide will find nothing to take down and would
        // not queue the successor itself.
        queueSuccessorOf(id);
        return FinishGuide();
    }

    guide.dialog = dialog;
    if (gui::Window* highlight = guide.highlight.get())
        gui::of(highlight).setTopMost(true);
    dialog->moveToFront();
    placeDialog(guide);
    m_shown.push_back(std::move(guide));

    for (size_t index = 0; index < m_lockEffects.size(); ++index)
        m_lockEffects[index].start(VARQ_UTILS::GetEffectPath(kLockEffects[index]));
    if (m_locksScreen)
        ui::drawAfter(*dialog, *this, [this] { drawLock(); });
    ui::removeEffects(click);
    awaitClick(click, Ending::modalGuide);
}

void CNewRoleGuideManager::runModalGuide(float seconds)
{
    if (const GuideInf* guide = shown(m_currentId); guide && guide->dialog.get()) {
        if (m_currentId == kTraceListGuide)
            CNpcDialog::OnExit();
        const bool fades = isFading(guide->click.get());
        // Returns at once, because FailGuide erases the entry that guide points to.
        if (!fades && !CheckTargetWindow())
            return FailGuide();
        // Measures the same entry that guide points to, so the dialog is placed by this frame's
        // rectangles.
        UpdateGuideRect();
        placeDialog(*guide);
        guide->dialog.get()->setVisible(!fades);
    }
    // Nobody reads it while the app rests.
    if (m_locksScreen && (m_lockedSeconds += std::min(seconds, kLongestFrame)) > kLongestLock)
        FinishGuide();
}

bool CNewRoleGuideManager::CheckTargetWindow() const
{
    const GuideInf* guide = shown(m_currentId);
    return (guide && isUsable(guide->click.get())) || pointsAtBattler(m_currentId);
}

bool CNewRoleGuideManager::isClickInRect(float x, float y)
{
    // The target may vanish between two frames. The guide then fails on the spot and the touch
    // goes through, so nobody is stuck behind a lock without a way out.
    if (!CheckTargetWindow()) {
        FailGuide();
        return true;
    }
    // While the scene movie is active, touches pass wherever they land.
    return app::managers()[app::Manager::sceneMovie].isActive() || GetClickRect(m_currentId).isPointInRect({x, y});
}

void CNewRoleGuideManager::UpdateGuideRect()
{
    if (const auto guide = std::ranges::find(m_shown, m_currentId, &GuideInf::id); guide != m_shown.end())
        measure(*guide);
}

void CNewRoleGuideManager::measure(GuideInf& guide)
{
    const gui::Window *click = guide.click.get(), *highlight = guide.highlight.get();
    // While either window is hidden or gone, the last known rectangles stay in use.
    if (!click || !highlight || !click->isEffectiveVisible() || !highlight->isEffectiveVisible())
        return;
    // In a rich text box only the first link counts, and it serves as both highlight and click
    // area.
    const bool isLink = dynamic_cast<const gui::RichEditbox*>(click);
    guide.highlightRect = isLink ? firstLinkOf(*highlight) : highlight->getUnclippedOuterRect().get();
    guide.clickRect = isLink ? guide.highlightRect : click->getUnclippedOuterRect().get();
}

void CNewRoleGuideManager::placeDialog(const GuideInf& guide)
{
    gui::Window* dialog = guide.dialog.get();
    const int place = rowOf(guide.id).textposition;
    // Any other place leaves the dialog where its layout put it.
    if (!dialog || place < 1 || place > 6)
        return;
    const gui::Rectf& around = guide.highlightRect;
    const gui::Sizef size = dialog->getPixelSize();
    // Clockwise, from the one above it.
    const float before = around.left() - size.d_width, above = around.top() - size.d_height;
    // With a highlight from (100, 300) to (200, 340) and a dialog of 150 by 80, place 1 puts its
    // corner at (100, 220), place 3 at (200, 340) and place 5 at (-50, 340).
    const gui::Vector2f corners[] = {
        {around.left(), above},           {around.right(), above},   {around.right(), around.bottom()},
        {around.left(), around.bottom()}, {before, around.bottom()}, {before, above}};
    const CEGUI::UVector2 position({0, corners[place - 1].d_x}, {0, corners[place - 1].d_y});
    // This runs every frame, so an unchanged position is not set again.
    if (dialog->getPosition() != position)
        dialog->setPosition(position);
}

void CNewRoleGuideManager::ShowLockEffect()
{
    if (const GuideInf* guide = shown(m_currentId)) {
        placeDialog(*guide);
        const ui::EngineDrawing drawing;
        drawLock();
    }
}

void CNewRoleGuideManager::drawLock()
{
    const GuideInf* guide = shown(m_currentId);
    if (!guide || !CheckTargetWindow())
        return;
    const gui::Rectf &click = guide->clickRect, &around = guide->highlightRect;
    // In the order of kLockEffects: the centre belongs to the click area, the four corners to the
    // highlight.
    const gui::Vector2f places[] = {(click.d_min + click.d_max) * 0.5f,
                                    around.d_min,
                                    {around.left(), around.bottom()},
                                    {around.right(), around.top()},
                                    around.d_max};
    for (size_t index = 0; index < m_lockEffects.size(); ++index) {
        if (ui::ScreenEffect& effect = m_lockEffects[index]) {
            effect->SetLocation({static_cast<int>(places[index].d_x), static_cast<int>(places[index].d_y)});
            effect.draw();
        }
    }
}

std::optional<CNewRoleGuideManager::GuideInf> CNewRoleGuideManager::takeDownModalGuide()
{
    m_locksScreen = false;
    // The current id is reset even when no such guide is shown, so the next modal guide can start
    // in any case.
    const auto found = std::ranges::find(m_shown, std::exchange(m_currentId, 0), &GuideInf::id);
    if (found == m_shown.end())
        return {};
    // A copy, since the entry is erased before its windows are dealt with and the caller still
    // needs its id and names.
    const GuideInf guide = *found;
    m_shown.erase(found);

    for (ui::ScreenEffect& effect : m_lockEffects)
        effect.release();
    ui::destroyWindow(guide.dialog.get());
    if (gui::Window* highlight = guide.highlight.get())
        gui::of(highlight).setTopMost(false);
    // Or a later click on it would end another guide.
    if (gui::Window* click = guide.clickName.empty() ? gui::system().getGUISheet() : guide.click.get())
        gui::of(click).SetGuideState(false);
    return guide;
}

void CNewRoleGuideManager::FinishGuide()
{
    if (const auto guide = takeDownModalGuide()) {
        if (gui::Window* list = guide->id == kTraceListGuide ? gui::findWindow("TaskTracingDialog/main") : nullptr)
            gui::of(list).setTopMost(false);
        queueSuccessorOf(guide->id);
    }
    // Runs even when nothing was taken down, as after a dialog that failed to load.
    UnLockBtn();
}

void CNewRoleGuideManager::FailGuide()
{
    base::logVerbose("failguide %d", m_currentId);
    // Undoes the mark set by reportShown, or the queue would drop the guide as finished. It must
    // come before the take-down, which resets m_currentId to 0.
    SetGuideState(m_currentId, false);
    // The names of the windows in use are queued along, so the next attempt looks for the same
    // ones. The first visit guide is not repeated.
    if (const auto guide = takeDownModalGuide(); guide && guide->id != kFirstVisitGuide)
        AddToWaitingList(guide->id, guide->clickName, guide->highlightName);
}
