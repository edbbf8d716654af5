#pragma once
#include "base/unicode.h"

namespace Kindrel {
using namespace Base;

// How many letters must be put in, left out, replaced or swapped with their neighbour to make the one text the other.
int EditDistance(std::string_view a, std::string_view b);

}
