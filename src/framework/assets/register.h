// Registers the components of this folder, so that screen files can use them.
#pragma once

namespace Harbix {

void RegisterAssets();  // calls the others
void RegisterAudioBinders();
void RegisterAssetContentBinders();
void RegisterAssetImageBinders();

}
