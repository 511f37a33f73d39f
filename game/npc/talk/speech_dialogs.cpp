/*
 * Shows spoken lines in the scene and in movies, and handles the confirmed wish to break a movie
 * off. The scene window is modal and passes its clicks to CNpcTipsDialog, which decides what comes
 * next. Its OnCreate puts the scene into the speaking state and DestroyDialog takes it out again,
 * so the two must stay paired.
 */
#include "game/npc/talk/speech_dialogs.h"

#include "game/npc/talk/npc_tips_dialog.h"
#include "game/npc/talk/speaker.h"
#include "game/scene/game_scene.h"
#include "game/scene/movie/movie_manager.h"
#include "game/scene/scene.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "ui/effects/ui_effects.h"
#include "ui/kit/rich_text.h"

namespace {

constexpr int kTouchToGoOnEffect = 10366;
constexpr float kReadingSeconds = 5;

} // namespace

void CNewSceneNpcSpeakDlg::OnCreate()
{
    // The parts let the mouse through, so that a click on the text or the portrait reaches the
    // window itself, where the handler is subscribed.
    for (gui::Window* part : std::initializer_list<gui::Window*>{&*m_top, &*m_bottom, &*m_head, &*m_name, &*m_content})
        part->setMousePassThroughEnabled(true);
    gui::WindowExtras& window = gui::of(GetWindow());
    window.d_drawModalEffect = false;
    window.setModal(true);
    GetWindow()->setWantsMultiClickEvents(false); // many tap through it quickly
    subscribe(*GetWindow(), gui::Window::EventMouseClick, &CNewSceneNpcSpeakDlg::HandleMouseClicked);
    ui::playEffect(*m_top, kTouchToGoOnEffect, {.loops = true});

    stopMainCharacter();
    GetScene()->OnEnterSceneNpcSpeakState();
}

void CNewSceneNpcSpeakDlg::DestroyDialog()
{
    // The scene may be gone by the time the dialog is destroyed, so it is tested here.
    if (const auto scene = GetScene())
        scene->OnExitSceneNpcSpeakState();
    CSingletonDialog::DestroyDialog();
}

void CNewSceneNpcSpeakDlg::SetTalkContent(int headIcon, const std::wstring& name, const std::wstring& text)
{
    Speaker::orPlayer(headIcon, name).showIn(*m_name, *m_head);
    ui::setRichText(*m_content, text);
}

void CNewSceneNpcSpeakDlg::HandleMouseClicked()
{
    // The quest dialog may close this window while it handles the touch, so nothing of this object
    // is used afterwards. If there is no such dialog, the click closes the window.
    if (CNpcTipsDialog* talk = CNpcTipsDialog::GetSingleton())
        talk->HandleClickedServiceIMP();
    else
        OnClose();
}

void CMovieNpcSpeakDlg::SetTalkContent(int headIcon, const std::wstring& name, const std::wstring& text)
{
    Speaker::orPlayer(headIcon, name).showIn(*m_name, *m_head);
    m_content->setText(gui::fromWide(text));
    m_content->Reset();
}

bool CMovieNpcSpeakDlg::isCurTextEnd() const
{
    return m_content->isTextEnd();
}

bool CMovieNpcSpeakDlg::isTextWaitEnd() const
{
    // A finished line still waits for its reader: at 4.9 seconds this is false, from 5 on it is
    // true.
    return isCurTextEnd() && m_content->GetTextEndTime() >= kReadingSeconds;
}

void CMovieNpcSpeakDlg::ShowAllText()
{
    m_content->ShowAllText();
}

void CExitMovieConfirmDlg::OnCreate()
{
    GetWindow()->setAlwaysOnTop(true);
    gui::of(GetWindow()).setModalAfterShow(true); // hidden, it must let go of the screen
    gui::of(GetWindow()).setModal(true);
}

void CExitMovieConfirmDlg::HandleOkBtnClick()
{
    // The window is hidden if there is no movie manager or OnBreakMoive returns false; when it
    // returns true, nothing more is done here.
    if (!GetSceneMovieManager() || !GetSceneMovieManager()->OnBreakMoive())
        SetVisible(false);
}
