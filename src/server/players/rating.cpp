// A player's rating follows from his statistics whenever somebody asks; "score-config" among the settings says how.
#include "social/api/records/rating.h"

#include "base/numbers.h"
#include "platform/foundation/errors.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/economy/collections.h"
#include "server/modes/arenas.h"
#include "server/modes/calendar.h"
#include "server/players/accounts.h"
#include "server/players/statistics.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/rating_config.h"
#include "social/api/records/stat_keys.h"
#include "social/api/records/statistics.h"

namespace Lexaro::Server {

// What earns all of a figure's points.
static constexpr double FullWordAverage = 32, FullElo = 500, EloOfNothing = -200, FullTwoLetterWords = 200, FullExercises = 70, FullTickets = 50;
static constexpr double FullPlacements = 10, FullTrophies = 800, FullStars = 40;  // of the last rooms
static constexpr double FullCards = 90, FullTiles = 25, FullChests = 60, FullSets = 12;
static constexpr int GamesToSettle = 5, WordsToSettle = 10;  // before that, skill counts in part

static Ref<ScoreConfig> ReadConfig() {
    const Value setting = ReadContent<Value>("settings.json").As<Value::Map>().Get("score-config");
    return setting.Is<Value::Map>() ? FromJson<ScoreConfig>(ToJson(setting)) : ScoreConfig::GenerateDefault();
}

// All that have places among those of other players.
static std::vector<Ref<Kpi>> Figures(const LexaroScore& score) {
    auto& core = *score.Core;
    auto& duels = *score.Duels;
    auto& arena = *score.Arena;
    auto& cards = *score.Collections;
    auto& club = *score.Club;
    return {core.AverageWordScore, core.Elo, core.TurnsTaken, core.BigPlays, score.Core, duels.AverageWordScore, duels.WinRate, duels.TurnsTaken,
            duels.BigPlays, score.Duels, arena.AverageGameScore, arena.TopPlacements, arena.TrophiesEarned, arena.StarsEarned, score.Arena,
            cards.CardsCollected, cards.TilesEarned, cards.StandardChests, cards.ThemedChests, cards.AlbumsCompleted, score.Collections,
            club.ExercisesCompleted, club.TwoLetterWordsProgress, club.TicketsSpent, club.PvpPointsScored, score.Club};
}

namespace {

// Rates one player, part by part.
struct Rater {
    Database& database;
    const int userId;
    const Ref<ProfileStatsDTO> stats;
    const ScoreConfig& config;
    const double idleHours;  // since the last word
    mutable bool isFading = false;  // something in the part that is being rated

    template <class K = Kpi>
    Ref<K> Earned(const KpiConfig& of, double points) const {
        auto kpi = Make<K>();
        kpi->Score = std::clamp(int(points), 0, std::max(of.MaxScore, 0));
        const int lost = of.Decay ? std::clamp(kpi->Score - of.Decay->Min, 0, of.Decay->PointsLost(idleHours)) : 0;
        kpi->Score -= lost;
        isFading |= kpi->IsDecaying = lost > 0;
        return kpi;
    }

    int Count(const Text& key) const { return stats->UserStats.Get(key); }
    double Settled(const Text& key, int needed) const { return std::min(Count(key), needed) / double(needed); }
    int Rows(const char* query) const { return database.Run(query, {userId})[0][0].To<int>(); }

    // The statistics of a kind of game stand under names of their own.
    using Name = std::function<Text(const char*)>;
    Ref<Kpi> BigPlays(const KpiConfig& of, const Name& name) const {
        const int from30 = Count(name("Words.ScoreBuckets.Thirty")), from40 = Count(name("Words.ScoreBuckets.Forty")), from50 = Count(name("Words.ScoreBuckets.Fifty"));
        return Earned(of, (from30 - from40) * of.UnitsPer30Play + (from40 - from50) * of.UnitsPer40Play + from50 * of.UnitsPer50Play);
    }
    Ref<AverageWordScoreKpi> WordScore(const KpiConfig& of, double average, const Name& name) const {
        return Earned<AverageWordScoreKpi>(of, of.MaxScore * average / FullWordAverage * Settled(name("Words.PlayedCount"), WordsToSettle));
    }

    Ref<Core> Matches() const {
        const Name name = [](const char* root) { return Text(root); };
        auto& of = *config.ClassicConfig;
        auto core = Make<Core>();
        const auto plays = RecentPlays(database, userId, of.AverageWordScore->HistorySize);
        double average = plays.empty() ? Count("Words.AverageScore") : 0;
        for (auto& play : plays) average += play->Score() / double(plays.size());
        core->AverageWordScore = WordScore(*of.AverageWordScore, average, name);
        core->AverageWordScore->LastWordScores = plays;
        core->Elo = Earned(*of.Elo, of.Elo->MaxScore * (Count(EloKey) - EloOfNothing) / (FullElo - EloOfNothing) * Settled("GamesPlayed", GamesToSettle));
        core->TurnsTaken = Earned(*of.TurnsTaken, Count("TurnBased.TurnsTaken") * of.TurnsTaken->UnitsPerTurn);
        core->BigPlays = BigPlays(*of.BigPlays, name);
        core->Score = core->AverageWordScore->Score + core->Elo->Score + core->TurnsTaken->Score + core->BigPlays->Score;
        return core;
    }

    Ref<Duels> Duelling() const {
        const Name name = [page = LexaroStats::Page(GameMode::DUEL)](const char* root) { return page.Counter(root); };
        auto& of = *config.DuelsConfig;
        auto duels = Make<Duels>();
        const int games = Count(name("GamesPlayed")), wins = Count(name("Wins")), ties = Count(name("Ties"));
        duels->AverageWordScore = WordScore(*of.AverageWordScore, Count(name("Words.AverageScore")), name);
        duels->WinRate = Earned<WinRateKpi>(*of.WinRate, of.WinRate->MaxScore * (wins + 0.5 * ties) / std::max(games, 1) * Settled(name("GamesPlayed"), GamesToSettle));
        duels->WinRate->Wins = wins, duels->WinRate->Ties = ties, duels->WinRate->Losses = std::max(games - wins - ties, 0);
        duels->TurnsTaken = Earned(*of.TurnsTaken, Count(name("TurnBased.TurnsTaken")) * of.TurnsTaken->UnitsPerTurn);
        duels->BigPlays = BigPlays(*of.BigPlays, name);
        duels->Score = duels->AverageWordScore->Score + duels->WinRate->Score + duels->TurnsTaken->Score + duels->BigPlays->Score;
        return duels;
    }

    Ref<Arena> Arenas() const {
        auto& of = *config.ArenaConfig;
        const ArenaRecord record = ArenaRecordOf(database, userId, std::max(of.AverageGameScore->HistorySize, 1));
        auto arena = Make<Arena>();
        arena->AverageGameScore = Earned<AverageGameScoreKpi>(*of.AverageGameScore, of.AverageGameScore->MaxScore * record.strength);
        arena->AverageGameScore->DaroRedi = record.wordFind.Average();
        arena->AverageGameScore->Rush = record.rush.Average();
        arena->AverageGameScore->Veruvov = record.tumbler.Average();
        const double places = record.first + 0.6 * record.upToThird + 0.3 * record.upToTenth;
        arena->TopPlacements = Earned<TopPlacementsKpi>(*of.TopPlacements, of.TopPlacements->MaxScore * places / FullPlacements);
        arena->TopPlacements->Tier1 = record.first, arena->TopPlacements->Tier2 = record.upToThird, arena->TopPlacements->Tier3 = record.upToTenth;
        arena->TrophiesEarned = Earned(*of.TrophiesEarned, of.TrophiesEarned->MaxScore * record.trophies / FullTrophies);
        arena->StarsEarned = Earned(*of.StarsEarned, of.StarsEarned->MaxScore * record.stars / FullStars);
        arena->Score = arena->AverageGameScore->Score + arena->TopPlacements->Score + arena->TrophiesEarned->Score + arena->StarsEarned->Score;
        return arena;
    }

    Ref<Collections> Collected() const {
        auto& of = *config.CollectionsConfig;
        auto part = [this](const Ref<KpiConfig>& kpi, int count, double all) { return Earned(*kpi, kpi->MaxScore * count / all); };
        auto cards = Make<Collections>();
        cards->CardsCollected = part(of.CardCollection, Rows("SELECT count(*) FROM possessions WHERE user = ? AND count > 0 AND key LIKE 'CollectionsItem.%'"), FullCards);
        cards->TilesEarned = part(of.TilesEarned, Rows("SELECT count(*) FROM possessions WHERE user = ? AND count > 0 AND key LIKE 'Tile.%'"), FullTiles);
        cards->StandardChests = part(of.StandardChests, Rows("SELECT count(*) FROM prize_boxes WHERE user = ? AND contents NOTNULL"), FullChests);
        cards->ThemedChests = part(of.ThemedChests, Rows("SELECT count(*) FROM card_packs WHERE user = ? AND state > 0"), FullChests);
        cards->AlbumsCompleted = part(of.AlbumsCompleted, CompletedSets(database, userId), FullSets);
        cards->Score = cards->CardsCollected->Score + cards->TilesEarned->Score + cards->StandardChests->Score + cards->ThemedChests->Score;
        return cards;
    }

    Ref<Club> Clubs() const {
        const int tickets = Rows("SELECT ifnull(sum(price), 0) FROM arena_games WHERE user = ? AND paid = 'Tickets'");
        auto &twoLetter = *config.ClubConfig->TwoLetter, &points = *config.ClubConfig->PvpPoints, &steps = *config.ClubConfig->ExercisesCompleted;
        auto club = Make<Club>();
        const int done = Rows("SELECT ifnull(sum(acknowledged), 0) FROM challenges WHERE user = ? AND id LIKE '500-%'");  // steps of weekly exercises
        club->ExercisesCompleted = Earned<ExercisesCompletedKpi>(steps, steps.MaxScore * done / FullExercises);
        club->TwoLetterWordsProgress = Earned(twoLetter, twoLetter.MaxScore * (Count("Words.Length.2") - Count("Words.Length.3")) / FullTwoLetterWords);
        club->TicketsSpent = Earned(*config.ClubConfig->TicketSpent, config.ClubConfig->TicketSpent->MaxScore * tickets / FullTickets);
        club->PvpPointsScored = Earned(points, Count("Words.TotalScore") * points.UnitsPerPoint);
        club->Score = club->ExercisesCompleted->Score + club->TwoLetterWordsProgress->Score + club->TicketsSpent->Score + club->PvpPointsScored->Score;
        return club;
    }
};

}

static Ref<LexaroScore> Rate(Database& database, const ProfileDTO& profile, const ScoreConfig& config) {
    auto score = Make<LexaroScore>();
    score->UserId = profile.UserId;
    score->LastUpdate = LastCounted(database, profile.UserId);
    const bool hasPlayed = score->LastUpdate != DateTime();  // here; computer players never rest
    const Rater rater{database, profile.UserId, StatisticsOf(database, profile), config, hasPlayed ? (Now() - score->LastUpdate).TotalHours() : 0};
    auto rated = [&](auto part) {
        part->IsDecaying = std::exchange(rater.isFading, false);
        score->IsDecaying |= part->IsDecaying;
        return part;
    };
    score->Core = rated(rater.Matches());
    score->Duels = rated(rater.Duelling());
    score->Arena = rated(rater.Arenas());
    score->Collections = rated(rater.Collected());
    score->Club = rated(rater.Clubs());
    score->Score = std::min(score->Core->Score + score->Duels->Score + score->Arena->Score + score->Collections->Score + score->Club->Score, config.MaxScore);
    return score;
}

static Ref<Response> GetScore(Call& call) {
    auto profile = FindProfile(call.database, ParseNumber<int>(call.names[0]).value_or(0));
    if (!profile) return Response::Failure(Errors::General::UserNotFound);
    const auto config = ReadConfig();
    auto answer = Make<LexaroScoreResponse>();
    answer->IsSuccess = true;
    answer->LexaroScore = Rate(call.database, *profile, *config);
    auto figures = Figures(*answer->LexaroScore);
    figures.push_back(answer->LexaroScore);

    std::vector<std::vector<int>> all(figures.size());
    for (auto& other : AllProfiles(call.database)) {
        auto score = Rate(call.database, *other, *config);
        const auto his = Figures(*score);
        for (size_t i = 0; i < all.size(); ++i) all[i].push_back(i < his.size() ? his[i]->Score : score->Score);
    }
    for (size_t i = 0; i < all.size(); ++i) figures[i]->Percentile = Percentile(figures[i]->Score, all[i]);
    return Response::Success<LexaroScoreResponse>(answer);
}

Routes RatingRoutes() { return {{Api::GetRating, GetScore}}; }

}
