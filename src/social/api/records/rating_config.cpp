#include "social/api/records/rating_config.h"

namespace Lexaro {

const RecordType DecayConfig::record = RecordType::Of<DecayConfig>("DecayConfig", nullptr, {
    {1, "Min", &DecayConfig::Min},
    {2, "Offset", &DecayConfig::Offset},
    {3, "Period", &DecayConfig::Period},
    {4, "UnitsPerPeriod", &DecayConfig::UnitsPerPeriod},
});
const RecordType KpiConfig::record = RecordType::Of<KpiConfig>("KpiConfig", nullptr, {
    {1, "MaxScore", &KpiConfig::MaxScore},
    {2, "HistorySize", &KpiConfig::HistorySize},
    {3, "UnitsPerTurn", &KpiConfig::UnitsPerTurn},
    {4, "UnitsPerPoint", &KpiConfig::UnitsPerPoint},
    {5, "UnitsPer30Play", &KpiConfig::UnitsPer30Play},
    {6, "UnitsPer40Play", &KpiConfig::UnitsPer40Play},
    {7, "UnitsPer50Play", &KpiConfig::UnitsPer50Play},
    {8, "Decay", &KpiConfig::Decay},
    {9, "UnitsPerTrophy", &KpiConfig::UnitsPerTrophy},
    {10, "UnitsPerStar", &KpiConfig::UnitsPerStar},
    {11, "UnitsPerTicket", &KpiConfig::UnitsPerTicket},
    {12, "UnitsPerEasyExercise", &KpiConfig::UnitsPerEasyExercise},
    {13, "UnitsPerMediumExercise", &KpiConfig::UnitsPerMediumExercise},
    {14, "UnitsPerHardExercise", &KpiConfig::UnitsPerHardExercise},
    {15, "UnitsPerCommonCard", &KpiConfig::UnitsPerCommonCard},
    {16, "UnitsPerRareCard", &KpiConfig::UnitsPerRareCard},
    {17, "UnitsPerEpicCard", &KpiConfig::UnitsPerEpicCard},
    {18, "UnitsPerAlbumCompleted", &KpiConfig::UnitsPerAlbumCompleted},
    {19, "UnitsPerCommonTile", &KpiConfig::UnitsPerCommonTile},
    {20, "UnitsPerRareTile", &KpiConfig::UnitsPerRareTile},
    {21, "UnitsPerEpicTile", &KpiConfig::UnitsPerEpicTile},
    {22, "UnitsPerSmallChest", &KpiConfig::UnitsPerSmallChest},
    {23, "UnitsPerMediumChest", &KpiConfig::UnitsPerMediumChest},
    {24, "UnitsPerLargeChest", &KpiConfig::UnitsPerLargeChest},
    {25, "UnitsPerChest", &KpiConfig::UnitsPerChest},
    {26, "Tier1", &KpiConfig::Tier1},
    {27, "Tier2", &KpiConfig::Tier2},
    {28, "Tier3", &KpiConfig::Tier3},
    {29, "Tier1Points", &KpiConfig::Tier1Points},
    {30, "Tier2Points", &KpiConfig::Tier2Points},
    {31, "Tier3Points", &KpiConfig::Tier3Points},
});
const RecordType ScoreClassicConfig::record = RecordType::Of<ScoreClassicConfig>("ScoreClassicConfig", nullptr, {
    {1, "AverageWordScore", &ScoreClassicConfig::AverageWordScore},
    {2, "Elo", &ScoreClassicConfig::Elo},
    {3, "TurnsTaken", &ScoreClassicConfig::TurnsTaken},
    {4, "BigPlays", &ScoreClassicConfig::BigPlays},
});
const RecordType ScoreDuelsConfig::record = RecordType::Of<ScoreDuelsConfig>("ScoreDuelsConfig", nullptr, {
    {1, "AverageWordScore", &ScoreDuelsConfig::AverageWordScore},
    {2, "WinRate", &ScoreDuelsConfig::WinRate},
    {3, "TurnsTaken", &ScoreDuelsConfig::TurnsTaken},
    {4, "BigPlays", &ScoreDuelsConfig::BigPlays},
});
const RecordType ScoreArenaConfig::record = RecordType::Of<ScoreArenaConfig>("ScoreArenaConfig", nullptr, {
    {1, "AverageGameScore", &ScoreArenaConfig::AverageGameScore},
    {2, "TopPlacements", &ScoreArenaConfig::TopPlacements},
    {3, "TrophiesEarned", &ScoreArenaConfig::TrophiesEarned},
    {4, "StarsEarned", &ScoreArenaConfig::StarsEarned},
});
const RecordType ScoreCollectionsConfig::record = RecordType::Of<ScoreCollectionsConfig>("ScoreCollectionsConfig", nullptr, {
    {1, "CardCollection", &ScoreCollectionsConfig::CardCollection},
    {2, "StandardChests", &ScoreCollectionsConfig::StandardChests},
    {3, "ThemedChests", &ScoreCollectionsConfig::ThemedChests},
    {4, "TilesEarned", &ScoreCollectionsConfig::TilesEarned},
    {5, "AlbumsCompleted", &ScoreCollectionsConfig::AlbumsCompleted},
    {6, "CardCollection_2_0", &ScoreCollectionsConfig::CardCollection_2_0},
});
const RecordType ScoreClubConfig::record = RecordType::Of<ScoreClubConfig>("ScoreClubConfig", nullptr, {
    {1, "ExercisesCompleted", &ScoreClubConfig::ExercisesCompleted},
    {2, "TwoLetter", &ScoreClubConfig::TwoLetter},
    {3, "TicketSpent", &ScoreClubConfig::TicketSpent},
    {4, "PvpPoints", &ScoreClubConfig::PvpPoints},
});
const RecordType TierConfig::record = RecordType::Of<TierConfig>("TierConfig", nullptr, {
    {1, "Min", &TierConfig::Min},
    {2, "Max", &TierConfig::Max},
    {3, "TierIndex", &TierConfig::TierIndex},
    {4, "Surfaced", &TierConfig::Surfaced},
});
const RecordType ScoreConfig::record = RecordType::Of<ScoreConfig>("ScoreConfig", nullptr, {
    {1, "FeatureEnabled", &ScoreConfig::FeatureEnabled},
    {2, "MaxScore", &ScoreConfig::MaxScore},
    {3, "PlayerScoreRepositoryExpiringTime", &ScoreConfig::PlayerScoreRepositoryExpiringTime},
    {4, "OtherPlayersScoreRepositoryExpiringTime", &ScoreConfig::OtherPlayersScoreRepositoryExpiringTime},
    {5, "ClassicConfig", &ScoreConfig::ClassicConfig},
    {6, "DuelsConfig", &ScoreConfig::DuelsConfig},
    {7, "ArenaConfig", &ScoreConfig::ArenaConfig},
    {8, "CollectionsConfig", &ScoreConfig::CollectionsConfig},
    {9, "ClubConfig", &ScoreConfig::ClubConfig},
    {10, "ScoreTierConfig", &ScoreConfig::ScoreTierConfig},
    {11, "RecalculationPeriod", &ScoreConfig::RecalculationPeriod},
    {12, "FeatureEnabledForServer", &ScoreConfig::FeatureEnabledForServer},
});

int DecayConfig::PointsLost(double idleHours) const {
    return idleHours < Offset || Period <= 0 ? 0 : int(UnitsPerPeriod * (1 + std::floor((idleHours - Offset) / Period)));
}

Ref<ScoreConfig> ScoreConfig::GenerateDefault() {
    auto config = Make<ScoreConfig>();
    config->FeatureEnabled = true;
    config->MaxScore = 1000;
    config->RecalculationPeriod = 14400;
    config->PlayerScoreRepositoryExpiringTime = 900;
    config->OtherPlayersScoreRepositoryExpiringTime = 1800;

    auto& classic = *config->ClassicConfig;
    auto& arena = *config->ArenaConfig;
    auto& duels = *config->DuelsConfig;
    auto& cards = *config->CollectionsConfig;
    auto& club = *config->ClubConfig;
    for (auto& kpi : {classic.AverageWordScore, classic.Elo, classic.TurnsTaken, classic.BigPlays}) kpi->MaxScore = 100;
    for (auto& kpi : {duels.AverageWordScore, duels.WinRate, duels.TurnsTaken, duels.BigPlays, arena.AverageGameScore, arena.TopPlacements,
                      arena.TrophiesEarned, arena.StarsEarned, cards.CardCollection, cards.StandardChests, cards.ThemedChests,
                      cards.TilesEarned, cards.AlbumsCompleted, cards.CardCollection_2_0, club.ExercisesCompleted, club.TwoLetter, club.TicketSpent,
                      club.PvpPoints}) {
        kpi->MaxScore = 50;
    }
    for (auto& kpi : {classic.AverageWordScore, duels.AverageWordScore, duels.WinRate, arena.AverageGameScore, arena.TopPlacements}) {
        kpi->HistorySize = 20;
    }
    for (auto& kpi : {classic.TurnsTaken, classic.BigPlays, duels.TurnsTaken, duels.BigPlays, arena.TrophiesEarned, arena.StarsEarned,
                      cards.CardCollection, cards.StandardChests, cards.ThemedChests, cards.TilesEarned, cards.AlbumsCompleted,
                      cards.CardCollection_2_0, club.ExercisesCompleted, club.TicketSpent, club.PvpPoints}) {
        auto& decay = *(kpi->Decay = Make<DecayConfig>());
        decay.Min = 10, decay.Offset = decay.Period = 60, decay.UnitsPerPeriod = 5;
    }
    for (auto& kpi : {classic.BigPlays, duels.BigPlays}) kpi->UnitsPer30Play = 2, kpi->UnitsPer40Play = 3, kpi->UnitsPer50Play = 5;
    classic.TurnsTaken->UnitsPerTurn = duels.TurnsTaken->UnitsPerTurn = 1;
    club.PvpPoints->UnitsPerPoint = 0.02;
    club.TicketSpent->UnitsPerTicket = 10;
    auto& exercises = *club.ExercisesCompleted;
    exercises.UnitsPerEasyExercise = 5, exercises.UnitsPerMediumExercise = 10, exercises.UnitsPerHardExercise = 20;
    auto& places = *arena.TopPlacements;
    places.Tier1 = 0.1, places.Tier2 = 0.2, places.Tier3 = 0.3, places.Tier1Points = 2, places.Tier2Points = 1;
    arena.TrophiesEarned->UnitsPerTrophy = arena.StarsEarned->UnitsPerStar = 1;
    auto& collected = *cards.CardCollection;
    collected.UnitsPerCommonCard = 1, collected.UnitsPerRareCard = 2, collected.UnitsPerEpicCard = 3;
    auto& collectedAnew = *cards.CardCollection_2_0;
    collectedAnew.UnitsPerCommonCard = 1, collectedAnew.UnitsPerRareCard = 5, collectedAnew.UnitsPerEpicCard = 10;
    auto& tiles = *cards.TilesEarned;
    tiles.UnitsPerCommonTile = 10, tiles.UnitsPerRareTile = 15, tiles.UnitsPerEpicTile = 25;
    auto& chests = *cards.StandardChests;
    chests.UnitsPerSmallChest = 2, chests.UnitsPerMediumChest = 3, chests.UnitsPerLargeChest = 5;
    cards.ThemedChests->UnitsPerChest = 10;
    cards.AlbumsCompleted->UnitsPerAlbumCompleted = 2;

    for (int from = 0; from <= 85; from += 5) {
        auto& tier = *config->ScoreTierConfig.emplace_back(Make<TierConfig>());
        tier.Min = from;
        tier.Max = from == 85 ? 100 : from + 5;
        tier.TierIndex = (from >= 10) + (from >= 25) + (from >= 45);
        tier.Surfaced = from + 5;
    }
    return config;
}

}
