// Decides which actions a server accepts from players. Each mode has a list of the actions that its clients
// send, and the server refuses all others. Whether the rules allow a particular turn is up to the game's
// modules.
#pragma once
#include "platform/foundation/api/records/errors_and_events.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// Whether the clients of a mode send this kind of action.
using ActionFilter = bool (*)(const ActionBase&);

namespace Posted {
bool OnBoards(const ActionBase& action);  // games with opponents
bool WithBoosts(const ActionBase& action);
bool WithChallenges(const ActionBase& action);
bool InCoachedGames(const ActionBase& action);
bool InDuels(const ActionBase& action);
bool InRushes(const ActionBase& action);  // games that are played alone, such as arenas
bool InGauntlets(const ActionBase& action);
bool InAdventures(const ActionBase& action);
bool InMinigames(const ActionBase& action);
bool InDailyPuzzles(const ActionBase& action);
}

// Returns null if the player may send the action now. A client can't award its player points or a victory:
// the rules compute the score of each turn, and a player who resigns must name the opponent as the winner.
Ref<Error> WhyRefused(const GameDetailDto& game, const ActionBase& action, int userId, ActionFilter isPosted);

}
