/*
 * Converts a LedgerRow to either record, and the two records to each other, all through the
 * template Copy, which also copies the chain of subtypes.
 */
#include "platform/foundation/ledger_entry_types.h"

namespace Kindrel {

namespace {

template <class To, class From>
Ref<To> Copy(const From* from) {
    if (!from) return nullptr;
    auto to = Make<To>();
    to->InternalValue = from->InternalValue;
    to->QuellonTransactionType = from->QuellonTransactionType;
    to->LegacyValue = from->LegacyValue;
    // A LedgerRow points to its subtype with a plain pointer, the records with a Ref, which needs
    // Get(). The recursion ends at the first null subtype.
    if constexpr (std::is_pointer_v<decltype(from->QuellonTransactionSubType)>) {
        to->QuellonTransactionSubType = Copy<To>(from->QuellonTransactionSubType);
    } else {
        to->QuellonTransactionSubType = Copy<To>(from->QuellonTransactionSubType.Get());
    }
    return to;
}

}

LedgerRow::operator Ref<LedgerEntryType>() const {
    return Copy<LedgerEntryType>(this);
}
LedgerRow::operator Ref<LedgerEntryTypeDto>() const {
    return Copy<LedgerEntryTypeDto>(this);
}
Ref<LedgerEntryTypeDto> ToDto(const Ref<LedgerEntryType>& type) {
    return Copy<LedgerEntryTypeDto>(type.Get());
}
Ref<LedgerEntryType> FromDto(const Ref<LedgerEntryTypeDto>& type) {
    return Copy<LedgerEntryType>(type.Get());
}

}
