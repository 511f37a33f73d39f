#pragma once

#include "base/life.h"
#include "base/listeners.h"
#include "engine/base/timer.h"

#include <cstdint>

class CDialog;
enum enumSceneObjType : int;

/// Closes the dialogs that belong to something in the scene when the main character has walked away from it.
class CCheckDisTimer : public Lorivane::ITimer {
public:
    static CCheckDisTimer& getInstance();

    /// The check ends with the dialog, or when it has closed the dialog.
    void Schedule(int64_t objectId, enumSceneObjType type, CDialog* dialog, int maxDistance);
    void Cancel(const CDialog* dialog);
    void CancelAll();
    void OnTimer() override;

private:
    struct Check {
        int64_t objectId;
        enumSceneObjType type;
        int maxDistance;
        CDialog* dialog;
        base::LifeToken dialogLife;

        bool operator==(const Check* other) const { return this == other; }
    };

    base::Listeners<Check> m_checks;
};
