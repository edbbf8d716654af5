// What screen files may name of this room.
#pragma once

namespace Harbix {

void RegisterBinders();

// Its families, each in the file of that name.
void RegisterDelayedActivators();
void RegisterPercentTweens();
void RegisterTweenBinders();

}
