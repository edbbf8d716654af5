// Calculates a player's rating from the statistics each time that a client asks for it. The setting
// "score-config" says how.
#include "social/api/records/rating.h"

#include "base/numbers.h"
#include "metagame/api/records/metagame_metadata.h"
#include "platform/foundation/errors.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/economy/collections.h"
#include "server/economy/metagame.h"
#include "server/games/opponents.h"
#include "server/modes/arenas.h"
#include "server/modes/calendar.h"
#include "server/players/accounts.h"
#include "server/players/places.h"
#include "server/players/statistics.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/rating_config.h"
#include "social/api/records/stat_keys.h"
#include "social/api/records/statistics.h"

namespace Lexaro::Server {

// Players with these values get all points for a figure. EloOfNothing gets none.
static constexpr double FullWordAverage = 32, FullElo = 500, EloOfNothing = -200, FullTwoLetterWords = 200;
// Players with fewer games or words get only a part of the points for their skill.
static constexpr int GamesToSettle = 5, WordsToSettle = 10;

// All figures that are compared with those of other players. NameOf numbers them in this order.
static std::vector<Ref<Kpi>> Ranked(const Ref<LexaroScore>& of) {
    auto& score = *of;
    auto& core = *score.Core;
    auto& duels = *score.Duels;
    auto& arena = *score.Arena;
    auto& cards = *score.Collections;
    auto& club = *score.Club;
    return {of, core.AverageWordScore, core.Elo, core.TurnsTaken, core.BigPlays, score.Core,
        duels.AverageWordScore, duels.WinRate, duels.TurnsTaken, duels.BigPlays, score.Duels,
        arena.AverageGameScore, arena.TopPlacements, arena.TrophiesEarned, arena.StarsEarned, score.Arena,
        cards.CardsCollected, cards.TilesEarned, cards.StandardChests, cards.ThemedChests,
        cards.AlbumsCompleted, score.Collections, club.ExercisesCompleted, club.TwoLetterWordsProgress,
        club.TicketsSpent, club.PvpPointsScored, score.Club};
}

static int TileRarity(const Text& key) {
    const auto tile = FindMetagameObject(key);
    const auto about = tile ? tile->Metadata.As<TileMetadata>() : nullptr;
    if (!about) return 0;
    return int(
        ParseEnum<MetagameRarity>(about->Rarity.OrIfEmpty(""), true).value_or(MetagameRarity::UNDEFINED));
}

namespace {

// Rates one player, part by part.
struct Rater {
    Database& database;
    const int userId;
    const Ref<ProfileStatsDTO> stats;
    const ScoreConfig& config;
    const double idleHours;  // since the last turn, or the last round in an arena
    // Whether the current part has lost points since the last turn. Reset after each part.
    bool isFading = false;

    // The points for a figure, less those that the player has lost through inactivity.
    template <class K = Kpi>
    Ref<K> Earned(const KpiConfig& of, double points) {
        auto kpi = Make<K>();
        kpi->Score = std::clamp(int(points), 0, std::max(of.MaxScore, 0));
        const int lost =
            of.Decay ? std::clamp(kpi->Score - of.Decay->Min, 0, of.Decay->PointsLost(idleHours)) : 0;
        kpi->Score -= lost;
        kpi->IsDecaying = lost > 0;
        isFading |= kpi->IsDecaying;
        return kpi;
    }

    int Count(const Text& key) const { return stats->UserStats.Get(key); }
    // The part of the points that the player gets, from 0 to 1.
    double Settled(const Text& key, int needed) const {
        return std::min(Count(key), needed) / double(needed);
    }
    int Number(const char* query) const { return database.Run(query, {userId})[0][0].To<int>(); }

    // How many items of a kind the player owns: common ones, rare ones, and those that are rarer still.
    using ByRarity = std::array<int, 3>;
    ByRarity Owned(const Text& keys, int (*rarityOf)(const Text& key)) const {
        ByRarity owned{};
        for (auto& row : database.Run(
                 "SELECT key FROM possessions WHERE user = ? AND count > 0 AND key LIKE ?", {userId, keys})) {
            if (const int rarity = rarityOf(row[0].As<Text>())) {
                ++owned[size_t(std::min(rarity, int(MetagameRarity::EPIC)) - 1)];
            }
        }
        return owned;
    }
    static double Worth(const ByRarity& owned, double common, double rare, double epic) {
        return owned[0] * common + owned[1] * rare + owned[2] * epic;
    }

    // Turns the name of a statistic into that for the mode of the current part.
    using Name = std::function<Text(const char*)>;
    Ref<Kpi> BigPlays(const KpiConfig& of, const Name& name) {
        const int from30 = Count(name("Words.ScoreBuckets.Thirty"));
        const int from40 = Count(name("Words.ScoreBuckets.Forty"));
        const int from50 = Count(name("Words.ScoreBuckets.Fifty"));
        return Earned(of,
            (from30 - from40) * of.UnitsPer30Play + (from40 - from50) * of.UnitsPer40Play +
                from50 * of.UnitsPer50Play);
    }
    Ref<AverageWordScoreKpi> WordScore(const KpiConfig& of, const Name& name, bool ofDuels) {
        const auto plays = RecentPlays(database, userId, of.HistorySize, ofDuels);
        // Fewer plays are stored than counted. If there are too few, the average of all words is used.
        const int enough = std::min({WordsToSettle, Count(name("Words.PlayedCount")), of.HistorySize});
        double average = Count(name("Words.AverageScore"));
        if (std::ssize(plays) >= enough && !plays.empty()) {
            average = 0;
            for (auto& play : plays) average += play->Score() / double(plays.size());
        }
        auto kpi = Earned<AverageWordScoreKpi>(
            of, of.MaxScore * average / FullWordAverage * Settled(name("Words.PlayedCount"), WordsToSettle));
        kpi->LastWordScores = plays;
        return kpi;
    }

    Ref<Core> Matches() {
        const Name name = [](const char* root) { return Text(root); };
        auto& of = *config.ClassicConfig;
        auto core = Make<Core>();
        core->AverageWordScore = WordScore(*of.AverageWordScore, name, false);
        core->Elo = Earned(*of.Elo,
            of.Elo->MaxScore * (Count(EloKey) - EloOfNothing) / (FullElo - EloOfNothing) *
                Settled("GamesPlayed", GamesToSettle));
        core->TurnsTaken =
            Earned(*of.TurnsTaken, Count("TurnBased.TurnsTaken") * of.TurnsTaken->UnitsPerTurn);
        core->BigPlays = BigPlays(*of.BigPlays, name);
        core->Score = core->AverageWordScore->Score + core->Elo->Score + core->TurnsTaken->Score +
            core->BigPlays->Score;
        return core;
    }

    Ref<Duels> Duelling() {
        const Name name = [page = LexaroStats::Page(GameMode::DUEL)](
                              const char* root) { return page.Counter(root); };
        auto& of = *config.DuelsConfig;
        auto duels = Make<Duels>();
        const int games = Count(name("GamesPlayed"));
        const int wins = Count(name("Wins"));
        const int ties = Count(name("Ties"));
        duels->AverageWordScore = WordScore(*of.AverageWordScore, name, true);
        duels->WinRate = Earned<WinRateKpi>(*of.WinRate,
            of.WinRate->MaxScore * (wins + 0.5 * ties) / std::max(games, 1) *
                Settled(name("GamesPlayed"), GamesToSettle));
        duels->WinRate->Wins = wins;
        duels->WinRate->Ties = ties;
        duels->WinRate->Losses = std::max(games - wins - ties, 0);
        duels->TurnsTaken =
            Earned(*of.TurnsTaken, Count(name("TurnBased.TurnsTaken")) * of.TurnsTaken->UnitsPerTurn);
        duels->BigPlays = BigPlays(*of.BigPlays, name);
        duels->Score = duels->AverageWordScore->Score + duels->WinRate->Score + duels->TurnsTaken->Score +
            duels->BigPlays->Score;
        return duels;
    }

    Ref<Arena> Arenas() {
        auto& of = *config.ArenaConfig;
        const ArenaRecord record =
            ArenaRecordOf(database, userId, std::max(of.AverageGameScore->HistorySize, 1));
        auto arena = Make<Arena>();
        arena->AverageGameScore = Earned<AverageGameScoreKpi>(
            *of.AverageGameScore, of.AverageGameScore->MaxScore * record.strength);
        arena->AverageGameScore->DaroRedi = record.wordFind.Average();
        arena->AverageGameScore->Rush = record.rush.Average();
        arena->AverageGameScore->Veruvov = record.tumbler.Average();
        arena->TopPlacements = Placements(*of.TopPlacements, record.places);
        arena->TrophiesEarned =
            Earned(*of.TrophiesEarned, record.trophies * of.TrophiesEarned->UnitsPerTrophy);
        arena->StarsEarned = Earned(*of.StarsEarned, record.stars * of.StarsEarned->UnitsPerStar);
        arena->Score = arena->AverageGameScore->Score + arena->TopPlacements->Score +
            arena->TrophiesEarned->Score + arena->StarsEarned->Score;
        return arena;
    }

    Ref<TopPlacementsKpi> Placements(const KpiConfig& of, const std::vector<double>& places) {
        auto upTo = [&](double part) {
            return int(std::ranges::count_if(places, [=](double place) { return place <= part; }));
        };
        const int first = upTo(of.Tier1);
        const int second = upTo(of.Tier2) - first;
        const int third = upTo(of.Tier3) - first - second;
        auto kpi = Earned<TopPlacementsKpi>(
            of, first * of.Tier1Points + second * of.Tier2Points + third * of.Tier3Points);
        kpi->Tier1 = first;
        kpi->Tier2 = second;
        kpi->Tier3 = third;
        return kpi;
    }

    Ref<Collections> Collected() {
        auto& of = *config.CollectionsConfig;
        auto& card = *of.CardCollection;
        auto& tile = *of.TilesEarned;
        auto& chest = *of.StandardChests;
        auto opened = [this](const char* key) {
            return database
                .Run("SELECT count(*) FROM prize_boxes WHERE user = ? AND contents NOTNULL AND key = ?",
                    {userId, key})[0][0]
                .To<int>();
        };
        auto cards = Make<Collections>();
        cards->CardsCollected = Earned(card,
            Worth(Owned("CollectionsItem.%", CardRarity), card.UnitsPerCommonCard, card.UnitsPerRareCard,
                card.UnitsPerEpicCard));
        cards->TilesEarned = Earned(tile,
            Worth(Owned("Tile.%", TileRarity), tile.UnitsPerCommonTile, tile.UnitsPerRareTile,
                tile.UnitsPerEpicTile));
        cards->StandardChests = Earned(chest,
            Worth({opened("PrizeBox.Wood"), opened("PrizeBox.Silver"), opened("PrizeBox.Gold")},
                chest.UnitsPerSmallChest, chest.UnitsPerMediumChest, chest.UnitsPerLargeChest));
        cards->ThemedChests = Earned(*of.ThemedChests,
            of.ThemedChests->UnitsPerChest *
                Number("SELECT count(*) FROM card_packs WHERE user = ? AND state > 1"));
        cards->AlbumsCompleted = Earned(*of.AlbumsCompleted,
            of.AlbumsCompleted->UnitsPerAlbumCompleted * CompletedSets(database, userId));
        // The points for albums are shown, but don't count.
        cards->Score = cards->CardsCollected->Score + cards->TilesEarned->Score +
            cards->StandardChests->Score + cards->ThemedChests->Score;
        return cards;
    }

    // A weekly exercise has seven steps: three easy ones, two medium ones, and two hard ones.
    Ref<ExercisesCompletedKpi> Exercises(const KpiConfig& of) {
        const auto steps = database.Run(
            "SELECT ifnull(sum(min(acknowledged, 3)), 0), ifnull(sum(max(min(acknowledged, 5) - 3, 0)), 0), "
            "ifnull(sum(max(acknowledged - 5, 0)), 0) FROM challenges WHERE user = ? AND id LIKE '500-%'",
            {userId})[0];
        const int easy = steps[0].To<int>();
        const int medium = steps[1].To<int>();
        const int hard = steps[2].To<int>();
        auto kpi = Earned<ExercisesCompletedKpi>(of,
            easy * of.UnitsPerEasyExercise + medium * of.UnitsPerMediumExercise +
                hard * of.UnitsPerHardExercise);
        kpi->Easy = easy;
        kpi->Medium = medium;
        kpi->Hard = hard;
        return kpi;
    }

    Ref<Club> Clubs() {
        auto& of = *config.ClubConfig;
        auto& twoLetter = *of.TwoLetter;
        auto& points = *of.PvpPoints;
        auto club = Make<Club>();
        club->ExercisesCompleted = Exercises(*of.ExercisesCompleted);
        club->TwoLetterWordsProgress = Earned(twoLetter,
            twoLetter.MaxScore * (Count("Words.Length.2") - Count("Words.Length.3")) / FullTwoLetterWords);
        club->TicketsSpent = Earned(*of.TicketSpent,
            of.TicketSpent->UnitsPerTicket *
                Number("SELECT ifnull(sum(price), 0) FROM arena_games WHERE user = ? AND paid = 'Tickets'"));
        club->PvpPointsScored = Earned(points, Count("Words.TotalScore") * points.UnitsPerPoint);
        club->Score = club->ExercisesCompleted->Score + club->TwoLetterWordsProgress->Score +
            club->TicketsSpent->Score + club->PvpPointsScored->Score;
        return club;
    }
};

}

static Ref<LexaroScore> Rate(Database& database, const ProfileDTO& profile, const ScoreConfig& config) {
    auto score = Make<LexaroScore>();
    score->UserId = profile.UserId;
    score->LastUpdate = LastCounted(database, profile.UserId);
    const auto stats = StatisticsOf(database, profile);
    using namespace LexaroStats::LastDatePlayed;
    // Of turns whose words aren't stored, only the day is known.
    const DateTime lastDay =
        GetDate(stats->UserStats.Get(GetLastDatePlayedDayStatKey("TurnBased.TurnsTaken")));
    const DateTime lastRound(
        database.Run("SELECT ifnull(max(entered), 0) FROM arena_games WHERE user = ?", {profile.UserId})[0][0]
            .To<int64_t>(),
        DateTimeKind::Utc);
    const DateTime lastTurn = std::max({score->LastUpdate, lastRound, lastDay.AddDays(1).ToUniversalTime()});
    // The rating of computer players never fades, nor that of people who haven't played yet.
    const bool canFade =
        std::max({score->LastUpdate, lastRound, lastDay}) != DateTime() && !FindOpponent(profile.UserId);
    Rater rater{database, profile.UserId, stats, config, canFade ? (Now() - lastTurn).TotalHours() : 0};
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
    score->Score = std::min(score->Core->Score + score->Duels->Score + score->Arena->Score +
            score->Collections->Score + score->Club->Score,
        config.MaxScore);
    return score;
}

static Text NameOf(size_t ranked) {
    return Concat("Rating.", ranked);
}

Figures RatedFigures(Database& database, const ProfileDTO& profile) {
    Figures figures;
    for (size_t i = 0; auto& kpi : Ranked(Rate(database, profile, *Settings::ScoreRules()))) {
        figures.Set(NameOf(i), kpi->Score);
        ++i;
    }
    return figures;
}

static Ref<Response> GetScore(Call& call) {
    auto profile = FindProfile(call.database, ParseNumber<int>(call.names[0]).value_or(0));
    if (!profile) return Response::Failure(Errors::General::UserNotFound);
    const auto config = Settings::ScoreRules();
    auto answer = Make<LexaroScoreResponse>();
    answer->IsSuccess = true;
    answer->LexaroScore = Rate(call.database, *profile, *config);
    const Places places(call);
    for (size_t i = 0; auto& kpi : Ranked(answer->LexaroScore)) {
        kpi->Percentile = places.Of(NameOf(i), kpi->Score).value_or(100);
        ++i;
    }
    return Response::Success<LexaroScoreResponse>(answer);
}

Routes RatingRoutes() {
    return {{Api::GetRating, GetScore}};
}

}
