/*
 * Offers one suggestion: OnCreate picks it, keeps its action in m_follow and puts its caption on
 * the button, and HandleOKClick runs the action before closing. The choice is made among the
 * reminders lit at that moment, with kActivities as the fallback.
 */
#include "game/ui/reminders/death_note.h"

#include "app/session/send.h"
#include "game/ui/reminders/warnings.h"
#include "game/ui/reminders/workshop.h"
#include "gui/text/strings.h"
#include "protocol/task.h"
#include "ui/tips/tips.h"

namespace {

struct Suggestion {
    int reminder;
    int weight;
    int caption;
    void (*follow)();
};

// It stands outside the table that is drawn from, so its reminder and weight are never read.
constexpr Suggestion kActivities{0, 0, 2941,
                                 [] { Send(kestal::gsp::task::activelist::CRefreshActivityListFinishTimes()); }};
constexpr Suggestion kSuggestions[] = {
    {eLearnSkillWarning, 50, 2942, [] { GetWarningManager()->Click(eLearnSkillWarning); }},
    {eWorkshopQhWarning, 25, 2943, [] { CWorkshopManager::Show(CWorkshopManager::PAGE_QIANGHUA); }},
    {eWorkshopCxWarning, 25, 2944, [] { CWorkshopManager::Show(CWorkshopManager::PAGE_CHONGXING); }},
};

const Suggestion& drawSuggestion()
{
    std::map<int, const Suggestion*> byRunningTotal;
    int total = 0;
    for (const Suggestion& suggestion : kSuggestions)
        if (GetWarningManager()->IsLit(suggestion.reminder))
            byRunningTotal[total += suggestion.weight] = &suggestion;
    // The total stays 0 when no reminder is lit; testing that first avoids a remainder by zero and
    // a search in an empty map.
    return total == 0 ? kActivities : *byRunningTotal.lower_bound(static_cast<int>(lrand48() % total))->second;
}

} // namespace

void CDeathNoteDlg::OnCreate()
{
    const Suggestion& choice = drawSuggestion();
    m_follow = choice.follow;
    m_ok->setText(gui::fromWide(StringText(choice.caption)));
}

void CDeathNoteDlg::HandleOKClick()
{
    if (m_follow)
        m_follow();
    OnClose();
}
