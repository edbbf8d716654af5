#include "framework/binders/register.h"

namespace Harbix {

void RegisterBinders() {
    RegisterActivationBinders();
    RegisterAnimationBinders();
    RegisterAppearanceBinders();
    RegisterDelayedActivators();
    RegisterEffectBinders();
    RegisterImageBinders();
    RegisterLogicBinders();
    RegisterPercentTweens();
    RegisterTweenBinders();
}

}
