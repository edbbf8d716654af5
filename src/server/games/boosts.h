// The server's part of boosts: it checks whether a player may use one, and prepares the words that
// some of them show.
#pragma once
#include "platform/foundation/api/records/errors_and_events.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {
struct ClassicLexaroDataParcel;
struct WordMove;
}

namespace Lexaro::Server {

// Why the player can't use the boost now, or null. Also checks that the player can pay the listing
// that `use` names.
Ref<Error> CheckBoostUse(const GameDetailDto& game, const BoostUsageAction& use);

// The best words that the player can lay, the best first. Rare words are used only if there are no common
// ones, and blanks only where they pay off.
std::vector<Ref<WordMove>> FindWords(const ClassicLexaroDataParcel& classic, int userId);
std::vector<Ref<WordMove>> FindWordsWithoutBlanks(const ClassicLexaroDataParcel& classic, int userId);

// Prepares what the boosts show to the player on turn: the words of the wheel and the spy, and which tiles to
// swap. The same board and rack always give the same result.
void PrepareBoosts(GameDetailDto& game);

}
