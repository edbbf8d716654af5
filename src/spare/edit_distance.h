// Measures how much two texts differ.
#pragma once
#include "base/unicode.h"

namespace Kindrel {
using namespace Base;

// Counts the changes that turn one text into the other. Each change inserts, removes or replaces a letter, or
// swaps two neighbours.
int EditDistance(std::string_view a, std::string_view b);

}
