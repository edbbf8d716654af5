#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Lexaro {

struct SubActionBase : Record {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ActionBase : Record {
    int UserId = 0;
    DateTime TurnDate;
    Text Id;
    int64_t OrdId = 0;
    OrderedSet<Ref<SubActionBase>> SubActions;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClearGoldenTileSubAction : SubActionBase {
    std::vector<int> GoldenTileSourceBoardIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClearSpecialBlankTileSubAction : SubActionBase {
    int BlankTilesPlayed = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
