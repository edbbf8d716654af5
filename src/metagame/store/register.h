// The feature for the store, purchases and prize boxes.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature StoreFeature;

}
