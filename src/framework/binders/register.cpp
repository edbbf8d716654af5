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
    RegisterGraphicEffects();
    RegisterImageBinders();
    RegisterLayouts();
    RegisterListBinders();
    RegisterLogicBinders();
    RegisterNumberFormats();
    RegisterPageList();
    RegisterPercentTweens();
    RegisterPlacements();
    RegisterPrefabLoaders();
    RegisterProgressBinders();
    RegisterRackUpBinders();
    RegisterReelRackup();
    RegisterRevealBinder();
    RegisterRoundedCorners();
    RegisterRowBinders();
    RegisterScrollBinders();
    RegisterSizeFollowers();
    RegisterSlicedImage();
    RegisterSnappingScrollers();
    RegisterSticky();
    RegisterTextBinders();
    RegisterTextStyleBinders();
    RegisterTouchBinders();
    RegisterTrails();
    RegisterTweenBinders();
}

}
