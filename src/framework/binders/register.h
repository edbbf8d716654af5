// What screen files may name of this room.
#pragma once

namespace Harbix {

void RegisterBinders();

// Its families, each in the file of that name.
void RegisterAccordions();
void RegisterActivationBinders();
void RegisterAnimationBinders();
void RegisterAppearanceBinders();
void RegisterAutoScroll();
void RegisterCarousels();
void RegisterControlBinders();
void RegisterDelayedActivators();
void RegisterEffectBinders();
void RegisterEnhancedScrollers();
void RegisterGameButtons();
void RegisterGeometryBinders();
void RegisterGradients();
void RegisterGraphicEffects();
void RegisterImageBinders();
void RegisterLayouts();
void RegisterListBinders();
void RegisterLogicBinders();
void RegisterNumberFormats();
void RegisterPageList();
void RegisterPercentTweens();
void RegisterPlacements();
void RegisterPrefabLoaders();
void RegisterProgressBinders();
void RegisterRackUpBinders();
void RegisterReelRackup();
void RegisterRevealBinder();
void RegisterRoundedCorners();
void RegisterRowBinders();
void RegisterScrollBinders();
void RegisterSizeFollowers();
void RegisterSlicedImage();
void RegisterSnappingScrollers();
void RegisterSticky();
void RegisterTextBinders();
void RegisterTextStyleBinders();
void RegisterTouchBinders();
void RegisterTrails();
void RegisterTweenBinders();

}
