// The tray that opens at the end of the player's turn ("EOTT") and leads to the player's other games: when it
// opens by itself, and what it means for tutorials.
#pragma once

namespace Lexaro::EndOfTurnTray {

bool IsWorthOpening();  // after the player's turn
// Tell tutorials and hints that the tray has opened or closed. `wasClosed`: it wasn't open already.
void NotifyOpened(bool wasClosed);
void NotifyClosed();

}
