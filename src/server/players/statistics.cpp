#include "server/players/statistics.h"

#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/game_day.h"
#include "rules/board/mode_rules.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/classic_stats.h"
#include "server/core/packing.h"
#include "server/economy/collections.h"
#include "server/games/opponents.h"
#include "server/modes/daily_puzzle.h"
#include "server/players/accounts.h"
#include "server/players/places.h"
#include "social/api/records/stat_keys.h"

namespace Lexaro::Server {

using LexaroStats::Page;
using Counters = OrderedMap<Text, int>;

static constexpr int MaxStoredPlays = 50;  // for each player, in duels and in other matches

int64_t PlayerStatistics::GetStat(int userId, const Text& key) {
    auto profile = FindProfile(database, userId);
    return profile ? profile->Stats->UserStats.Get(key) : 0;
}

// The names of all counters to which a game of this mode adds for a statistic: its own, and those of the
// groups that the mode belongs to. They are cached, because a list of friends asks for hundreds of them.
static const std::set<Text>& CounterNamesOf(const Text& root, const Page& page, GameMode mode) {
    static std::map<std::tuple<Text, GameMode, GameMode>, std::set<Text>> namesByCounter;
    auto& names = namesByCounter[{root, page.mode, mode}];
    if (names.empty()) {
        const auto groupings = LexaroStats::GetImpactedGroupings(root, GameType::LEXARO, mode);
        names.insert(groupings.begin(), groupings.end());
        names.insert({root, page.CounterKey(root)});
    }
    return names;
}

static void AddToCounters(Counters& counters, const Page& page, GameMode mode, const Counters& updates) {
    for (auto& [root, increase] : updates) {
        if (increase == 0) continue;
        for (auto& name : CounterNamesOf(root, page, mode)) counters[name] += increase;
    }
}

static void UpdateAverages(Counters& counters, const Page& page) {
    auto setAverage = [&](const Text& name, const Text& sum, const Text& count) {
        if (const int many = counters.Get(count); many > 0) {
            counters.Set(name, (counters.Get(sum) + many / 2) / many);
        }
    };
    setAverage("Words.AverageScore", "Words.TotalScore", "Words.PlayedCount");
    setAverage(page.CounterKey("Words.AverageScore"), page.CounterKey("Words.TotalScore"),
        page.CounterKey("Words.PlayedCount"));
    setAverage(page.CounterKey("AverageScore"), page.CounterKey("Game.PlayedGamesTotalScore"),
        page.CounterKey("GamesPlayed"));
}

// ---- Computer players ----

static int InitialElo(const Opponent& opponent) {
    return int(700 * (opponent.Skill->Choice - 0.45));
}

// Statistics that fit the player's level and skill, as if it had played for long. Partners for practice have
// only an Elo rating.
static Ref<ProfileStatsDTO> MakeInitialStatistics(const Opponent& opponent) {
    const double skill = opponent.Skill->Choice;
    auto stats = Make<ProfileStatsDTO>();
    stats->UserStats.Set(EloKey, InitialElo(opponent));
    if (opponent.Identity == BotIdentity::PRACTICE) return stats;
    // The best players know all words, and score more points with them.
    const int forAllWords = skill < 0.95 ? 0 : 9;
    const int games = 4 * opponent.Level;
    const int turns = 17 * games;
    const int averageWordScore = int(9 + 11 * skill) + forAllWords;
    const int wins = int(games * (0.15 + 0.6 * skill));
    // How often the player makes a play that the best players make in `ofTheBest` of their turns.
    auto countPlays = [&](double ofTheBest) { return int(turns * ofTheBest * skill * skill * skill); };
    const Page page(GameMode::MODERN);
    AddToCounters(stats->UserStats, page, page.mode,
        {{"GamesPlayed", games}, {"Wins", wins}, {"Losses", games - wins}, {"TurnBased.TurnsTaken", turns},
            {"Words.PlayedCount", turns}, {"Words.TotalScore", turns * averageWordScore},
            {"Game.PlayedGamesTotalScore", turns * averageWordScore},
            {"HighScore", 20 * averageWordScore + opponent.Level},
            {"Words.LargestScore", 3 * averageWordScore + opponent.Level},
            {"Game.LongestWinStreak", std::min(wins, 1 + int(8 * skill))},
            {"Words.ScoreBuckets.Thirty", countPlays(0.3)}, {"Words.ScoreBuckets.Forty", countPlays(0.12)},
            {"Words.ScoreBuckets.Fifty", countPlays(0.06)}, {"BingoWordsPlayed", countPlays(0.03)},
            {"Words.Length.2", turns / 5}});
    UpdateAverages(stats->UserStats, page);
    return stats;
}

Ref<ProfileStatsDTO> StatisticsOf(Database& database, const ProfileDTO& profile) {
    auto* opponent = FindOpponent(profile.UserId);
    if (!opponent) return profile.Stats;
    auto rows = database.Run("SELECT stats FROM opponent_stats WHERE user = ?", {profile.UserId});
    const auto kept = rows.empty() ? nullptr : UnpackStored<ProfileStatsDTO>(rows[0][0]);
    if (!kept) return MakeInitialStatistics(*opponent);
    // Computer players always play as well as at first.
    int& elo = kept->UserStats[EloKey];
    elo = std::max(elo, InitialElo(*opponent));
    return kept;
}

std::vector<int> NearestInElo(Database& database, int userId, std::vector<int> others, size_t maxCount) {
    auto eloOf = [&](int id) {
        const auto profile = FindProfile(database, id);
        // The disk may have damaged the profile or the statistics.
        const auto stats = profile ? StatisticsOf(database, *profile) : nullptr;
        return stats ? stats->UserStats.Get(EloKey) : 0;
    };
    const int own = eloOf(userId);
    std::map<int, int> distances;
    for (int id : others) {
        const int ahead = eloOf(id) - own;
        // Stronger players count as twice as far away, because weaker ones are preferred.
        distances[id] = ahead > 0 ? ahead * 2 : -ahead;
    }
    std::ranges::stable_sort(others, {}, [&](int id) { return distances[id]; });
    others.resize(std::min(others.size(), maxCount));
    return others;
}

// ---- Counting ----

namespace {

// How a game changes the ratings of all players for whom it counts. They share one point: the winner gets it,
// or those who have tied.
struct RatedGame {
    std::vector<int> ratings;  // before the game
    int tieCount = 0;

    // How much more of the point a player gets than the ratings promise, from -1 to 1.
    double SurplusOf(int rating, const Counters& result) const {
        double sum = 0;
        for (int each : ratings) sum += std::pow(10, (each - rating) / 400.0);
        const double points = result.Get("Ties") > 0 ? 1.0 / tieCount : result.Get("Wins");
        return points - 1 / sum;
    }
};

// Adds a game to the statistics of one player.
struct StatisticsWriter {
    Database& database;
    const GameDetailDto& game;
    int userId;
    ProfileStatsDTO& stats;
    Page page{game.GameMode};

    int& Counter(const char* root) { return stats.UserStats[page.CounterKey(root)]; }
    // Notes today as the last day on which the statistic has changed. Clients need that for a few of them.
    void StoreDate(const Text& root) {
        using namespace LexaroStats::LastDatePlayed;
        if (!IsKeyWhitelisted(root)) return;
        const int today = GetDayValue(Clock::Instance()->ServerTime().ToLocalTime());
        for (auto& name : CounterNamesOf(root, page, game.GameMode)) {
            stats.UserStats.Set(GetLastDatePlayedDayStatKey(name), today);
        }
    }
    void AddUpdates(const Counters& updates) {
        AddToCounters(stats.UserStats, page, game.GameMode, updates);
        for (auto& [root, increase] : updates) {
            if (increase > 0) StoreDate(root);
        }
    }
    // Keeps the highest value of a statistic. Returns whether this one is higher than before.
    bool RaiseRecord(const char* root, int value) {
        if (value <= Counter(root)) return false;
        Counter(root) = value;
        StoreDate(root);
        return true;
    }

    void StorePlay(const Ref<StatWordPlay>& play) {
        const bool isDuel = ModeRules::KeepsDuelPlays(page.mode);
        if (play->PlayedWords.empty() || !ModeRules::KeepsPlays(page.mode)) return;
        if (!isDuel) UpdateRecords(play);
        database.Run("INSERT INTO recent_plays (user, time, play, duel) VALUES (?, ?, ?, ?)",
            {userId, Clock::Instance()->ServerTime().Ticks(), Pack(*play), isDuel});
        database.Run(
            "DELETE FROM recent_plays WHERE id IN (SELECT id FROM recent_plays "
            "WHERE user = ? AND duel = ? ORDER BY id DESC LIMIT -1 OFFSET ?)",
            {userId, isDuel, MaxStoredPlays});
    }
    void UpdateRecords(const Ref<StatWordPlay>& play) {
        auto storePlay = [&](const char* before, const char* after) {
            stats.WordStats.Set(page.NamedKey(before, after), play);
            if (ModeRules::IsOrdinary(page.mode)) stats.WordStats.Set(Concat(before, after), play);
        };
        if (RaiseRecord("Words.LargestScore", play->Score())) storePlay("Highest", "ScoringWord");
        if (RaiseRecord("Words.Longest", int(play->LongestWord()->Letters.size()))) {
            storePlay("LongestWord", "");
        }
        if (play->IsBingo()) {
            storePlay("LastBingo", "Word");
            StoreDate("Words.LastBingo");
        }
    }

    void AddResult(const Counters& result, const RatedGame& rated) {
        AddToCounters(stats.UserStats, page, game.GameMode, result);
        AddToCounters(stats.UserStats, page, game.GameMode, LexaroGameEndEvent(game, userId).StatUpdates);
        // In games with challenges, it isn't certain until now which words stand.
        if (!ModeRules::CountsWords(game.GameMode)) {
            AddUpdates(LexaroDotComGameEndEvent(game, userId).StatUpdates);
        }
        const bool won = result.Get("Wins") > 0;
        const int streak = won ? Counter("Game.WinStreak") + 1 : 0;
        Counter("Game.WinStreak") = streak;
        Counter("WinStreak") = streak;
        RaiseRecord("Game.LongestWinStreak", streak);
        RaiseRecord("HighScore", game.Player(userId)->Score);

        int& elo = stats.UserStats[EloKey];
        // The rating of new players changes faster, so that they soon meet opponents of their strength.
        static constexpr int GamesOfNewcomers = 10, NewcomerStep = 96, UsualStep = 32;
        const bool isNewcomer =
            !FindOpponent(userId) && stats.UserStats.Get("GamesPlayed") <= GamesOfNewcomers;
        elo += int(std::lround((isNewcomer ? NewcomerStep : UsualStep) * rated.SurplusOf(elo, result)));
    }
};

}

static Ref<HeadToHeadStatsDto> HeadToHead(Database& database, int userId, int otherId) {
    auto rows =
        database.Run("SELECT stats FROM head_to_head WHERE user = ? AND other = ?", {userId, otherId});
    return UnpackStoredOrNew<HeadToHeadStatsDto>(rows);
}

// How many words the user has laid against the other player. HeadToHeadStatsDto has only those of both
// together.
static int CountOwnWords(Database& database, int userId, int otherId, const HeadToHeadStatsDto& record) {
    auto rows =
        database.Run("SELECT words FROM head_to_head WHERE user = ? AND other = ? AND words IS NOT NULL",
            {userId, otherId});
    // Some records don't have this number. Then half of all words are a good guess.
    return rows.empty() ? record.TotalMovesMade / 2 : rows[0][0].To<int>();
}

static void UpdateHeadToHead(
    Database& database, const GameDetailDto& game, int userId, int otherId, const Counters& result) {
    auto record = HeadToHead(database, userId, otherId);
    const bool won = result.Get("Wins") > 0;
    const bool tied = result.Get("Ties") > 0;
    const bool lost = !won && !tied;
    record->OpponentId = otherId;
    ++record->GamesPlayed;
    record->GamesCompleted = record->GamesPlayed;
    if (won) {
        ++record->Wins;
        record->LastGameStatus = GameStatus::Won;
    } else if (tied) {
        ++record->Ties;
        record->LastGameStatus = GameStatus::Tied;
    } else {
        ++record->Losses;
        record->LastGameStatus = GameStatus::Lost;
    }
    record->CurrentWinStreak = won ? record->CurrentWinStreak + 1 : 0;
    record->CurrentLosingStreak = lost ? record->CurrentLosingStreak + 1 : 0;
    record->LongestWinStreak = std::max(record->LongestWinStreak, record->CurrentWinStreak);
    record->LongestLosingStreak = std::max(record->LongestLosingStreak, record->CurrentLosingStreak);
    const int score = game.Player(userId)->Score;
    const int otherScore = game.Player(otherId)->Score;
    record->HighestScore = std::max(record->HighestScore, score);
    record->OpponentHighestScore = std::max(record->OpponentHighestScore, otherScore);
    record->TotalScore += score;
    record->OpponentTotalScore += otherScore;
    record->AvgScore = record->TotalScore / record->GamesPlayed;
    record->OpponentAvgScore = record->OpponentTotalScore / record->GamesPlayed;
    int words = CountOwnWords(database, userId, otherId, *record);
    for (auto& action : GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions) {
        if (action.Is<PlayTilesAction>()) ++record->TotalMovesMade;
        if (action.Is<PlayTilesAction>() && action->UserId == userId) ++words;
    }
    record->AvgMoveScore = record->TotalScore / std::max(words, 1);
    record->OpponentAvgMoveScore = record->OpponentTotalScore / std::max(record->TotalMovesMade - words, 1);
    database.Run(
        "INSERT OR REPLACE INTO head_to_head VALUES (?, ?, ?, ?)", {userId, otherId, Pack(*record), words});
}

// The user's plays that have raised these events. Each play raises one event, so these are the user's last
// plays, as many as there are such events.
static std::vector<Ref<PlayTilesAction>> FindNewPlays(
    const GameRulesDataParcel& rules, int userId, const auto& events) {
    auto count = std::ranges::count_if(events, [&](auto& event) {
        auto turn = event.template As<LexaroGameTurnTakenEvent>();
        return turn && turn->UserId == userId;
    });
    std::vector<Ref<PlayTilesAction>> plays;
    for (auto& action : rules.Actions | std::views::reverse) {
        if (std::ssize(plays) < count && action->UserId == userId && action.Is<PlayTilesAction>()) {
            plays.insert(plays.begin(), action.As<PlayTilesAction>());
        }
    }
    return plays;
}

// Counts for the weekly leaderboards what a computer player has done today. For people, the quests count it.
static void UpdateDailyTallies(
    Database& database, int opponentId, const Counters& before, const Counters& now) {
    for (const char* key : {"Words.TotalScore", "Wins"}) {
        const int increase = now.Get(key) - before.Get(key);
        if (increase > 0) {
            database.Run(
                "INSERT INTO tallies VALUES (?1, ?2, ?3, ?4) ON CONFLICT DO UPDATE SET count = count + ?4",
                {opponentId, key, DayNumber(), increase});
        }
    }
}

// What the end of a game adds to a player's statistics. If this has no "GamesPlayed", the game doesn't count:
// it was declined or given up at once, or the player was alone.
static Counters ResultStatisticsFor(int userId, const GameDetailDto& game) {
    if (!game.IsGameOver() || game.Players.size() < 2) return {};
    Counters result = TurnBasedGameEndEvent(game, userId).StatUpdates;
    if (game.Players.size() == 2) {
        // In some modes, players lose if they give up, however short the game was. The game warns them of
        // that. A duel that couldn't begin has no winner.
        if (game.Status == GameStatus::Resigned && game.WinningPlayerId &&
            !TurnBasedGameEndEvent::IsCancelled(game)) {
            const bool gaveUp = game.ResigningPlayerId == userId;
            result.Set("GamesPlayed", 1);
            result.Set(gaveUp ? "Resigns" : "Wins", 1);
            // In the other modes, LexaroDotComGameEndEvent counts the game as completed.
            if (!gaveUp && ModeRules::CountsWords(game.GameMode)) result.Set("GamesCompleted", 1);
        }
        return result;
    }

    // If one of several players leaves, the others play on.
    auto findLeave = [&](int id) {
        auto& actions = GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions;
        const auto leave = std::ranges::find_if(actions,
            [&](auto& action) { return action->UserId == id && action.template Is<PlayerLeaveAction>(); });
        return leave == actions.end() ? nullptr : *leave;
    };
    std::map<int, int> remainingScores;  // the scores of the players who haven't left
    for (auto& player : game.Players) {
        if (!findLeave(player->UserId)) remainingScores[player->UserId] = player->Score;
    }
    const auto ownLeave = findLeave(userId);
    const bool hasDeclined = ownLeave && ownLeave.Is<PlayerLeaveByRejectAction>();
    if (hasDeclined) return {};
    if (remainingScores.size() < 2 && !TurnBasedGameEndEvent::IsQualified(game)) return {};
    if (result.Remove("Ties")) {
        const bool isAmongTheBest =
            !ownLeave && remainingScores[userId] == std::ranges::max(remainingScores | std::views::values);
        result.Set(isAmongTheBest ? "Ties" : "Losses", 1);
    }
    return result;
}

// Saves the profile of a person, or the statistics of a computer player. `before` has the counters as they
// were before the game.
static void SaveStatistics(Database& database, const ProfileDTO& profile, const Counters& before) {
    if (!FindOpponent(profile.UserId)) return SaveProfile(database, profile);
    database.Run(
        "INSERT OR REPLACE INTO opponent_stats VALUES (?, ?)", {profile.UserId, Pack(*profile.Stats)});
    UpdateDailyTallies(database, profile.UserId, before, profile.Stats->UserStats);
}

std::vector<Ref<ProfileDTO>> UpdateStatistics(Database& database, GameDetailDto& game) {
    auto rules = GetParcelOrFail<GameRulesDataParcel>(game.Data);
    const auto events = std::exchange(rules->Events, {});
    auto isAffected = [&](int userId) {
        return game.IsGameOver() || std::ranges::any_of(events, [&](auto& event) {
            auto own = event.template As<UserDataEvent>();
            return own && own->UserId == userId;
        });
    };
    std::vector<Ref<ProfileDTO>> profiles;
    RatedGame rated;
    auto ratings = Make<EloDataParcel>();
    for (auto& player : game.Players) {
        auto profile = isAffected(player->UserId) ? FindProfile(database, player->UserId) : nullptr;
        if (profile) {
            profile->Stats = StatisticsOf(database, *profile);
            ratings->PreGamePlayersElo.Set(player->UserId, profile->Stats->UserStats.Get(EloKey));
            profiles.push_back(profile);
        }
        const Counters result = ResultStatisticsFor(player->UserId, game);
        if (!result.Contains("GamesPlayed")) continue;
        // Without a profile, for example of a computer player who was removed, this is 0, as for beginners.
        rated.ratings.push_back(ratings->PreGamePlayersElo.Get(player->UserId));
        rated.tieCount += result.Get("Ties");
    }
    for (auto& profile : profiles) {
        const int userId = profile->UserId;
        auto& counters = profile->Stats->UserStats;
        const Counters before = counters;
        StatisticsWriter writer{database, game, userId, *profile->Stats};
        for (auto& event : events) {
            auto statsEvent = event.As<StatsUpdateEvent>();
            if (!statsEvent || statsEvent->UserId != userId || statsEvent.Is<TurnBasedGameEndEvent>()) {
                continue;
            }
            writer.AddUpdates(statsEvent->StatUpdates);
        }
        for (auto& play : FindNewPlays(*rules, userId, events)) {
            writer.StorePlay(ToStatWordPlay(*play, GetParcelOrFail<GameHeaderDataParcel>(game.Data)->Locale));
        }

        const Counters result = ResultStatisticsFor(userId, game);
        if (result.Contains("GamesPlayed")) {
            writer.AddResult(result, rated);
            ratings->PostGamePlayersElo.Set(userId, counters.Get(EloKey));
            if (profiles.size() == 2) {
                const auto& opponent = profiles[profile == profiles[0] ? 1 : 0];
                UpdateHeadToHead(database, game, userId, opponent->UserId, result);
            }
        }
        UpdateAverages(counters, writer.page);
        SaveStatistics(database, *profile, before);
    }
    if (!ratings->PostGamePlayersElo.Empty()) game.Data.push_back(ratings);
    return profiles;
}

// ---- Reading ----

std::vector<Ref<StatWordPlay>> RecentPlays(Database& database, int userId, int count, bool ofDuels) {
    std::vector<Ref<StatWordPlay>> plays;
    for (auto& row :
        database.Run("SELECT play FROM recent_plays WHERE user = ? AND duel = ? ORDER BY id DESC LIMIT ?",
            {userId, ofDuels, count})) {
        if (auto play = UnpackStored<StatWordPlay>(row[0])) plays.insert(plays.begin(), play);
    }
    return plays;
}

std::optional<int> UsualWordScore(Database& database, int userId) {
    static constexpr int FewestWords = 50;
    PlayerStatistics statistics(database);
    if (statistics.GetStat(userId, "Words.PlayedCount") < FewestWords) return std::nullopt;
    return int(statistics.GetStat(userId, "Words.AverageScore"));
}

DateTime LastWordDate(Database& database, int userId) {
    return DateTime(database
            .Run(
                "SELECT coalesce(max(time), 0) FROM recent_plays WHERE user = ? AND duel = 0", {userId})[0][0]
            .To<int64_t>());
}

// The figures that are compared with those of other players, by the names of their percentiles.
static Figures ComparedFigures(const Counters& counters) {
    Figures figures;
    for (Page page : {Page(GameMode::MODERN), Page(GameMode::EXPRESS)}) {
        auto addFigure = [&](const Text& name, int value) {
            if (value > 0) figures.Set(name, value);
        };
        auto counter = [&](const char* root) { return counters.Get(page.CounterKey(root)); };
        addFigure(page.NamedKey("Words.Average", "ScorePercentile"), counter("Words.AverageScore"));
        addFigure(page.NamedKey("Words.Highest", "ScorePercentile"), counter("Words.LargestScore"));
        addFigure(page.NamedKey("Game.Average", "ScorePercentile"), counter("AverageScore"));
        addFigure(page.NamedKey("Game.Highest", "ScorePercentile"), counter("HighScore"));
        // With fewer games, a single win would make the best rate of all.
        constexpr int fewestGames = 10;
        const int games = counter("GamesPlayed");
        if (games >= fewestGames) {
            addFigure(page.NamedKey("WinRate", "Percentile"), 100 * counter("Wins") / games);
        }
    }
    return figures;
}

Figures CountedFigures(Database& database, const ProfileDTO& profile) {
    return ComparedFigures(StatisticsOf(database, profile)->UserStats);
}

void AddStatistics(Call& call, ProfileDTO& profile) {
    auto& database = call.database;
    const int viewerId = call.userId;
    profile.Stats = StatisticsOf(database, profile);
    profile.Stats->UserStats.Set("Collections.Completed", CompletedSetCount(database, profile.UserId));
    profile.Stats->UserStats.Set("GamesPlayed.TOURNAMENT_STYLE",
        database.Run("SELECT count(*) FROM arena_games WHERE user = ?", {profile.UserId})[0][0].To<int>());
    if (!HasPuzzleStreak(database, profile.UserId)) {
        profile.Stats->UserStats.Remove("WinStreak.ANAGRAM.DAILY_PUZZLE");
    }
    if (profile.UserId != viewerId) profile.HeadToHead = HeadToHead(database, viewerId, profile.UserId);
    if (profile.UserId != viewerId || profile.Stats->UserStats.Get("Words.PlayedCount") == 0) return;

    const Places places(call);
    for (auto& [percentileName, value] : ComparedFigures(profile.Stats->UserStats)) {
        if (auto percentile = places.PercentileOf(viewerId, percentileName, value)) {
            profile.Stats->UserStats.Set(percentileName, *percentile);
        }
    }
}

}
