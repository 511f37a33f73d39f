#pragma once

#include "base/singleton.h"
#include "ui/boxes/confirm_boxes.h"
#include "ui/boxes/message_boxes.h"

/// All questions to the player. Native code asks them through ui/boxes/ask.h. GL thread only.
class CMessageManager : public CSingleton<CMessageManager>, public ui::MessageBoxes, public ui::ConfirmBoxes {
public:
    /// Tells the cancel handlers of the boxes that are left.
    ~CMessageManager() override;

    /// Makes room for the next screen's questions. Those asked so far end with the answer, and find their manager then.
    static std::shared_ptr<void> SetAside();

    void Run(int now, int delta) { MessageBoxRun(now, delta); }

    void OnBattleBegin();
    void OnBattleEnd();
    void OnMapChange();
    void OnAbsentTeamAndBeTeamLeader();
};

/// Never null: leaving the world ends the manager, and the next question makes a new one.
inline CMessageManager* GetMessageManager()
{
    return CMessageManager::NewInstance();
}
