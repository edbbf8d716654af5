// How computer opponents think: each way has a name and its numbers.
#pragma once
#include "platform/foundation/random.h"
#include "rules/words/bots/ai_behavior.h"
#include "rules/words/bots/mdp_bot.h"

namespace Lexaro {

struct CompleteTurnActionBase;
struct GameDetailDto;

// Lives through a whole game: some change as it goes on.
class Mind {
public:
    virtual ~Mind() = default;
    virtual BotTurn Choose(const AiSituation& situation, IRandom& random) = 0;
    virtual void EndGame(int /*scoreDelta*/) {}  // for those that learn
};

// "person 0.9" plays as people do (person.h), "0.9" one of its best tenth, "even 18 6" for 18 points each turn, 6 more or less;
// "common" before the last two keeps them to words that people know. What a learner learns stays in `memory`. Throws
// InvalidArgument, with all names, for another.
std::shared_ptr<Mind> MakeMind(std::string_view description, const Ref<MDP>& memory = Make<MDP>());

// What the player on turn does, in a game on a board.
Ref<CompleteTurnActionBase> ChooseTurn(
    Mind& mind, const GameDetailDto& game, IRandom& random = ThreadSafeRandom::Random());

}
