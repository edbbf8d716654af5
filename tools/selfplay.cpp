// Plays whole games of any mode on all cores that it may use, and checks every action of them.
//
//   selfplay GAMES MODE LOCALE FIRST SECOND     selfplay 10000 classic en-us master 0.5
//
// The mode "all" stands for each in turn. An opponent is a name, or a number: 1 plays its best move, 0.9 one of the best
// tenth, 0 any. The two take turns to begin. A wrong name is answered with the right ones.
// The findings go to the standard output; what the rules log of the actions that they refuse goes to the error output.
#include <sched.h>

#include <future>
#include <iostream>

#include "rules/modes/self_play/self_play.h"
#include "rules/modes/testing.h"

using namespace Lexaro;

struct Sums {
    std::mutex lock;
    int games = 0, broken = 0;
    std::array<int, 2> points{}, seats{}, wins{};  // by opponent
    std::map<std::string, int> met;
    std::map<std::string, double> slowest;

    void Add(int seed, const SelfPlay::Report& report, size_t firstSeat) {
        std::lock_guard hold(lock);
        ++games;
        if (!report.broken.empty()) {
            if (++broken <= 5) std::cout << "  game " << seed << ", " << report.broken << '\n';
            return;
        }
        for (size_t seat = firstSeat; auto& player : report.game->Players) {
            const size_t opponent = seat++ % 2;
            ++seats[opponent];
            points[opponent] += player->Score;
            wins[opponent] += report.game->WinningPlayerId == player->UserId;
        }
        for (auto& [what, times] : report.met) met[what] += times;
        for (auto& [what, milliseconds] : report.slowest) slowest[what] = std::max(slowest[what], milliseconds);
    }
};

static int Cores() {
    cpu_set_t cores;
    return sched_getaffinity(0, sizeof cores, &cores) == 0 ? CPU_COUNT(&cores) : 1;
}

static int PlayMode(std::string_view mode, int games, GameLocale locale, const std::array<const char*, 2>& names) {
    std::cout << mode << '\n';
    Sums sums;
    std::atomic<int> next = 1;
    auto play = [&] {
        const std::array opponents{SelfPlay::MakeOpponent(names[0]), SelfPlay::MakeOpponent(names[1]), SelfPlay::MakeOpponent(names[0])};
        for (int seed; (seed = next++) <= games;) {
            const size_t first = size_t(seed / 2 % 2);  // modes vary by odd and even
            sums.Add(seed, SelfPlay::Play(mode, locale, seed, std::span(opponents).subspan(first, 2)), first);
        }
    };
    const std::clock_t start = std::clock();
    std::vector<std::future<void>> workers;
    for (int i = 0; i < Cores(); ++i) workers.push_back(std::async(std::launch::async, play));
    for (auto& worker : workers) worker.get();

    std::cout << "  " << sums.games << " games, " << sums.broken << " broken, " << 1e3 * double(std::clock() - start) / CLOCKS_PER_SEC / games << " ms each\n";
    for (int i : {0, 1}) {
        if (sums.seats[i]) std::cout << "  " << names[i] << ": " << sums.points[i] / sums.seats[i] << " points, " << 100.0 * sums.wins[i] / sums.seats[i] << " % won\n";
    }
    for (auto& [what, milliseconds] : sums.slowest) std::cout << "  " << what << ": " << milliseconds << " ms at most\n";
    for (auto& [what, times] : sums.met) std::cout << "    " << times << " × " << what << '\n';
    return sums.broken;
}

int main(int count, char** arguments) try {
    if (count != 6) throw InvalidArgument("call it with GAMES MODE LOCALE FIRST SECOND");
    const int games = std::atoi(arguments[1]);
    const std::string_view wanted = arguments[2];
    const GameLocale locale = ToGameLocale(arguments[3]);
    if (games < 1 || !IsInUse(locale)) throw InvalidArgument("it needs a number of games and a locale such as en-us");
    RegisterRules();
    for (auto type : {DawgType::Full, DawgType::Common}) DictionaryManager::ForLocale(locale, type);  // loading is no part of an answer's time

    int broken = 0;
    for (auto mode : wanted == "all" ? SelfPlay::Modes() : std::vector{wanted}) broken += PlayMode(mode, games, locale, {arguments[4], arguments[5]});
    return broken > 0;
} catch (const std::exception& e) {
    std::cerr << "selfplay: " << e.what() << '\n';
    return 1;
}
