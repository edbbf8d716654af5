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
#include "server/economy/quests.h"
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

// All figures that are compared with those of other players. FigureName numbers them in this order.
static std::vector<Ref<Kpi>> ListKpis(const Ref<LexaroScore>& rating) {
    // The total has index 0, and each part follows its own figures: 1 to 4 belong to Core, which
    // is 5, and the last one, Club, is 26. A figure that is inserted in the middle shifts the
    // names of all after it, so they would be compared with values of other figures. All parts
    // must be filled in before this is called.
    auto& score = *rating;
    auto& core = *score.Core;
    auto& duels = *score.Duels;
    auto& arena = *score.Arena;
    auto& cards = *score.Collections;
    auto& club = *score.Club;
    return {rating, core.AverageWordScore, core.Elo, core.TurnsTaken, core.BigPlays, score.Core,
        duels.AverageWordScore, duels.WinRate, duels.TurnsTaken, duels.BigPlays, score.Duels,
        arena.AverageGameScore, arena.TopPlacements, arena.TrophiesEarned, arena.StarsEarned, score.Arena,
        cards.CardsCollected, cards.TilesEarned, cards.StandardChests, cards.ThemedChests,
        cards.AlbumsCompleted, score.Collections, club.ExercisesCompleted, club.TwoLetterWordsProgress,
        club.TicketsSpent, club.PvpPointsScored, score.Club};
}

// Returns 0 for a key that is unknown or doesn't belong to a tile. CountOwnedByRarity leaves those
// out.
static int TileRarity(const Text& key) {
    const auto tile = FindMetagameObject(key);
    const auto metadata = tile ? tile->Metadata.As<TileMetadata>() : nullptr;
    if (!metadata) return 0;
    return int(
        ParseEnum<MetagameRarity>(metadata->Rarity.OrIfEmpty(""), true).value_or(MetagameRarity::UNDEFINED));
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
    Ref<K> MakeKpi(const KpiConfig& kpiConfig, double points) {
        // The points are limited first, then reduced, but never below the minimum of the decay.
        // With a MaxScore of 100 and a minimum of 60, 130 points become 100. A loss of 15 leaves
        // 85, and a loss of 50 leaves 60. A score of 50 is already below the minimum and loses
        // nothing. PointsLost must not be negative, because std::clamp needs its bounds in order.
        auto kpi = Make<K>();
        kpi->Score = std::clamp(RoundToInt(points), 0, std::max(kpiConfig.MaxScore, 0));
        const int lostPoints = kpiConfig.Decay
            ? std::clamp(kpi->Score - kpiConfig.Decay->Min, 0, kpiConfig.Decay->PointsLost(idleHours))
            : 0;
        kpi->Score -= lostPoints;
        kpi->IsDecaying = lostPoints > 0;
        // Collects over all figures of a part, also those that don't count for its sum. RatePlayer
        // reads and resets it when the part is done.
        isFading |= kpi->IsDecaying;
        return kpi;
    }

    int GetStatistic(const Text& key) const { return stats->UserStats.Get(key); }
    // The part of the points that the player gets, from 0 to 1.
    double ShareForExperience(const Text& key, int needed) const {
        // With 2 of 5 needed games, the share is 0.4, and from the fifth game on it stays 1.
        // Without the conversion to double, the division would give 0 until then. `needed` must be
        // above 0.
        return std::min(GetStatistic(key), needed) / double(needed);
    }
    // The query must have the user as its only parameter and must return a row even if nothing
    // matches, as an aggregate does.
    int QueryNumber(const char* query) const { return database.Run(query, {userId})[0][0].To<int>(); }

    // How many items of a kind the player owns: common ones, rare ones, and those that are rarer still.
    using ByRarity = std::array<int, 3>;
    ByRarity CountOwnedByRarity(const Text& keys, int (*rarityOf)(const Text& key)) const {
        ByRarity owned{};
        // A row counts once, however many copies the player has of the item.
        for (auto& row : database.Run(
                 "SELECT key FROM possessions WHERE user = ? AND count > 0 AND key LIKE ?", {userId, keys})) {
            if (const int rarity = rarityOf(row[0].As<Text>())) {
                // Rarity 1 goes to index 0, and those above EPIC are counted together with EPIC.
                // Without the limit they could be written behind the end of the array, which has
                // three places. So EPIC itself must not be above 3.
                ++owned[size_t(std::min(rarity, int(MetagameRarity::EPIC)) - 1)];
            }
        }
        return owned;
    }
    static double PointsFor(const ByRarity& owned, double common, double rare, double epic) {
        return owned[0] * common + owned[1] * rare + owned[2] * epic;
    }

    // Turns the name of a statistic into that for the mode of the current part.
    using CounterNamer = std::function<Text(const char*)>;
    Ref<Kpi> BigPlays(const KpiConfig& kpiConfig, const CounterNamer& name) {
        // The counters include all higher words: one with 55 points is in each of the three. So
        // counts of 10, 4 and 1 mean 6 words from 30 to 39, 3 from 40 to 49, and 1 from 50 on. The
        // subtractions keep a word from being paid twice.
        const int from30 = GetStatistic(name("Words.ScoreBuckets.Thirty"));
        const int from40 = GetStatistic(name("Words.ScoreBuckets.Forty"));
        const int from50 = GetStatistic(name("Words.ScoreBuckets.Fifty"));
        return MakeKpi(kpiConfig,
            (from30 - from40) * kpiConfig.UnitsPer30Play + (from40 - from50) * kpiConfig.UnitsPer40Play +
                from50 * kpiConfig.UnitsPer50Play);
    }
    Ref<AverageWordScoreKpi> WordScore(const KpiConfig& kpiConfig, const CounterNamer& name, bool ofDuels) {
        const auto plays = RecentPlays(database, userId, kpiConfig.HistorySize, ofDuels);
        // Fewer plays are stored than counted. If there are too few, the average of all words is used.
        const int neededPlays =
            std::min({WordsToSettle, GetStatistic(name("Words.PlayedCount")), kpiConfig.HistorySize});
        double average = GetStatistic(name("Words.AverageScore"));
        // For a player without words, no plays are needed, so an empty list passes the first test.
        // The second one then keeps the average from the statistics.
        if (std::ssize(plays) >= neededPlays && !plays.empty()) {
            average = 0;
            for (auto& play : plays) average += play->Score() / double(plays.size());
        }
        // With a MaxScore of 500, an average of 16 is worth half, and after only 4 of 10 words,
        // 0.4 of that: 100 points. An average above 32 brings no more, because MakeKpi cuts off
        // the rest.
        auto kpi = MakeKpi<AverageWordScoreKpi>(kpiConfig,
            kpiConfig.MaxScore * average / FullWordAverage *
                ShareForExperience(name("Words.PlayedCount"), WordsToSettle));
        kpi->LastWordScores = plays;
        return kpi;
    }

    Ref<Core> RateMatches() {
        // The statistics for this part have no mode in their keys, so the names stay as they are.
        const CounterNamer name = [](const char* root) { return Text(root); };
        auto& partConfig = *config.ClassicConfig;
        auto core = Make<Core>();
        core->AverageWordScore = WordScore(*partConfig.AverageWordScore, name, false);
        // The points rise evenly from -200 to 500, so an Elo of 150 gives (150 + 200) / 700, which
        // is half of MaxScore. Below -200 the result is negative, and MakeKpi turns it into 0.
        core->Elo = MakeKpi(*partConfig.Elo,
            partConfig.Elo->MaxScore * (GetStatistic(EloKey) - EloOfNothing) / (FullElo - EloOfNothing) *
                ShareForExperience("GamesPlayed", GamesToSettle));
        core->TurnsTaken = MakeKpi(*partConfig.TurnsTaken,
            GetStatistic("TurnBased.TurnsTaken") * partConfig.TurnsTaken->UnitsPerTurn);
        core->BigPlays = BigPlays(*partConfig.BigPlays, name);
        // Adds the scores after their limits and losses. The part has no limit of its own.
        core->Score = core->AverageWordScore->Score + core->Elo->Score + core->TurnsTaken->Score +
            core->BigPlays->Score;
        return core;
    }

    Ref<Duels> RateDuels() {
        // From here on, `name` turns a key such as "Wins" into that of the duels, so WordScore and
        // BigPlays work for both modes.
        const CounterNamer name = [page = LexaroStats::Page(GameMode::DUEL)](
                                      const char* root) { return page.CounterKey(root); };
        auto& partConfig = *config.DuelsConfig;
        auto duels = Make<Duels>();
        const int games = GetStatistic(name("GamesPlayed"));
        const int wins = GetStatistic(name("Wins"));
        const int ties = GetStatistic(name("Ties"));
        duels->AverageWordScore = WordScore(*partConfig.AverageWordScore, name, true);
        // A tie counts as half a win: 4 wins and 2 ties in 10 games give half of MaxScore. Without
        // games, the divisor of 1 avoids a division by zero, and the share for experience makes
        // the result 0.
        duels->WinRate = MakeKpi<WinRateKpi>(*partConfig.WinRate,
            partConfig.WinRate->MaxScore * (wins + 0.5 * ties) / std::max(games, 1) *
                ShareForExperience(name("GamesPlayed"), GamesToSettle));
        duels->WinRate->Wins = wins;
        duels->WinRate->Ties = ties;
        // The counters are separate statistics. If they don't add up, the losses shown stay at 0
        // instead of becoming negative.
        duels->WinRate->Losses = std::max(games - wins - ties, 0);
        duels->TurnsTaken = MakeKpi(*partConfig.TurnsTaken,
            GetStatistic(name("TurnBased.TurnsTaken")) * partConfig.TurnsTaken->UnitsPerTurn);
        duels->BigPlays = BigPlays(*partConfig.BigPlays, name);
        duels->Score = duels->AverageWordScore->Score + duels->WinRate->Score + duels->TurnsTaken->Score +
            duels->BigPlays->Score;
        return duels;
    }

    Ref<Arena> RateArenas() {
        auto& partConfig = *config.ArenaConfig;
        const ArenaRecord record =
            ArenaRecordOf(database, userId, std::max(partConfig.AverageGameScore->HistorySize, 1));
        auto arena = Make<Arena>();
        arena->AverageGameScore = MakeKpi<AverageGameScoreKpi>(
            *partConfig.AverageGameScore, partConfig.AverageGameScore->MaxScore * record.strength);
        // These averages are only passed on for display. The points above come from `strength`
        // alone.
        arena->AverageGameScore->DaroRedi = record.wordFind.Average();
        arena->AverageGameScore->Rush = record.rush.Average();
        arena->AverageGameScore->Veruvov = record.tumbler.Average();
        arena->TopPlacements = Placements(*partConfig.TopPlacements, record.relativeRanks);
        arena->TrophiesEarned =
            MakeKpi(*partConfig.TrophiesEarned, record.trophies * partConfig.TrophiesEarned->UnitsPerTrophy);
        arena->StarsEarned =
            MakeKpi(*partConfig.StarsEarned, record.stars * partConfig.StarsEarned->UnitsPerStar);
        arena->Score = arena->AverageGameScore->Score + arena->TopPlacements->Score +
            arena->TrophiesEarned->Score + arena->StarsEarned->Score;
        return arena;
    }

    // `places` begins with the latest one.
    Ref<TopPlacementsKpi> Placements(const KpiConfig& kpiConfig, std::vector<double> places) {
        // Cuts off the oldest places. The list must not grow here, because resize would fill it
        // with zeros, and a place of 0 would count for the best tier.
        places.resize(std::min(places.size(), size_t(std::max(kpiConfig.HistorySize, 1))));
        auto countUpTo = [&](double part) {
            return int(std::ranges::count_if(places, [=](double place) { return place <= part; }));
        };
        // Each count includes the better tiers, so these are subtracted. With limits of 0.1, 0.25
        // and 0.5, the places 0.05, 0.2, 0.4 and 0.9 give one for each tier, and the last gets
        // nothing. The limits must not fall from tier to tier, or a count would be negative.
        const int first = countUpTo(kpiConfig.Tier1);
        const int second = countUpTo(kpiConfig.Tier2) - first;
        const int third = countUpTo(kpiConfig.Tier3) - first - second;
        auto kpi = MakeKpi<TopPlacementsKpi>(kpiConfig,
            first * kpiConfig.Tier1Points + second * kpiConfig.Tier2Points + third * kpiConfig.Tier3Points);
        kpi->Tier1 = first;
        kpi->Tier2 = second;
        kpi->Tier3 = third;
        return kpi;
    }

    Ref<Collections> RateCollections() {
        auto& partConfig = *config.CollectionsConfig;
        auto& card = *partConfig.CardCollection;
        auto& tile = *partConfig.TilesEarned;
        auto& chest = *partConfig.StandardChests;
        auto countOpened = [this](const char* key) {
            // A box has contents only once it has been opened, so boxes that still wait aren't
            // counted.
            return database
                .Run("SELECT count(*) FROM prize_boxes WHERE user = ? AND contents NOTNULL AND key = ?",
                    {userId, key})[0][0]
                .To<int>();
        };
        auto cards = Make<Collections>();
        cards->CardsCollected = MakeKpi(card,
            PointsFor(CountOwnedByRarity("CollectionsItem.%", CardRarity), card.UnitsPerCommonCard,
                card.UnitsPerRareCard, card.UnitsPerEpicCard));
        cards->TilesEarned = MakeKpi(tile,
            PointsFor(CountOwnedByRarity("Tile.%", TileRarity), tile.UnitsPerCommonTile,
                tile.UnitsPerRareTile, tile.UnitsPerEpicTile));
        // The three sizes of chests take the places of the three rarities, so PointsFor can be
        // used for them too.
        cards->StandardChests = MakeKpi(chest,
            PointsFor(
                {countOpened("PrizeBox.Wood"), countOpened("PrizeBox.Silver"), countOpened("PrizeBox.Gold")},
                chest.UnitsPerSmallChest, chest.UnitsPerMediumChest, chest.UnitsPerLargeChest));
        cards->ThemedChests = MakeKpi(*partConfig.ThemedChests,
            partConfig.ThemedChests->UnitsPerChest * OpenedPackCount(database, userId));
        // Although its points aren't added below, this figure can still mark the whole part as
        // fading.
        cards->AlbumsCompleted = MakeKpi(*partConfig.AlbumsCompleted,
            partConfig.AlbumsCompleted->UnitsPerAlbumCompleted * CompletedSetCount(database, userId));
        // The points for albums are shown, but don't count.
        cards->Score = cards->CardsCollected->Score + cards->TilesEarned->Score +
            cards->StandardChests->Score + cards->ThemedChests->Score;
        return cards;
    }

    // A weekly exercise has seven steps: three easy ones, two medium ones, and two hard ones.
    Ref<ExercisesCompletedKpi> Exercises(const KpiConfig& kpiConfig) {
        int easy = 0, medium = 0, hard = 0;
        for (int steps : ExerciseStepsOf(database, userId)) {
            // Somebody who has done 6 steps of an exercise gets 3 easy ones, 2 medium ones and 1
            // hard one. The hard ones have no upper limit here, so this relies on there being no
            // more than seven steps.
            easy += std::min(steps, 3);
            medium += std::clamp(steps - 3, 0, 2);
            hard += std::max(steps - 5, 0);
        }
        auto kpi = MakeKpi<ExercisesCompletedKpi>(kpiConfig,
            easy * kpiConfig.UnitsPerEasyExercise + medium * kpiConfig.UnitsPerMediumExercise +
                hard * kpiConfig.UnitsPerHardExercise);
        kpi->Easy = easy;
        kpi->Medium = medium;
        kpi->Hard = hard;
        return kpi;
    }

    Ref<Club> RateClub() {
        auto& partConfig = *config.ClubConfig;
        auto& twoLetter = *partConfig.TwoLetter;
        auto& points = *partConfig.PvpPoints;
        auto club = Make<Club>();
        club->ExercisesCompleted = Exercises(*partConfig.ExercisesCompleted);
        // The counter for a length includes longer words, so the difference leaves those with
        // exactly two letters. With 250 and 100 there are 150 of them, which gives three quarters
        // of MaxScore.
        club->TwoLetterWordsProgress = MakeKpi(twoLetter,
            twoLetter.MaxScore * (GetStatistic("Words.Length.2") - GetStatistic("Words.Length.3")) /
                FullTwoLetterWords);
        // The sum over no rows is NULL in SQL, so ifnull makes it 0 for players who have never
        // paid with tickets.
        club->TicketsSpent = MakeKpi(*partConfig.TicketSpent,
            partConfig.TicketSpent->UnitsPerTicket *
                QueryNumber(
                    "SELECT ifnull(sum(price), 0) FROM arena_games WHERE user = ? AND paid = 'Tickets'"));
        club->PvpPointsScored = MakeKpi(points, GetStatistic("Words.TotalScore") * points.UnitsPerPoint);
        club->Score = club->ExercisesCompleted->Score + club->TwoLetterWordsProgress->Score +
            club->TicketsSpent->Score + club->PvpPointsScored->Score;
        return club;
    }
};

}

static Ref<LexaroScore> RatePlayer(Database& database, const ProfileDTO& profile, const ScoreConfig& config) {
    auto score = Make<LexaroScore>();
    score->UserId = profile.UserId;
    score->LastUpdate = LastWordDate(database, profile.UserId);
    const auto stats = StatisticsOf(database, profile);
    using namespace LexaroStats::LastDatePlayed;
    // Of turns whose words aren't stored, only the day is known.
    const DateTime lastDay =
        GetDate(stats->UserStats.Get(GetLastDatePlayedDayStatKey("TurnBased.TurnsTaken")));
    // Without rounds this becomes tick 0, which equals the empty date in the test below.
    const DateTime lastRound(
        database.Run("SELECT ifnull(max(entered), 0) FROM arena_games WHERE user = ?", {profile.UserId})[0][0]
            .To<int64_t>(),
        DateTimeKind::Utc);
    // As the hour is unknown, the day counts up to its end. After a turn on Monday at 10:00, the
    // hours are counted from midnight, so on Tuesday at noon they are 12 and not 26. On the day of
    // the turn itself they are negative. The test below uses `lastDay` without the added day,
    // because with it the date would never be empty.
    const DateTime lastTurn = std::max({score->LastUpdate, lastRound, lastDay.AddDays(1).ToUniversalTime()});
    // The rating of computer players never fades, nor that of people who haven't played yet.
    const bool canFade =
        std::max({score->LastUpdate, lastRound, lastDay}) != DateTime() && !FindOpponent(profile.UserId);
    Rater rater{database, profile.UserId, stats, config, canFade ? (Now() - lastTurn).TotalHours() : 0};
    // The part is rated before this is called, as its argument. So `isFading` holds just what that
    // part has set, and the reset lets the next one start afresh.
    auto finishPart = [&](auto part) {
        part->IsDecaying = std::exchange(rater.isFading, false);
        score->IsDecaying |= part->IsDecaying;
        return part;
    };
    score->Core = finishPart(rater.RateMatches());
    score->Duels = finishPart(rater.RateDuels());
    score->Arena = finishPart(rater.RateArenas());
    score->Collections = finishPart(rater.RateCollections());
    score->Club = finishPart(rater.RateClub());
    // Only the total is limited here, so the parts that are shown may add up to more than it.
    score->Score = std::min(score->Core->Score + score->Duels->Score + score->Arena->Score +
            score->Collections->Score + score->Club->Score,
        config.MaxScore);
    return score;
}

static Text FigureName(size_t index) {
    return Concat("Rating.", index);
}

Figures RatedFigures(Database& database, const ProfileDTO& profile) {
    Figures figures;
    // The list holds references to the figures, so they stay alive although the rating itself is a
    // temporary object. The scores are those after any losses.
    for (size_t i = 0; auto& kpi : ListKpis(RatePlayer(database, profile, *Settings::ScoreRules()))) {
        figures.Set(FigureName(i), kpi->Score);
        ++i;
    }
    return figures;
}

static Ref<Response> GetScore(Call& call) {
    // Text that isn't a number becomes 0, which stands for no user.
    auto profile = FindProfile(call.database, ParseNumber<int>(call.pathArguments[0]).value_or(0));
    if (!profile) return Response::Failure(Errors::General::UserNotFound);
    const auto config = Settings::ScoreRules();
    auto answer = Make<LexaroScoreResponse>();
    answer->IsSuccess = true;
    answer->LexaroScore = RatePlayer(call.database, *profile, *config);
    const Places places(call);
    for (size_t i = 0; auto& kpi : ListKpis(answer->LexaroScore)) {
        // Uses the same index and name as RatedFigures, so each score is compared with the same
        // figure of others. Where there is nothing to compare with, the player is shown at 100.
        kpi->Percentile = places.PercentileOf(profile->UserId, FigureName(i), kpi->Score).value_or(100);
        ++i;
    }
    // The date of the last word would tell others when the player was online, even if the player hides that.
    if (profile->UserId != call.userId) answer->LexaroScore->LastUpdate = Now();
    return Response::Success<LexaroScoreResponse>(answer);
}

Routes RatingRoutes() {
    return {{Api::GetRating, GetScore}};
}

}
