#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature CosmeticsFeature;

void RegisterCosmetics();  // what screen files may name
void RegisterCharmsService();

}
