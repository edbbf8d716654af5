// What screen files may name of this room.
#pragma once

namespace Harbix {

void RegisterBinders();

// Its families, each in the file of that name.
void RegisterActivationBinders();
void RegisterAnimationBinders();
void RegisterAppearanceBinders();
void RegisterDelayedActivators();
void RegisterEffectBinders();
void RegisterGradients();
void RegisterImageBinders();
void RegisterLogicBinders();
void RegisterPercentTweens();
void RegisterProgressBinders();
void RegisterRackUpBinders();
void RegisterRoundedCorners();
void RegisterTextBinders();
void RegisterTextStyleBinders();
void RegisterTweenBinders();

}
