/*
 * Runs a strip of tabs whose pages are separate dialogs. Choosing a tab, by Show or by a click,
 * creates its page if needed, wires the page window's events to the strip, then hides the other
 * pages. Each of those events makes the strip ask getNeedShow again, so it follows its pages.
 * Closing the strip closes the wired pages, while a page that is asked to close first offers that
 * to its panel through CloseLabel.
 */
#include "ui/framework/tabs.h"

#include "app/script/calls.h"
#include "base/log.h"
#include "config/texts.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"

using gui::Window;

namespace {

constexpr float kNearlyOpaque = 0.95f;
/// The caption of the one tab whose page belongs to the scripts.
constexpr int kTreasureHouseCaption = 3243;

CBroadcastEvent& closingAllStrips()
{
    static CBroadcastEvent event;
    return event;
}

} // namespace

CLabelDlg::CLabelDlg() : CDialog("lable.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE) {}

void CLabelDlg::OnCreate()
{
    GetWindow()->setAlwaysOnTop(true);
    gui::of(GetWindow()).setAllowModalState(true);
    for (const Child<>& button : m_buttons)
        button->hide();
    m_tabCount = 0;
    listen(closingAllStrips(), &CLabelDlg::OnClose);
}

void CLabelDlg::CloseAllLabel()
{
    closingAllStrips().Bingo();
}

void CLabelDlg::OnClose()
{
    const auto held = hold();
    for (int index = 0; index < m_tabCount; ++index) {
        CDialog* page = wiredPage(index);
        // Dropped before the page closes, so events during the closing no longer count it as a
        // visible page.
        m_wired[index] = nullptr;
        // The qualified call skips CDialogWithLabel::OnClose, which would hand the closing back to
        // the panel.
        if (page)
            page->CDialog::OnClose();
    }
    CDialog::OnClose();
}

bool CLabelDlg::AddLabel(const gui::String& caption)
{
    if (m_tabCount == kMostTabs)
        return false;
    const Child<>& button = m_buttons[m_tabCount++];
    button->setText(caption);
    button->show();
    return true;
}

bool CLabelDlg::Show(int index)
{
    if (index < 0 || index >= m_tabCount)
        return false;
    const auto held = hold();
    if (CDialog* page = GetDialogInstance(index, true))
        showPage(index, *page);
    hidePagesBut(index);
    HandleDlgStateChange();
    // Has the last word: the call above hides the strip when no page counts as visible, as for a
    // tab without a page of its own.
    SetVisible(true);
    return true;
}

void CLabelDlg::HandleLabelClick(int clicked)
{
    const auto held = hold();
    // The tab is known by its caption, not by its index, so the button's text must stay equal to
    // this entry.
    const bool isOfScripts = gui::toWide(m_buttons[clicked]->getText()) == VARQ_UTILS::GETSTRING(kTreasureHouseCaption);
    if (!isOfScripts) {
        CallScriptFunction("CangBaoGeDlg.hide");
        if (CDialog* page = GetDialogInstance(clicked, true))
            showPage(clicked, *page);
    }
    hidePagesBut(clicked);
    if (isOfScripts) {
        CallScriptFunction("CangBaoGeDlg.getInstanceAndShow");
        // None of the strip's own pages is left showing, so hiding them may have hidden the strip
        // as well.
        SetVisible(true);
    }
}

// After the chosen page is shown, or the strip would see none and hide.
void CLabelDlg::hidePagesBut(int chosen)
{
    for (int index = 0; index < m_tabCount; ++index) {
        const CDialog* page = index == chosen ? nullptr : GetDialogInstance(index, false);
        if (page && page->GetWindow())
            page->GetWindow()->hide();
    }
}

void CLabelDlg::showPage(int index, CDialog& page)
{
    Window* window = page.GetWindow();
    if (!window)
        return;
    // Already subscribed, so it is only brought back. A page created anew has another window and
    // takes the path below.
    if (m_wired[index].get() == window) {
        window->show();
        window->setAlpha(1);
        return window->moveToFront(); // another panel may lie over it
    }
    m_wired[index] = window;
    subscribe(*window, Window::EventAlphaChanged, &CLabelDlg::HandleDlgStateChange);
    subscribe(*window, Window::EventInheritsAlphaChanged, &CLabelDlg::HandleDlgStateChange);
    if (followsVisibilityOf(page)) {
        subscribe(*window, Window::EventHidden, &CLabelDlg::HandleDlgStateChange);
        subscribe(*window, Window::EventShown, &CLabelDlg::HandleDlgStateChange);
    }
    page.SetVisible(true);
    // A new page is visible from the start, so no event tells of it.
    HandleDlgStateChange();
}

CDialog* CLabelDlg::wiredPage(int index)
{
    // A page that exists but was not wired by this strip counts as none, so closing the strip
    // leaves it open.
    return m_wired[index].get() ? GetDialogInstance(index, false) : nullptr;
}

bool CLabelDlg::getNeedShow()
{
    for (int index = 0; index < m_tabCount; ++index) {
        const Window* page = m_wired[index].get();
        if (!page)
            continue;
        base::logVerbose("%d lable window has been created", index);
        base::logVerbose("window %s alpha is %f", page->getName().c_str(), page->getEffectiveAlpha());
        // A page fading at 0.9 counts as hidden, and so does one whose parent is hidden.
        if (page->isEffectiveVisible() && page->getEffectiveAlpha() > kNearlyOpaque) {
            base::logVerbose("window %s setlabel visible", page->getName().c_str());
            return true;
        }
    }
    return false;
}

void CLabelDlg::HandleDlgStateChange()
{
    if (Window* window = GetWindow())
        window->setVisible(getNeedShow());
}

void CDialogWithLabel::OnClose()
{
    const auto held = hold();
    if (!CloseLabel())
        CDialog::OnClose();
}

void CDialogWithLabel::SetVisible(bool visible)
{
    const auto held = hold();
    CDialog::SetVisible(visible);
    // Undoes an earlier fade, which would otherwise keep the strip hidden beside a visible page.
    if (visible && GetWindow())
        GetWindow()->setAlpha(1);
}
