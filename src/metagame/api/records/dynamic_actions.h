#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "metagame/api/enums/dynamic_actions.h"

namespace Kindrel {

struct LineItemAdjustmentDto;

}

namespace Harbix {

struct ChallengeAssignDynamicActionDto : Record {
    DynamicActionType Type{};
    std::vector<int> ChallengeIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CreditInventoryDynamicActionDto : Record {
    DynamicActionType Type{};
    std::vector<Ref<LineItemAdjustmentDto>> Credits;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DynamicActionBaseDto : Record {
    DynamicActionType Type{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RejectAdsMopubGdprDynamicActionDto : Record {
    DynamicActionType Type{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RewardInboxDynamicActionDto : Record {
    DynamicActionType Type{};
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SerializedDynamicActionResult : Record {
    Text ActionData;
    Text ResultData;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SerializedDynamicActionsDto : Record {
    std::vector<Ref<SerializedDynamicActionResult>> Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
