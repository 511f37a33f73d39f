#pragma once

#include "base/weak.h"
#include "engine/effect/ieffect.h"

namespace Lorivane {

/// How to keep an effect that a sprite or the world owns: it turns empty when the effect is gone.
using EffectHandle = base::Weak<IEffect>;

} // namespace Lorivane
