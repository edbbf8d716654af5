// Lets computer players play whole games against each other, and checks every action. It uses all cores that
// this process may use.
//
//   selfplay GAMES MODE LOCALE FIRST SECOND     selfplay 10000 classic en-us master 0.5
//
// Plays games of one mode, or of each mode if MODE is "all". The two opponents take turns to begin. An
// opponent is the name of a mind or a number: 1 always plays its best move, 0.9 one of the best tenth, and 0
// any move. If a name is wrong, all names are printed.
//
//   selfplay chances FILE GAMES                 selfplay chances content/rules/win_chances.txt 2000
//
// Finds out how likely it is that a player who leads will win. Each line of FILE contains the lead in points,
// the number of tiles in the bag, and the probability.
//
//   selfplay strengths GAMES                    selfplay strengths 1000
//
// Checks whether the computer players in content/server/opponents.json are as strong as their levels say, and
// prints how long they think at most. If their order is wrong, the program returns 1.
//
// Results are written to the standard output. The error output has the rules' log about refused actions.
#include <sched.h>

#include <fstream>
#include <future>
#include <iostream>

#include "rules/board/tile.h"
#include "rules/modes/self_play/self_play.h"
#include "rules/modes/testing.h"
#include "server/core/content.h"
#include "server/games/opponents.h"

using namespace Lexaro;

// The results of all games. The arrays have an element for each opponent.
struct Sums {
    std::mutex lock;
    int games = 0, broken = 0;  // broken: games that have ended with an error
    std::array<int, 2> points{}, seats{}, wins{};
    std::array<std::vector<int>, 2> words;  // the score of each word
    std::array<int, 2> littleWords{};  // words of two letters
    std::array<int, 2> blanks{}, withBlanks{};  // the blanks laid, and the scores of the turns with blanks
    std::map<std::string, int> met;
    std::map<std::string, std::pair<double, int>> slowest;  // milliseconds, and the number of the game

    double Won(size_t opponent) const { return 100.0 * wins[opponent] / std::max(seats[opponent], 1); }

    // Describes the scores of an opponent's words: the average, the quartiles and the best one. They show
    // whether the opponent plays evenly.
    std::string Manner(size_t opponent) {
        auto& all = words[opponent];
        if (all.empty()) return "";
        std::ranges::sort(all);
        const auto average = std::accumulate(all.begin(), all.end(), 0) / std::ssize(all);
        return Concat(", ", average, " points a word, quarters up to ", all[all.size() / 4], ", ",
            all[all.size() / 2], ", ", all[all.size() * 3 / 4], " and ", all.back(), ", ",
            100 * littleWords[opponent] / std::ssize(all), " % of two letters, ",
            withBlanks[opponent] / std::max(blanks[opponent], 1), " points for a blank");
    }

    void Add(int seed, const SelfPlay::Report& report, size_t firstSeat) {
        std::lock_guard hold(lock);
        ++games;
        if (!report.error.empty()) {
            if (++broken <= 5) std::cout << "  game " << seed << ", " << report.error << '\n';
            return;
        }
        for (size_t seat = firstSeat; auto& player : report.game->Players) {
            const size_t opponent = seat++ % 2;
            ++seats[opponent];
            points[opponent] += player->Score;
            wins[opponent] += report.game->WinningPlayerId == player->UserId;
            for (auto& action : GetParcelOrFail<GameRulesDataParcel>(report.game->Data)->Actions) {
                auto play = action->UserId == player->UserId ? action.As<PlayTilesAction>() : nullptr;
                if (!play) continue;
                words[opponent].push_back(play->Score());
                littleWords[opponent] += std::ranges::all_of(
                    play->WordsPlayed, [](auto& word) { return word->Tiles.size() == 2; });
                const auto laidBlanks = std::ranges::count_if(
                    play->Tiles, [](auto& tile) { return Tile::IsBlankTile(tile->Flags); });
                if (laidBlanks > 0) {
                    blanks[opponent] += int(laidBlanks);
                    withBlanks[opponent] += play->Score();
                }
            }
        }
        for (auto& [what, times] : report.occurrences) met[what] += times;
        for (auto& [what, milliseconds] : report.maxMilliseconds) {
            slowest[what] = std::max(slowest[what], {milliseconds, seed});
        }
    }
};

static int Cores() {
    cpu_set_t cores;
    return sched_getaffinity(0, sizeof cores, &cores) == 0 ? CPU_COUNT(&cores) : 1;
}

static void PlayGames(
    Sums& sums, std::string_view mode, int games, GameLocale locale, const std::array<Text, 2>& minds) {
    std::atomic<int> next = 1;
    auto play = [&] {
        const std::array opponents{
            MakeMind(minds[0].View()), MakeMind(minds[1].View()), MakeMind(minds[0].View())};
        for (int seed = next++; seed <= games; seed = next++) {
            // The other opponent begins after every two games, not after each, because some modes differ
            // between odd and even seeds.
            const size_t first = size_t(seed / 2 % 2);
            sums.Add(seed, SelfPlay::Play(mode, locale, seed, std::span(opponents).subspan(first, 2)), first);
        }
    };
    std::vector<std::future<void>> workers;
    for (int i = 0; i < Cores(); ++i) workers.push_back(std::async(std::launch::async, play));
    for (auto& worker : workers) worker.get();
}

static int PlayMode(std::string_view mode, int games, GameLocale locale, const std::array<Text, 2>& minds) {
    std::cout << mode << '\n';
    Sums sums;
    const std::clock_t start = std::clock();
    PlayGames(sums, mode, games, locale, minds);
    std::cout << "  " << sums.games << " games, " << sums.broken << " broken, "
              << 1e3 * double(std::clock() - start) / CLOCKS_PER_SEC / games << " ms each\n";
    for (size_t i : {0, 1}) {
        if (sums.seats[i]) {
            std::cout << "  " << minds[i] << ": " << sums.points[i] / sums.seats[i] << " points, "
                      << sums.Won(i) << " % won" << sums.Manner(i) << '\n';
        }
    }
    for (auto& [what, longest] : sums.slowest) {
        std::cout << "  " << what << ": " << longest.first << " ms at most, in game " << longest.second
                  << '\n';
    }
    for (auto& [what, times] : sums.met) std::cout << "    " << times << " × " << what << '\n';
    return sums.broken;
}

// ---- Strengths ----

// Lets two minds play against each other. Returns how many per cent of the games the second one has won.
static double Compare(const char* name, int games, const Text& first, const Text& second) {
    Sums sums;
    PlayGames(sums, "classic", games, GameLocale::English_US, {first, second});
    std::cout << "  " << name << ": " << sums.points[1] / std::max(sums.seats[1], 1) << " points, "
              << sums.Won(1) << " % won" << sums.Manner(1) << ", "
              << sums.slowest["an opponent's answer"].first << " ms for an answer at most\n";
    return sums.Won(1);
}

static Text MindOf(const Server::Skill& skill) {
    return skill.Mind.Empty() ? skill.PersonMind() : skill.Mind;
}

static bool AreStrengthsInOrder(int games) {
    const double noise = 60 / std::sqrt(games);  // how much chance changes a result, in per cent
    static const Server::Content<Server::Cast> cast{"opponents.json"};
    bool isInOrder = true;
    std::cout << "The difficulties that players can choose, each against the one before\n";
    Text before;
    for (auto& [name, skill] : cast->Difficulties) {
        if (!before.Empty()) isInOrder &= Compare(name.Str().c_str(), games, before, MindOf(*skill)) > 50;
        before = MindOf(*skill);
    }
    for (auto* some : {&cast->Opponents, &cast->Residents}) {
        std::cout << "The computer players by their levels, all against the same opponent\n";
        std::vector<Ref<Server::Opponent>> met;
        std::ranges::copy_if(*some, std::back_inserter(met), [](auto& each) {
            return each->Identity != BotIdentity::HIDDEN && each->Identity != BotIdentity::PRACTICE;
        });
        std::ranges::stable_sort(met, {}, [](auto& each) { return each->Level; });
        double least = 0;
        for (auto& opponent : met) {
            const double won =
                Compare(opponent->Name.Str().c_str(), games, "common 0.85", MindOf(*opponent->Skill));
            isInOrder &= won > least - noise;
            least = std::max(least, won);
        }
    }
    std::cout << (isInOrder ? "The order is correct.\n" : "The order is wrong.\n");
    return isInOrder;
}

// ---- Chances ----

// How much a player's lead grows between a certain number of tiles in the bag and the end, over all games.
struct Growth {
    double games = 0, sum = 0, squares = 0;
    void Add(double points) {
        ++games;
        sum += points;
        squares += points * points;
    }
};

static void NoteLeads(const GameDetailDto& game, std::span<Growth> growth) {
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game.Data);
    std::map<int, int> points;
    int left = classic->BoardLayout->TileBagState->TilesLeft() -
        BoardLayout::RACK_TILE_MAX * int(game.Players.size());
    auto leadOf = [&](int userId, auto scoreOf) {
        int lead = 0;
        for (auto& player : game.Players) {
            lead += player->UserId == userId ? scoreOf(*player) : -scoreOf(*player);
        }
        return lead;
    };
    for (auto& action : classic->Actions) {
        if (!action.Is<CompleteTurnActionBase>()) continue;
        const int now = leadOf(action->UserId, [&](auto& player) { return points[player.UserId]; });
        growth[size_t(std::max(left, 1))].Add(
            leadOf(action->UserId, [](auto& player) { return player.Score; }) - now);
        points[action->UserId] += action->Score();
        if (auto play = action.As<PlayTilesAction>()) left = std::max(0, left - int(play->Tiles.size()));
    }
}

// Assumes that the growth of a lead has a normal distribution for each number of tiles. If there are few
// games with this number, those with similar numbers are used, too.
static void WriteChances(const char* file, int games) {
    static constexpr int MostLead = 300, MostTiles = 93, Reach = 4;
    std::array<Growth, MostTiles + 1> growth;
    const std::array opponents{MakeMind("common 0.85"), MakeMind("common 0.85")};
    for (int seed = 1; seed <= games; ++seed) {
        const auto report = SelfPlay::Play("classic", GameLocale::English_US, seed, opponents);
        if (report.error.empty() && report.game->Status == GameStatus::Won) NoteLeads(*report.game, growth);
    }
    std::ofstream out(file);
    for (int tiles = 1; tiles <= MostTiles; ++tiles) {
        Growth near;
        for (int reach = Reach; near.games < 30 && reach <= MostTiles; ++reach) {
            near = {};
            for (int i = std::max(1, tiles - reach); i <= std::min(MostTiles, tiles + reach); ++i) {
                near.games += growth[size_t(i)].games;
                near.sum += growth[size_t(i)].sum;
                near.squares += growth[size_t(i)].squares;
            }
        }
        const double mean = near.sum / near.games;
        const double deviation = std::sqrt(near.squares / near.games - mean * mean);
        for (int lead = -MostLead; lead <= MostLead; ++lead) {
            out << lead << ' ' << tiles << ' '
                << std::round(500 * std::erfc(-(lead + mean) / deviation / std::sqrt(2))) / 1000 << '\n';
        }
    }
}

int main(int count, char** arguments) try {
    if (count == 4 && arguments[1] == std::string_view("chances")) {
        RegisterRules();
        WriteChances(arguments[2], std::atoi(arguments[3]));
        return 0;
    }
    if (count == 3 && arguments[1] == std::string_view("strengths")) {
        RegisterRules();
        for (auto type : {DawgType::Full, DawgType::Common}) {
            DictionaryManager::ForLocale(GameLocale::English_US, type);
        }
        return !AreStrengthsInOrder(std::atoi(arguments[2]));
    }
    if (count != 6) throw InvalidArgument("the arguments must be GAMES MODE LOCALE FIRST SECOND");
    const int games = std::atoi(arguments[1]);
    const std::string_view wanted = arguments[2];
    const GameLocale locale = ToGameLocale(arguments[3]);
    if (games < 1 || !IsInUse(locale)) {
        throw InvalidArgument("GAMES must be a number, and LOCALE a locale such as en-us");
    }
    RegisterRules();
    // Load the word lists now, so that the time for this doesn't count as thinking.
    for (auto type : {DawgType::Full, DawgType::Common}) DictionaryManager::ForLocale(locale, type);

    int broken = 0;
    for (auto mode : wanted == "all" ? SelfPlay::Modes() : std::vector{wanted}) {
        broken += PlayMode(mode, games, locale, {arguments[4], arguments[5]});
    }
    return broken > 0;
} catch (const std::exception& e) {
    std::cerr << "selfplay: " << e.what() << '\n';
    return 1;
}
