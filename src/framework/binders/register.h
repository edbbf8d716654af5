// What screen files may name of this room.
#pragma once

namespace Harbix {

void RegisterBinders();

// Its families, each in the file of that name.
void RegisterActivationBinders();
void RegisterAnimationBinders();
void RegisterAppearanceBinders();
void RegisterAutoScroll();
void RegisterCarousels();
void RegisterControlBinders();
void RegisterEffectBinders();
void RegisterEnhancedScrollers();
void RegisterGameButtons();
void RegisterGeometryBinders();
void RegisterGradients();
void RegisterGraphicEffects();
void RegisterImageBinders();
void RegisterLayouts();
void RegisterListBinders();
void RegisterPageLayouts();
void RegisterPageList();
void RegisterPrefabLoaders();
void RegisterProgressBinders();
void RegisterRackUpBinders();
void RegisterReelRackup();
void RegisterRevealBinder();
void RegisterRoundedCorners();
void RegisterScrollBinders();
void RegisterSlicedImage();
void RegisterSnappingScrollers();
void RegisterSticky();
void RegisterTextBinders();
void RegisterTouchBinders();
void RegisterTrails();
void RegisterTweenBinders();

// Those in more/ stand in no screen of the game: the gallery shows them, and archives that the server sends may name them.
void RegisterAccordions();
void RegisterDelayedActivators();
void RegisterLogicBinders();
void RegisterNumberFormats();
void RegisterPercentTweens();
void RegisterPlacements();
void RegisterRowBinders();
void RegisterSizeFollowers();
void RegisterTextStyleBinders();

}
