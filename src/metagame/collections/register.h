#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature CollectionsFeature;

// Its families of views, each in the file of that name.
void RegisterAlbumViews();
void RegisterDetailViews();
void RegisterPackViews();
void RegisterGachaViews();

}
