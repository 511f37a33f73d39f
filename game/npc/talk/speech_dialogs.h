#pragma once

#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/special/moving_texts.h"
#include "ui/framework/dialog.h"

// For both speeches, head icon 0 means that the player speaks, under the player's own name.

/// A line of a quest's conversation, over the whole screen. The player stands still meanwhile, and sees no other
/// players; a touch anywhere goes to `CNpcTipsDialog`.
class CNewSceneNpcSpeakDlg : public CSingletonDialog<CNewSceneNpcSpeakDlg> {
public:
    CNewSceneNpcSpeakDlg() : CSingletonDialog("npcsceneaniback.layout", 0) {}
    void OnCreate() override;
    void DestroyDialog() override;

    void SetTalkContent(int headIcon, const std::wstring& name, const std::wstring& text);

private:
    void HandleMouseClicked();

    Child<> m_top{this, "npcsceneaniback/TopPanel"};
    Child<> m_bottom{this, "npcsceneaniback/BottomPanel"};
    Child<> m_head{this, "npcsceneaniback/BottomPanel/head"};
    Child<> m_name{this, "npcsceneaniback/BottomPanel/name"};
    Child<gui::RichEditbox> m_content{this, "npcsceneaniback/BottomPanel/content"};
};

/// A line of a cut-scene, which appears letter by letter.
class CMovieNpcSpeakDlg : public CSingletonDialog<CMovieNpcSpeakDlg> {
public:
    CMovieNpcSpeakDlg() : CSingletonDialog("SceneMovieNpcSpeak.layout", OVER_CUT_SCENE) {}

    void SetTalkContent(int headIcon, const std::wstring& name, const std::wstring& text);
    bool isCurTextEnd() const;
    /// The whole line has stood long enough to be read.
    bool isTextWaitEnd() const;
    void ShowAllText();

private:
    Child<> m_head{this, "SceneMovieNpcSpeak/Head"};
    Child<> m_name{this, "SceneMovieNpcSpeak/Name"};
    Child<gui::AnimateText> m_content{this, "SceneMovieNpcSpeak/Content"};
};

/// Asks whether to leave a cut-scene.
class CExitMovieConfirmDlg : public CSingletonDialog<CExitMovieConfirmDlg> {
public:
    CExitMovieConfirmDlg() : CSingletonDialog("SceneMovieExitConfirmDlg.layout", OVER_CUT_SCENE) {}
    void OnCreate() override;

private:
    void HandleOkBtnClick();

    Button m_ok{this, "ScenMovieExitConfirm/Ok", &CExitMovieConfirmDlg::HandleOkBtnClick};
    Button m_cancel{this, "ScenMovieExitConfirm/Canel", &CExitMovieConfirmDlg::OnClose};
};
