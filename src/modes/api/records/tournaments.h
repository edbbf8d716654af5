// Records for the prizes of tournaments and arenas.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "modes/api/enums/tournaments.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/records/game.h"

namespace Kindrel {

struct TournamentDto;

}

namespace Lexaro {

struct Prize;

struct TournamentRankPrize : Record {
    std::vector<Ref<Prize>> Prizes;
    Text RankLevelName;
    TournamentRankType RankType{};
    int RankThreshold = 0;
    // A double, so it can hold a fraction, unlike RankThreshold.
    double JackpotShare = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeRankStanding : Record {
    // Null until set, so a standing can have a score and no prize; check it before reading the
    // prizes.
    Ref<TournamentRankPrize> RankPrize;
    // Wider than RankThreshold, which is an int. Compare the two as int64_t: 3,000,000,000 cut to
    // 32 bits would turn into −1,294,967,296.
    int64_t RankScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTournamentEndEvent : Record {
    Ref<TournamentDto> Tournament;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
