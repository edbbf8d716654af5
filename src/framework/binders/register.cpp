#include "framework/binders/register.h"

#include "engine/parts.h"
#include "framework/binders/color_multiplier.h"

namespace Harbix {

void RegisterBinders() {
    Parts::Register<ColorMultiplier>("ColorMultiplier");
    RegisterDelayedActivators();
    RegisterPercentTweens();
    RegisterTweenBinders();
}

}
