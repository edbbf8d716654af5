// Records for what a player owns, and for the storefronts that the player can use.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

// Declared in its own namespace, because a declaration inside Lexaro would introduce a different
// type of the same name.
struct UserInventoryLineItemDto;

}

namespace Harbix {

struct RuleDto;

}

namespace Lexaro {

struct UserMetagameObjectDto;

struct LexaroInventoryResponse : Record {
    // Keyed by text, so an owned item can be looked up without a search. The metagame objects come
    // as a list, which has to be walked.
    OrderedMap<Text, Ref<UserInventoryLineItemDto>> OwnedItems;
    std::vector<Ref<UserMetagameObjectDto>> UserMetagameObjects;
    // Identifies the state of the player's inventory, as PurseStateReceivedEvent does. 0 if the server
    // doesn't tell.
    int64_t State = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MetagameInventoryRequest : Record {
    std::vector<Text> Keys;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserMetagameObjectsResponse : Record {
    // The same element type as in LexaroInventoryResponse, so code that takes in the objects can
    // serve both responses.
    std::vector<Ref<UserMetagameObjectDto>> UserMetagameObjects;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Joins one mapping to its list of rules. The rules are held through Ref, so this header does
// without their definition.
struct StorefrontEligibilityMapping : Record {
    Text Mapping;
    std::vector<Ref<RuleDto>> Rules;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StorefrontMappingEligibilityManifest : Record {
    // A list, not a map: its order is kept, and the type itself doesn't stop two entries from
    // having the same Mapping.
    std::vector<Ref<StorefrontEligibilityMapping>> EligibilityManifest;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Both identifiers are texts, so mixing them up still compiles.
struct AdRewardsResponseDto : Record {
    Text RequestId;
    Text ReferenceId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
