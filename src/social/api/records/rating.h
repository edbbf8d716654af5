// A player's rating. It consists of parts, and each of them has several figures (KPI).
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/response.h"

namespace Lexaro {

// Enough for the Refs in AverageWordScoreKpi. Code that looks into a word needs the full type.
struct StatWordPlay;

// Common base of the whole rating, its parts and their figures, so each level has a score and a
// percentile of its own. Nothing here derives the score of a level from those below it: whoever
// fills in the tree has to keep them in step.
struct Kpi : Record {
    int Score = 0;
    int Percentile = 0;
    DateTime LastUpdate;
    bool IsDecaying = false;

    static const RecordType record;
    // Virtual, so a derived figure that is held in a Ref<Kpi> still reports its own type and
    // fields.
    const RecordType& recordType() const override { return record; }
};

struct AverageGameScoreKpi : Kpi {
    int DaroRedi = 0;
    int Rush = 0;
    int Veruvov = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TopPlacementsKpi : Kpi {
    int Tier1 = 0;
    int Tier2 = 0;
    int Tier3 = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Two of its figures need no more than the common fields and are plain Kpi. The other two have
// types that add details. Like all Refs here without an initial value, they start as null.
struct Arena : Kpi {
    Ref<Kpi> TrophiesEarned;
    Ref<Kpi> StarsEarned;
    Ref<AverageGameScoreKpi> AverageGameScore;
    Ref<TopPlacementsKpi> TopPlacements;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AverageWordScoreKpi : Kpi {
    // The words themselves, not just their average. Both Core and Duels have such a list, each in
    // its own object.
    std::vector<Ref<StatWordPlay>> LastWordScores;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ExercisesCompletedKpi : Kpi {
    int Hard = 0;
    int Medium = 0;
    int Easy = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Club : Kpi {
    Ref<ExercisesCompletedKpi> ExercisesCompleted;
    Ref<Kpi> TwoLetterWordsProgress;
    Ref<Kpi> TicketsSpent;
    Ref<Kpi> PvpPointsScored;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Collections : Kpi {
    Ref<Kpi> CardsCollected;
    Ref<Kpi> TilesEarned;
    Ref<Kpi> StandardChests;
    Ref<Kpi> ThemedChests;
    Ref<Kpi> AlbumsCompleted;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Core : Kpi {
    Ref<Kpi> TurnsTaken;
    Ref<Kpi> BigPlays;
    Ref<Kpi> Elo;
    Ref<AverageWordScoreKpi> AverageWordScore;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Holds the three counts, and no rate. Ties are kept apart, so a reader can decide whether they
// belong in the total: 6 wins, 2 ties and 2 losses are 60% of all games, but 75% of the decided
// ones.
struct WinRateKpi : Kpi {
    int Wins = 0;
    int Ties = 0;
    int Losses = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Duels : Kpi {
    Ref<Kpi> TurnsTaken;
    Ref<Kpi> BigPlays;
    Ref<WinRateKpi> WinRate;
    Ref<AverageWordScoreKpi> AverageWordScore;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The root of the tree: Score and Percentile, inherited from Kpi, are those of the whole rating
// here.
struct LexaroScore : Kpi {
    // The fields are named like their types and hide them inside this struct, hence the full
    // names.
    Ref<::Lexaro::Core> Core;
    Ref<::Lexaro::Duels> Duels;
    Ref<::Lexaro::Arena> Arena;
    Ref<struct ::Lexaro::Collections> Collections;  // "struct", because a function has the same name
    Ref<::Lexaro::Club> Club;
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Extends Response, not Kpi, so the rating is a field of it. Check that Ref before reading the
// score.
struct LexaroScoreResponse : Response {
    Ref<::Lexaro::LexaroScore> LexaroScore;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
