// Records for opened prize boxes, refunds, and cosmetics that the player takes off.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

struct LineItemAdjustmentDto;
struct RewardModel;

}

namespace Lexaro {

// Adds the reward for a video to a prize box. Without one, RewardedAdId keeps its default and the
// list stays empty.
struct ClaimPrizeboxDto : PrizeBoxDto {
    Text RewardedAdId;
    std::vector<Ref<RewardModel>> RewardedAdRewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClaimPrizeBoxesRequest : Record {
    std::vector<Text> PrizeBoxIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RefundDTO : Record {
    GameMode Mode{};
    GameType Type{};
    // One Ref and not a list, despite the plural. It starts out empty.
    Ref<LineItemAdjustmentDto> RefundedItems;
    // Optional, so a refund without a tier differs from one for tier 0.
    std::optional<int> TierId;
    Text StyleId;
    Text RoomName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RefundResponse : Record {
    // Empty until a refund is filled in, so check it before reading the mode or the items.
    Ref<RefundDTO> Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RemoveVanityItemRequest : Record {
    Text VanityItem;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
