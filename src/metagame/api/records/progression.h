// Records for the next game after a turn, the terms of service, and the player's league.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "metagame/api/enums/progression.h"

namespace Kindrel {}

namespace Lexaro {

// The members start out as "nothing to show": the tray is hidden, the counts are 0 and no new game
// is wanted. Version{} is the enum's zero value.
struct EottNextGameResponse : Record {
    bool IsEndOfTurnTrayVisible = false;
    int CurrentActiveGameCount = 0;
    int MaxActiveGamesCount = 0;
    EottNextGameVersion Version{};
    bool ShouldCreateNewGame = false;
    Text NextGameId;
    int BotsTimeOut = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LatestTermsOfServiceResponse : Record {
    int Version = 0;
    bool Accepted = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The optional members keep "not given" apart from a real value, so check them before use: a
// missing Rank isn't rank 0. PeriodEnded is a flag of its own and can be read even if EndDate is
// empty.
struct LeagueProgressionDto : Record {
    int Tier = 0;
    int64_t Points = 0;
    std::optional<DateTime> EndDate;
    bool PeriodEnded = false;
    std::optional<int64_t> Rank;
    std::optional<DateTime> StartDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
