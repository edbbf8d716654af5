// Why an amount of a commodity was added to or taken from a player: the kinds of entry in the server's ledger.
//
//   request->LedgerEntryType = LexaroLedgerEntryTypes::BoostUsage;
//
// Two kinds are the same when their InternalValue is.
#pragma once
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

// Both records that carry a kind can be made of a row.
struct LedgerRow {
    const char* InternalValue;
    const char* QuellonTransactionType = nullptr;  // under which analytics count it
    std::optional<int> LegacyValue = {};  // its number before kinds had names
    const LedgerRow* QuellonTransactionSubType = nullptr;  // a more general kind it is reported as, too

    operator Ref<LedgerEntryType>() const;
    operator Ref<LedgerEntryTypeDto>() const;
    bool Is(const Ref<LedgerEntryType>& type) const { return type && type->InternalValue == InternalValue; }
};

// The travelling form and the other one, each made of the other. Null stays null.
Ref<LedgerEntryTypeDto> ToDto(const Ref<LedgerEntryType>& type);
Ref<LedgerEntryType> FromDto(const Ref<LedgerEntryTypeDto>& type);

}
