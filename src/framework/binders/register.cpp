/*
 * Calls the registration function of each group of components, one by one. A function that is
 * declared in register.h but not called here still compiles, yet screen files can't use its
 * components. The direct calls also make the linker keep the files that define them, even from a
 * static library.
 */
#include "framework/binders/register.h"

namespace Harbix {

void RegisterBinders() {
    RegisterActivationBinders();
    RegisterAnimationBinders();
    RegisterAppearanceBinders();
    RegisterCarousels();
    RegisterControlBinders();
    RegisterEffectBinders();
    RegisterEnhancedScrollers();
    RegisterGameButtons();
    RegisterGeometryBinders();
    RegisterGlint();
    RegisterGradients();
    RegisterImageBinders();
    // Covers both RectTransformLayout and RectLayoutManager.
    RegisterLayouts();
    RegisterListBinders();
    RegisterPageLayouts();
    RegisterPageList();
    RegisterPanorama();
    RegisterPrefabLoaders();
    RegisterProgressBinders();
    RegisterRackUpBinders();
    RegisterReelRackup();
    RegisterRevealBinder();
    RegisterRoundedCorners();
    RegisterScrollBinders();
    RegisterSnappingScrollers();
    RegisterSticky();
    RegisterTextBinders();
    RegisterTouchBinders();
    RegisterTrails();
    RegisterTweenBinders();

    // From here on, the functions come from the folder more/. Both groups are in alphabetical
    // order, as in register.h, which makes a missing call easy to spot.
    RegisterAccordions();
    RegisterAnimators();
    RegisterColorBinders();
    RegisterCounters();
    RegisterDelayedActivators();
    RegisterGraphicEffects();
    RegisterInputBinders();
    RegisterLogicBinders();
    RegisterMaterialBinders();
    RegisterNumberFormats();
    RegisterPercentTweens();
    RegisterPlacements();
    RegisterRectBinders();
    RegisterRowBinders();
    RegisterSceneBinders();
    RegisterScrolling();
    RegisterSizeFollowers();
    RegisterSlicedImage();
    RegisterSortingBinders();
    RegisterStickyHeaders();
    RegisterSwitches();
    RegisterTextStyleBinders();
    RegisterTouches();
    RegisterTweens();
    RegisterViewFactories();
}

}
