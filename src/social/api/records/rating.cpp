#include "social/api/records/rating.h"

#include "social/api/records/statistics.h"

namespace Lexaro {

const RecordType Kpi::record = RecordType::Of<Kpi>("Kpi", nullptr, {
    {1, "Score", &Kpi::Score},
    {2, "Percentile", &Kpi::Percentile},
    {3, "LastUpdate", &Kpi::LastUpdate},
    {4, "IsDecaying", &Kpi::IsDecaying},
}, {
    {100, &LexaroScore::record},
    {101, &Core::record},
    {102, &Duels::record},
    {103, &Arena::record},
    {104, &Collections::record},
    {105, &Club::record},
    {106, &AverageWordScoreKpi::record},
    {107, &WinRateKpi::record},
    {108, &AverageGameScoreKpi::record},
    {109, &TopPlacementsKpi::record},
});

const RecordType AverageGameScoreKpi::record = RecordType::Of<AverageGameScoreKpi>("AverageGameScoreKpi", &Kpi::record, {
    {101, "DaroRedi", &AverageGameScoreKpi::DaroRedi},
    {102, "Rush", &AverageGameScoreKpi::Rush},
    {103, "Veruvov", &AverageGameScoreKpi::Veruvov},
});

const RecordType TopPlacementsKpi::record = RecordType::Of<TopPlacementsKpi>("TopPlacementsKpi", &Kpi::record, {
    {101, "Tier1", &TopPlacementsKpi::Tier1},
    {102, "Tier2", &TopPlacementsKpi::Tier2},
    {103, "Tier3", &TopPlacementsKpi::Tier3},
});

const RecordType Arena::record = RecordType::Of<Arena>("Arena", &Kpi::record, {
    {101, "TrophiesEarned", &Arena::TrophiesEarned},
    {102, "StarsEarned", &Arena::StarsEarned},
    {103, "AverageGameScore", &Arena::AverageGameScore},
    {104, "TopPlacements", &Arena::TopPlacements},
});

const RecordType AverageWordScoreKpi::record = RecordType::Of<AverageWordScoreKpi>("AverageWordScoreKpi", &Kpi::record, {
    {101, "LastWordScores", &AverageWordScoreKpi::LastWordScores},
});

const RecordType ExercisesCompletedKpi::record = RecordType::Of<ExercisesCompletedKpi>("ExercisesCompletedKpi", &Kpi::record, {
    {101, "Hard", &ExercisesCompletedKpi::Hard},
    {102, "Medium", &ExercisesCompletedKpi::Medium},
    {103, "Easy", &ExercisesCompletedKpi::Easy},
});

const RecordType Club::record = RecordType::Of<Club>("Club", &Kpi::record, {
    {101, "ExercisesCompleted", &Club::ExercisesCompleted},
    {102, "TwoLetterWordsProgress", &Club::TwoLetterWordsProgress},
    {103, "TicketsSpent", &Club::TicketsSpent},
    {104, "PvpPointsScored", &Club::PvpPointsScored},
});

const RecordType Collections::record = RecordType::Of<Collections>("Collections", &Kpi::record, {
    {101, "CardsCollected", &Collections::CardsCollected},
    {102, "TilesEarned", &Collections::TilesEarned},
    {103, "StandardChests", &Collections::StandardChests},
    {104, "ThemedChests", &Collections::ThemedChests},
    {105, "AlbumsCompleted", &Collections::AlbumsCompleted},
});

const RecordType Core::record = RecordType::Of<Core>("Core", &Kpi::record, {
    {101, "TurnsTaken", &Core::TurnsTaken},
    {102, "BigPlays", &Core::BigPlays},
    {103, "Elo", &Core::Elo},
    {104, "AverageWordScore", &Core::AverageWordScore},
});

const RecordType WinRateKpi::record = RecordType::Of<WinRateKpi>("WinRateKpi", &Kpi::record, {
    {101, "Wins", &WinRateKpi::Wins},
    {102, "Ties", &WinRateKpi::Ties},
    {103, "Losses", &WinRateKpi::Losses},
});

const RecordType Duels::record = RecordType::Of<Duels>("Duels", &Kpi::record, {
    {101, "TurnsTaken", &Duels::TurnsTaken},
    {102, "BigPlays", &Duels::BigPlays},
    {103, "WinRate", &Duels::WinRate},
    {104, "AverageWordScore", &Duels::AverageWordScore},
});

const RecordType LexaroScore::record = RecordType::Of<LexaroScore>("LexaroScore", &Kpi::record, {
    {101, "Core", &LexaroScore::Core},
    {102, "Duels", &LexaroScore::Duels},
    {103, "Arena", &LexaroScore::Arena},
    {104, "Collections", &LexaroScore::Collections},
    {105, "Club", &LexaroScore::Club},
    {106, "UserId", &LexaroScore::UserId},
});

const RecordType LexaroScoreResponse::record = RecordType::Of<LexaroScoreResponse>("LexaroScoreResponse", &Response::record, {
    {101, "LexaroScore", &LexaroScoreResponse::LexaroScore},
});

}
