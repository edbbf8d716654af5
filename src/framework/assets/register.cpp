#include "framework/assets/register.h"

#include "engine/parts.h"
#include "framework/assets/localized_text.h"

namespace Harbix {

void RegisterAssets() {
    Parts::Register<LocalizedText>("LocalizedText");
    RegisterAudioBinders();
}

}
