#pragma once

#include "app/frame/hooks.h"
#include "engine/effect/ieffect.h"

/// Watches the effect of a finished quest, and has the scene release it when it ends. Make it with `new` and add it
/// to the effect: it deletes itself.
class CUIQuestEffectNotify final : public Lorivane::IEffectNotify {
public:
    void OnEnd(Lorivane::IEffect* effect) override
    {
        effect->RemoveNotify(this);
        app::hooks().releaseFinishedQuestEffect();
        delete this;
    }

    void OnDelete(Lorivane::IEffect*) override { delete this; }

private:
    ~CUIQuestEffectNotify() override = default;
};
