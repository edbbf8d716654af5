// Registers the views around the board, the hints and the word power meter.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature MatchAidsFeature;

}
