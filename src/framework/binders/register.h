// Registers this folder's components, so that screen files can use them.
#pragma once

namespace Harbix {

void RegisterBinders();

// RegisterBinders calls all of these. Each function is in the file with a similar name.
void RegisterActivationBinders();
void RegisterAnimationBinders();
void RegisterAppearanceBinders();
void RegisterCarousels();
void RegisterControlBinders();
void RegisterEffectBinders();
void RegisterEnhancedScrollers();
void RegisterGameButtons();
void RegisterGeometryBinders();
void RegisterGlint();
void RegisterGradients();
void RegisterImageBinders();
void RegisterLayouts();
void RegisterListBinders();
void RegisterPageLayouts();
void RegisterPageList();
void RegisterPanorama();
void RegisterPrefabLoaders();
void RegisterProgressBinders();
void RegisterRackUpBinders();
void RegisterReelRackup();
void RegisterRevealBinder();
void RegisterRoundedCorners();
void RegisterScrollBinders();
void RegisterSnappingScrollers();
void RegisterSticky();
void RegisterTextBinders();
void RegisterTouchBinders();
void RegisterTrails();
void RegisterTweenBinders();

// These are in the folder more/. The game's own screens don't use their components, but the gallery does, and
// archives that the server sends may use them. The tests report a component that is in the wrong folder.
void RegisterAccordions();
void RegisterAnimators();
void RegisterColorBinders();
void RegisterCounters();
void RegisterDelayedActivators();
void RegisterGraphicEffects();
void RegisterInputBinders();
void RegisterLogicBinders();
void RegisterMaterialBinders();
void RegisterNumberFormats();
void RegisterPercentTweens();
void RegisterPlacements();
void RegisterRectBinders();
void RegisterRowBinders();
void RegisterSceneBinders();
void RegisterScrolling();
void RegisterSizeFollowers();
void RegisterSlicedImage();
void RegisterSortingBinders();
void RegisterStickyHeaders();
void RegisterSwitches();
void RegisterTextStyleBinders();
void RegisterTouches();
void RegisterTweens();
void RegisterViewFactories();

}
