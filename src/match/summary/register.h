// The feature entry of the match summary and the match history, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature SummaryFeature;

}
