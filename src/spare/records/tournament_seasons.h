// Records for seasons of tournaments. This game doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct RankRewardModel;

struct TournamentSeasonCommunityDto : Record {
    int TotalMatchesPlayed = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentSeasonInfoDto : Record {
    Text Name;
    Text Subtitle;
    Text SeasonKey;
    DateTime StartDate;
    // Not optional, so a season has no way to say that its end is open.
    DateTime EndDate;
    Text TrackedCommodityKey;
    std::vector<Ref<RankRewardModel>> RankRewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentSeasonPlayerDto : Record {
    int TotalEntries = 0;
    int TotalRewards = 0;
    // A double, since an average need not be whole: scores of 7 and 8 give 7.5.
    double AverageScore = 0;
    // Has 64 bits, unlike the totals above, so copying it into an int could lose a large rank.
    int64_t Rank = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Keeps the player's own numbers apart from the season's data and the community's total, so one
// part can be replaced without touching the others.
struct TournamentSeasonDto : Record {
    Ref<TournamentSeasonInfoDto> Season;
    Ref<TournamentSeasonPlayerDto> Player;
    Ref<TournamentSeasonCommunityDto> Community;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Brings no current time, unlike RecurringChallengesResponse, so checking the season dates needs a
// clock from elsewhere.
struct TournamentSeasonsResponse : Record {
    std::vector<Ref<TournamentSeasonDto>> ActiveSeasons;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
