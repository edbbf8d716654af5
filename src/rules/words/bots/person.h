// The opponent who plays as people do.
#pragma once
#include "rules/words/bots/ai_behavior.h"

namespace Lexaro {

// Some of the words that he knows come to his mind, and he lays the best of them: with a skill of 0 the first, with 0.9 the best
// of ten, with 1 of all. He takes it easy when he leads, and tries harder when he trails.
BotTurn PlayLikeAPerson(
    const AiSituation& situation, double skill, IRandom& random = ThreadSafeRandom::Random());

}
