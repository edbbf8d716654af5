// The feature entry of the variants, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature VariantsFeature;

void RegisterGameTypeViews();
void RegisterGameTypeEntryService();

}
