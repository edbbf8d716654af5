// Records for the store: what it offers, and what players buy.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/session.h"

namespace Kindrel {

// Only used through Ref in this header, so users of the store's records don't need the full
// definitions of these types.
struct GameTransactionAnalyticsData;
struct InventoryAdjustmentDto;
struct InventoryTransactionResponse;
struct Prerequisite;

struct PurchaseCountDto : Record {
    int Count = 0;
    // Absent if there is no time to give, so check it before comparing it with the clock.
    std::optional<DateTime> ResetTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PurchaseCountsDto : Record {
    // The first two maps hold plain numbers, whereas LimitedPurchaseCountsWithResetTime needs a
    // record for each entry because a time belongs to the count. A missing key and a count of 0
    // are different entries, so look a key up without assuming that it exists.
    OrderedMap<Text, int> UserStoreListingPurchaseCounts;
    OrderedMap<Text, int> AllTimeExternalPurchaseCounts;
    OrderedMap<Text, Ref<PurchaseCountDto>> LimitedPurchaseCountsWithResetTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PurchaseRequest : Record {
    Text StoreListingName;
    Text StoreReceiptData;
    Text StoreReceiptSignature;
    bool IsDebug = false;
    Text TransactionId;
    Ref<GameTransactionAnalyticsData> AnalyticsData;
    // Open to further pairs of texts without a change to the numbered fields.
    OrderedMap<Text, Text> ExtraParameters;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StoreListingSkuTriggerDto : Record {
    // An empty list is possible, as is a null element.
    std::vector<Ref<Prerequisite>> Prerequisites;
    bool HasExpiration = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StoreListingSkuDto : Record {
    Text Name;
    Text IapSku;
    Ref<InventoryAdjustmentDto> Debit;
    Ref<InventoryAdjustmentDto> Credit;
    // Absent and 0 are different values: read without a check, a listing that has no limit could
    // be taken for one that can't be bought.
    std::optional<int> PurchaseLimitPerCustomer;
    // A listing refers to further listings in three fields: this one, FallbackListing and
    // SecondaryListing. That works only through Ref, as a struct can't contain itself by value.
    // Each of them can be null and can in turn refer to others, so code that follows them needs a
    // test for null at every step.
    Ref<StoreListingSkuDto> OriginalListing;
    Ref<StoreListingSkuDto> FallbackListing;
    OrderedMap<Text, Text> DisplayDetails;
    Ref<StoreListingSkuDto> SecondaryListing;
    // Holds a whole adjustment for each key, in addition to the single one in Credit.
    OrderedMap<Text, Ref<InventoryAdjustmentDto>> ExtraCredit;
    Text Signature;
    // A span of time and not a date; absent if none is set, which differs from a span of zero.
    std::optional<TimeSpan> PurchaseLimitReset;
    bool IsOriginalReplacement = false;
    bool PurchaseLimitResetFixed = false;
    // Null for a listing without a trigger, which is not the same as a trigger whose list of
    // prerequisites is empty.
    Ref<StoreListingSkuTriggerDto> Trigger;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PurchaseResponse : Record {
    Ref<InventoryTransactionResponse> TransactionResponse;
    Ref<StoreListingSkuDto> PurchasedStoreListing;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StoreFrontStoreListingDto : Record {
    // The entry has a name of its own beside the Name in StoreListing, and nothing here keeps the
    // two equal.
    Text Name;
    Ref<StoreListingSkuDto> StoreListing;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StoreFrontDto : Record {
    Text Name;
    std::vector<Ref<StoreFrontStoreListingDto>> Listings;
    OrderedMap<Text, Text> DisplayDetails;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StoreFrontMappingDto : Record {
    Ref<StoreFrontDto> StoreFront;
    // Either end of the period can be absent, so test each of them on its own before comparing.
    std::optional<DateTime> StartDate;
    std::optional<DateTime> EndDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StoreDto : Record {
    // The way to a listing leads from here through StoreFrontMappingDto, which adds the dates, to
    // StoreFrontDto, then through its Listings to StoreFrontStoreListingDto and at last to
    // StoreListingSkuDto. The Refs on this way can be null.
    OrderedMap<Text, Ref<StoreFrontMappingDto>> StoreFronts;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StoreListingStateDto : Record {
    std::optional<DateTime> Expiration;
    // The counts of one listing, which PurchaseCountsDto instead keeps in maps for many. This one
    // is 0 by default, while LimitedPurchaseCount is null if there is none.
    int AllTimeExternalPurchaseCount = 0;
    Ref<PurchaseCountDto> LimitedPurchaseCount;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StoreResponseDto : Record {
    Ref<StoreDto> Store;
    Ref<PurchaseCountsDto> PurchaseCounts;
    // A map beside the store and not a part of its listings, so the offer can stay the same while
    // the state differs.
    OrderedMap<Text, Ref<StoreListingStateDto>> ListingState;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
