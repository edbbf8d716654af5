// The game's buttons. A click passes a number to a view model and plays a sound.
#pragma once
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/mvvm/observer.h"

namespace Harbix {

using Lexaro::LexaroButtonAudioType;

// Plays the sound and passes the argument to the action; a bool gets true if the argument is 1. Does nothing
// if the screen file hasn't linked the action.
void PostWithSound(Observer& action, int argument, LexaroButtonAudioType sound);

}
