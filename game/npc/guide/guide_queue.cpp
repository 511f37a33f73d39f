/*
 * Decides when a guide may start and remembers which are finished. Ids enter m_waiting by level,
 * by quest, by direct request or as successors of ended guides; Run tries the head once a frame,
 * and tryToStart hands it to the modal or the particle side by its row. A guide leaves the queue
 * through reportShown once it is displayed, or when it proves finished or has no row. Nothing is
 * displayed before TakeShownGuides has delivered the server's list.
 */
#include "app/script/calls.h"
#include "app/session/send.h"
#include "config/rules/quests.h"
#include "config/task.h"
#include "game/battle/battle.h"
#include "game/npc/guide/guide.h"
#include "game/npc/guide/guide_manager.h"
#include "game/role/role.h"
#include "protocol/common.h"

#include <algorithm>

namespace {

/// The values of a row's `screen`.
enum GuideKind { kParticleGuide, kModalGuide };

} // namespace

CNewRoleGuideManager::~CNewRoleGuideManager()
{
    // The dialogs were created for the guides and go with them; the highlighted and clicked
    // windows belong to others and stay.
    for (const GuideInf& guide : m_shown)
        ui::destroyWindow(guide.dialog.get());
    for (const Particle& particle : m_particles)
        ui::removeEffect(particle.effect.get());
}

const CNewRoleGuideManager::Row& CNewRoleGuideManager::rowOf(int id)
{
    return kestal::gsp::task::GetCArrowEffectTableInstance().getRecorder(id);
}

void CNewRoleGuideManager::Run(float seconds)
{
    // Entries whose effect has ended elsewhere are dropped first, so the lookups that follow meet
    // only living effects.
    std::erase_if(m_particles, [](const Particle& particle) { return !particle.effect; });
    for (Particle& particle : m_particles)
        particle.seconds += seconds;
    // Only the head is tried, so a guide that cannot start yet holds back those behind it. The
    // copied pointer keeps the target alive when reportShown removes its entry during the call.
    if (!m_waiting.empty())
        tryToStart(*std::shared_ptr(m_waiting.front()));
    runModalGuide(seconds);
}

void CNewRoleGuideManager::StartGuide(int id, const std::wstring& clickName, const std::wstring& highlightName)
{
    // Queued before the attempt, so that a guide that cannot start now is tried again by Run; a
    // successful start takes it out again.
    AddToWaitingList(id, clickName, highlightName);
    tryToStart({id, clickName, highlightName});
}

void CNewRoleGuideManager::tryToStart(const GuideTarget& target)
{
    const Row& row = rowOf(target.id);
    if (isGuideFinish(target.id) || row.id == XMLCONFIG::kNoId)
        return RemoveFromWaitingList(target.id);
    // A second modal guide waits until the current one has ended, while a particle guide may start
    // beside it.
    if (!m_knowsShownGuides || (row.screen == kModalGuide && m_currentId != 0))
        return;
    // Set before the call, so that the script can ask which guide is meant. Its answer 0 holds the
    // guide back but leaves it queued.
    m_preGuideId = target.id;
    if (CallScriptFunction("LuaNewRoleGuide.PreGuide") == 0)
        return;
    if (row.screen == kModalGuide)
        startModalGuide(target);
    else if (row.screen == kParticleGuide)
        startParticleGuide(target);
}

void CNewRoleGuideManager::AddToWaitingList(int id, const std::wstring& clickName, const std::wstring& highlightName)
{
    // An id is queued once; a repeated request is ignored, even with other window names.
    if (std::ranges::count(m_waiting, id, &GuideTarget::id) > 0)
        return;
    m_waiting.push_back(std::make_shared<GuideTarget>(id, clickName, highlightName));
}

void CNewRoleGuideManager::RemoveFromWaitingList(int id)
{
    m_waiting.remove_if([id](const auto& target) { return target->id == id; });
}

void CNewRoleGuideManager::GuideLevel(int level)
{
    for (const int id : rules::guidesOfLevel(level))
        AddToWaitingList(id);
}

void CNewRoleGuideManager::GuideTaskID(int quest)
{
    for (const int id : rules::guidesOfQuest(quest))
        AddToWaitingList(id);
}

void CNewRoleGuideManager::queueSuccessorOf(int id)
{
    // A step of 0 ends the chain.
    if (const int next = rowOf(id).step; next != 0)
        AddToWaitingList(next);
}

bool CNewRoleGuideManager::isGuideFinish(int id)
{
    // The role must be past the row's level: a guide of level 20 is still open at 20 and is
    // reported as shown at 21.
    if (!m_finished.contains(id) && rowOf(id).level < mainRoleLevel())
        reportShown(id);
    return m_finished.contains(id);
}

void CNewRoleGuideManager::SetGuideState(int id, bool finished)
{
    if (finished)
        m_finished.insert(id);
    else
        m_finished.erase(id);
}

void CNewRoleGuideManager::SendGuideFinish(int id)
{
    SetGuideState(id, true);
    sendWith(&kestal::gsp::CBeginnerTipShowed::guideid, id);
}

void CNewRoleGuideManager::reportShown(int id)
{
    SendGuideFinish(id);
    RemoveFromWaitingList(id);
}

void CNewRoleGuideManager::TakeShownGuides(const std::set<int>& ids)
{
    // Merged, not replaced, so guides finished before the list came stay finished.
    m_finished.insert(ids.begin(), ids.end());
    m_knowsShownGuides = true;
    UnLockBtn();
}

void CNewRoleGuideManager::UnLockBtn()
{
    // The question itself may report the guide as shown, if the role has outgrown it.
    if (hasAutoBattle() && !isInBattle())
        CallScriptFunction("BattleAutoDlg.getInstanceAndShow");
    CallScriptFunction("ShowHide.NewRoleGuide");
}

const CNewRoleGuideManager::GuideInf* CNewRoleGuideManager::shown(int id) const
{
    const auto found = std::ranges::find(m_shown, id, &GuideInf::id);
    return found != m_shown.end() ? &*found : nullptr;
}

gui::Window* CNewRoleGuideManager::GetGuideDialog(int id) const
{
    return shown(id) ? shown(id)->dialog.get() : nullptr;
}

int CNewRoleGuideManager::GetGuideIDByHighLightWnd(const std::wstring& name) const
{
    const auto found = std::ranges::find(m_shown, name, &GuideInf::highlightName);
    return found != m_shown.end() ? found->id : -1;
}

gui::Rectf CNewRoleGuideManager::GetClickRect(int id) const
{
    return shown(id) ? shown(id)->clickRect : gui::Rectf(0, 0, 0, 0);
}
