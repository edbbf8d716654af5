// The computer player that plays as people do.
#pragma once
#include "rules/words/bots/ai_behavior.h"

namespace Lexaro {

// The computer player thinks of some of the words that it knows, and lays the best of them. With a skill of
// 0, it lays the first word that it thinks of. With 0.9, it lays the best of ten, and with 1 the best of
// all. It thinks less while it leads, and more while it is behind.
BotTurn PlayLikeAPerson(
    const AiSituation& situation, double skill, IRandom& random = ThreadSafeRandom::Random());

}
