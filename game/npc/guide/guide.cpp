/*
 * Free functions through which other features reach the guide manager. Each looks the manager up
 * at the moment of the call and does nothing, or answers false, while there is none. registerGuide
 * ties the manager to the frame: its slot is active while a guide locks the screen, and it gets
 * the ticks, the touches and the server's list of guides shown before.
 */
#include "game/npc/guide/guide.h"

#include "app/frame/managers.h"
#include "game/handling.h"
#include "game/npc/guide/guide_manager.h"
#include "protocol/common.h"

bool isGuideFinish(int guideId)
{
    return GetNewRoleGuideManager() && GetNewRoleGuideManager()->isGuideFinish(guideId);
}

bool hasAutoBattle()
{
    return isGuideFinish(kAutoBattleGuide);
}

void startGuide(int guideId)
{
    if (const auto guides = GetNewRoleGuideManager())
        guides->StartGuide(guideId);
}

void finishGuide()
{
    if (const auto guides = GetNewRoleGuideManager())
        guides->FinishGuide();
}

void markForBeginner(CEGUI::Window& window)
{
    if (const auto guides = GetNewRoleGuideManager())
        guides->AddParticalToWnd(&window);
}

void guideQuest(int questId)
{
    if (const auto guides = GetNewRoleGuideManager())
        guides->GuideTaskID(questId);
}

void guideLevel(int level)
{
    if (const auto guides = GetNewRoleGuideManager())
        guides->GuideLevel(level);
}

void game::registerGuide()
{
    app::ManagerSlot& slot = app::managers().add<CNewRoleGuideManager>(app::Manager::newRoleGuide);
    slot.active = [] { return GetNewRoleGuideManager()->NeedLockScreen(); };
    // Run counts in seconds, so a delta of 250 arrives there as 0.25.
    slot.guiTick = [](int, int delta) { GetNewRoleGuideManager()->Run(delta / 1000.f); };
    // Negated, since isClickInRect answers false for a touch to swallow. Asking can also take the
    // guide down, when its target is gone, and that touch then passes.
    slot.touch = [](const app::Touch& touch) {
        // The finger may have slid off what it pressed, which waits for its release.
        return touch.kind != app::Touch::Kind::release &&
               !GetNewRoleGuideManager()->isClickInRect(touch.at.x, touch.at.y);
    };

    onMessages([](CNewRoleGuideManager& guides, const kestal::gsp::SShowedBeginnerTips& m) {
        guides.TakeShownGuides(m.guideids);
    });
}
