// May something come up now? Whoever opens what the player hasn't just clicked for asks here, in the frame in which it opens.
//
//   _routines.Start(OnceQuietAtHome([offer] { Service<IPopupsService>()->OpenPopup(offer); }));
//   co_await Until(&MayComeUp);  // where it needn't be at home
#pragma once
#include "base/routine.h"
#include "base/text.h"

namespace Lexaro {
using namespace Base;

// Each of these asks for more than the one before.
bool IsAtMatch();  // or in a showdown, or on the way to a match: not even prizes that are his open there
bool IsAllQuiet();  // nor is any popup open, or about to be
bool MayComeUp();  // nor does anybody explain, a clock run or a link lead on, and his hand rests

bool MayComeUpOver(const Text& page);  // the popup that it is about may lie open
Routine OnceQuietAtHome(Function<void()> open);  // not at all if he leaves before

// For what he has asked for and opens once it has come: false at a match that he has begun meanwhile.
Function<bool()> MayOpenLater();

}
