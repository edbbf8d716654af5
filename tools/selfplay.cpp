// Plays whole games between two computer opponents on all cores, and checks every turn and every replay.
//
//   selfplay GAMES LOCALE FIRST SECOND     selfplay 10000 en-us master 0.5
//
// An opponent is a name from the table below, or a number: 1 plays its best move, 0.9 one of the best tenth, 0 any.
#include <iostream>

#include "base/numbers.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/modes/self_play.h"
#include "rules/modes/testing.h"
#include "rules/words/bots/bot_strategies.h"
#include "rules/words/bots/mdp_bot.h"

using namespace Lexaro;

using Bot = std::unique_ptr<BaseBot>;

static const std::map<std::string_view, Bot (*)()> opponents = {
    {"random", []() -> Bot { return std::make_unique<Rando>(); }},
    {"medium", []() -> Bot { return std::make_unique<AdjustableBot>(Difficulty::MEDIUM); }},
    {"hard", []() -> Bot { return std::make_unique<AdjustableBot>(Difficulty::HARD); }},
    {"expert", []() -> Bot { return std::make_unique<AdjustableBot>(Difficulty::EXPERT); }},
    {"master", []() -> Bot { return std::make_unique<AdjustableBot>(Difficulty::MASTER); }},
    {"even", []() -> Bot { return std::make_unique<AverageScoreBot>(20, 5); }},
    {"curve", []() -> Bot { return std::make_unique<CurveBot>(20, 2.f); }},
    {"close", []() -> Bot { return std::make_unique<MinimizeScoreDiffBot>(-10, 10); }},
    {"learner", []() -> Bot { return std::make_unique<MDPBot>(); }},
};

static Bot MakeOpponent(std::string_view name) {
    if (auto found = opponents.find(name); found != opponents.end()) return found->second();
    if (auto optimal = ParseNumber<double>(name)) return std::make_unique<AdjustableBot>(*optimal);
    std::string known;
    for (auto& [opponent, make] : opponents) known += Concat(" ", opponent);
    throw InvalidArgument(Concat("There is no opponent ", name, ", only numbers and", known));
}

struct Sums {
    std::mutex lock;
    int games = 0, turns = 0, broken = 0;
    std::array<int, 2> points{}, wins{};

    void Add(int number, const PlayedGame& played, const std::string& fault) {
        std::lock_guard hold(lock);
        ++games;
        turns += int(played.posted.size()) - 1;
        for (int seat : {0, 1}) {
            points[seat] += played.game->Players[seat]->Score;
            wins[seat] += played.game->WinningPlayerId == played.game->Players[seat]->UserId;
        }
        if (fault.empty()) return;
        ++broken;
        std::cerr << "game " << number << ", turn " << played.posted.size() - 1 << ": " << fault << '\n';
    }
};

int main(int count, char** arguments) try {
    if (count != 5) throw InvalidArgument("call it with GAMES LOCALE FIRST SECOND");
    const int games = std::atoi(arguments[1]);
    const GameLocale locale = ToGameLocale(arguments[2]);
    RegisterRules();
    const auto board = ClassicBoard(locale);

    Sums sums;
    std::atomic<int> next = 1;
    auto play = [&] {
        const std::array bots{MakeOpponent(arguments[3]), MakeOpponent(arguments[4])};
        for (int number; (number = next++) <= games;) {
            auto newGame = [&] { return NewClassicGame(Concat(number), {11, 22}, board, locale, number); };
            auto played = PlayOut(newGame(), bots);
            auto again = newGame();
            if (played.broken.empty()) Replay(again, played.posted);
            sums.Add(number, played, !played.broken.empty() ? played.broken : Equal(again, played.game) ? "" : "its replay ends differently");
        }
    };
    MakeOpponent(arguments[3]);  // complains before the threads start
    MakeOpponent(arguments[4]);
    const auto start = std::chrono::steady_clock::now();
    {
        std::vector<std::jthread> threads;
        for (unsigned i = 0; i < std::thread::hardware_concurrency(); ++i) threads.emplace_back(play);
    }
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();

    std::cout << sums.games << " games, " << std::lround(sums.games / seconds) << " a second, " << double(sums.turns) / sums.games << " turns each\n";
    for (int seat : {0, 1}) {
        std::cout << arguments[3 + seat] << ": " << sums.points[seat] / sums.games << " points, " << 100.0 * sums.wins[seat] / sums.games << " % won\n";
    }
    std::cout << sums.broken << " broken\n";
    return sums.broken > 0;
} catch (const std::exception& e) {
    std::cerr << "selfplay: " << e.what() << '\n';
    return 1;
}
