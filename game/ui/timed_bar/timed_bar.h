#pragma once

#include "ui/effects/window_picture.h"
#include "ui/framework/dialog.h"

#include "base/weak.h"

/// Told when the bar is full.
using CProgressBarEndAction = std::function<void(int parameter)>;
/// Told when it has faded, also after a break. Setting `reading`, or a new start, keeps the bar.
using CProgressBarCloseAction = std::function<void(int parameter, bool& reading)>;

/// The bar that fills while the role works at something, and then has it done and fades. Walking, a battle and a
/// change of map break it. Each start forgets all that the one before was to do.
///
///     CReadTimeProgressBarDlg::GetSingletonDialogAndShowIt()->Start(text, CReadTimeProgressBarDlg::kDigging, 3, key);
class CReadTimeProgressBarDlg : public CSingletonDialog<CReadTimeProgressBarDlg> {
public:
    enum Kind { kNone = 0, kTaskItem = 2, kDigging = 3, kNpcService = 4, kQuestCommit = 5, kQuestBattle = 6 };

    CReadTimeProgressBarDlg() : CSingletonDialog("ReadTimeProgressBarDlg.layout", 0) {}
    void OnCreate() override;
    void OnClose() override;

    /// The target is the key of the item or NPC; `windowId` the quest's id.
    void Start(const std::wstring& caption, int kind, float seconds, int64_t targetId, int windowId = 0);
    /// Takes over the reference `handler`.
    void StartWithLuaCallback(const std::wstring& caption, float seconds, int handler);
    /// The bar ends with `owner`, and then tells nobody. With a parameter above 9, walking doesn't break it.
    void StartWithEndAction(const std::wstring& caption, float seconds, const base::Life& owner,
                            CProgressBarEndAction end, int parameter = 0, CProgressBarCloseAction close = {});

    /// Only a bar of that kind.
    void Break(int kind);
    void BreakImpl();
    /// Until this reading ends.
    void SetMoveNoClose() { m_breaksOnMove = false; }
    void ClearCloseAction() { m_task.close = {}; }
    void SetName(const std::wstring& caption);

    int GetKind() const { return m_task.kind; }
    bool IsReading() const { return m_reading; }

private:
    struct Task {
        int kind = kNone;
        int64_t target = 0;
        int questId = 0;
        std::optional<base::ScriptHandler> script;
        base::LifeToken owner;
        CProgressBarEndAction end;
        CProgressBarCloseAction close;
        int parameter = 0;
    };

    void StartReadTime(const std::wstring& caption, float seconds, Task task);
    void HandleWindowUpdata(const CEGUI::UpdateEventArgs& update);
    void EndReadTime();
    void StartFade();
    void EndFade();
    void showProgress(float progress);
    void releaseTaskItem();
    static void report(const Task& task);

    Child<CEGUI::ProgressBar> m_bar{this, "ReadTimeProgressDlg/ReadTimeBar", gui::Window::EventUpdated,
                                    &CReadTimeProgressBarDlg::HandleWindowUpdata};
    Child<> m_head{this, "ReadTimeProgressDlg/Back/Head"};
    Child<> m_text{this, "ReadTimeProgressDlg/ReadTimeBar/Text"};
    base::Weak<ImageRenderEffect> m_light;

    Task m_task;
    bool m_reading = false;
    bool m_fading = false;
    bool m_breaksOnMove = true;
    float m_duration = 5;
    float m_elapsed = 0; ///< of the reading, or of the fade

    static inline std::optional<CEGUI::UVector2> s_lastPlace;
};
