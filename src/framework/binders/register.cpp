#include "framework/binders/register.h"

namespace Harbix {

void RegisterBinders() {
    RegisterActivationBinders();
    RegisterAnimationBinders();
    RegisterAppearanceBinders();
    RegisterDelayedActivators();
    RegisterEffectBinders();
    RegisterGradients();
    RegisterImageBinders();
    RegisterLogicBinders();
    RegisterPercentTweens();
    RegisterProgressBinders();
    RegisterRackUpBinders();
    RegisterRoundedCorners();
    RegisterTextBinders();
    RegisterTextStyleBinders();
    RegisterTweenBinders();
}

}
