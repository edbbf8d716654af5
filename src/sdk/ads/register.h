// The feature for all adverts.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature AdsFeature;

}
