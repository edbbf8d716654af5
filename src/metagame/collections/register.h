// Registers the albums.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature CollectionsFeature;

// Each registers the views of one source file.
void RegisterAlbumViews();
void RegisterDetailViews();
void RegisterPackViews();
void RegisterGachaViews();

}
