// The game's buttons: touch managers that call a view model with a number, and sound.
#pragma once
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/mvvm/observer.h"

namespace Harbix {

using Lexaro::LexaroButtonAudioType;

// Silent without anybody who listens. A flag is set when the argument is 1.
void PostWithSound(Observer& action, int argument, LexaroButtonAudioType sound);

}
