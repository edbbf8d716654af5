// What the server has to do with boosts, beyond their rules.
#pragma once
#include "platform/foundation/api/records/errors_and_events.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {
struct ClassicLexaroDataParcel;
struct WordMove;
}

namespace Lexaro::Server {

// Null when the game offers it to the player now, and the player can pay the listing that is meant for it.
Ref<Error> WhyBoostRefused(const GameDetailDto& game, const BoostUsageAction& use);

// Best first. Words that people know, as long as there are such, and a blank only where it pays.
std::vector<Ref<WordMove>> FindWords(const ClassicLexaroDataParcel& classic, int userId);
std::vector<Ref<WordMove>> FindWordsWithoutBlanks(const ClassicLexaroDataParcel& classic, int userId);

// The words of wheel and spy, for the player on turn. The same board and rack always get the same ones.
void PrepareBoosts(GameDetailDto& game);

}
