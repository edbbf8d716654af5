// The server's setting "score-config": what a rating is made of. What it leaves out is worth no points, and is not shown.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/setting.h"

namespace Lexaro {

// What was earned by playing fades while nobody plays: after Offset hours, so many points in each Period, down to Min.
struct DecayConfig : Record {
    int Min = 0, Offset = 0, Period = 0;
    double UnitsPerPeriod = 0;

    int PointsLost(double idleHours) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct KpiConfig : Record {
    int MaxScore = 0;
    int HistorySize = 0;  // of one that measures skill: so many results count
    // What each thing brings that is earned by playing.
    double UnitsPerTurn = 0, UnitsPerPoint = 0, UnitsPer30Play = 0, UnitsPer40Play = 0, UnitsPer50Play = 0;
    double UnitsPerTrophy = 0, UnitsPerStar = 0, UnitsPerTicket = 0;
    double UnitsPerEasyExercise = 0, UnitsPerMediumExercise = 0, UnitsPerHardExercise = 0;
    double UnitsPerCommonCard = 0, UnitsPerRareCard = 0, UnitsPerEpicCard = 0, UnitsPerAlbumCompleted = 0;
    double UnitsPerCommonTile = 0, UnitsPerRareTile = 0, UnitsPerEpicTile = 0;
    double UnitsPerSmallChest = 0, UnitsPerMediumChest = 0, UnitsPerLargeChest = 0, UnitsPerChest = 0;
    // Places in rooms: how far down each tier goes, as parts of the room, and what a place in it brings.
    double Tier1 = 0, Tier2 = 0, Tier3 = 0;
    int Tier1Points = 0, Tier2Points = 0, Tier3Points = 0;
    Ref<DecayConfig> Decay;  // null: it stays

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
    // another way to count cards, which no rating asks for yet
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

// A band of percentiles, both ends included; the lower the better.
struct TierConfig : Record {
    int Min = 0, Max = 0;
    int TierIndex = 0;  // of its medal, from gold down
    int Surfaced = 0;  // what is shown for all of them

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScoreConfig : Record {
    bool FeatureEnabled = false;
    bool FeatureEnabledForServer = false;  // for servers that can reckon it in two ways: ours has one
    int MaxScore = 0;  // of the whole, which may be less than its parts together
    int RecalculationPeriod = 0;  // seconds: so often the server counts everybody, for their places
    int PlayerScoreRepositoryExpiringTime = 0, OtherPlayersScoreRepositoryExpiringTime = 0;  // seconds
    Ref<ScoreClassicConfig> ClassicConfig = Make<ScoreClassicConfig>();
    Ref<ScoreDuelsConfig> DuelsConfig = Make<ScoreDuelsConfig>();
    Ref<ScoreArenaConfig> ArenaConfig = Make<ScoreArenaConfig>();
    Ref<ScoreCollectionsConfig> CollectionsConfig = Make<ScoreCollectionsConfig>();
    Ref<ScoreClubConfig> ClubConfig = Make<ScoreClubConfig>();
    std::vector<Ref<TierConfig>> ScoreTierConfig;

    static Ref<ScoreConfig> GenerateDefault();  // holds without the setting

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
inline const Setting<Ref<ScoreConfig>> ScoreRules{"score-config", ScoreConfig::GenerateDefault};
}

}
