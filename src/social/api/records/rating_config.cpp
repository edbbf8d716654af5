/*
 * Defines how the rating settings are numbered, how idle time turns into lost points, and which
 * rules apply by default. GenerateDefault fills a new ScoreConfig step by step: general limits,
 * then values shared by many figures, then the points for single figures, and last the tiers. It
 * relies on the nested configs that the constructors create, and gives Decay objects just to
 * figures that lose points. PointsLost later works on the numbers set there.
 */
#include "social/api/records/rating_config.h"

namespace Lexaro {

RECORD(DecayConfig, Min = 1, Offset = 2, Period = 3, UnitsPerPeriod = 4);
// The table covers the units of all kinds of figures, since they share this one type. A figure
// uses a few of them, and the rest stay 0.
RECORD(KpiConfig, MaxScore = 1, HistorySize = 2, UnitsPerTurn = 3, UnitsPerPoint = 4, UnitsPer30Play = 5, UnitsPer40Play = 6,
    UnitsPer50Play = 7, Decay = 8, UnitsPerTrophy = 9, UnitsPerStar = 10, UnitsPerTicket = 11, UnitsPerEasyExercise = 12,
    UnitsPerMediumExercise = 13, UnitsPerHardExercise = 14, UnitsPerCommonCard = 15, UnitsPerRareCard = 16, UnitsPerEpicCard = 17,
    UnitsPerAlbumCompleted = 18, UnitsPerCommonTile = 19, UnitsPerRareTile = 20, UnitsPerEpicTile = 21, UnitsPerSmallChest = 22,
    UnitsPerMediumChest = 23, UnitsPerLargeChest = 24, UnitsPerChest = 25, Tier1 = 26, Tier2 = 27, Tier3 = 28, Tier1Points = 29,
    Tier2Points = 30, Tier3Points = 31);
RECORD(ScoreClassicConfig, AverageWordScore = 1, Elo = 2, TurnsTaken = 3, BigPlays = 4);
RECORD(ScoreDuelsConfig, AverageWordScore = 1, WinRate = 2, TurnsTaken = 3, BigPlays = 4);
RECORD(ScoreArenaConfig, AverageGameScore = 1, TopPlacements = 2, TrophiesEarned = 3, StarsEarned = 4);
RECORD(ScoreCollectionsConfig, CardCollection = 1, StandardChests = 2, ThemedChests = 3, TilesEarned = 4, AlbumsCompleted = 5,
    CardCollection_2_0 = 6);
RECORD(ScoreClubConfig, ExercisesCompleted = 1, TwoLetter = 2, TicketSpent = 3, PvpPoints = 4);
RECORD(TierConfig, Min = 1, Max = 2, TierIndex = 3, Surfaced = 4);
RECORD(ScoreConfig, FeatureEnabled = 1, MaxScore = 2, PlayerScoreRepositoryExpiringTime = 3,
    OtherPlayersScoreRepositoryExpiringTime = 4, ClassicConfig = 5, DuelsConfig = 6, ArenaConfig = 7, CollectionsConfig = 8,
    ClubConfig = 9, ScoreTierConfig = 10, RecalculationPeriod = 11, FeatureEnabledForServer = 12);

// With Offset 60, Period 60 and UnitsPerPeriod 5, 59 idle hours cost nothing, 60 to just under 120
// cost 5 points, and 120 cost 10. Min isn't applied here: the result is the loss alone, and it
// keeps growing with time.
int DecayConfig::PointsLost(double idleHours) const {
    // A Period of 0 would mean a division by zero below, so such a config takes no points at all.
    if (idleHours < Offset || Period <= 0) return 0;
    // The 1 is for the first loss, which is due as soon as Offset is reached, not a whole period
    // later.
    const double periods = 1 + std::floor((idleHours - Offset) / Period);
    // Fractions are dropped once, after multiplying: 2.5 points per period give 2 after one
    // period, but 5 after two.
    return int(UnitsPerPeriod * periods);
}

Ref<ScoreConfig> ScoreConfig::GenerateDefault() {
    auto config = Make<ScoreConfig>();
    config->FeatureEnabled = true;
    // Less than the parts can reach together: MaxScore() gives 400 for the classic part and 200
    // for each of the other four, 1200 in all.
    config->MaxScore = 1000;
    // Four hours. The two times below are 15 and 30 minutes.
    config->RecalculationPeriod = 14400;
    config->PlayerScoreRepositoryExpiringTime = 900;
    config->OtherPlayersScoreRepositoryExpiringTime = 1800;

    // The references assume that the nested configs exist. ScoreConfig creates them in its field
    // initializers, and without those this would dereference null.
    auto& classic = *config->ClassicConfig;
    auto& arena = *config->ArenaConfig;
    auto& duels = *config->DuelsConfig;
    auto& cards = *config->CollectionsConfig;
    auto& club = *config->ClubConfig;
    // The list holds copies of the Refs, but they point to the same objects, so the assignments
    // reach the config.
    for (auto& kpi : {classic.AverageWordScore, classic.Elo, classic.TurnsTaken, classic.BigPlays}) {
        kpi->MaxScore = 100;
    }
    for (auto& kpi : {duels.AverageWordScore, duels.WinRate, duels.TurnsTaken, duels.BigPlays, arena.AverageGameScore,
                      arena.TopPlacements, arena.TrophiesEarned, arena.StarsEarned, cards.CardCollection, cards.StandardChests,
                      cards.ThemedChests, cards.TilesEarned, cards.AlbumsCompleted, cards.CardCollection_2_0,
                      club.ExercisesCompleted, club.TwoLetter, club.TicketSpent, club.PvpPoints}) {
        kpi->MaxScore = 50;
    }
    // Figures that are measured over recent results. Elo isn't among them and keeps a HistorySize
    // of 0.
    for (auto& kpi : {classic.AverageWordScore, duels.AverageWordScore, duels.WinRate, arena.AverageGameScore, arena.TopPlacements}) {
        kpi->HistorySize = 20;
    }
    for (auto& kpi : {classic.TurnsTaken, classic.BigPlays, duels.TurnsTaken, duels.BigPlays, arena.TrophiesEarned, arena.StarsEarned,
                      cards.CardCollection, cards.StandardChests, cards.ThemedChests, cards.TilesEarned, cards.AlbumsCompleted,
                      cards.CardCollection_2_0, club.ExercisesCompleted, club.TicketSpent, club.PvpPoints}) {
        // One object for each figure, so that changing the decay of one leaves the others alone.
        // Averages, the win rate, placements, Elo and TwoLetter aren't in the list, and their
        // Decay stays null.
        kpi->Decay = Make<DecayConfig>();
        auto& decay = *kpi->Decay;
        decay.Min = 10, decay.Offset = 60, decay.Period = 60, decay.UnitsPerPeriod = 5;
    }
    for (auto& kpi : {classic.BigPlays, duels.BigPlays}) kpi->UnitsPer30Play = 2, kpi->UnitsPer40Play = 3, kpi->UnitsPer50Play = 5;
    classic.TurnsTaken->UnitsPerTurn = duels.TurnsTaken->UnitsPerTurn = 1;
    // One point for 50 scored points, so 2500 of them are worth 50, the MaxScore of this figure.
    club.PvpPoints->UnitsPerPoint = 0.02;
    club.TicketSpent->UnitsPerTicket = 10;
    auto& exercises = *club.ExercisesCompleted;
    exercises.UnitsPerEasyExercise = 5, exercises.UnitsPerMediumExercise = 10, exercises.UnitsPerHardExercise = 20;
    auto& places = *arena.TopPlacements;
    // Tier3Points isn't set and stays 0, so a place in the third tier gives no points by default.
    places.Tier1 = 0.1, places.Tier2 = 0.2, places.Tier3 = 0.3, places.Tier1Points = 2, places.Tier2Points = 1;
    arena.TrophiesEarned->UnitsPerTrophy = arena.StarsEarned->UnitsPerStar = 1;
    auto& collected = *cards.CardCollection;
    collected.UnitsPerCommonCard = 1, collected.UnitsPerRareCard = 2, collected.UnitsPerEpicCard = 3;
    auto& collectedAnew = *cards.CardCollection_2_0;
    // Rare and epic cards weigh more than in the other count: one card of each kind gives 1 + 5 +
    // 10 = 16 points instead of 1 + 2 + 3 = 6.
    collectedAnew.UnitsPerCommonCard = 1, collectedAnew.UnitsPerRareCard = 5, collectedAnew.UnitsPerEpicCard = 10;
    auto& tiles = *cards.TilesEarned;
    tiles.UnitsPerCommonTile = 10, tiles.UnitsPerRareTile = 15, tiles.UnitsPerEpicTile = 25;
    auto& chests = *cards.StandardChests;
    chests.UnitsPerSmallChest = 2, chests.UnitsPerMediumChest = 3, chests.UnitsPerLargeChest = 5;
    cards.ThemedChests->UnitsPerChest = 10;
    cards.AlbumsCompleted->UnitsPerAlbumCompleted = 2;

    // Ranges of five percentiles, of which the last is wider. Those from 10, 25 and 45 on have lesser medals.
    for (int from = 0; from <= 85; from += 5) {
        // The reference is to the TierConfig itself, not to its slot in the vector, so it doesn't
        // depend on where the vector keeps its Refs.
        auto& tier = *config->ScoreTierConfig.emplace_back(Make<TierConfig>());
        tier.Min = from;
        // Neighbours share a limit: 5 belongs to 0-5 and to 5-10. As the tiers are added in
        // ascending order, a search from the front finds the better one first.
        tier.Max = from == 85 ? 100 : from + 5;
        // Each comparison that holds adds 1: from 5 gives 0, from 10 gives 1, from 25 gives 2, and
        // from 45 on it is 3.
        tier.TierIndex = (from >= 10) + (from >= 25) + (from >= 45);
        // The upper end of the range, except in the last one, which reaches to 100 but shows 90.
        tier.Surfaced = from + 5;
    }
    return config;
}

}
