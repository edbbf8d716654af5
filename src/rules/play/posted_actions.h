// What a server accepts from players. Each mode has a list of what its clients send; all else is refused. Whether a play
// itself is allowed, the game's modules say.
#pragma once
#include "platform/foundation/api/records/errors_and_events.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

using Posts = bool (*)(const ActionBase&);

namespace Posted {
bool OnBoards(const ActionBase& action);  // against others
bool WithBoosts(const ActionBase& action);
bool WithChallenges(const ActionBase& action);
bool InCoachedGames(const ActionBase& action);
bool InDuels(const ActionBase& action);
bool InRushes(const ActionBase& action);  // these are played alone
bool InGauntlets(const ActionBase& action);
bool InAdventures(const ActionBase& action);
bool InMinigames(const ActionBase& action);
bool InDailyPuzzles(const ActionBase& action);
}

// Null when the player may send the action now. Turns are worth what the rules make of them, and who gives up has lost.
Ref<Error> WhyRefused(const GameDetailDto& game, const ActionBase& action, int userId, Posts posts);

}
