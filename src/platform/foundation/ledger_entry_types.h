// The types of entries in the server's ledger. They tell why a player got or lost an amount of a commodity.
//
//   request->LedgerEntryType = LexaroLedgerEntryTypes::BoostUsage;
//
// Two types are equal if they have the same InternalValue.
#pragma once
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

// One type of entry. It converts to both records for such types.
struct LedgerRow {
    const char* InternalValue;
    const char* QuellonTransactionType = nullptr;  // its name in analytics
    std::optional<int> LegacyValue = {};           // an older number for the same type
    const LedgerRow* QuellonTransactionSubType = nullptr;  // a more general type, also for analytics

    operator Ref<LedgerEntryType>() const;
    operator Ref<LedgerEntryTypeDto>() const;
    bool Is(const Ref<LedgerEntryType>& type) const { return type && type->InternalValue == InternalValue; }
};

// Convert between the record that is sent and the one that is used otherwise. Null stays null.
Ref<LedgerEntryTypeDto> ToDto(const Ref<LedgerEntryType>& type);
Ref<LedgerEntryType> FromDto(const Ref<LedgerEntryTypeDto>& type);

}
