// "EOTT" is the tray at the end of a turn.
// The tray that leads to the player's other games: when it opens by itself, and what tutorials make of it.
#pragma once

namespace Lexaro::EndOfTurnTray {

bool IsWorthOpening();  // after the player's turn
void TellOpened(bool wasClosed);
void TellClosed();

}
