// The setting "score-config": how ratings are calculated. Figures that it leaves out give no points, and
// aren't shown.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/setting.h"

namespace Lexaro {

// How points are lost while the player doesn't play: after `Offset` hours, UnitsPerPeriod points, and as many
// again after each `Period` of hours, until only `Min` points are left.
struct DecayConfig : Record {
    int Min = 0, Offset = 0, Period = 0;
    double UnitsPerPeriod = 0;

    int PointsLost(double idleHours) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct KpiConfig : Record {
    int MaxScore = 0;
    int HistorySize = 0;  // how many of the latest results count, for figures that measure skill
    // The points for each thing that the player has done or owns.
    double UnitsPerTurn = 0, UnitsPerPoint = 0, UnitsPer30Play = 0, UnitsPer40Play = 0, UnitsPer50Play = 0;
    double UnitsPerTrophy = 0, UnitsPerStar = 0, UnitsPerTicket = 0;
    double UnitsPerEasyExercise = 0, UnitsPerMediumExercise = 0, UnitsPerHardExercise = 0;
    double UnitsPerCommonCard = 0, UnitsPerRareCard = 0, UnitsPerEpicCard = 0, UnitsPerAlbumCompleted = 0;
    double UnitsPerCommonTile = 0, UnitsPerRareTile = 0, UnitsPerEpicTile = 0;
    double UnitsPerSmallChest = 0, UnitsPerMediumChest = 0, UnitsPerLargeChest = 0, UnitsPerChest = 0;
    // Places in arenas. Tier1 is the lowest place that belongs to the first tier, as a part of all players
    // from 0 to 1. Tier1Points are the points for such a place.
    double Tier1 = 0, Tier2 = 0, Tier3 = 0;
    int Tier1Points = 0, Tier2Points = 0, Tier3Points = 0;
    Ref<DecayConfig> Decay;  // null if no points are lost

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScoreClassicConfig : Record {
    Ref<KpiConfig> AverageWordScore = Make<KpiConfig>();
    Ref<KpiConfig> Elo = Make<KpiConfig>();
    Ref<KpiConfig> TurnsTaken = Make<KpiConfig>();
    Ref<KpiConfig> BigPlays = Make<KpiConfig>();

    int MaxScore() const {
        return AverageWordScore->MaxScore + Elo->MaxScore + TurnsTaken->MaxScore + BigPlays->MaxScore;
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScoreDuelsConfig : Record {
    Ref<KpiConfig> AverageWordScore = Make<KpiConfig>();
    Ref<KpiConfig> WinRate = Make<KpiConfig>();
    Ref<KpiConfig> TurnsTaken = Make<KpiConfig>();
    Ref<KpiConfig> BigPlays = Make<KpiConfig>();

    int MaxScore() const {
        return AverageWordScore->MaxScore + WinRate->MaxScore + TurnsTaken->MaxScore + BigPlays->MaxScore;
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScoreArenaConfig : Record {
    // Its HistorySize is the number of the latest rooms that count for this part. TopPlacements can have a
    // smaller one of its own.
    Ref<KpiConfig> AverageGameScore = Make<KpiConfig>();
    Ref<KpiConfig> TopPlacements = Make<KpiConfig>();
    Ref<KpiConfig> TrophiesEarned = Make<KpiConfig>();
    Ref<KpiConfig> StarsEarned = Make<KpiConfig>();

    int MaxScore() const {
        return AverageGameScore->MaxScore + TopPlacements->MaxScore + TrophiesEarned->MaxScore +
            StarsEarned->MaxScore;
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScoreCollectionsConfig : Record {
    Ref<KpiConfig> CardCollection = Make<KpiConfig>();
    Ref<KpiConfig> StandardChests = Make<KpiConfig>();
    Ref<KpiConfig> ThemedChests = Make<KpiConfig>();
    Ref<KpiConfig> TilesEarned = Make<KpiConfig>();
    Ref<KpiConfig> AlbumsCompleted = Make<KpiConfig>();
    // Another way to count cards. Ratings don't use it.
    Ref<KpiConfig> CardCollection_2_0 = Make<KpiConfig>();

    int MaxScore() const {
        return CardCollection->MaxScore + StandardChests->MaxScore + ThemedChests->MaxScore +
            TilesEarned->MaxScore;
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScoreClubConfig : Record {
    Ref<KpiConfig> ExercisesCompleted = Make<KpiConfig>();
    Ref<KpiConfig> TwoLetter = Make<KpiConfig>();
    Ref<KpiConfig> TicketSpent = Make<KpiConfig>();
    Ref<KpiConfig> PvpPoints = Make<KpiConfig>();

    int MaxScore() const {
        return ExercisesCompleted->MaxScore + TwoLetter->MaxScore + TicketSpent->MaxScore +
            PvpPoints->MaxScore;
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A range of percentiles, both ends included. Lower percentiles are better.
struct TierConfig : Record {
    int Min = 0, Max = 0;
    int TierIndex = 0;  // of the medal: 0 is gold, and higher ones are worth less
    int Surfaced = 0;  // the percentile that is shown for the whole range

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScoreConfig : Record {
    bool FeatureEnabled = false;
    bool FeatureEnabledForServer = false;  // for servers with two ways to calculate ratings; ours has one
    int MaxScore = 0;  // of the whole rating, which may be less than the sum of its parts
    // In seconds: how often the server compares all players.
    int RecalculationPeriod = 0;
    // In seconds: how long clients keep the player's own rating, and those of others.
    int PlayerScoreRepositoryExpiringTime = 0, OtherPlayersScoreRepositoryExpiringTime = 0;
    Ref<ScoreClassicConfig> ClassicConfig = Make<ScoreClassicConfig>();
    Ref<ScoreDuelsConfig> DuelsConfig = Make<ScoreDuelsConfig>();
    Ref<ScoreArenaConfig> ArenaConfig = Make<ScoreArenaConfig>();
    Ref<ScoreCollectionsConfig> CollectionsConfig = Make<ScoreCollectionsConfig>();
    Ref<ScoreClubConfig> ClubConfig = Make<ScoreClubConfig>();
    std::vector<Ref<TierConfig>> ScoreTierConfig;

    static Ref<ScoreConfig> GenerateDefault();  // used if the setting is missing

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
inline const Setting<Ref<ScoreConfig>> ScoreRules{"score-config", ScoreConfig::GenerateDefault};
}

}
