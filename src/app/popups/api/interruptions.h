// Tells whether something may open now that the player hasn't just asked for. Call these functions in the
// same frame in which it opens.
//
//   _routines.Start(OnceQuietAtHome([offer] { Service<IPopupsService>()->OpenPopup(offer); }));
//   co_await Until(&MayInterruptPlayer);  // for what may open anywhere, not only at home
#pragma once
#include "base/routine.h"
#include "base/text.h"

namespace Lexaro {
using namespace Base;

// The player is in a match or a showdown, or on the way to a match. Not even the player's prizes open then.
bool IsAtMatch();
// The player isn't at a match, and no popup is open or being loaded.
bool IsAllQuiet();
// In addition, no tutorial, hint, clock or link needs the player's attention, toasts aren't paused, and mouse
// and keyboard rest.
bool MayInterruptPlayer();

// The same as MayInterruptPlayer, but the popup `page` is open: for what belongs to that popup.
bool MayInterruptPlayerAt(const Text& page);
// Calls `open` as soon as MayInterruptPlayer is true in the home lobby, or not at all if the player leaves
// before.
Routine OnceQuietAtHome(Function<void()> open);

// For something that the player asks for now, but that opens later, when it has been loaded. Call the
// returned function before opening it. It returns false if the player has begun a match meanwhile.
Function<bool()> MakeOpenCheck();

}
