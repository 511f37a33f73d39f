#pragma once

#include "base/singleton.h"
#include "ui/effects/screen_effect.h"
#include "ui/effects/ui_effects.h"
#include "ui/framework/windows.h"

#include <array>
#include <list>
#include <set>

namespace kestal::gsp::task {
struct CArrowEffect;
}

inline constexpr int kAutoBattleGuide = 30023;

/// Points a new player at one thing at a time; a guide is a row of CArrowEffect. A modal guide puts its words beside a
/// window and swallows all touches elsewhere, until that window is used or gone, or ten seconds have passed. A particle
/// guide only circles its window. Guides wait in a queue until the server has told which were shown before, and until
/// their windows are there. An empty window name leaves the choice to the row. GL thread only.
class CNewRoleGuideManager : public CSingleton<CNewRoleGuideManager> {
public:
    ~CNewRoleGuideManager() override;

    // The queue: guide_queue.cpp.
    void Run(float seconds);
    void StartGuide(int id, const std::wstring& clickName = {}, const std::wstring& highlightName = {});
    void AddToWaitingList(int id, const std::wstring& clickName = {}, const std::wstring& highlightName = {});
    void RemoveFromWaitingList(int id);
    void GuideLevel(int level);
    void GuideTaskID(int quest);
    /// A guide counts as finished once it was shown. One that the role has outgrown is reported to the server here.
    bool isGuideFinish(int id);
    void SetGuideState(int id, bool finished);
    void SendGuideFinish(int id);
    void TakeShownGuides(const std::set<int>& ids);
    /// Lets the scripts show the buttons that waited for a guide.
    void UnLockBtn();
    int getPreGuideID() const { return m_preGuideId; }
    void setPreGuideID(int id) { m_preGuideId = id; }

    // Null when there is none.
    static gui::Window* GetGuideClickWnd(int id, const std::wstring& name = {});
    static gui::Window* GetGuideHighLightWnd(int id, const std::wstring& name = {});

    // Modal guides: modal_guides.cpp.
    void AddGuideToWindow(int id, gui::Window* highlight, gui::Window* click, const std::wstring& text);
    void FinishGuide();
    /// Queues it again.
    void FailGuide();
    /// False for a touch that is to be swallowed.
    bool isClickInRect(float x, float y);
    bool CheckTargetWindow() const;
    void UpdateGuideRect();
    void ShowLockEffect();
    bool NeedLockScreen() const { return m_locksScreen; }
    void setLockScreen(bool on) { m_locksScreen = on; }
    int getCurGuideId() const { return m_currentId; }
    void setCurGuideId(int id) { m_currentId = id; }

    // About the guides that are shown.
    gui::Window* GetGuideDialog(int id) const;
    /// -1 when there is none.
    int GetGuideIDByHighLightWnd(const std::wstring& name) const;
    gui::Rectf GetClickRect(int id) const;

    // Particles: guide_particles.cpp. Any window may be null.
    void FinishGuide(gui::Window* window);
    /// In place of the window's other effects; a click on it finishes its guide.
    void AddParticalEffect(gui::Window* window);
    /// Marks a window without any guide, until it is clicked or, with `keepsOnClick`, for good.
    Lorivane::IEffect* AddParticalToWnd(gui::Window* window, bool keepsOnClick = false);
    Lorivane::IEffect* GetGuidePaticleEffectByWnd(const gui::Window* window) const;
    void UpdateGuidePaticleEffect(Lorivane::IEffect* effect, const gui::Window* window) const;

private:
    using Row = kestal::gsp::task::CArrowEffect;

    /// The names are those to look for; empty for the cell of the row's item.
    struct GuideTarget {
        GuideTarget(int id, const std::wstring& clickName, const std::wstring& highlightName);

        int id;
        gui::String clickName;
        gui::String highlightName;
    };

    struct GuideInf {
        int id = 0;
        ui::WindowRef dialog;
        ui::WindowRef highlight;
        ui::WindowRef click;
        std::wstring highlightName;
        std::wstring clickName;
        gui::Rectf highlightRect{0, 0, 0, 0};
        gui::Rectf clickRect{0, 0, 0, 0};
    };

    struct Particle {
        ui::EffectRef effect;
        float seconds = 0;
    };

    /// What the next click on a window ends.
    enum class Ending : char { modalGuide = 'm', particleGuide = 'g', particle = 'p' };

    static const Row& rowOf(int id);
    static gui::Window* findTarget(const Row& row, const gui::String& name);
    static void awaitClick(gui::Window& window, Ending ending);
    static bool HandleGuideEnd(const gui::EventArgs& args);

    void tryToStart(const GuideTarget& target);
    void reportShown(int id);
    void queueSuccessorOf(int id);
    const GuideInf* shown(int id) const;

    void startModalGuide(const GuideTarget& target);
    void showModalGuide(GuideInf guide, gui::Window& click, const std::wstring& text);
    void runModalGuide(float seconds);
    std::optional<GuideInf> takeDownModalGuide();
    void drawLock();
    static void measure(GuideInf& guide);
    static void placeDialog(const GuideInf& guide);

    void startParticleGuide(const GuideTarget& target);
    Lorivane::IEffect* addParticle(gui::Window& window);

    std::set<int> m_finished;
    bool m_knowsShownGuides = false;
    /// Shared, since scripts may change the queue while its head is being started.
    std::list<std::shared_ptr<const GuideTarget>> m_waiting;
    std::list<GuideInf> m_shown;
    std::vector<Particle> m_particles;
    int m_preGuideId = 0;

    int m_currentId = 0;
    bool m_locksScreen = false;
    float m_lockedSeconds = 0;
    std::array<ui::ScreenEffect, 5> m_lockEffects;
};

/// Null outside the world.
inline base::Maybe<CNewRoleGuideManager> GetNewRoleGuideManager()
{
    return CNewRoleGuideManager::GetInstance();
}
