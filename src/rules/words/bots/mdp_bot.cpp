/*
 * Keeps a table of how much each score has been worth in each state of the game, and chooses moves
 * by it. In a turn, SelectWords sets the state and ChooseMove notes the action. A later
 * UpdateQValue rates just this pair, so it has to come before the next choice.
 */
#include "rules/words/bots/mdp_bot.h"

#include "base/numbers.h"
#include "platform/foundation/random_choices.h"

namespace Lexaro {

// With 47 tiles and 12 points behind, the steps are 5 (from 4.7) and 4 (from 78 / 20 = 3.9), which
// gives state 54. The limits keep the result from 0 to 99, within the table.
int MDP::GetMDPState(int tilesInBag, int scoreDiff) {
    constexpr int maxTiles = 90, maxDiff = 90;
    const int bagStep = RoundToInt(std::clamp(tilesInBag, 0, maxTiles) / 10.0);
    const int scoreStep = RoundToInt((std::clamp(scoreDiff, -maxDiff, maxDiff) + maxDiff) / 20.0);
    return 10 * bagStep + scoreStep;
}

int MDP::GetMDPAction(float score) {
    return RoundToInt(std::clamp(score, 0.0f, float(ActionCount - 1)));
}

std::pair<int, double> MDP::BestActionAtState(int state) const {
    std::pair<int, double> best{-1, -1};
    for (int action = 0; action < ActionCount; ++action) {
        // Of equal values, the lowest action wins. Untried actions are worth 0, and so beat those
        // with a negative value.
        if (_q[state][action] > best.second) best = {action, _q[state][action]};
    }
    return best;
}

Move MDP::ChooseMove(const std::vector<Move>& moves, double epsilon) {
    auto& random = ThreadSafeRandom::Random();
    auto chosen = moves.end();
    if (epsilon < random.NextDouble()) {
        // Here, an action stands for a range of ten scores.
        int action = BestActionAtState(currentState).first;
        chosen = std::ranges::find_if(moves, [&](auto& move) {
            return action >= 0 && move.score >= 10 * action && move.score <= 10 * action + 9;
        });
    }
    // Also used if no move has a score in the wanted range. The list must not be empty.
    if (chosen == moves.end()) chosen = moves.begin() + random.Next(int(moves.size()));
    currentAction = GetMDPAction(chosen->score);
    return *chosen;
}

void MDP::UpdateQValue(int nextState, double reward) {
    auto [action, value] = BestActionAtState(nextState);
    if (action < 0) return;
    double& q = _q[currentState][currentAction];
    int& visits = _visits[currentState][currentAction];
    ++visits;
    // The rate falls with each visit, 0.1, 0.05 and so on, so later results change the value less.
    const double learningRate = 0.1 / visits;
    q += learningRate * (value + reward - q);
}

std::optional<Move> MDPBot::SelectWords(double, int scoreDiff) {
    _mdp->currentState = MDP::GetMDPState(bagTileCount, scoreDiff);
    // ChooseMove doesn't look at the words, so offensive ones have to go first.
    std::erase_if(Moves, [&](auto& move) { return IsOffensive(move); });
    return Moves.empty() ? std::nullopt : std::optional(_mdp->ChooseMove(Moves, /*epsilon=*/0.05));
}

}
