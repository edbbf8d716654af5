#include "framework/binders/register.h"

namespace Harbix {

void RegisterBinders() {
    RegisterAccordions();
    RegisterActivationBinders();
    RegisterAnimationBinders();
    RegisterAppearanceBinders();
    RegisterAutoScroll();
    RegisterCarousels();
    RegisterControlBinders();
    RegisterDelayedActivators();
    RegisterEffectBinders();
    RegisterEnhancedScrollers();
    RegisterGameButtons();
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
    RegisterReelRackup();
    RegisterRevealBinder();
    RegisterRoundedCorners();
    RegisterScrollBinders();
    RegisterSizeFollowers();
    RegisterSnappingScrollers();
    RegisterSticky();
    RegisterTextBinders();
    RegisterTextStyleBinders();
    RegisterTouchBinders();
    RegisterTweenBinders();
}

}
