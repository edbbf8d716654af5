// Records for piggy banks, which collect commodities for a player until the player opens them. This game
// doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/records/store.h"

namespace Kindrel {

// Declared without its fields, which suffices for the Refs below. piggy_bank.cpp includes
// inventory.h for the rest.
struct LineItemAdjustmentDto;

struct PiggyBankVisualSettingsDto : Record {
    TimeSpan PromptSilenceTimer;
    Text DlcKey;
    OrderedMap<Text, Text> ExtraData;
    TimeSpan BankFullPromptSilenceTimer;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Describes the bank itself and holds nothing about a player; balance and level are in
// UserPiggyBankDto, which points here.
struct PiggyBankDto : Record {
    Text Key;
    Text Name;
    Text Description;
    Text EventKey;
    Text OutputCommodityKey;
    // Both thresholds start at 0, so a record that was never filled in has an empty range, not an
    // unlimited one.
    int MinThreshold = 0;
    int MaxThreshold = 0;
    // The factors are doubles while Balance is an int, so a result computed from them needs
    // rounding or truncating before it is stored there.
    OrderedMap<Text, double> CommoditiesConversions;
    Text StoreListing;
    Ref<PiggyBankVisualSettingsDto> VisualSettings;
    int MaxLevel = 0;
    std::optional<DateTime> ExpiresOn;
    std::vector<Ref<LineItemAdjustmentDto>> OpenGrants;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserPiggyBankFlagsDto : Record {
    bool IsPremiumActive = false;
    bool WasPremiumActive = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The ordinary and the premium bank share one type and sit in separate Refs, but there is one
// Balance and one Level for the pair.
struct UserPiggyBankDto : Record {
    Ref<PiggyBankDto> PiggyBank;
    int Balance = 0;
    int Level = 0;
    Ref<PiggyBankDto> PremiumPiggyBank;
    bool IsPremiumActive = false;
    Text PremiumStoreListing;
    std::optional<DateTime> PremiumExpiryDate;
    // The flags record has an IsPremiumActive of its own, stored apart from the one above; setting
    // one leaves the other unchanged.
    Ref<UserPiggyBankFlagsDto> Flags;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct OpenPiggyBankResponse : Record {
    Ref<UserPiggyBankDto> UserPiggyBank;
    std::vector<Ref<LineItemAdjustmentDto>> Adjustments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds no fields to PurchaseRequest. Its own descriptor lets recordType() tell it from the base,
// even through a base reference.
struct PiggyBankPurchaseRequest : PurchaseRequest {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PiggyBankPurchaseResponse : PurchaseResponse {
    Ref<UserPiggyBankDto> UserPiggyBank;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
