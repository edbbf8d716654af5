// Registers the cosmetics: tiles, frames and charms.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature CosmeticsFeature;

void RegisterCosmetics();  // the parts that screen files use
void RegisterCharmsService();

}
