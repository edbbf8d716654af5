#include "framework/binders/register.h"

namespace Harbix {

void RegisterBinders() {
    RegisterActivationBinders();
    RegisterAnimationBinders();
    RegisterAppearanceBinders();
    RegisterControlBinders();
    RegisterDelayedActivators();
    RegisterEffectBinders();
    RegisterGeometryBinders();
    RegisterGradients();
    RegisterImageBinders();
    RegisterLayouts();
    RegisterListBinders();
    RegisterLogicBinders();
    RegisterPageList();
    RegisterPercentTweens();
    RegisterPlacements();
    RegisterPrefabLoaders();
    RegisterProgressBinders();
    RegisterRackUpBinders();
    RegisterRoundedCorners();
    RegisterSizeFollowers();
    RegisterTextBinders();
    RegisterTextStyleBinders();
    RegisterTouchBinders();
    RegisterTweenBinders();
}

}
