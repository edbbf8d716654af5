#pragma once

namespace Harbix {

void RegisterAssets();  // this room's components that screen files name
void RegisterAudioBinders();
void RegisterAssetContentBinders();
void RegisterAssetImageBinders();

}
