// The rewards of arenas, which records call SitAndGo.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/sit_and_go.h"
#include "platform/foundation/api/enums/users.h"
#include "wire/api/enums/tournament_seasons.h"

namespace Kindrel {

struct SitAndGoReward : Record {
    Text CommodityKey;
    int Quantity = 0;
    Text CategoryKey;
    Text CommodityCategoryKey;
    // Free pairs of texts, so a new detail can be sent without a new field number.
    OrderedMap<Text, Text> Metadata;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SitAndGoRankReward : Record {
    // The elements are Refs and can be null, so check them before use.
    std::vector<Ref<SitAndGoReward>> Rewards;
    int RankThreshold = 0;
    // The braces set the enum to its zero value; without them, a new record would hold an
    // indeterminate one.
    LeaderboardRankMethod RankMethod{};
    double JackpotShare = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
