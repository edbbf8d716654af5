// The types of ledger entries for the game's own features: why a player gets or loses commodities, and what
// an entry refers to.
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/ledger_entry_types.h"

namespace Lexaro {

namespace LexaroLedgerEntryTypes {
inline constexpr LedgerRow ExtendGame{"ExtendGame", "consume"};
inline constexpr LedgerRow BoostPrepurchase{"PrebuyBoost", "consume"};
inline constexpr LedgerRow BoostUsage{"UseBoost", "consume"};
inline constexpr LedgerRow BoostRandomUpsell{"BoostRandomUpsell", "consume"};
}

struct ReferenceRow {
    const char* InternalValue;
    const char* QuellonReferenceType = nullptr;  // its name in analytics

    operator Ref<ReferenceType>() const {
        auto type = Make<ReferenceType>();
        type->InternalValue = InternalValue;
        type->QuellonReferenceType = QuellonReferenceType;
        return type;
    }
};

namespace LexaroReferenceTypes {
inline constexpr ReferenceRow ConsecutiveBoostUsage{"ConsecutiveBoostUsage"};
inline constexpr ReferenceRow GauntletReference{"lexaro", "gauntlet"};
inline constexpr ReferenceRow AdventuresReference{"Adventure", "lexaro"};
inline constexpr ReferenceRow Showdown{"Showdown", "raradid"};
inline constexpr ReferenceRow Blitz{"Blitz", "lexaro"};
}

}
