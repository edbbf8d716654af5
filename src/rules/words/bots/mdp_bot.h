// A bot that learns which scores lead to close games.
#pragma once
#include "rules/words/bots/base_bot.h"

namespace Lexaro {

// What an action was worth in a state, by the games played. States are the tiles left and the difference of scores, in
// ten steps each; an action is a move's score. One thread at a time.
class MDP {
public:
    static constexpr int States = 100, Actions = 50;
    static int GetMDPState(int tilesInBag, int scoreDiff);
    static int GetMDPAction(float score);

    // any move in so many of 1, else the best known
    Move ChooseMove(const std::vector<Move>& moves, double epsilon);
    std::pair<int, double> BestActionAtState(int state) const;  // (−1, −1) when all are worth less
    void UpdateQValue(int nextState, double reward);  // of the move chosen last

    int currentState = 0;
    int currentAction = 0;

private:
    std::array<std::array<double, Actions>, States> _q{};
    std::array<std::array<int, Actions>, States> _visits{};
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
