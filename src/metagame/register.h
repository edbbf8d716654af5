// The feature entries of the metagame and of the data that the server's rules ask for.
// src/all_features.h lists them.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature MetagameFeature, RuleDataFeature;

}
