/*
 * Opens the race dialog from its entrance button, and shows a waiting panel whose seconds are
 * worked out from the clock at each timer call.
 */
#include "game/activities/race/race_panels.h"

#include "app/session/message_tasks.h"
#include "engine/base/milliseconds.h"
#include "engine/core/engine.h"
#include "game/activities/race/race_dialog.h"
#include "game/role/data/main_character_data.h"
#include "game/role/role.h"
#include "game/ui/icons/icon_manager.h"

void CPvpentrance::HandleEnterBtnClick()
{
    CPvpservice::GetSingletonDialogAndShowIt();
}

void CPvpmember::OnCreate()
{
    // Waiting counts from the arrival of the message, if one is being handled, otherwise from now.
    m_since = ZVOR::arrivalOfMessage().value_or(Lorivane::GetMilliSeconds());
    GetWindow()->setAlwaysOnTop(true);
    m_portrait->setProperty("Image", GetIconManager()->GetLittleHeadPathByShape(mainRole().shape));
    // Fills in the text at once; the timer would first do so a second later.
    OnTimer();
    Lorivane::GetEngine()->ScheduleTimer(this, 1000);
}

void CPvpmember::OnTimer()
{
    // Not the timer's calls, which come late or not at all while the app rests.
    const int waited = Lorivane::elapsedBetween(m_since, Lorivane::GetMilliSeconds()) / 1000;
    // Counts from 1: after 2500 ms it shows 3.
    ui::setText(*m_time, std::to_string(waited + 1));
}
