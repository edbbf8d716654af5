/*
 * Makes LocalizedText known to screen files, then calls the three functions for binders.
 */
#include "framework/assets/register.h"

#include "engine/parts.h"
#include "framework/assets/localized_text.h"

namespace Harbix {

void RegisterAssets() {
    REGISTER_PARTS(LocalizedText);
    RegisterAudioBinders();
    RegisterAssetContentBinders();
    RegisterAssetImageBinders();
}

}
