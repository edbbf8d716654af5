// Records about the players whom a player has blocked.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

struct BlockListIdsResponse : Record {
    // Holds ids only, so names must come from elsewhere.
    std::vector<int> Ids;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BlockListRequest : Record {
    // Test this before use: empty means that no id is given, while 0 counts as one.
    std::optional<int> BuddyId;
    Text BuddyName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
