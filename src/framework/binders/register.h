// What screen files may name of this room.
#pragma once

namespace Harbix {

void RegisterBinders();

// Its families, each in the file of that name.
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

// Those in more/ stand in no screen of the game: the gallery shows them, and archives that the server sends may name them.
// tools/includes says when one outside it is no longer used, or one inside it is.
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
