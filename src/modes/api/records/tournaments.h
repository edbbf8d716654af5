#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "modes/api/enums/tournaments.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/records/game.h"

namespace Kindrel {

struct TournamentCommodity;
struct TournamentDto;

}

namespace Lexaro {

struct EntryFee;
struct LexaroTournamentFilter;
struct Prize;

struct TournamentRankPrize : Record {
    std::vector<Ref<Prize>> Prizes;
    Text RankLevelName;
    TournamentRankType RankType{};
    int RankThreshold = 0;
    double JackpotShare = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeRankStanding : Record {
    Ref<TournamentRankPrize> RankPrize;
    int64_t RankScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GetStandingsResponse : Record {
    std::vector<Ref<PrizeRankStanding>> Standings;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentHeader : Record {
    Text Id;
    Text Name;
    TournamentType Type{};
    DateTime Start;
    std::optional<DateTime> End;
    std::optional<DateTime> LastEntry;
    TournamentStatus Status{};
    Text EntryCommodityKey;
    std::vector<Ref<TournamentCommodity>> EntryCosts;
    std::vector<Ref<TournamentRankPrize>> RankPrizes;
    OrderedMap<Text, Text> MetaData;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTournamentPlayer : Record {
    std::optional<int64_t> Rank;
    std::vector<int64_t> Scores;
    std::optional<int64_t> CumulativeScore;
    bool HasEntered = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GetTournamentResponse : Record {
    Ref<::Lexaro::TournamentHeader> TournamentHeader;
    Ref<::Lexaro::EntryFee> EntryFee;
    Ref<LexaroTournamentPlayer> TournamentPlayer;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTournamentEndEvent : Record {
    Ref<TournamentDto> Tournament;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ListTournamentsRequest : Record {
    std::vector<Ref<LexaroTournamentFilter>> Filters;
    std::optional<GameLocale> Locale;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ListTournamentsResponseItem : Record {
    std::vector<Ref<TournamentHeader>> TournamentHeaders;
    Text ReferenceId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ListTournamentsResponse : Record {
    std::vector<Ref<ListTournamentsResponseItem>> Items;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentWinResult : Record {
    Ref<::Lexaro::TournamentHeader> TournamentHeader;
    Ref<LexaroTournamentPlayer> TournamentPlayer;
    std::vector<Ref<Prize>> PrizesWon;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PendingTournamentWinNotificationsResponse : Record {
    std::vector<Ref<TournamentWinResult>> TournamentResults;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentEntryFee : EntryFee {
    ::Kindrel::TournamentType TournamentType{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeTier : Record {
    int TierLevel = 0;
    PrizeTierType Type{};
    int Threshold = 0;
    std::vector<Ref<Prize>> Prizes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeTierClaim : Record {
    int TierLevel = 0;
    DateTime ClaimedDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
