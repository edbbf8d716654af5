// A computer player that learns which scores lead to close games.
#pragma once
#include "rules/words/bots/base_bot.h"

namespace Lexaro {

// Q-learning on a Markov decision process. For each state it learns how much each action is worth. A state
// consists of the tiles left in the bag and of the difference of the scores, each in ten steps. An action
// is the score of a move. Not thread-safe.
class MDP {
public:
    static constexpr int StateCount = 100, ActionCount = 50;
    static int GetMDPState(int tilesInBag, int scoreDiff);
    static int GetMDPAction(float score);

    // Chooses a random move with the probability `epsilon`, otherwise the best known one.
    Move ChooseMove(const std::vector<Move>& moves, double epsilon);
    std::pair<int, double> BestActionAtState(int state) const;  // (-1, -1) if no action is worth more than -1
    void UpdateQValue(int nextState, double reward);  // rates the last move that was chosen

    int currentState = 0;
    int currentAction = 0;

private:
    std::array<std::array<double, ActionCount>, StateCount> _q{};
    std::array<std::array<int, ActionCount>, StateCount> _visits{};
};

class MDPBot : public BaseBot {
public:
    explicit MDPBot(Ref<MDP> mdp = Make<MDP>()) : BaseBot(Difficulty::EXPERT), _mdp(std::move(mdp)) {}
    void Feedback(int tilesInBag, int scoreDiff, int reward) override {
        _mdp->UpdateQValue(MDP::GetMDPState(tilesInBag, scoreDiff), reward);
    }

protected:
    std::optional<Move> SelectWords(double winProbability, int scoreDiff) override;

private:
    Ref<MDP> _mdp;
};

}
