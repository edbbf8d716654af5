// May something come up now? Whoever opens what the player hasn't just clicked for asks here.
#pragma once
#include "base/function.h"

namespace Lexaro {
using namespace Base;

// Each of these asks for more than the one before.
bool IsAtMatch();   // or in a showdown, or on the way to a match: not even prizes that are his open there
bool IsAllQuiet();  // nor is any popup open, or about to be

// For what he has asked for and opens once it has come: false at a match that he has begun meanwhile.
Function<bool()> MayOpenLater();

}
