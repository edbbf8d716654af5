#include "framework/binders/register.h"

namespace Harbix {

void RegisterBinders() {
    RegisterActivationBinders();
    RegisterAnimationBinders();
    RegisterAppearanceBinders();
    RegisterAutoScroll();
    RegisterCarousels();
    RegisterControlBinders();
    RegisterEffectBinders();
    RegisterEnhancedScrollers();
    RegisterGameButtons();
    RegisterGeometryBinders();
    RegisterGradients();
    RegisterGraphicEffects();
    RegisterImageBinders();
    RegisterLayouts();
    RegisterListBinders();
    RegisterPageLayouts();
    RegisterPageList();
    RegisterPrefabLoaders();
    RegisterProgressBinders();
    RegisterRackUpBinders();
    RegisterReelRackup();
    RegisterRevealBinder();
    RegisterRoundedCorners();
    RegisterScrollBinders();
    RegisterSlicedImage();
    RegisterSnappingScrollers();
    RegisterSticky();
    RegisterTextBinders();
    RegisterTouchBinders();
    RegisterTrails();
    RegisterTweenBinders();

    RegisterAccordions();
    RegisterDelayedActivators();
    RegisterLogicBinders();
    RegisterNumberFormats();
    RegisterPercentTweens();
    RegisterPlacements();
    RegisterRowBinders();
    RegisterSizeFollowers();
    RegisterTextStyleBinders();
}

}
