// Plays whole games of any mode on all cores that it may use, and checks every action of them.
//
//   selfplay GAMES MODE LOCALE FIRST SECOND     selfplay 10000 classic en-us master 0.5
//
//   selfplay chances FILE GAMES                 selfplay chances content/rules/win_chances.txt 2000
//
// The latter measures how often a lead is kept: lines of the points that a player leads by, the tiles in the bag, and his
// chance to win.
//
// The mode "all" stands for each in turn. An opponent is a name, or a number: 1 plays its best move, 0.9 one of the best
// tenth, 0 any. The two take turns to begin. A wrong name is answered with the right ones.
// The findings go to the standard output; what the rules log of the actions that they refuse goes to the error output.
#include <sched.h>

#include <fstream>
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
    std::map<std::string, std::pair<double, int>> slowest;  // milliseconds, and in which game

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
        for (auto& [what, milliseconds] : report.slowest) slowest[what] = std::max(slowest[what], {milliseconds, seed});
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
        const std::array opponents{MakeMind(names[0]), MakeMind(names[1]), MakeMind(names[0])};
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
    for (auto& [what, longest] : sums.slowest) std::cout << "  " << what << ": " << longest.first << " ms at most, in game " << longest.second << '\n';
    for (auto& [what, times] : sums.met) std::cout << "    " << times << " × " << what << '\n';
    return sums.broken;
}

// ---- Chances ----

// How a lead grows until the end, from so many tiles in the bag on.
struct Growth {
    double games = 0, sum = 0, squares = 0;
    void Add(double points) { ++games, sum += points, squares += points * points; }
};

static void NoteLeads(const GameDetailDto& game, std::span<Growth> growth) {
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game.Data);
    std::map<int, int> points;
    int left = classic->BoardLayout->TileBagState->TilesLeft() - BoardLayout::RACK_TILE_MAX * int(game.Players.size());
    auto leadOf = [&](int userId, auto scoreOf) {
        int lead = 0;
        for (auto& player : game.Players) lead += player->UserId == userId ? scoreOf(*player) : -scoreOf(*player);
        return lead;
    };
    for (auto& action : classic->Actions) {
        if (!action.Is<CompleteTurnActionBase>()) continue;
        const int now = leadOf(action->UserId, [&](auto& player) { return points[player.UserId]; });
        growth[size_t(std::max(left, 1))].Add(leadOf(action->UserId, [](auto& player) { return player.Score; }) - now);
        points[action->UserId] += action->Score();
        if (auto play = action.As<PlayTilesAction>()) left = std::max(0, left - int(play->Tiles.size()));
    }
}

// The growth at each number of tiles is taken for a normal distribution; neighbours help where there are few games.
static void WriteChances(const char* file, int games) {
    static constexpr int MostLead = 300, MostTiles = 93, Reach = 4;
    std::array<Growth, MostTiles + 1> growth;
    const std::array opponents{MakeMind("common 0.85"), MakeMind("common 0.85")};
    for (int seed = 1; seed <= games; ++seed) {
        const auto report = SelfPlay::Play("classic", GameLocale::English_US, seed, opponents);
        if (report.broken.empty() && report.game->Status == GameStatus::Won) NoteLeads(*report.game, growth);
    }
    std::ofstream out(file);
    for (int tiles = 1; tiles <= MostTiles; ++tiles) {
        Growth near;
        for (int reach = Reach; near.games < 30 && reach <= MostTiles; ++reach) {
            near = {};
            for (int i = std::max(1, tiles - reach); i <= std::min(MostTiles, tiles + reach); ++i) {
                near.games += growth[size_t(i)].games, near.sum += growth[size_t(i)].sum, near.squares += growth[size_t(i)].squares;
            }
        }
        const double mean = near.sum / near.games, deviation = std::sqrt(near.squares / near.games - mean * mean);
        for (int lead = -MostLead; lead <= MostLead; ++lead) {
            out << lead << ' ' << tiles << ' ' << std::round(500 * std::erfc(-(lead + mean) / deviation / std::sqrt(2))) / 1000 << '\n';
        }
    }
}

int main(int count, char** arguments) try {
    if (count == 4 && arguments[1] == std::string_view("chances")) {
        RegisterRules();
        WriteChances(arguments[2], std::atoi(arguments[3]));
        return 0;
    }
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
