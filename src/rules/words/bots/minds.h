// The ways in which computer players choose their turns. Each has a name, and some have numbers.
#pragma once
#include "platform/foundation/random.h"
#include "rules/words/bots/ai_behavior.h"
#include "rules/words/bots/mdp_bot.h"

namespace Lexaro {

struct CompleteTurnActionBase;
struct GameDetailDto;

// Chooses the turns of one player in one game. Some minds change during the game.
class Mind {
public:
    virtual ~Mind() = default;
    virtual BotTurn ChooseTurn(const AiSituation& situation, IRandom& random) = 0;
    // Called when the game is over, for minds that learn. `scoreDelta` is their score minus the best other.
    virtual void EndGame(int /*scoreDelta*/) {}
};

// Makes a mind from a description:
//   "person 0.9"  plays as people do, with this skill (person.h)
//   "0.9"         plays one of the best tenth of its moves
//   "even 18 6"   aims at 18 points in each turn, or up to 6 more or less
// With "common" in front, the last two use only common words. The mind "learner" keeps what it learns in
// `memory`. Throws InvalidArgument for an unknown name, with a list of all names.
std::shared_ptr<Mind> MakeMind(std::string_view description, const Ref<MDP>& memory = Make<MDP>());

// Chooses the turn of the current player in a game that is played on a board.
Ref<CompleteTurnActionBase> ChooseTurn(
    Mind& mind, const GameDetailDto& game, IRandom& random = ThreadSafeRandom::Random());

}
